// What the server keeps: databases of other releases, a damaged one, whose an upload is, and how much disk all takes.
#include <gmock/gmock.h>
#include <linux/capability.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <fstream>

#include "Engine/Base/Log.h"
#include "Engine/Testing/FullDisk.h"
#include "Server/Testing/FirstRelease.h"
#include "Server/Testing/TestPostgres.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

const std::string kUploads = "/v0/b/quenrel/o?name=", kObject = "/v0/b/quenrel/o/";

// --- on both databases -----------------------------------------------------------------------------------------------

class Tables : public testing::TestWithParam<bool>, public TestServer {
protected:
    Tables() : TestServer(GetParam() ? TestPostgres::Emptied().Url() : "") {}

    // In place of the database that is there.
    void PutFirstRelease() {
        api.reset();
        if (GetParam()) TestPostgres::Emptied();
        std::filesystem::remove(options.data / "players.db");
        const auto database = Database();
        for (const Sql statement : kFirstRelease) database->Run(statement);
    }
};

INSTANTIATE_TEST_SUITE_P(Sqlite, Tables, testing::Values(false));
INSTANTIATE_TEST_SUITE_P(PostgresTogether, Tables, testing::Values(true));

TEST_P(Tables, ADatabaseOfTheFirstReleaseKeepsItsPlayersWhenSeveralServersOpenItAtOnce) {
    PutFirstRelease();
    std::vector<std::jthread> starts;
    for (int i = 0; i < 4; ++i) {
        starts.emplace_back([this] {
            for (int again = 0; again < 5; ++again) EXPECT_NO_THROW(Api{options});
        });
    }
    starts.clear();
    Restart();
    const json renewed = Post("/v1/auth/token", json{{"refreshToken", kFirstRefreshToken}}.dump()).Json();
    const Account fox{renewed.at("uid"), renewed.at("idToken")};
    EXPECT_EQ(fox.uid, kFirstUid);
    EXPECT_EQ(Sees(fox, {kSecondUid, ""}), "friends");
    EXPECT_EQ(Post(kUploads + "player_battles/a.json", "{}", fox.idToken).Outcome(), "ok");
}

TEST_P(Tables, ADatabaseOfANewerReleaseIsRefusedInOneLineAndStaysAsItIs) {
    const Account anna = SignUp();
    api.reset();
    Database()->Run("UPDATE steps SET taken = taken + 1");
    EXPECT_THAT([&] { Restart(); },
                ThrowsMessage<std::runtime_error>(testing::AllOf(HasSubstr("older"), testing::Not(HasSubstr("\n")))));
    Database()->Run("UPDATE steps SET taken = taken - 1");
    Restart();
    EXPECT_EQ(Call(anna, "friends_getMyCode").Outcome(), "ok");
}

TEST_P(Tables, APlayerIsDeletedWithAllUploadsWhileTheServerRuns) {
    const Account anna = SignUp(), ben = SignUp(), cleo = SignUp();
    Befriend(anna, ben);
    Do(cleo, "block", anna);
    Invite(anna, ben);
    const Path objects = options.data / "objects";
    for (const auto& [name, uploader] : {std::pair("player_drawings/Bär/a.json", &anna),
                                         {"player_drawings/Bär/b.json", &anna},
                                         {"player_battles/Archer/c.json", &anna},
                                         {"player_battles/Archer/d.json", &ben}}) {
        ASSERT_EQ(Post(kUploads + name, "{}", uploader->idToken).Outcome(), "ok");
    }
    std::filesystem::create_directories(objects / "Drawings/Bär");
    std::filesystem::rename(objects / "player_drawings/Bär/b.json", objects / "Drawings/Bär/b.json");
    EXPECT_EQ(Post(kUploads + "player_drawings/Bär/b.json", "{}", cleo.idToken).Outcome(), "409 already-exists");

    const std::string code = Call(anna, "friends_getMyCode").Result().at("code");
    EXPECT_EQ(Api(options).DeletePlayer(" jq" + code.substr(2)), 3);
    EXPECT_THAT([&] { Api(options).DeletePlayer(code); }, ThrowsMessage<std::runtime_error>(HasSubstr(code)));
    EXPECT_FALSE(Files::Exists(objects / "Drawings/Bär/b.json"));
    EXPECT_FALSE(Files::Exists(objects / "player_battles/Archer/c.json"));
    EXPECT_TRUE(Files::Exists(objects / "player_battles/Archer/d.json"));
    EXPECT_EQ(Call(anna, "friends_getMyCode").Outcome(), "401 unauthenticated");
    EXPECT_EQ(Post("/v1/auth/token", json{{"refreshToken", anna.refreshToken}}.dump()).status, 401);
    EXPECT_EQ(Sees(ben, anna) + Sees(cleo, anna), "");
    EXPECT_EQ(Invitations(ben), json::array());
    EXPECT_EQ(Database()->Number("SELECT COUNT(*) FROM links"), 0);
}

// --- files -----------------------------------------------------------------------------------------------------------

class Disk : public testing::Test, public TestServer {
protected:
    // Takes no room on the real one.
    void Put(const std::string& name, uintmax_t bytes) {
        std::filesystem::create_directories((options.data / name).parent_path());
        std::ofstream{options.data / name};
        std::filesystem::resize_file(options.data / name, bytes);
    }
    bool Has(const std::string& name) const { return Files::Exists(options.data / name); }
    std::string Upload(const std::string& name, const std::string& address = "") {
        return Send({.method = "POST",
                     .target = kUploads + name,
                     .authorization = "Bearer " + anna.idToken,
                     .body = "{}",
                     .address = address})
            .Outcome();
    }
    std::string Tell(const std::string& event, const std::string& address = "") {
        const json events = {{"events", {{{"name", event}, {"params", json::object()}, {"time", 1}}}}};
        return Send({.method = "POST",
                     .target = "/v1/events",
                     .authorization = "Bearer " + anna.idToken,
                     .body = events.dump(),
                     .address = address})
            .Outcome();
    }

    Account anna = SignUp();
};

TEST_F(Disk, UploadsThatWaitHaveABoundUntilAModeratorMakesRoom) {
    Put("objects/player_drawings/Cat/a.json", 2ull << 30);
    Restart();
    EXPECT_EQ(Upload("player_battles/b.json"), "429 resource-exhausted");
    std::filesystem::remove_all(options.data / "objects/player_drawings");
    Pass(10 * kMinute);
    EXPECT_EQ(Upload("player_battles/b.json"), "ok");
}

TEST_F(Disk, OneAddressCannotTakeTheRoomOfTheOthers) {
    options.limits = true;
    Restart();
    std::string deep = "player_battles/";
    while (deep.size() < 180) deep += "a/";
    int uploads = 0;
    const auto fill = [&] {
        while (uploads < 10'000) {
            if (uploads % 50 == 0) anna = SignUp(), Pass(5 * kMinute);
            if (Upload(deep + std::to_string(uploads) + ".json", "1.2.3.4") != "ok") return;
            ++uploads;
        }
    };
    fill();
    EXPECT_LT(uploads, 10'000);
    EXPECT_EQ(Upload("player_battles/b.json", "1.2.3.5"), "ok");
}

TEST_F(Disk, TheOldestEventsMakeRoomAndReportsHaveTheirOwn) {
    Put("events/reports-2026-01-01.jsonl", 100 << 20);
    Put("events/2026-01-02.jsonl", 800 << 20);
    Put("events/2026-01-03.jsonl", 800 << 20);
    EXPECT_EQ(Tell("drawing_started") + Tell("drawing_report"), "okok");
    EXPECT_FALSE(Has("events/2026-01-02.jsonl"));
    EXPECT_TRUE(Has("events/2026-01-03.jsonl"));
    EXPECT_TRUE(Has("events/reports-2026-01-01.jsonl"));
    EXPECT_THAT(Files::Read(options.data / "events/reports-2027-01-15.jsonl"), HasSubstr(anna.uid));

    options.limits = true;
    Restart();
    for (int i = 0; i < 200; ++i) Tell("drawing_report", "1.2.3.4");
    const std::string reports = Files::Read(options.data / "events/reports-2027-01-15.jsonl");
    EXPECT_EQ(std::ranges::count(reports, '\n'), 101);
}

TEST_F(Disk, WhileLittleIsFreeAccountsAndFriendsGoOn) {
    const LogCapture log;
    options.freeDisk = UINT64_MAX;
    Restart();
    EXPECT_EQ(Upload("player_battles/b.json"), "503 unavailable");
    EXPECT_EQ(Tell("drawing_report"), "503 unavailable");
    const Account ben = SignUp();
    Befriend(anna, ben);
    EXPECT_EQ(Sees(anna, ben), "friends");
}

TEST_F(Disk, WhatAKillLeftHalfWrittenIsClearedAfterAnHour) {
    for (const char* name : {"objects/player_battles/a/.new-old", "objects/player_battles/a/.new-fresh"}) Put(name, 7);
    std::filesystem::last_write_time(options.data / "objects/player_battles/a/.new-old",
                                     std::filesystem::file_time_type::clock::now() - std::chrono::minutes(61));
    Restart();
    Pass(0);
    EXPECT_FALSE(Has("objects/player_battles/a/.new-old"));
    EXPECT_TRUE(Has("objects/player_battles/a/.new-fresh"));
}

TEST_F(Disk, ADamagedPageIsFoundAtTheStart) {
    for (int i = 0; i < 50; ++i) SignUp();
    EXPECT_EQ(Get("/v1/health").Outcome(), "ok");
    api.reset();
    const Path file = options.data / "players.db";
    std::fstream(file, std::ios::in | std::ios::out).seekp(-2048, std::ios::end) << std::string(2048, '\xAA');
    const LogCapture log;
    Restart();
    EXPECT_EQ(Get("/v1/health").Outcome(), "503 unavailable");
    EXPECT_GE(log.Count("players.db is damaged"), 1);

    api.reset();
    std::filesystem::resize_file(file, 20'000);
    EXPECT_THAT([&] { Restart(); }, ThrowsMessage<DatabaseError>(HasSubstr("players.db is damaged")));
}

TEST_F(Disk, WhatKeepsPlayersFromBeingWrittenIsSaidInTheSystemsWords) {
    api.reset();
    const FullDisk full(1000);
    EXPECT_THAT([&] { Database(); }, ThrowsMessage<DatabaseError>(HasSubstr("players.db: File too large")));
}

TEST_F(Disk, AFileOfPlayersThatCanOnlyBeReadIsRefusedAtTheStart) {
    api.reset();
    std::filesystem::permissions(options.data / "players.db", std::filesystem::perms::owner_read);
    std::jthread([&] {
        __user_cap_header_struct thisThread{_LINUX_CAPABILITY_VERSION_3, 0};
        const __user_cap_data_struct none[2]{};
        syscall(SYS_capset, &thisThread, none);  // or root could write it all the same
        EXPECT_THAT([&] { Database(); }, ThrowsMessage<DatabaseError>(HasSubstr("Can't write")));
    });
}

}  // namespace
}  // namespace quenrel::server
