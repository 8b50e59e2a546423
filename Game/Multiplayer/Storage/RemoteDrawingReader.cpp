#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

#include <charconv>

#include <fmt/format.h>

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Social/Cloud/CloudStorage.h"

namespace quenrel {

namespace {

// All beyond what the game itself can put into a record.
constexpr size_t kMostStrokes = 4096;
constexpr float kLongestWay = 20'000;  // world units, of all strokes: a ghost fills every one of them with points
constexpr float kWidest = 5;
constexpr float kBrightest = 16;  // above 1 a colour glows
constexpr int kHighestOrder = 1'000'000;
constexpr size_t kLongestName = 64;  // code points

constexpr int kLongestSeconds = 3600;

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

void Tame(LineDataForSave& line) {
    line.LineWidth = std::clamp(line.LineWidth, 0.0f, kWidest);
    Color& color = line.LineColor;
    for (float* channel : {&color.r, &color.g, &color.b}) *channel = std::clamp(*channel, 0.0f, kBrightest);
    color.a = Clamp01(color.a);
    line.SortingOrder = std::clamp(line.SortingOrder, -kHighestOrder, kHighestOrder);
    for (int* ms : {&line.DurationMs, &line.PauseBeforeMs, &line.StartMs, &line.EndMs}) {
        *ms = std::min(*ms, kLongestSeconds * 1000);  // a negative time stays: it says that there is none
    }
}

std::vector<LineDataForSave> SoundLines(std::vector<LineDataForSave> lines) {
    std::vector<LineDataForSave> sound;
    float wayLeft = kLongestWay;
    for (LineDataForSave& line : lines) {
        if (sound.size() == kMostStrokes) break;
        const float way = WayOf(line);
        if (!ReplayLineFactory::IsPlausible(line) || way > wayLeft) continue;
        wayLeft -= way;
        Tame(line);
        sound.push_back(std::move(line));
    }
    return sound;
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
    const auto drawing = part < picture.totalParts ? DrawingTemplate::LoadPart(picture.drawingId, part) : nullptr;
    if (!drawing) throw JsonError(fmt::format("{} has no part {}", picture.drawingId, part));
    if (json.size() > CloudStorage::LargestObject) throw JsonError("a record has at most 1 MB");
    auto record = JsonConvertor::DeserializeObject<RemoteDrawingData>(WithFiniteNumbers(json));
    record.Lines = SoundLines(std::move(record.Lines));
    record.Neon = picture.neon;
    record.FinalAnimationPlan.reset();
    if (!drawing->Parts().empty()) record.FinalAnimationPlan.emplace().Parts = drawing->Parts();
    record.DrawingDurationSeconds = std::clamp(record.DrawingDurationSeconds, 0, kLongestSeconds);
    record.Accuracy = Clamp01(record.Accuracy);
    record.PlayerName = ToUtf8(ToCodePoints(PlainLine(record.PlayerName)).substr(0, kLongestName));
    return record;
}

}  // namespace quenrel
