#include "Game/Tools/Moderation/ModerationTools.h"

#include <cerrno>
#include <system_error>

#include "Engine/Base/Text.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Tools/Frame/ToolWindow.h"
#include "Game/Tools/Moderation/DrawingTester.h"
#include "Game/Tools/Moderation/ModerationTester.h"

namespace quenrel {

namespace {

constexpr const char* kServerHere = "http://127.0.0.1:7420";  // that of ./serve

void AddOptions(CommandLine& line, TestReplaySettings& replay) {
    line.Option("speed", replay.speedMultiplier, "of a replay; 1 is a thousand recorded points a second");
    line.Option("renderer", replay.rendererType, "or LineRenderer, for plain lines");
    line.Option("removed-slowdown", replay.moderationSlowdown, "how much slower a stroke comes that the game removed");
    line.Option("removed-at", replay.moderationDeleteAt, "the share of such a stroke that is drawn before it goes");
}

void AddOptions(CommandLine& line, DrawingQualityRules& rules) {
    line.Option("min-accuracy", rules.MinAccuracy, "warns below this");
    line.Option("start-at-zero", rules.RemoveIfFirstLineStartsAtZero, "warns of a first stroke at 0 ms");
    line.Option("late-start", rules.RemoveIfFirstLineStartsTooLate, "warns of a first stroke after --latest-start");
    line.Option("latest-start", rules.MaxAllowedFirstLineStartMs, "in milliseconds");
    line.Option("max-seconds", rules.MaxDurationSeconds, "warns of a drawing that took longer; 0 never does");
    line.Option("min-lines", rules.MinDrawableLines, "warns of fewer strokes");
    line.Option("min-points", rules.MinTotalPoints, "warns of fewer points");
}

// From a file, since everybody on the machine can read a command line. That of ./serve goes to no other server.
std::string ReadKey(const std::string& keyFile, const std::string& server) {
    if (!keyFile.empty()) return std::string(Trim(Files::Read(keyFile)));
    if (server != kServerHere) return {};
    const Path served = (Files::DataFolder() += "-server") / "moderator.key";
    return std::string(Trim(Files::TryRead(served).value_or("")));
}

// A report may end amid the "%D0" of a letter.
std::string_view WithoutCutEscape(std::string_view name) {
    const size_t last = name.rfind('%');
    return last != name.npos && last + 3 > name.size() ? name.substr(0, last) : name;
}

ModerationItems ItemsOf(const std::vector<Path>& files, const DrawingQualityRules& rules) {
    ModerationItems items;
    for (const Path& file : files) {
        items.push_back({.Id = file.stem(), .StoragePath = file, .LocalPath = file, .JsonText = Files::Read(file)});
        items.back().Analyze(rules);
    }
    return items;
}

}  // namespace

void Moderate(CommandLine& line) {
    std::string server = kServerHere, keyFile;
    DownloadSettings download{.folderPrefix = "player_drawings/"};
    TestReplaySettings replay;
    bool startsFromCache = true, clearsCache = false, plays = true;
    line.Option("server", server, "where the uploads are");
    line.Option("key-file", keyFile, "that server's moderator.key; that of ./serve on this machine is found");
    line.Option("bucket", download.bucketName, "of its objects");
    line.Option("folder", download.folderPrefix, "what Load lists");
    line.Option("objects", download.names,
                "loads these instead, or those whose names begin so, with commas between them; %2F may stand for /");
    line.Option("most", download.maxFilesToDownload, "files of one Load");
    line.Option("reuse-cache", download.skipAlreadyCached, "downloads no file twice");
    line.Option("start-from-cache", startsFromCache, "begins with what was downloaded before");
    line.Option("clear-cache", clearsCache, "forgets that first");
    line.Option("play", plays, "replays the first drawing as soon as it is there");
    AddOptions(line, download.qualityRules);
    AddOptions(line, replay);
    ToolWindow window(line);
    const ModerationItems files = ItemsOf(FilesNamed(line.Read(), ".json"), download.qualityRules);

    while (server.ends_with('/')) server.pop_back();
    if (server == "own" || !Settings::IsServer(server)) throw ToolError("--server is like " + std::string(kServerHere));
    download.moderatorKey = ReadKey(keyFile, server);
    std::erase_if(download.names, IsBlank);  // all names begin with nothing
    for (std::string& name : download.names) name = UnescapeUrlPart(WithoutCutEscape(name));

    window.Open("Moderation");
    ModerationTester& tester = *window.Make("Workshop/Moderation").Get<ModerationTester>();
    tester.autoLoadCachedOnStart = startsFromCache && files.empty() && download.names.empty();
    tester.autoPlayAfterItemsLoaded = plays;
    tester.remoteDrawingDisplay->settings = replay;
    tester.downloader->settings = download;
    tester.downloader->Construct(&window.Network(), std::make_unique<FixedServerAddress>(server));
    if (clearsCache) tester.downloader->ClearLocalCache();

    std::string failure;
    tester.OnDecisionSubmitted.Subscribe(&tester, [&](const ModerationDrawingItem& item, ModerationStatus status) {
        const std::string decision = fmt::format("{} {}\n", EnumName(status), item.StoragePath);
        // However this ends, it must not cost half an hour's work.
        if (std::fputs(decision.c_str(), stdout) >= 0 && std::fflush(stdout) == 0) return;
        failure = std::generic_category().message(errno);
        FrameLoop::End();
    });
    window.Run([&] {
        if (!files.empty()) tester.SetItems(files, plays);
        if (!download.names.empty()) tester.LoadFromFirebase();
    });
    if (!failure.empty())
        throw ToolError("Your last decision couldn't be written: " + failure + ". Those before it are kept.");
}

void TestDrawings(CommandLine& line) {
    std::string ready = DrawingTester::DefaultSaveFolder;
    TestReplaySettings replay;
    line.Option("ready", ready, "the folder that Ready moves a file to");
    AddOptions(line, replay);
    ToolWindow window(line);
    const std::vector<Path> files = FilesNamed(line.Read(1), ".json");

    window.Open("Drawing tester");
    DrawingTester& tester = *window.Make("Workshop/DrawingTester").Get<DrawingTester>();
    tester.drawings = files;
    tester.localSaveFolder = ready;
    tester.remoteDrawingDisplay->settings = replay;
    window.Run();
}

}  // namespace quenrel
