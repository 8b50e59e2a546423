#include "Game/Robot/ShippedRecording.h"

#include <cmath>
#include <nlohmann/json.hpp>

#include "Engine/Platform/RobotScript.h"

namespace quenrel {

namespace {

using Json = nlohmann::ordered_json;

Path OnlyFileBelow(const Path& folder) {
    std::vector<Path> files;
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
        if (entry.is_regular_file()) files.push_back(entry.path());
    }
    if (files.size() != 1) throw RobotError(std::to_string(files.size()) + " parts were uploaded, not one");
    return files.front();
}

// A hundredth of a world unit is a pixel, and the paper is flat.
Json Coarse(const Json& point) {
    const auto rounded = [&](const char* axis) { return std::round(point.value(axis, 0.0) * 100) / 100; };
    return {{"x", rounded("x")}, {"y", rounded("y")}};
}

}  // namespace

void KeepUploadedPart(const Path& serverFolder, const Path& file, const std::string& playerName) {
    Json part = Json::parse(Files::Read(OnlyFileBelow(serverFolder / "objects/player_drawings")));
    part["PlayerName"] = playerName;
    for (Json& line : part["Lines"]) {
        for (Json& point : line["Points"]) point = Coarse(point);
    }
    Files::WriteAtomically(file, part.dump() + "\n");
}

}  // namespace quenrel
