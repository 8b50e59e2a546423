#include "Engine/Data/Files.h"

#include <gmock/gmock.h>

#include <thread>

#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Testing/DiskWithoutLocks.h"
#include "Engine/Testing/FullDisk.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

std::vector<std::string> NamesIn(const Path& folder) {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) names.push_back(entry.path().filename());
    return names;
}

TEST(Files, AFullDiskLeavesTheOldFileAndNothingElse) {
    const TemporaryFolder folder;
    const Path file = folder / "drawing.json";
    Files::WriteAtomically(file, "old");

    std::string message;
    {
        const FullDisk disk(1000);
        try {
            Files::WriteAtomically(file, std::string(5000, 'x'));
        } catch (const IoError& error) {
            message = error.what();
        }
    }
    EXPECT_THAT(message, HasSubstr(file.string()));
    EXPECT_EQ(Files::Read(file), "old");
    EXPECT_THAT(NamesIn(folder), ElementsAre("drawing.json"));
}

TEST(Files, WhatAKillLeftBehindIsUsedUp) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "list.json.tmp", "half of a much longer te");
    Files::WriteAtomically(folder / "list.json", "whole");
    EXPECT_EQ(Files::Read(folder / "list.json"), "whole");
    EXPECT_THAT(NamesIn(folder), ElementsAre("list.json"));
}

TEST(Files, WritersOfOneFileTakeTurns) {
    const TemporaryFolder folder;
    const Path file = folder / "deep" / "er" / "shared";
    std::vector<std::thread> writers;
    for (const char letter : {'a', 'b', 'c', 'd'}) {
        writers.emplace_back([&, letter] {
            const std::string content(10'000 + static_cast<size_t>(letter), letter);
            for (int i = 0; i < 50; ++i) Files::WriteAtomically(file, content, Survives::Kill);
        });
    }
    for (std::thread& writer : writers) writer.join();

    const std::string content = Files::Read(file);
    EXPECT_EQ(content, std::string(10'000 + static_cast<size_t>(content[0]), content[0]));
    EXPECT_THAT(NamesIn(file.parent_path()), ElementsAre("shared"));
}

TEST(Files, ADiskWithoutLocksKeepsFilesToo) {
    const DiskWithoutLocks disk;
    const TemporaryFolder folder;
    EXPECT_NO_THROW(Files::WriteAtomically(folder / "drawing.json", "whole"));
    EXPECT_EQ(Files::TryRead(folder / "drawing.json"), "whole");
}

TEST(Files, MissingIsNotBroken) {
    const TemporaryFolder folder;
    EXPECT_EQ(Files::TryRead(folder / "none"), std::nullopt);
    EXPECT_THROW(Files::Read(folder / "none"), IoError);
    EXPECT_THROW(Files::TryRead(folder), IoError) << "a folder is no file";
    EXPECT_NO_THROW(Files::Delete(folder / "none"));
    EXPECT_THROW(Files::WriteAtomically("/proc/none/file", "x"), IoError);
}

TEST(Files, FoldersFollowTheDesktop) {
    const auto withVariable = [](const char* value) {
        const std::string before = std::getenv("XDG_DATA_HOME") ? std::getenv("XDG_DATA_HOME") : "";
        setenv("XDG_DATA_HOME", value, 1);
        const Path folder = Files::DataFolder();
        before.empty() ? unsetenv("XDG_DATA_HOME") : setenv("XDG_DATA_HOME", before.c_str(), 1);
        return folder;
    };
    EXPECT_EQ(withVariable("/data"), "/data/quenrel");
    EXPECT_THAT(withVariable("relative").string(), testing::EndsWith("/.local/share/quenrel")) << "to be ignored";
}

}  // namespace
}  // namespace quenrel
