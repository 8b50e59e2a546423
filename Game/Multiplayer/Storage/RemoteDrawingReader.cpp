#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

#include "Engine/Base/PlainLine.h"
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/Social/Cloud/CloudStorage.h"

namespace quenrel {

namespace {

// All beyond what the game itself can put into a record.
constexpr size_t kMostStrokes = 4096;
constexpr float kLongestWay = 20'000;  // world units, of all strokes: a ghost fills every one of them with points
constexpr float kWidest = 5;
constexpr float kBrightest = 16;  // above 1 a colour glows
constexpr int kHighestOrder = 1'000'000;
constexpr size_t kMostParts = 128, kMostMotions = 512, kMostMovedSteps = 1024;  // of the whole plan
constexpr size_t kLongestName = 64;                                             // code points

constexpr int kLongestSeconds = 3600;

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

// Only its size: the playback sees to the numbers of every plan.
bool IsPlayable(const FinalDrawingAnimationPlan& plan) {
    size_t motions = 0, steps = 0;
    for (const FinalDrawingAnimationPartPlan& part : plan.Parts) {
        motions += part.Motions.size();
        steps += part.StepIndices.size();
    }
    return plan.Parts.size() <= kMostParts && motions <= kMostMotions && steps <= kMostMovedSteps;
}

}  // namespace

RemoteDrawingData ReadRemoteDrawing(const std::string& json) {
    if (json.size() > CloudStorage::LargestObject) throw JsonError("a record has at most 1 MB");
    auto record = JsonConvertor::DeserializeObject<RemoteDrawingData>(json);
    record.Lines = SoundLines(std::move(record.Lines));
    if (record.FinalAnimationPlan && !IsPlayable(*record.FinalAnimationPlan)) record.FinalAnimationPlan.reset();
    record.DrawingDurationSeconds = std::clamp(record.DrawingDurationSeconds, 0, kLongestSeconds);
    record.Accuracy = Clamp01(record.Accuracy);
    record.PlayerName = ToUtf8(ToCodePoints(PlainLine(record.PlayerName)).substr(0, kLongestName));
    return record;
}

}  // namespace quenrel
