// What ships with the game, found by key: the path below Resources/ without its ending, such as "UI/Icons/Next".
// Keys are only ever looked up in an index made at start, so an id from a link or another player can't lead anywhere
// else.
#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Data/Files.h"

namespace quenrel {

// Opened and given its aliases once, at start; from then on any thread may look things up.
struct Resources {
    static void Open(Path folder);
    static const Path& Folder();

    // The file for this key with one of these endings (".svg", ".png"), the first that exists; none without a log line.
    static std::optional<Path> Find(std::string_view key, std::initializer_list<std::string_view> endings);
    static std::optional<std::string> ReadText(std::string_view key, std::initializer_list<std::string_view> endings);
    // At any depth, in alphabetical order.
    static std::vector<std::string> KeysBelow(std::string_view folderKey, std::string_view ending);

    // What has no file of its own under `prefix` is looked for under `other`. A * there stands for the rest of the key:
    //   AddAlias("Preview/GuidedPreview/", "Drawings/"): Preview/GuidedPreview/Sea/Whale is Drawings/Sea/Whale.
    //   AddAlias("Preview/MultiplayerPreview/", "MultiplayerDrawings/*/* 0"): Preview/MultiplayerPreview/TeaParty is
    //   MultiplayerDrawings/TeaParty/TeaParty 0.
    static void AddAlias(std::string prefix, std::string other);
};

}  // namespace quenrel
