// Signing in, calls, objects and channels against the server's library, on test time.
#include <fmt/format.h>

#include <fstream>

#include "Engine/Base/Time.h"
#include "Engine/Data/Json.h"
#include "Engine/Network/Channel.h"
#include "Engine/Testing/AwayDisk.h"
#include "Game/Social/Cloud/PushPoll.h"
#include "Game/Social/Cloud/RealtimePlayerIdentityService.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/TestPlayer.h"

namespace quenrel {
namespace {

using namespace testing;
using nlohmann::json;

// Something else in the server's place: a proxy, a hotel's login page, a stranger.
struct Impostor : INetwork {
    HttpAnswer answer;
    // The answer is there at once, whatever was asked, so no test time passes.
    Task<HttpAnswer> Send(HttpRequest, CancelToken) override { return FromResult(HttpAnswer(answer)); }
    std::unique_ptr<ILine> Connect(std::string, Listener) override { return nullptr; }
};

// A server and one player, mia, who has no account yet. Members are destroyed in reverse order, so
// the server outlives the player that uses it, and the log outlives both.
class CloudTest : public NewPlayer {
protected:
    std::string SignIn(CloudServices& player) { return Await(player.auth.EnsureSignedInAsync({})); }
    // The uid is read when the call is made. Before a sign-in it is empty, which gives the tests a
    // call that fails with Unauthenticated.
    Task<json> AskCode(CloudServices& player, CancelToken ct = {}) {
        return player.callable.CallAsync("friends_getMyCode", {{"uid", player.auth.UserId()}}, ct);
    }
    std::string CodeOf(Task<json> call) {
        try {
            // The limit of 20 leaves room for a call that gives up after 10 s. An exception of
            // another type isn't caught here and fails the test.
            Await(call, 20);
            return "no failure";
        } catch (const FirebaseCallableException& error) {
            return error.Code();
        }
    }
    template <class T>
    double SecondsUntilItFails(Task<T> task) {
        const double start = Time::RealNow();
        // The limit has to lie above the longest time that is expected, the 60 s of an upload.
        EXPECT_ANY_THROW(Await(task, 100));
        return Time::RealNow() - start;
    }
    int Asked(std::string_view path) {
        // Compares the end of the URL, so the server's address and the version in the path don't
        // matter. Other players' requests count too when they go through mia's network.
        return static_cast<int>(
            std::ranges::count_if(mia.network.asked, [&](auto& url) { return url.ends_with(path); }));
    }

    LogCapture log;
    TestServer server;
    TestPlayer mia{server};
};

TEST_F(CloudTest, OverlappingFirstCallsMakeOneAccount) {
    const CancelSource impatient;
    // The first call starts the sign-in; the second one and the upload, which needs a signed-in
    // player, wait for the same task.
    const Task<std::string> first = mia.auth.EnsureSignedInAsync(impatient.Token());
    const Task<std::string> second = mia.auth.EnsureSignedInAsync({});
    const Task<> upload = mia.storage.UploadAsync("player_battles/a.json", "{}");
    loop.Step();
    // Ends the wait of the first caller, not the shared sign-in, which runs without a caller's
    // token.
    impatient.Cancel();
    const std::string uid = SignIn(mia);
    Await(upload);

    EXPECT_TRUE(first.IsCancelled());
    EXPECT_EQ(second.Result(), uid);
    EXPECT_EQ(Asked("/auth/anonymous"), 1);
    EXPECT_EQ(SignIn(mia), uid);
    // A new account comes with its ID token, so the first sign-in asks for none. The one request
    // is from the second sign-in, in the line above, which refreshes the kept account.
    EXPECT_EQ(Asked("/auth/token"), 1);
    EXPECT_THAT(log.Lines(), IsEmpty());
}

TEST_F(CloudTest, AnAccountBelongsToItsServerAndOnlyItsUserReadsIt) {
    const std::string uid = SignIn(mia);
    TestServer school;
    TestNetwork wayToSchool(school);
    FixedServerAddress schoolAddress("http://school:7420");
    // The same folder with another address: the address picks the file, so mia's account isn't
    // found here.
    CloudServices atSchool(wayToSchool, schoolAddress, mia.folder);
    EXPECT_FALSE(atSchool.auth.IsSignedIn());
    EXPECT_NE(SignIn(atSchool), uid);

    CloudServices backHome(mia.network, mia.address, mia.folder);
    // The constructor reads the file, so the uid is known before any sign-in.
    EXPECT_EQ(backHome.auth.UserId(), uid);
    // No sign-in comes before this call; it has to fetch its own token with the account that was
    // read.
    EXPECT_TRUE(Await(AskCode(backHome)).contains("code"));
    for (const auto& file : std::filesystem::directory_iterator(mia.folder)) {
        using enum std::filesystem::perms;
        EXPECT_EQ(file.status().permissions(), owner_read | owner_write);
    }
}

TEST_F(CloudTest, OnlyTheServersOwnWordEndsAnAccount) {
    const std::string uid = SignIn(mia);
    Impostor impostor;
    CloudServices misled(impostor, mia.address, mia.folder);
    // Refresh gives up an account on a 401 with the code "unauthenticated". The first answer has
    // the status without the code, the second a code with another status. The third has no token,
    // and the fourth has one with a line break, which WordIn refuses because it would end up in a
    // header.
    for (const HttpAnswer& answer : {HttpAnswer{401, R"(Log in to our hotel)"},
                                     {503, R"({"error": {"code": "unavailable"}})"},
                                     {200, "<html>"},
                                     {200, R"({"idToken": "a\r\nHost: elsewhere"})"}}) {
        impostor.answer = answer;
        EXPECT_THROW(SignIn(misled), NetworkError) << answer.body;
        // The exception leaves FindAccount before MakeAccount can run, so the old account stays in
        // use.
        EXPECT_EQ(misled.auth.UserId(), uid);
    }
}

TEST_F(CloudTest, WhoeverTheServersDataKnowsIsSignedIn) {
    const Path data = server.options.data;
    std::map<std::string, std::string> known;  // by folder
    // Each folder is a server that knows other players, all at one address, so mia's accounts for
    // them gather in one file.
    for (const char* folder : {"home", "wrong", "home", "other", "wrong", "home"}) {
        server.Stop();
        server.options.data = data / folder;
        server.Start();
        const std::string uid = SignIn(mia);
        // On the first visit to a folder try_emplace stores the uid and the comparison holds by
        // itself. On a later one it returns the stored uid, which has to be found again among the
        // kept accounts.
        EXPECT_EQ(known.try_emplace(folder, uid).first->second, uid) << folder;
        // A new run starts from the file, so the account used last must have been saved as the
        // current one, also when it was an older one.
        CloudServices nextRun(mia.network, mia.address, mia.folder);
        EXPECT_EQ(nextRun.auth.UserId(), uid) << folder;
        EXPECT_EQ(SignIn(nextRun), uid) << folder;
    }
    // Three folders make three accounts; the other three visits and the sign-ins of each next run
    // reuse them.
    EXPECT_EQ(Asked("/auth/anonymous"), 3);
}

TEST_F(CloudTest, AnAccountMovesWithItsServerOnlyWhenThePlayerSaysSo) {
    TestServer school, own;
    TestNetwork toSchool(school), toOwn(own);
    // "old" and "new" share a network, so they are one server under two addresses, as after a
    // move. "mistyped" has no network and nobody can sign in there.
    const std::map<std::string, std::pair<std::string, INetwork*>> servers = {
        {"old", {"http://old:7420", &mia.network}},
        {"new", {"http://NEW:7420", &mia.network}},
        {"school", {"http://school", &toSchool}},
        {"own", {"", &toOwn}},
        {"mistyped", {"http://odl:7420", nullptr}}};
    // Where one plays, one after the other. "=" says with --moved that it is the last server.
    const std::pair<std::vector<std::string>, bool> cases[] = {{{"old", "new"}, false},
                                                               {{"old", "=new"}, true},
                                                               {{"old", "new", "=new"}, true},
                                                               {{"old", "=new", "=new", "new"}, true},
                                                               {{"old", "own", "=new"}, true},
                                                               {{"old", "new", "own", "=new"}, true},
                                                               {{"school", "old", "new", "new", "=new"}, true},
                                                               {{"old", "school", "old", "new", "=new"}, true},
                                                               {{"old", "=new", "=old"}, true},
                                                               {{"school", "old", "mistyped", "=new"}, true},
                                                               {{"school", "old", "=mistyped", "=new"}, true},
                                                               {{"own", "=new"}, false}};
    // isKept is expected twice: as the result of each BringAccounts on the way, and as the answer
    // to whether the last uid is the one first had at "old".
    for (const auto& [visits, isKept] : cases) {
        SCOPED_TRACE(ToJson(visits));
        const TemporaryFolder folder;
        std::map<std::string, std::string> uids;
        std::string left, uid;
        for (const std::string& visit : visits) {
            // The bool counts as 0 or 1, so substr cuts off the "=": "=new" looks up "new", and
            // "new" itself.
            const auto& [url, network] = servers.at(visit.substr(visit.starts_with('=')));
            if (visit.starts_with('=')) EXPECT_EQ(BringAccounts(folder, left, url), isKept);
            // Set before the check for a network, so a mistyped address also counts as the place
            // that was left last.
            left = url;
            if (!network) continue;
            FixedServerAddress address(url);
            CloudServices player(*network, address, folder);
            uid = SignIn(player);
            // Keeps the first uid for each address. In "old", "=new", "=old" the last visit is
            // therefore compared with the account of the first.
            uids.try_emplace(url, uid);
        }
        // In the case without "old" the lookup adds an empty uid, which no signed-in player has,
        // so the result is false as expected.
        EXPECT_EQ(uid == uids["http://old:7420"], isKept);
        for (const char* other : {"http://school", ""}) {
            // Nothing may be brought to these two servers: each file has the one account made
            // there, or none.
            EXPECT_LE(ReadAccounts(AccountsFile(folder, other)).all.size(), 1u) << "a stranger's token";
        }
        // The other direction: the server played on last must not have been given an account of
        // the school or of the player's own server.
        const KeptAccounts here = ReadAccounts(AccountsFile(folder, left));
        for (const char* other : {"http://school", ""}) {
            // Asks with contains first, since the index operator would add an empty uid for a
            // server that wasn't visited.
            if (uids.contains(other)) EXPECT_THAT(here.all, Not(Contains(Field(&Account::uid, uids[other]))));
        }
    }
}

TEST_F(CloudTest, FilesOfTheFirstReleaseAreReadAndNeverMistaken) {
    // Writes a file with just a uid and a refresh token, both set to the same name, so that a
    // single letter tells later whose account was read.
    const auto write = [&](const char* server, const char* name) {
        Files::WriteAtomically(AccountsFile(folder, server),
                               fmt::format(R"({{"uid":"{0}","refreshToken":"{0}"}})", name));
    };
    write("http://home", "a");
    // No last server is named, but there is a single file to choose from, so it can be brought.
    EXPECT_TRUE(BringAccounts(folder, "", "http://new"));
    EXPECT_EQ(ReadAccounts(AccountsFile(folder, "http://new")).uid, "a");

    write("http://school", "b");
    write("http://club", "c");
    // Now there are several, and the named address decides: "c" has to arrive, not the school's
    // "b".
    EXPECT_TRUE(BringAccounts(folder, "http://club", "http://club2"));
    EXPECT_EQ(ReadAccounts(AccountsFile(folder, "http://club2")).uid, "c");
    // Without these two, no remaining file tells where the player was last. BringAccounts then has
    // to throw instead of picking one, and leave no file at the new address.
    for (const char* noted : {"http://new", "http://club2"}) Files::Delete(AccountsFile(folder, noted));
    EXPECT_THROW(BringAccounts(folder, "", "http://school2"), std::runtime_error);
    EXPECT_FALSE(Files::Exists(AccountsFile(folder, "http://school2")));
}

TEST_F(CloudTest, ADamagedAccountIsPutAsideForWhoeverCanMendIt) {
    const Path file = AccountsFile(folder, "http://home");
    // The text breaks off inside a string, as a file that was only partly written would.
    Files::WriteAtomically(file, R"({"uid":"a","refreshToken":"a)");
    // Damage isn't an exception here but an empty account, while the old text stays readable under
    // another extension.
    EXPECT_EQ(ReadAccounts(file).uid, "");
    EXPECT_THAT(Files::Read(Path(file).replace_extension(".damaged")), HasSubstr("refreshToken"));
    // The damaged file was the only one in the folder, so there is nothing to bring, which is
    // false and not a failure.
    EXPECT_FALSE(BringAccounts(folder, "", "http://new"));

    Files::WriteAtomically(AccountsFile(folder, "http://school"), R"({"uid":"b","refreshToken":"b"})");
    Files::WriteAtomically(file, "{");
    // The school's account is intact, but home was named as the last server. Falling back on the
    // other file would hand a stranger's token to the new address.
    EXPECT_THROW(BringAccounts(folder, "http://home", "http://new"), std::runtime_error) << "not the school's";
}

TEST_F(CloudTest, AnAccountThatCouldNotBeStoredIsStoredLater) {
    const Path inTheWay = mia.folder / "later";
    // An empty file now stands where the folder should be, so the account can't be written below
    // it.
    std::ofstream{inTheWay};
    CloudServices player(mia.network, mia.address, inTheWay);
    // Save catches the IoError and leaves _isSaved false, so the sign-in succeeds all the same.
    const std::string uid = SignIn(player);
    std::filesystem::remove(inTheWay);
    // The account is known by now, but _isSaved is still false, which makes this sign-in write the
    // file.
    EXPECT_EQ(SignIn(player), uid);
    // A fresh instance has nothing but the file to get the uid from.
    EXPECT_EQ(CloudServices(mia.network, mia.address, inTheWay).auth.UserId(), uid);
}

TEST_F(CloudTest, AnAccountOnADiskThatComesBackLaterIsNotReplaced) {
    // All runs share one folder, so whatever one of them saves is what the next one finds.
    const auto nextRun = [this] { return std::make_unique<CloudServices>(mia.network, mia.address, folder); };
    const std::string uid = SignIn(*nextRun());
    std::optional<AwayDisk> disk(std::in_place, folder, false);
    // Opened while the disk is away, which Save asks about later through Preferences::AreAway.
    Preferences::Open();
    const auto stranger = nextRun();
    // The file can't be seen, so the player gets another account for this run.
    EXPECT_NE(SignIn(*stranger), uid);
    disk.reset();
    // The folder is back and _isSaved is still false, so this is where the new account could
    // overwrite the old file. Save has to return before it writes.
    SignIn(*stranger);
    EXPECT_EQ(nextRun()->auth.UserId(), uid);
}

TEST_F(CloudTest, ATokenThatHasExpiredIsRenewedOnTheWay) {
    SignIn(mia);
    const json code = Await(AskCode(mia));
    // A day later the token from the sign-in is no longer valid, though the account is.
    WallClock::Pretend(WallClock::UtcNow() + kTicksPerDay);
    EXPECT_EQ(Await(AskCode(mia)), code);
    // The first call used the token that came with the account, so the one request belongs to the
    // second call.
    EXPECT_EQ(Asked("/auth/token"), 1);
}

TEST_F(CloudTest, ACallNamesWhyItFailed) {
    // A blank name is a mistake of the caller and no failure of the server, so it has its own
    // exception and nothing is sent.
    EXPECT_THROW(Await(mia.callable.CallAsync("   ", nullptr, {})), std::invalid_argument);
    EXPECT_THAT(mia.network.asked, IsEmpty());
    EXPECT_EQ(CodeOf(AskCode(mia)), "Unauthenticated");
    const std::string uid = SignIn(mia);
    // The name must not lead out of the functions' own path to another address of the server.
    EXPECT_EQ(CodeOf(mia.callable.CallAsync("../health", {{"uid", uid}}, {})), "NotFound");
    EXPECT_EQ(CodeOf(mia.callable.CallAsync("friends_getMyCode", {{"uid", "another"}}, {})), "PermissionDenied");
    mia.network.state = NetworkState::Off;
    EXPECT_EQ(CodeOf(AskCode(mia)), "Unavailable");

    Impostor impostor;
    CloudServices misled(impostor, mia.address, folder);
    // Valid JSON, but nested 100,000 deep. It has to end as Internal, like a page of HTML, and not
    // exhaust the stack of the parser.
    const std::string deep = R"({"result":)" + std::string(100'000, '[') + std::string(100'000, ']') + "}";
    // None of these bodies names a code, so it follows from the status, or for a 200 from whether
    // the body can be read. An empty object is a success without a result.
    for (const auto& [answer, code] : {std::pair{HttpAnswer{502, "Bad Gateway"}, "Unavailable"},
                                       {{404, "Not Found"}, "Unknown"},
                                       {{200, "<html>"}, "Internal"},
                                       {{200, deep}, "Internal"},
                                       {{200, "{}"}, "no failure"}}) {
        impostor.answer = answer;
        EXPECT_EQ(CodeOf(AskCode(misled)), code);
    }
    // The impostor still gives the last answer of the loop, "{}", and a missing result is null.
    EXPECT_TRUE(Await(AskCode(misled)).is_null());
    EXPECT_THAT(log.Lines(), IsEmpty());
}

TEST_F(CloudTest, ACallThatIsCancelledOnItsWayIsStillCarriedOut) {
    SignIn(mia);
    const CancelSource source;
    const Task<json> sent = AskCode(mia, source.Token());
    // The request is already on its way, so this ends the wait and can't take the request back.
    source.Cancel();
    EXPECT_THROW(Await(sent), Cancelled);
    EXPECT_THROW(Await(AskCode(mia, source.Token())), Cancelled);
    // The second call had a cancelled token from the start and was never sent; the one request is
    // that of the first.
    EXPECT_EQ(Asked("friends_getMyCode"), 1);
    EXPECT_EQ(log.Count("[FirebaseFunctionsCallable] Exception in 'friends_getMyCode'"), 1);
}

TEST_F(CloudTest, EverythingGivesUpInItsTime) {
    const std::string device(32, 'a');
    SignIn(mia);
    // With nothing to deliver, the server ends the poll itself with an empty answer, within 26 s.
    // The 35 s that the client waits below have to stay above that, or a quiet poll would look
    // like a failure.
    EXPECT_THAT(Await(NextPushesAsync(&mia.server, device, {}), 26), IsEmpty());

    // From here on nothing is answered or refused, so each operation ends by its own time limit.
    mia.network.state = NetworkState::Silent;
    EXPECT_NEAR(SecondsUntilItFails(mia.auth.EnsureSignedInAsync({})), 10, 0.1);
    EXPECT_NEAR(SecondsUntilItFails(AskCode(mia)), 10, 0.1);
    EXPECT_EQ(CodeOf(AskCode(mia)), "Unavailable");
    EXPECT_NEAR(SecondsUntilItFails(mia.storage.DownloadAsync("Drawings/a.json", {})), 10, 0.1);
    EXPECT_NEAR(SecondsUntilItFails(NextPushesAsync(&mia.server, device, {})), 35, 0.1);
    EXPECT_NEAR(SecondsUntilItFails(mia.storage.UploadAsync("player_battles/a.json", "{}")), 60, 0.1);

    // The time for getting a token is part of the call's.
    CloudServices nextRun(mia.network, mia.address, mia.folder);
    // This run has read the account but has no ID token yet, so the call must get one first.
    const Task<json> call = AskCode(nextRun);
    loop.StepFor(8);
    mia.network.state = NetworkState::On;
    loop.StepUntil([&] { return !nextRun.auth.IdToken().empty(); });
    mia.network.state = NetworkState::Silent;
    // Of the call's 10 s, 8 went by while it waited for the token, so 2 are left. With a fresh
    // limit for the second request it would be 10.
    EXPECT_NEAR(SecondsUntilItFails(call), 2, 0.2);
    // Longer than the 10 s limit, so that whatever is still waiting has failed before the log is
    // checked.
    loop.StepFor(11);
    EXPECT_THAT(log.Lines(), IsEmpty());
}

TEST_F(CloudTest, UploadsAreForModeratorsUntilTheyAreApproved) {
    const std::string name = "Big Whale/Big Whale_0/a.json";
    std::string largest = R"({"a":")";
    // Six characters are there and two more close the object, so 1,048,568 times "x" makes exactly
    // 1,048,576 bytes. The extra space in the next line is one too many.
    largest.append(CloudStorage::LargestObject - largest.size() - 2, 'x').append("\"}");
    EXPECT_THROW(Await(mia.storage.UploadAsync("player_drawings/" + name, largest + " ")), std::length_error);
    EXPECT_THAT(mia.network.asked, IsEmpty());
    Await(mia.storage.UploadAsync("player_drawings/" + name, largest));
    // A name that is taken is refused, so an upload can't replace an earlier one.
    EXPECT_THROW(Await(mia.storage.UploadAsync("player_drawings/" + name, "{}")), StorageError);

    TestPlayer tom(server);
    EXPECT_THROW(Await(tom.storage.DownloadAsync("player_drawings/" + name, {})), StorageError);
    const std::string key = Files::Read(server.options.data / "moderator.key");
    // Uses tom's connection, so the key is all that sets it apart from his own storage, which was
    // just refused.
    CloudStorage moderator(&tom.server, {.moderatorKey = key});
    EXPECT_THAT(Await(moderator.ListAsync("player_drawings/", "", {})).names, ElementsAre("player_drawings/" + name));

    EXPECT_THAT(Await(tom.storage.ListAsync("Drawings/Big Whale/", "", {})).names, IsEmpty());
    server.ApproveUploads();
    // Approval moves the object from "player_drawings/" to "Drawings/" and keeps the rest of its
    // name.
    EXPECT_THAT(Await(tom.storage.ListAsync("Drawings/Big Whale/", "", {})).names, ElementsAre("Drawings/" + name));
    // Compared inside EXPECT_TRUE, which doesn't print both texts of 1 MB when they differ.
    EXPECT_TRUE(Await(tom.storage.DownloadAsync("Drawings/" + name, {})).json == largest);
    // Reading never signs a player in; that is left to uploads and calls.
    EXPECT_FALSE(tom.auth.IsSignedIn());
}

TEST_F(CloudTest, WhenNoServerAnswersTheRecordingsThatShipDoUntilTheNextMatch) {
    const TemporaryFolder shipped;
    Files::WriteAtomically(shipped / "recordings/Drawings/Cat/a.json", "a");
    Files::WriteAtomically(shipped / "recordings/Drawings/Dog/b.json", "b");
    // Lies beside the recordings, where "../secret" would lead if a name were simply joined to the
    // folder.
    Files::WriteAtomically(shipped / "secret", "s");
    CloudStorage storage(&mia.server, {.recordings = shipped / "recordings"});
    const auto list = [&] { return Await(storage.ListAsync("Drawings/Cat/", "", {})).names; };
    // An empty list is an answer too, so the cat that ships doesn't take its place.
    EXPECT_THAT(list(), IsEmpty());
    EXPECT_THROW(Await(storage.DownloadAsync("Drawings/Cat/a.json", {})), StorageError) << "it has answered";

    mia.network.state = NetworkState::Silent;
    // The list waits out its 10 s, falls back on the folder and notes that the server is away.
    EXPECT_THAT(list(), ElementsAre("Drawings/Cat/a.json"));
    const double since = Time::RealNow();
    EXPECT_EQ(Await(storage.DownloadAsync("Drawings/Cat/a.json", {})).json, "a");
    // Refused because no shipped name starts with "../", before any file is read.
    EXPECT_THROW(Await(storage.DownloadAsync("../secret", {})), NetworkError);
    // Asking the server even once in these two downloads would have cost 10 s.
    EXPECT_LT(Time::RealNow() - since, 0.5) << "nobody waits twice";

    mia.network.state = NetworkState::On;
    // The server is back, but the list doesn't ask it before BeginMatch. The upload in the next
    // line does reach it.
    EXPECT_THAT(list(), Not(IsEmpty()));
    Await(storage.UploadAsync("player_drawings/Cat/c.json", "{}"));
    storage.BeginMatch();
    EXPECT_THAT(list(), IsEmpty());

    const std::string onServer = "Drawings/Cat/only on the server.json";
    Files::WriteAtomically(server.options.data / "objects" / onServer, "{}");
    EXPECT_THAT(list(), ElementsAre(onServer));
    mia.network.state = NetworkState::Off;
    // The server's recording doesn't ship, so one is drawn from the same folder, which has just
    // a.json. The Dog folder must not be drawn from.
    const CloudStorage::Recording substitute = Await(storage.DownloadAsync(onServer, {}));
    EXPECT_EQ(substitute.name + " " + substitute.json, "Drawings/Cat/a.json a") << "a report has to name the right one";
    mia.network.state = NetworkState::On;
    // A failed download doesn't mark the server as away; only a failed list does.
    EXPECT_THAT(list(), ElementsAre(onServer)) << "the next part's recording comes from it again";

    Impostor hotel;
    CloudServices guest(hotel, mia.address, folder);
    for (const HttpAnswer& page : {HttpAnswer{200, "<html>"}, {302, ""}, {404, "Not Found"}}) {
        hotel.answer = page;
        // Made anew for each answer: the first failed list marks the server as away, and the same
        // storage wouldn't ask for the next answer at all.
        CloudStorage behindIt(&guest.server, {.recordings = shipped / "recordings"});
        EXPECT_THAT(Await(behindIt.ListAsync("Drawings/Cat/", "", {})).names, ElementsAre("Drawings/Cat/a.json"));
    }
}

TEST_F(CloudTest, ALongListComesInPages) {
    const Path many = server.options.data / "objects/Drawings/Many";
    std::filesystem::create_directories(many);
    // Both ends are included, which makes 1001 files, one more than a page holds. All the numbers
    // have four digits, so sorting them as text keeps their order and 2000 comes last.
    for (int i = 1000; i <= 2000; ++i) std::ofstream(many / (std::to_string(i) + ".json")) << "{}";
    const CloudStorage::Page first = Await(mia.storage.ListAsync("Drawings/Many/", "", {}));
    const CloudStorage::Page last = Await(mia.storage.ListAsync("Drawings/Many/", first.nextPageToken, {}));
    EXPECT_EQ(first.names.size(), 1000u);
    EXPECT_THAT(last.names, ElementsAre("Drawings/Many/2000.json"));
    // The empty token is how a caller knows that it can stop asking.
    EXPECT_EQ(last.nextPageToken, "");
}

TEST_F(CloudTest, AChannelLastsThroughQuietAndShortGapsButNotThroughSilence) {
    auto channel =
        std::make_unique<Channel>(mia.network, Await(mia.server.ChannelUrlAsync("/v1/rooms/eu?version=1", {})));
    std::vector<std::string> heard;
    std::optional<ChannelEnd> end;
    channel->Received.Subscribe(this, [&](const std::string& frame) { heard.push_back(json::parse(frame)["type"]); });
    channel->Ended.Subscribe(this, [&](const ChannelEnd& how) {
        end = how;
        // The channel is destroyed from inside its own event, so it must not touch itself after
        // the handlers have run.
        channel.reset();
    });
    channel->Send(R"({"type": "ping", "id": 1})");
    // Half a minute without a message from either side isn't silence, as the line itself still
    // works.
    loop.StepFor(30);
    mia.network.state = NetworkState::Silent;
    channel->Send(R"({"type": "lobby"})");
    loop.StepFor(4);
    // The lobby request or its answer is held up, so there are just the greeting and the answer to
    // the ping.
    EXPECT_THAT(heard, ElementsAre("welcome", "pong"));
    mia.network.state = NetworkState::On;
    // The gap lasted 4 s, and the answer still arrives on the same channel without sending again.
    loop.StepUntil([&] { return heard.size() == 3; });

    mia.network.state = NetworkState::Silent;
    loop.StepFor(9.8);
    EXPECT_FALSE(end);
    // 9.8 s and 0.4 s make 10.2 s, so the limit for silence is pinned to about 10 s.
    loop.StepFor(0.4);
    // An assertion that stops the test, since the next line reads through the optional.
    ASSERT_TRUE(end);
    EXPECT_EQ(end->cause, ChannelEnd::Cause::Silent);
}

TEST_F(CloudTest, WithoutAnAccountThePlayerKeepsALocalId) {
    mia.network.state = NetworkState::Off;
    // Blank text is no ID, so it has to be replaced and not kept.
    Preferences::SetText(RealtimePlayerIdentityService::LocalFallbackKey, "  ");
    RealtimePlayerIdentityService identity(&mia.auth);
    Await(identity.InitializeAsync({}));
    const std::string local = identity.PlayerId();
    EXPECT_THAT(local, MatchesRegex("local:[0-9a-f]{32}"));

    mia.network.state = NetworkState::On;
    // The same service switches to the account as soon as it can sign in.
    Await(identity.InitializeAsync({}));
    EXPECT_EQ(identity.PlayerId(), "uid:" + mia.auth.UserId());
    // With an account at hand the ID is there at once, without initializing.
    EXPECT_EQ(RealtimePlayerIdentityService(&mia.auth).PlayerId(), identity.PlayerId());
    Preferences::Open();
    // Read again from the stored preferences: the local ID has survived the time with an account,
    // and serves where there is no sign-in.
    EXPECT_EQ(RealtimePlayerIdentityService(nullptr).PlayerId(), local);
}

}  // namespace
}  // namespace quenrel
