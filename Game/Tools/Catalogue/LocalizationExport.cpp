#include "Game/Tools/Catalogue/LocalizationExport.h"

#include <set>

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

LocSourceData CollectContentKeys(const PreviewGroupsConfig& solo, const MultiplayerDrawingsConfig& shared,
                                 const LocalizationTable& english) {
    using namespace LocKeys::Content;
    std::set<std::string> known = {CatRoot, DrwRoot, BatRoot};  // what has no id has no key
    const auto add = [&](std::vector<LocEntry>& list, const std::string& key, const std::string& title) {
        if (known.insert(key).second) list.push_back({key, english.contains(key) ? english.at(key) : title});
    };
    LocSourceData data;
    for (const PreviewGroupConfig& group : solo.groups) {
        add(data.categories, Category(group.groupId), group.groupName);
        for (const PreviewItemConfig& item : group.previewItems) {
            add(data.drawings_regular, Drawing(item.drawingId), item.title);
        }
    }
    for (const MultiplayerDrawingConfig& drawing : shared.drawings) {
        add(data.drawings_art_battle, Battle(drawing.drawingId), drawing.title);
    }
    return data;
}

}  // namespace quenrel
