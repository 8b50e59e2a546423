#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

#include <charconv>

#include <fmt/format.h>

#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"
#include "Game/GuidedDrawing/Session/Step.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Multiplayer/Storage/PartGround.h"
#include "Game/Social/Cloud/CloudStorage.h"

namespace quenrel {

namespace {

// All beyond what the game itself can put into a record.
constexpr size_t kMostStrokes = 4096;
constexpr float kLongestWay = 20'000;    // world units, of all strokes: a ghost fills every one of them with points
constexpr float kLongestStroke = 2'000;  // whose points still lie so close that all devices make the same line of them
constexpr int kLongestSeconds = 3600;
constexpr float kThinnest = 0.0139f, kWidest = 0.35f * kInkWidthMul;  // what the slider gives, cut to four decimals
constexpr size_t kLongestName = 14;                                   // of a nickname, such as SnazzyRocket42
constexpr float kRoom = 0.8f, kRoomForSlips = 1.2f;  // around the part; the latter for what was taken back
constexpr float kLookEvery = 0.2f;                   // world units along a stroke

bool IsBeyondFloat(std::string_view digits) {
    const size_t exponent = digits.find_first_of("eE");
    if (exponent == digits.npos && digits.size() <= std::numeric_limits<float>::max_exponent10) return false;
    float value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    const bool isTiny = exponent == digits.npos ? digits.starts_with('0') : digits.find('-') != digits.npos;
    return error == std::errc::result_out_of_range && end == digits.data() + digits.size() && !isTiny;
}

float WayOf(const LineDataForSave& line) {
    float way = 0;
    for (size_t i = 1; i < line.Points.size(); ++i) way += Distance(line.Points[i - 1], line.Points[i]);
    return way;
}

// What the game decides about a stroke comes from its step; what the player chose is held to what there is to choose.
void FitToStep(const HintSettings& step, int strokeCount, LineDataForSave& line) {
    const bool mayChooseBrush = !LineDrawnTypeUtility::IsSpecialLockedMode(step.LineType());
    if (!mayChooseBrush || !LineDrawnTypeUtility::IsBrushOverride(line.LineType)) line.LineType = step.LineType();
    if (line.AnimationType != step.AnimationType()) line.AnimationType = LineAnimationType::None;
    line.SortingLayerName = step.SortingLayerName();
    const int baseOrder = line.StepIndex * Step::kSortingOrdersPerStep;
    line.SortingOrder = std::clamp(line.SortingOrder, baseOrder + 1, baseOrder + strokeCount);
    line.LineWidth = std::clamp(line.LineWidth, kThinnest, kWidest);
    for (float* channel : {&line.LineColor.r, &line.LineColor.g, &line.LineColor.b}) *channel = Clamp01(*channel);
    line.LineColor.a = 1;
    for (int* ms : {&line.DurationMs, &line.PauseBeforeMs, &line.StartMs, &line.EndMs}) {
        *ms = std::clamp(*ms, -1, kLongestSeconds * 1000);  // -1 says that there is none
    }
}

// Where the hand went onto another part, that stretch is left out. What remains are strokes of their own.
void AddOnGround(const PartGround& ground, const LineDataForSave& line, std::vector<LineDataForSave>& lines) {
    const float room = line.IsDeleted ? kRoomForSlips : kRoom;
    const auto mayDrawAt = [&](Vec3 point) { return ground.MayDrawAt(point.XY(), room); };
    const std::vector<Vec3> way = GeometryUtils::AdjustPoints(line.Points, kLookEvery);
    if (std::ranges::all_of(way, mayDrawAt)) return lines.push_back(line);
    const auto timeAt = [&](auto place) {
        const float share = static_cast<float>(place - way.begin()) / static_cast<float>(way.size());
        return line.StartMs + static_cast<int>(static_cast<float>(line.EndMs - line.StartMs) * share);
    };
    for (auto to = way.begin(); to != way.end();) {
        const auto from = std::find_if(to, way.end(), mayDrawAt);
        to = std::find_if_not(from, way.end(), mayDrawAt);
        if (to - from < 2) continue;
        LineDataForSave& stretch = lines.emplace_back(line);
        stretch.Points.assign(from, to);
        stretch.StartMs = timeAt(from);
        stretch.EndMs = timeAt(to);
        stretch.DurationMs = stretch.EndMs - stretch.StartMs;
    }
}

std::vector<LineDataForSave> SoundLines(std::vector<LineDataForSave> lines, const DrawingTemplate& part,
                                        const PartGround& ground) {
    std::vector<LineDataForSave> sound;
    float wayLeft = kLongestWay;
    for (LineDataForSave& line : lines) {
        if (line.StepIndex < 0 || line.StepIndex >= std::ssize(part.Steps())) continue;
        const float way = WayOf(line);
        if (!ReplayLineFactory::IsPlausible(line) || way > std::min(wayLeft, kLongestStroke)) continue;
        wayLeft -= way;
        FitToStep(part.Steps()[static_cast<size_t>(line.StepIndex)].settings, static_cast<int>(lines.size()), line);
        AddOnGround(ground, line, sound);
        if (sound.size() >= kMostStrokes) break;
    }
    return sound;
}

// The game gives names of plain letters and digits. Whoever has another gets one of those in the match.
std::string NicknameOrNone(const std::string& name) {
    const bool isPlain = std::ranges::all_of(name, [](unsigned char c) { return c < 0x80 && std::isalnum(c); });
    return isPlain && name.size() <= kLongestName ? name : "";
}

}  // namespace

std::string WithFiniteNumbers(std::string_view json) {
    std::string finite;
    size_t copied = 0;
    bool isInText = false;
    for (size_t at = 0; at < json.size(); ++at) {
        const char c = json[at];
        if (c == '"') {
            isInText = !isInText;
        } else if (c == '\\') {
            ++at;
        } else if (!isInText && c >= '0' && c <= '9') {
            const std::string_view digits = json.substr(at, json.find_first_not_of("0123456789.eE+-", at) - at);
            if (IsBeyondFloat(digits)) {
                finite.append(json.substr(copied, at - copied)).append("3e38");
                copied = at + digits.size();
            }
            at += digits.size() - 1;
        }
    }
    return finite.append(json.substr(copied));
}

RemoteDrawingData ReadRemoteDrawing(const std::string& json, const MultiplayerDrawingConfig& picture, int part) {
    if (json.size() > CloudStorage::LargestObject) throw JsonError("a record has at most 1 MB");
    const auto own = part < picture.totalParts ? DrawingTemplate::LoadPart(picture.drawingId, part) : nullptr;
    if (!own) throw JsonError(fmt::format("{} has no part {}", picture.drawingId, part));
    PartGround ground(*own);
    for (int other = 0; other < picture.totalParts; ++other) {
        const auto neighbour = other == part ? nullptr : DrawingTemplate::LoadPart(picture.drawingId, other);
        if (neighbour) ground.AddOther(*neighbour);
    }

    auto record = JsonConvertor::DeserializeObject<RemoteDrawingData>(WithFiniteNumbers(json));
    record.Lines = SoundLines(std::move(record.Lines), *own, ground);
    record.Neon = picture.neon;
    record.FinalAnimationPlan.reset();
    if (!own->Parts().empty()) record.FinalAnimationPlan.emplace().Parts = own->Parts();
    record.DrawingDurationSeconds = std::clamp(record.DrawingDurationSeconds, 0, kLongestSeconds);
    record.Accuracy = Clamp01(record.Accuracy);
    record.PlayerName = NicknameOrNone(record.PlayerName);
    return record;
}

}  // namespace quenrel
