#include "Game/Tools/Battles/BattleTools.h"

#include "Game/Tools/Battles/DadiZazeFigureTester.h"
#include "Game/Tools/Frame/ToolWindow.h"

namespace quenrel {

void TestBattles(CommandLine& line) {
    float speed = 1, pause = 1;
    int first = 0;
    std::string ready = DadiZazeFigureTester().readyFolder;
    line.Option("speed", speed, "of the replay, 0.1 at least");
    line.Option("pause", pause, "seconds for which a finished figure stays");
    line.Option("first", first, "the file to begin with, counted from 0");
    line.Option("ready", ready, "the folder to which Ready moves a file");
    ToolWindow window(line);
    std::vector<Path> files = FilesNamed(line.Read(1), ".json");
    if (files.empty()) throw ToolError("There is no .json file in there");

    window.Open("Battle tester");
    DadiZazeFigureTester& tester = *window.Make("Workshop/BattleTester").Get<DadiZazeFigureTester>();
    tester.battleSaves = std::move(files);
    tester.readyFolder = ready;
    tester.current = first;
    tester.spellDisplay->SetSpeed(speed);
    tester.spellDisplay->pauseBetweenFigures = pause;
    window.Run();
}

}  // namespace quenrel
