// The opponents that ship with the server. When this fails after a drawing has changed: scripts/record DRAWING.
#include <set>

#include "Engine/Data/Json.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Multiplayer/Storage/RemoteDrawingData.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;
using ShippedRecordings = RunningGame;

size_t StepsOf(const Path& drawingFile) {
    const std::string text = Files::Read(drawingFile);
    size_t steps = 0;
    for (size_t at = 0; (at = text.find("data-hint=", at)) != std::string::npos; ++at) ++steps;
    return steps;
}

TEST_F(ShippedRecordings, EveryPartHasOpponentsWhoDrawAllOfItInGoodTime) {
    Launch().loop.StepFor(1);
    const Path shipped = server.options.shippedObjects;
    const Path parts = shipped.parent_path().parent_path() / "Resources/MultiplayerDrawings";
    const auto drawings = Get<IDrawingDataService>().GetAllMultiplayerDrawings();
    ASSERT_THAT(drawings, Not(IsEmpty()));
    for (const MultiplayerDrawingConfig* drawing : drawings) {
        const std::string& id = drawing->drawingId;
        for (int part = 0; part < drawing->totalParts; ++part) {
            const std::string number = std::to_string(part);
            const Path folder = shipped / "Drawings" / id / (id + "_" + number);
            int recordings = 0;
            std::error_code missing;
            for (const Path& file : std::filesystem::directory_iterator(folder, missing)) {
                SCOPED_TRACE(file);
                ++recordings;
                const auto record = FromJson<RemoteDrawingData>(Files::Read(file));
                std::set<int> steps;
                for (const LineDataForSave& line : record.Lines) {
                    if (!line.IsDeleted) steps.insert(line.StepIndex);
                }
                ASSERT_THAT(steps, SizeIs(StepsOf(parts / id / (id + " " + number + ".svg"))));
                EXPECT_EQ(record.Neon, drawing->neon);
                EXPECT_THAT(record.DrawingDurationSeconds, AllOf(Ge(20), Le(80)));
                // What moderators ask of every upload.
                EXPECT_GE(record.Accuracy, 0.51f);
                EXPECT_THAT(record.Lines.front().StartMs, AllOf(Gt(0), Le(15000)));
            }
            EXPECT_GE(recordings, 2) << folder;
        }
    }
}

}  // namespace
}  // namespace quenrel
