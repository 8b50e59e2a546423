#pragma once

#include <algorithm>
#include <string>

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"

namespace quenrel {

enum class MainMenuPreviewEntryType { ArtBattle, DadiZaze, Group };

// What a tile of the main menu stands for.
struct MainMenuPreviewEntry {
    MainMenuPreviewEntryType Type;
    const PreviewGroupConfig* Group;  // none for the two games with others
    int ColumnSpan;
    std::string GroupId;
    std::string Title;
    std::string PreviewSpritePath;  // a group's is found when it is shown

    static MainMenuPreviewEntry ArtBattle(int columnSpan) {
        return {MainMenuPreviewEntryType::ArtBattle,      nullptr, std::max(columnSpan, 1), "art_battle", "Zar Urazuz",
                "Preview/MultiplayerPreview/WaterAndFire"};
    }
    static MainMenuPreviewEntry DadiZaze(int columnSpan) {
        return {MainMenuPreviewEntryType::DadiZaze, nullptr, std::max(columnSpan, 1), "dadi_zaze", "Dadi Zaze",
                "Preview/DadiZaze/draw_figure"};
    }
    static MainMenuPreviewEntry GroupEntry(const PreviewGroupConfig& group, int columnSpan) {
        return {MainMenuPreviewEntryType::Group, &group, std::max(columnSpan, 1), group.groupId, group.groupName, {}};
    }
};

}  // namespace quenrel
