// Objects, events, the page for links, bounds and limits.
#include <gmock/gmock.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Testing/FullDisk.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

const std::string kObjects = "/v0/b/quenrel/o";

// A server with one player, anna, and the moderator's key, which is read from the data folder.
// Changes to options take effect with Restart.
class Serving : public testing::Test, public TestServer {
protected:
    // Leaves percent signs alone, so that tests can put escapes of their own into a name: "a
    // b/c%00" becomes "a%20b%2Fc%00".
    static std::string Escaped(const std::string& name) { return ReplaceAll(ReplaceAll(name, "/", "%2F"), " ", "%20"); }
    Answer Upload(const std::string& name, const std::string& content = "{}") {
        return Post(kObjects + "?name=" + Escaped(name), content, anna.idToken);
    }
    Answer Read(const std::string& name, const std::string& bearer = "") {
        return Get(kObjects + "/" + Escaped(name) + "?alt=media", bearer);
    }
    // All pages.
    std::vector<std::string> List(const std::string& prefix, const std::string& bearer = "") {
        std::vector<std::string> names;
        std::string token;
        // The first request has an empty token, and a page without nextPageToken is the last. A
        // refusal has no items and looks like an empty list here, so tests that expect one check
        // the status themselves.
        do {
            const json page =
                Get(kObjects + "?prefix=" + Escaped(prefix) + "&pageToken=" + Escaped(token), bearer).Json();
            for (const json& item : page.value("items", json::array())) names.push_back(item.at("name"));
            token = page.value("nextPageToken", "");
        } while (!token.empty());
        return names;
    }
    // Writes to the disk directly, past the server's checks of name, sender and content.
    void Put(const Path& root, const std::string& name, const std::string& content = "{}") {
        Files::WriteAtomically(root / name, content, Survives::Kill);
    }

    Account anna = SignUp();
    Path objects = options.data / "objects";
    std::string key = Files::Read(options.data / "moderator.key");
};

TEST_F(Serving, AnUploadIsForModeratorsUntilItIsMoved) {
    const std::string name = "player_drawings/Bär's Ship/a.json", content = R"({ "width": 1.0 })";
    EXPECT_EQ(Upload(name, content).Json(), (json{{"name", name}}));
    EXPECT_EQ(Upload(name).Outcome(), "409 already-exists");
    // a.json would have to be a file and a folder at once.
    EXPECT_EQ(Upload(name + "/b.json").Outcome(), "409 already-exists");
    // The two refused uploads left no row behind.
    EXPECT_EQ(Database()->Number("SELECT COUNT(*) FROM uploads"), 1);
    Restart();
    // Nobody, a player who is the uploader herself, and a key that is right but for one character
    // too many.
    for (const std::string& bearer : {std::string(), anna.idToken, key + "0"}) {
        EXPECT_EQ(Read(name, bearer).Outcome(), "403 permission-denied");
        // The same answer for a name that doesn't exist, so it tells nobody which uploads there
        // are.
        EXPECT_EQ(Read("player_battles/none.json", bearer).status, 403);
        EXPECT_EQ(Get(kObjects + "?prefix=player_drawings%2F", bearer).status, 403);
        // Prefixes that merely reach into the closed folder are no error, but what lies there is
        // left out.
        for (const char* wider : {"", "player_", "player_drawings", "Drawings/../"})
            EXPECT_THAT(List(wider, bearer), IsEmpty());
    }
    EXPECT_THAT(List("", key), ElementsAre(name));
    EXPECT_EQ(Read(name, key).body, content);

    // Moving the folder on disk is all it takes to publish: the running server serves it without a
    // key from then on.
    std::filesystem::rename(objects / "player_drawings", objects / "Drawings");
    // The prefix ends in the middle of a folder's name, so it is compared as text and not folder
    // by folder.
    EXPECT_THAT(List("Drawings/Bär's "), ElementsAre("Drawings/Bär's Ship/a.json"));
    EXPECT_EQ(Read("Drawings/Bär's Ship/a.json").body, content);
    EXPECT_EQ(Get(kObjects + "?prefix=Drawings%2FCat&alt=json").body, "{}");
}

TEST_F(Serving, NamesAndUploadsAreChecked) {
    // "ä" has two bytes: 16 + 117 * 2 = 250, and ".json" makes 255. With another ".json" the name
    // has 260 bytes and is refused below.
    std::string longest = "player_battles/x";  // of 255 bytes in the end
    while (longest.size() < 250) longest += "ä";
    longest += ".json";
    // Among them are a zero byte, a line break, the control character U+009B, the line separator
    // U+2028, half of a two-byte character, and dots in an overlong form that UTF-8 forbids.
    for (const std::string& name : std::vector<std::string>{
             "", "/player_battles/a.json", "player_battles/../../players.json", "player_battles/.a.json",
             "player_battles//a.json", "player_battles/a.txt", "player_battles/a%00.json", "player_battles/a%0A.json",
             "player_battles/%C2%9B.json", "player_battles/%E2%80%A8.json", "player_battles/%C3.json",
             "player_battles/%C0%AE%C0%AE/a.json", "player_battles\\a.json", longest + ".json"}) {
        EXPECT_EQ(Upload(name).status, 400) << name;
        // With the key, so that the 400 comes from the name and not from missing rights.
        EXPECT_EQ(Read(name, key).status, 400) << name;
    }
    // These names are well formed, but lie outside the folders for uploads. The last shows that
    // player_battles must match as a whole folder and not as a beginning.
    for (const char* name : {"Drawings/a.json", "a.json", "player_battles2/a.json"})
        EXPECT_EQ(Upload(name).status, 403);
    // The file exists and the key is right, yet the folder isn't one that is served.
    Put(objects, "notes/a.json");
    EXPECT_EQ(Read("notes/a.json", key).status, 403);
    EXPECT_EQ(Read("Drawings/a.json").status, 404);

    // The last has its length given, or the string would end at the zero byte and be a valid "{}".
    for (const std::string& content : {std::string(), std::string("[]"), std::string("{"), std::string("{}\0x", 4)}) {
        EXPECT_EQ(Upload(longest, content).status, 400) << content;
    }
    // Two braces and 1,048,574 spaces are 1,048,576 bytes, exactly 1 MiB. One space more is too
    // much.
    const std::string largest = "{" + std::string(1'048'574, ' ') + "}";
    EXPECT_EQ(Upload(longest, largest + " ").Outcome(), "413 invalid-argument");
    EXPECT_EQ(Post(kObjects + "?name=" + Escaped(longest), "{}").status, 401);
    // Succeeds under the name that was refused above, so those attempts stored nothing; otherwise
    // this would be a 409.
    EXPECT_EQ(Upload(longest, largest).Outcome(), "ok");
    EXPECT_EQ(Upload("player_battles/%252E%252E%252Fa.json").Outcome(), "ok") << "unescaped once, it leads nowhere";
    EXPECT_TRUE(Files::Exists(objects / "player_battles/%2E%2E%2Fa.json"));
}

TEST_F(Serving, ShippedAndOwnObjectsAreListedAsOneByNameInPages) {
    // In bytes "-" < "." < "/" < "0", so Ä-1/x.json comes first, then Ä.json, the files in Ä/ and
    // Ä0.json. Walking folder by folder would put the files in Ä/ before the others.
    std::vector<std::string> names = {"Drawings/Ä.json", "Drawings/Ä-1/x.json", "Drawings/Ä0.json",
                                      "dadi_zaze_battles/b.json"};
    for (int i = 0; i < 1100; ++i) names.push_back("Drawings/Ä/" + std::to_string(i) + ".json");
    // Even places ship and odd ones are the server's own, so neighbours in the list come from
    // different folders.
    for (size_t i = 0; i < names.size(); ++i) Put(i % 2 ? objects : options.shippedObjects, names[i]);
    // The first name now exists in both folders: it must be listed once, and the server's own
    // content must win.
    Put(objects, names[0], R"({"own":1})");
    // A hidden folder, an unfinished file, a folder that is named like a drawing, and a folder
    // that isn't served.
    for (const char* stray :
         {"Drawings/.hidden/a.json", "Drawings/a.json.tmp", "Drawings/folder.json/x", "notes/a.json"}) {
        Put(objects, stray);
    }
    std::ranges::sort(names);
    EXPECT_EQ(List(""), names);
    // There are 1104 names, so List above needed a second page for the last 104.
    EXPECT_EQ(Get(kObjects).Json().at("items").size(), 1000u);
    EXPECT_EQ(Read("Drawings/Ä.json").body, R"({"own":1})");
    EXPECT_EQ(Read("Drawings/Ä0.json").Outcome(), "ok");
    EXPECT_EQ(Upload("player_drawings/Ä0.json").Outcome(), "409 already-exists") << "it would hide the one that ships";
    EXPECT_EQ(Read("Drawings/folder.json").status, 404);
}

TEST_F(Serving, EventsAreLinesWithTheirTrueSender) {
    // The uid in the event is a false claim, which the stored line must replace with the sender's.
    // The time falls on the day in the file's name.
    const json undo = {{"name", "undo_click"}, {"params", {{"why", "a\nb"}}}, {"time", 1'800'000'000}, {"uid", "x"}};
    const auto send = [&](const json& second) {
        return Post("/v1/events", json{{"events", json::array({undo, second})}}.dump(2), anna.idToken).status;
    };
    const Path file = options.data / "events/2027-01-15.jsonl";
    // A line without its end, as a killed server leaves it. The next write has to begin a new
    // line, or its first event would be lost with this one.
    Put(file.parent_path(), file.filename(), R"({"cut by a ki)");
    // One bad event refuses the whole batch: the good one before it isn't in the file either.
    EXPECT_EQ(send({{"name", "no time"}, {"params", json::object()}}), 400);
    EXPECT_EQ(send(undo), 200);
    EXPECT_EQ(Post("/v1/events", R"({"events":[]})").status, 401);

    const std::string line =
        R"({"uid":")" + anna.uid + R"(","name":"undo_click","params":{"why":"a\nb"},"time":1800000000})" + "\n";
    // Two lines, because send(undo) puts the same event in twice. The break in "a\nb" stays
    // escaped, so an event keeps to one line.
    EXPECT_EQ(Files::Read(file), "{\"cut by a ki\n" + line + line);
}

TEST_F(Serving, NoTokenIsStoredAndNoFileIsForOthers) {
    const std::string device(32, 'c');
    // These three calls leave a device token in the database, an object and a file of events, so
    // that the search below has something to look through.
    Call(anna, "friends_registerPushToken", {{"token", device}});
    Upload("player_battles/Archer/a.json");
    Post("/v1/events", R"({"events":[]})", anna.idToken);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "")) {
        // 077 masks the rights of group and others: 0600 leaves 0, while 0640 would leave 040.
        EXPECT_EQ(static_cast<int>(entry.status().permissions()) & 077, 0) << entry.path();
        if (entry.is_directory()) continue;
        // Searches the raw bytes of the files, the database included, so a token would show up in
        // whichever table it lay.
        for (const std::string& token : {anna.idToken, anna.refreshToken, device}) {
            EXPECT_EQ(Files::Read(entry.path()).find(token), std::string::npos) << entry.path();
        }
    }
}

TEST_F(Serving, TheJoinPageOpensTheGameAndShowsTheCodeButNeverMarkup) {
    const Answer room = Get("/join?invite=eu%7CDen&pwd=a%26b&did=Ship");
    EXPECT_THAT(room.contentType, HasSubstr("text/html"));
    // The link keeps the escapes of the values, and the & between parameters is written as HTML
    // wants it. The visible text is unescaped first: a%26b is shown as a&b.
    EXPECT_THAT(room.body, HasSubstr(R"(href="quenrel://join?invite=eu%7CDen&amp;pwd=a%26b&amp;did=Ship")"));
    EXPECT_THAT(room.body, testing::AllOf(HasSubstr(">eu|Den<"), HasSubstr(">a&#38;b<")));
    // Japanese comes first but there is no page in it, so the next language counts, and de-AT is
    // served as German. Without pwd there is no line for a password.
    const Answer german =
        Send({.method = "GET", .target = "/join/?friendCode=JQ-C5KB27", .languages = "ja, de-AT;q=0.9"});
    EXPECT_THAT(german.body, testing::AllOf(HasSubstr(">JQ-C5KB27<"), HasSubstr("öffnen"), Not(HasSubstr("Passwort"))));

    // Markup arrives escaped, raw in the values, and raw in place of a parameter's name. The lone
    // byte ff is not UTF-8, and the page must be valid all the same.
    for (const char* query : {"friendCode=%3Cimg%20src=x%3E", "invite=\"><img>&pwd=</code><img>\xff", "\"><img"}) {
        const std::string page = Get(std::string("/join?") + query).body;
        EXPECT_THAT(page, Not(HasSubstr("<img")));
        EXPECT_TRUE(IsValidUtf8(page));
    }
}

TEST_F(Serving, RegionsAndRefusalsHaveTheirForm) {
    options.regions = {{"eu", ""}, {"us", "wss://us.example.org/v1/rooms/us"}};
    Restart();
    EXPECT_EQ(Get("/v1/regions").Json(), json::parse(R"({"regions": [{"code": "eu", "url": "/v1/rooms/eu"},
                                                        {"code": "us", "url": "wss://us.example.org/v1/rooms/us"}]})"));
    EXPECT_EQ(Get("/v1/health").Json(), (json{{"ok", true}}));
    // The address exists for POST, but a GET finds nothing there.
    EXPECT_THAT(Get("/v1/auth/anonymous").Json().at("error").at("message").get<std::string>(), HasSubstr("not-found"));

    const auto signUp = [&](const std::string& value) {
        return Post("/v1/auth/anonymous", R"({"a":)" + value + "}").status;
    };
    // The object around the value counts as a level: with 31 arrays it is 32 deep, which is the
    // most allowed, and with 32 arrays it is 33. Brackets inside a string don't count, not even
    // after an escaped quote.
    EXPECT_EQ(signUp(std::string(31, '[') + R"("\"[[")" + std::string(31, ']')), 200);
    EXPECT_EQ(signUp(std::string(32, '[') + std::string(32, ']')), 400);
    // The wrapping takes 6 bytes and the zero one: 6 + 1 + 65,529 = 65,536, or 64 KiB. One space
    // more is refused.
    EXPECT_EQ(signUp("0" + std::string(65'529, ' ')), 200);
    EXPECT_EQ(signUp("0" + std::string(65'530, ' ')), 413);
}

TEST_F(Serving, LimitsAdmitAClassAndStopAScriptForAWhile) {
    const Account ben = SignUp(), cleo = SignUp();
    // An invitation needs a friend to receive it, and both senders below invite ben.
    Befriend(anna, ben);
    Befriend(cleo, ben);
    options.limits = true;
    // Limits are switched on after the sign-ups and friendships, so these use up nothing.
    Restart();
    int uploads = 0;
    // One call for each limit that counts by player. Most of them may fail: an answer other than
    // 429 means that the limit let it through.
    const std::function<Answer(const Account&)> tries[] = {
        [&](auto& who) { return Post("/v1/auth/token", json{{"refreshToken", who.refreshToken}}.dump()); },
        [&](auto& who) { return Call(who, "friends_resolveCode", {{"code", "JQ-JQ0000"}}); },
        [&](auto& who) { return Call(who, "friends_sendRequest", {{"otherUid", "nobody"}}); },
        [&](auto& who) { return Call(who, "friends_block", {{"otherUid", "nobody"}}); },
        [&](auto& who) { return Call(who, "friends_sendGameInvite", InvitationTo(ben)); },
        [&](auto& who) { return Post("/v1/events", R"({"events":[]})", who.idToken); },
        [&](auto& who) {
            // A new name each time, as a used one would be refused for being taken.
            return Post(kObjects + "?name=player_battles/" + std::to_string(++uploads) + ".json", "{}", who.idToken);
        },
    };
    for (const auto& attempt : tries) {
        int admitted = 0;
        while (admitted < 1000 && attempt(anna).status != 429) ++admitted;
        EXPECT_TRUE(admitted >= 30 && admitted < 1000) << &attempt - tries << ": " << admitted;
        // Another player isn't held up by what anna has used.
        EXPECT_NE(attempt(cleo).status, 429);
    }
    // As long as the longest window among these limits, and short enough for the id tokens to be
    // still good.
    Pass(10 * kMinute);
    for (const auto& attempt : tries) EXPECT_NE(attempt(anna).status, 429);
}

TEST_F(Serving, AnAddressGetsAThousandAccountsADayAndAllAtOnceIfNeedBe) {
    options.limits = true;
    Restart();
    const auto signUp = [&](const std::string& address) {
        return Send({.method = "POST", .target = "/v1/auth/anonymous", .body = "{}", .address = address}).status;
    };
    {
        const LogCapture log;
        const FullDisk full(1000);
        // Failed sign-ups must cost nothing. If they were counted, these thousand would use up the
        // school's day and the first real one below would get a 429.
        for (int i = 0; i < 1000; ++i) ASSERT_EQ(signUp("school"), 503) << "games ask again and again, and get none";
    }
    // After 23 hours the thousand still count. The loop's own step adds the last hour, so the
    // second round starts with the whole amount again, which shows that the window really opens.
    for (int day = 0; day < 2; ++day, Pass(kHour)) {
        for (int i = 0; i < 1000; ++i) ASSERT_EQ(signUp("school"), 200);
        Pass(23 * kHour);
        EXPECT_EQ(signUp("school"), 429);
        EXPECT_EQ(signUp("neighbour"), 200);
    }
}

TEST_F(Serving, StrangersCannotSwellAFriendsList) {
    const Account first = SignUp(), blocked = SignUp();
    // The block is older than the flood, and must stay visible through it.
    Do(anna, "block", blocked);
    Do(first, "sendRequest", anna);
    Pass(kSecond);
    for (int i = 0; i < 500; ++i) Do(SignUp(), "sendRequest", anna);
    EXPECT_EQ(Snapshot(anna).at("incoming").size(), 500);
    // Of 501 requests the list shows 500, and the oldest is the one missing. Sees gives nothing
    // for first, so the sum is just "blocked".
    EXPECT_EQ(Sees(anna, blocked) + Sees(anna, first), "blocked");

    Pass(kSecond);
    const Account last = SignUp();
    Do(last, "sendRequest", anna);
    // A newcomer takes a place in the full list, so newer requests push out older ones.
    EXPECT_EQ(Sees(anna, last), "incoming");
    // The request from first is out of sight but still there, and can be accepted.
    for (const Account& answered : {last, first}) EXPECT_EQ(Do(anna, "acceptIncoming", answered), "ok");
    // 502 requests came in and two are answered, so the list is full again with one that was
    // hidden.
    EXPECT_EQ(Snapshot(anna).at("incoming").size(), 500);
}

TEST_F(Serving, PollsThatWereGivenUpMakeRoomForOthers) {
    const std::string device(32, 'a');
    const auto patient = Poll(device);
    // The flag says that the connection is gone already. The device is the same as that of the
    // patient poll, which must not be dropped with these.
    const Request givenUp{.method = "GET",
                          .target = "/v1/push/next",
                          .deviceToken = device,
                          .hungUp = std::make_shared<std::atomic<bool>>(true)};
    // Goes up with each poll and down with its reply, so it is the number of replies the server
    // still holds.
    int waiting = 0;
    for (int i = 1; i <= 30'000; ++i) {
        ++waiting;
        api->Handle(givenUp, now, [&](const Response&) { --waiting; });
        if (i % 1000 == 0) Pass(100);
    }
    // Of 30,000 abandoned polls at least 20,000 have been answered, while the one whose caller is
    // still there goes on waiting.
    EXPECT_LE(waiting, 10'000);
    EXPECT_FALSE(*patient);
}

TEST_F(Serving, AFolderThatCannotBeUsedIsNamed) {
    const auto restart = [&] { Restart(); };
    Put(options.data, "moderator.key", "\n");  // or everybody would have the key
    EXPECT_THAT(restart, testing::ThrowsMessage<std::runtime_error>(HasSubstr("moderator.key")));
    // The blank key is still in place, so the message also shows that the database is opened
    // before the key is read.
    Put(options.data, "players.db", std::string(5000, 'x'));
    EXPECT_THAT(restart, testing::ThrowsMessage<std::runtime_error>(HasSubstr("players.db")));
    // A path that leads through a file, so the folder can't be made. This fails before the
    // database is tried.
    options.data /= "players.db/below";
    EXPECT_THAT(restart, testing::ThrowsMessage<std::runtime_error>(HasSubstr("below")));
}

}  // namespace
}  // namespace quenrel::server
