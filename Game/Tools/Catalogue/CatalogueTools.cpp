#include "Game/Tools/Catalogue/CatalogueTools.h"

#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/Localization/JsonLocalizationTableProvider.h"
#include "Game/Tools/Catalogue/CatalogueRules.h"
#include "Game/Tools/Catalogue/JsonEdit.h"
#include "Game/Tools/Catalogue/LocalizationExport.h"

namespace quenrel {

namespace {

Path Config(const std::string& name) { return Resources::Folder() / "Configs" / (name + ".json"); }

template <class Record>
Record Parse(const Path& file, const std::string& text) {
    try {
        return FromJson<Record>(text);
    } catch (const JsonError& error) {
        throw ToolError(file.string() + ": " + error.what());
    }
}

template <class Record>
Record Read(const Path& file) {
    return Parse<Record>(file, Files::Read(file));
}

void Write(const Path& file, const std::string& text) {
    Files::WriteAtomically(std::filesystem::absolute(file), text);
    fmt::print("Wrote {}\n", file.string());
}

}  // namespace

void CompleteCatalogue(CommandLine& line) {
    std::vector<std::string> toSync;
    line.Option("sync-neon", toSync, "these groups, with commas, become neon or not as their first drawing is");
    const std::vector<std::string> named = line.Read(0, 1);
    const Path file = named.empty() ? Config("PreviewGroupsConfig") : Path(named[0]);

    std::string text = Files::Read(file);
    auto catalogue = Parse<PreviewGroupsConfig>(file, text);
    if (catalogue.groups.empty()) throw ToolError(file.string() + " has no groups");
    for (const std::string& id : toSync) {
        if (std::ranges::count(catalogue.groups, id, &PreviewGroupConfig::groupId) == 0) {
            throw ToolError("There is no group " + id);
        }
    }
    std::string changes;
    for (size_t i = 0; i < catalogue.groups.size(); ++i) {
        PreviewGroupConfig& group = catalogue.groups[i];
        for (size_t j = 0; j < group.previewItems.size(); ++j) {
            PreviewItemConfig& item = group.previewItems[j];
            if (!TakeTitleAsMissingId(item)) continue;
            SetJsonMember(text, {"groups", i, "previewItems", j}, "drawingId", ToJson(item.drawingId));
            changes += fmt::format("{}: new id {}\n", group.groupId, item.drawingId);
        }
        if (std::ranges::count(toSync, group.groupId) > 0 && SyncVisualFlagsFromFirstPreviewItem(group)) {
            SetJsonMember(text, {"groups", i}, "neon", ToJson(group.neon));
            changes += fmt::format("{}: neon is {}\n", group.groupId, group.neon);
        }
    }
    if (changes.empty()) return fmt::print("Nothing to change in {}\n", file.string());
    fmt::print("{}", changes);
    Write(file, text);
}

void ExportTitles(CommandLine& line) {
    const Path file = line.Read(1, 1)[0];
    if (Files::Exists(file) && Read<LocalizationExport>(file).categories.empty()) {
        throw ToolError(file.string() + " is no earlier export, and stays; name a new file");
    }
    AssetProvider assets(nullptr);
    const LocalizationExport titles =
        CollectContentKeys(Read<PreviewGroupsConfig>(Config("PreviewGroupsConfig")),
                           Read<MultiplayerDrawingsConfig>(Config("MultiplayerDrawingsConfig")),
                           JsonLocalizationTableProvider(&assets).LoadLanguage("en"));
    fmt::print("{} groups, {} drawings, {} drawings for several players\n", titles.categories.size(),
               titles.drawings_regular.size(), titles.drawings_art_battle.size());
    Write(file, ToJson(titles, {.indented = true, .enumsByName = true}) + "\n");
}

}  // namespace quenrel
