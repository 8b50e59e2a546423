/*
 * Turns a drawing uploaded during a run into a small recording. It finds the single file in the
 * server's folder, sets the player's name, thins out the points of every line, and writes the
 * result in one step.
 */
#include "Game/Robot/ShippedRecording.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "Engine/Base/Math.h"
#include "Engine/Platform/RobotScript.h"

namespace quenrel {

namespace {

using Json = nlohmann::ordered_json;

// A folder that doesn't exist counts as empty, thanks to the error code, and ends in the same
// error with 0 parts.
Path OnlyFileBelow(const Path& folder) {
    std::vector<Path> files;
    std::error_code missing;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, missing)) {
        if (entry.is_regular_file()) files.push_back(entry.path());
    }
    if (files.size() != 1) throw RobotError(std::to_string(files.size()) + " parts were uploaded, not one");
    return files.front();
}

// Without the points that lie on a straight line between others, within this tolerance. Any more, and circles get
// corners.
Json Coarse(const Json& stored, float tolerance) {
    std::vector<Vec2> points;
    for (const Json& point : stored) points.emplace_back(point.value("x", 0.0f), point.value("y", 0.0f));
    const auto isStraight = [&](size_t from, size_t to) {
        return std::all_of(&points[from], &points[to], [&](Vec2 point) {
            return SquaredDistanceToSegment(point, points[from], points[to]) < tolerance * tolerance;
        });
    };
    Json coarse = Json::array();
    for (size_t i = 0, kept = 0; i < points.size(); ++i) {
        // The first and last points always stay. Another goes if all points since the last one
        // kept lie near the line from there to the next: with a tolerance of 0.1, (1, 0.05)
        // between (0, 0) and (2, 0) goes, while (1, 0.2) stays.
        if (i > 0 && i + 1 < points.size() && isStraight(kept, i + 1)) continue;
        kept = i;
        // Rounded as doubles, since a widened float would be written with a long tail of digits.
        coarse.push_back(
            {{"x", std::round(points[i].x * 1000.0) / 1000}, {"y", std::round(points[i].y * 1000.0) / 1000}});
    }
    return coarse;
}

}  // namespace

void KeepUploadedPart(const Path& serverFolder, const Path& file, const std::string& playerName) {
    Json part = Json::parse(Files::Read(OnlyFileBelow(serverFolder / "objects/player_drawings")));
    part["PlayerName"] = playerName;
    // The tolerance grows with the brush: 0.01 for a width of 0.6. Without a width it is 0, and
    // every point stays.
    for (Json& line : part["Lines"]) line["Points"] = Coarse(line["Points"], line.value("LineWidth", 0.0f) / 60);
    Files::WriteAtomically(file, part.dump() + "\n");
}

}  // namespace quenrel
