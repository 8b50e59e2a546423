// The names of groups and drawings with their keys, as a translator gets them.
#pragma once

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Localization/ILocalizationTableProvider.h"

namespace quenrel {

struct LocEntry {
    std::string key;
    std::string en;
    FIELDS(key, en)
};

struct LocSourceData {
    std::vector<LocEntry> categories, drawings_regular, drawings_art_battle;
    FIELDS(categories, drawings_regular, drawings_art_battle)
};

// What is collected is handed out in the same form.
using LocalizationEntry = LocEntry;
using LocalizationExport = LocSourceData;

// Each key once, in the catalogue's order, with the text that an English player sees: the table's, or else the title.
LocSourceData CollectContentKeys(const PreviewGroupsConfig& solo, const MultiplayerDrawingsConfig& shared,
                                 const LocalizationTable& english);

}  // namespace quenrel
