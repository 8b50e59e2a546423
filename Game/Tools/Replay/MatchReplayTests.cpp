#include "Game/Tools/Replay/MatchReplay.h"

#include <gmock/gmock.h>

#include "Engine/Data/Json.h"
#include "Engine/Data/Shipped.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Template.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"
#include "Game/Multiplayer/Storage/RemoteDrawingWriter.h"

namespace quenrel {
namespace {

using namespace testing;

class MatchReplayTest : public Test {
protected:
    MatchReplayTest() {
        GameApp::OpenResources();
        GameApp::AddComponentTypes();
        replay = Node::Create("MatchReplay").Add<MatchReplay>();
        replay->paper = Node::Create("Paper").Add<PaperFrame>();
        replay->ghost = Template::Load("Tools/RemoteDisplay")->Instantiate().Get<RemoteDrawingDisplay>();
        replay->OnAllShown.Subscribe(this, [this] { isOver = true; });
    }
    auto Lines() const { return replay->ghost->GetNode().GetAllBelow<LineMeshRenderer>(); }
    auto LinesOnWeakDevices() const { return replay->ghost->GetNode().GetAllBelow<LineRenderer>(); }

    FrameLoop loop;
    Ref<MatchReplay> replay;
    bool isOver = false;
};

// On the fire, for half a second from this one on.
LineDataForSave Stroke(int second, int step, const std::string& layer, Color color) {
    return {.Points = {{4, -2}, {5, -2}, {6, -2}},
            .LineWidth = 0.2f,
            .LineColor = color,
            .LineType = LineDrawnType::StampSpray,
            .SortingOrder = 9 - second,
            .SortingLayerName = layer,
            .StepIndex = step,
            .StartMs = 1000 * second,
            .EndMs = 1000 * second + 500};
}

TEST_F(MatchReplayTest, ColorLiesBelowAWordAsInAMatchOnWeakDevicesToo) {
    RemoteDrawingData record;
    record.Lines = {Stroke(1, 0, "Layer30", kWhite), Stroke(2, 0, "Layer01", kWhite),
                    Stroke(600, 1, "Layer02", kWhite)};
    replay->Play(record, "player_drawings/WaterAndFire/WaterAndFire_1/a.json");

    ASSERT_TRUE(loop.StepUntil([&] { return LinesOnWeakDevices().size() == record.Lines.size(); }, 5));
    std::set<float> hues;
    for (size_t i = 0; const LineRenderer* line : LinesOnWeakDevices()) {
        EXPECT_EQ(line->SortingLayer(), record.Lines[i++].SortingLayerName);
        EXPECT_GT(ToHsv(line->StartColor()).s, 0.1f) << "on white paper";
        hues.insert(ToHsv(line->StartColor()).h);
    }
    EXPECT_EQ(hues.size(), record.Lines.size());
    ASSERT_TRUE(loop.StepUntil([&] { return Lines().size() == record.Lines.size(); }, 5));
    EXPECT_FALSE(isOver);
    EXPECT_TRUE(loop.StepUntil([&] { return isOver; }, 5));
}

TEST_F(MatchReplayTest, APaleWordStaysPalerThanTheColorAroundIt) {
    RemoteDrawingData record;
    for (int i = 0; i < 40; ++i) {
        record.Lines.push_back(Stroke(i + 1, 0, "Layer10", i % 2 == 0 ? Color{1, 0.8f, 0.1f} : Color{1, 0.9f, 0.5f}));
    }
    replay->Play(record, "WaterAndFire/WaterAndFire_1/a.json");
    ASSERT_TRUE(loop.StepUntil([&] { return LinesOnWeakDevices().size() == record.Lines.size(); }, 20));
    const auto lines = LinesOnWeakDevices();
    for (size_t i = 1; i < lines.size(); i += 2) {
        EXPECT_GT(Luminance(lines[i]->StartColor()), Luminance(lines[i - 1]->StartColor()) + 0.02f) << i;
    }
}

TEST_F(MatchReplayTest, EndsOnlyWhenEyesHaveClosedAndShownWhatTheyCover) {
    RemoteDrawingData record;
    record.Lines = {Stroke(1, 9, "Layer10", kBlack)};
    record.Lines[0].LineType = LineDrawnType::Contour;
    record.FinalAnimationPlan.emplace().Parts = DrawingTemplate::LoadPart("AnimalTrain", 3)->Parts();
    replay->Play(record, "AnimalTrain/AnimalTrain_3/a.json");
    float height = 1;
    loop.StepUntil(
        [&] {
            for (const LineMeshRenderer* eye : Lines()) {
                height = std::min(height, eye->GetNode().WorldPoint({0, 1}).y - eye->GetNode().WorldPoint({}).y);
            }
            return isOver;
        },
        9);
    EXPECT_TRUE(isOver);
    EXPECT_LT(height, 0.2f);
}

TEST_F(MatchReplayTest, TakesOnlyWhatIsWellSeenAndComesAliveLikeItsPart) {
    const auto plays = [&](const std::string& path, const RemoteDrawingData& record) {
        try {
            replay->Play(record, path + "a.json");
            return true;
        } catch (const std::runtime_error&) {
            return false;
        }
    };
    int shipped = 0;
    for (const Path& file : std::filesystem::recursive_directory_iterator(ShippedFolder("Recordings") / "Drawings")) {
        if (file.extension() != ".json") continue;
        EXPECT_TRUE(plays(file.parent_path() / "", ReadRemoteDrawing(Files::Read(file)))) << file;
        ++shipped;
    }
    EXPECT_GT(shipped, 50);

    const std::string fire = "WaterAndFire/WaterAndFire_1/", water = "WaterAndFire/WaterAndFire_0/";
    RemoteDrawingData record;
    record.Lines = {Stroke(1, 0, "", kBlack)};
    record.FinalAnimationPlan.emplace().Parts = DrawingTemplate::LoadPart("WaterAndFire", 1)->Parts();
    for (const std::string& path : {"player_drawings/" + fire, "/home/mia/" + fire + water})
        EXPECT_TRUE(plays(path, record)) << path;
    for (const std::string& path : {water, water + fire, std::string("WaterAndFire/WaterAndFire_2/"),
                                    std::string("TeaParty/WaterAndFire_1/"), std::string()})
        EXPECT_FALSE(plays(path, record)) << path;

    for (const auto& hide : std::initializer_list<void (*)(LineDataForSave&)>{
             [](LineDataForSave& line) { line.LineWidth = 0.005f; },
             [](LineDataForSave& line) { line.Points.push_back({99, 0}); },
             [](LineDataForSave& line) { line.LineColor = {9, 9, 9, 1}; },
             [](LineDataForSave& line) { line.LineColor.a = 0.1f; }}) {
        RemoteDrawingData hidden = record;
        hide(hidden.Lines[0]);
        EXPECT_FALSE(plays(fire, hidden)) << ToJson(hidden);
    }

    // The thinnest line that the game has beside the thickest, across a part, the screen, and all that can be reached.
    for (const float size : {6.0f, 25.0f, 79.0f}) {
        RemoteDrawingData thin = record;
        thin.Lines = {Stroke(1, 0, "", kBlack), Stroke(2, 0, "", kBlack)};
        thin.Lines[0].LineWidth = 0.014f;
        thin.Lines[1].LineWidth = 0.42f;
        thin.Lines[1].Points.push_back({4 + size, -2});
        EXPECT_FALSE(plays(fire, thin)) << size;
        EXPECT_TRUE(plays(fire, ReadRemoteDrawing(WriteRemoteDrawing(thin)))) << size;
    }
}

}  // namespace
}  // namespace quenrel
