// For tests and benchmarks: the server's library in a folder of its own, with a clock that moves when it is told to.
#pragma once

#include <nlohmann/json.hpp>

#include "Engine/Data/TemporaryFolder.h"
#include "Server/Api/Api.h"
#include "Server/Common/RateLimit.h"
#include "Server/Storage/Database.h"

namespace quenrel::server {

using nlohmann::json;

struct Account {
    std::string uid, idToken, refreshToken = "";
};

struct Answer : Response {
    json Json() const { return json::parse(body); }
    json Result() const { return Json().at("result"); }
    // "ok", or "404 not-found".
    std::string Outcome() const {
        return status == 200 ? "ok" : std::to_string(status) + " " + Json().at("error").at("code").get<std::string>();
    }
};

class TestServer {
public:
    explicit TestServer(std::string database = "", bool limits = false)
        : options{.data = folder / "data",
                  .shippedObjects = folder / "shipped",
                  .database = database,
                  .limits = limits},
          api(std::in_place, options) {}

    void Restart() { api.emplace(options); }
    // As another program would use it.
    std::unique_ptr<IDatabase> Database() const {
        return options.database.empty() ? OpenSqlite(options.data / "players.db") : OpenPostgres(options.database);
    }
    void Pass(UnixMillis time) { api->Tick(now += time); }

    // Empty until the reply comes.
    std::shared_ptr<std::optional<Answer>> Begin(const Request& request) {
        auto answer = std::make_shared<std::optional<Answer>>();
        api->Handle(request, now, [answer](Response response) {
            if (*answer) std::abort();  // a second reply
            *answer = Answer{std::move(response)};
        });
        return answer;
    }
    auto Poll(const std::string& device) {
        return Begin({.method = "GET", .target = "/v1/push/next", .deviceToken = device});
    }

    Answer Send(const Request& request) { return Begin(request)->value(); }
    Answer Get(const std::string& target, const std::string& bearer = "") {
        return Send({.method = "GET", .target = target, .authorization = "Bearer " + bearer});
    }
    Answer Post(const std::string& target, const std::string& body, const std::string& bearer = "") {
        return Send({.method = "POST", .target = target, .authorization = "Bearer " + bearer, .body = body});
    }

    Account SignUp() {
        const json account = Post("/v1/auth/anonymous", "{}").Json();
        return {account.at("uid"), account.at("idToken"), account.at("refreshToken")};
    }

    static Request CallOf(const Account& caller, const std::string& function, json data = json::object()) {
        data.emplace("uid", caller.uid);
        return {.method = "POST",
                .target = "/v1/call/" + function,
                .authorization = "Bearer " + caller.idToken,
                .body = json{{"data", data}}.dump()};
    }
    Answer Call(const Account& caller, const std::string& function, json data = json::object()) {
        return Send(CallOf(caller, function, std::move(data)));
    }
    // Do(anna, "block", ben)
    std::string Do(const Account& caller, const std::string& what, const Account& other) {
        return Call(caller, "friends_" + what, {{"otherUid", other.uid}}).Outcome();
    }
    void Befriend(const Account& one, const Account& other) {
        Do(one, "sendRequest", other);
        if (Do(other, "acceptIncoming", one) != "ok") throw std::runtime_error("they didn't become friends");
    }

    json Snapshot(const Account& caller) { return Call(caller, "friends_fetchSnapshot").Result(); }
    // The lists of the caller's snapshot that have the other one, such as "friends".
    std::string Sees(const Account& caller, const Account& other) {
        const json snapshot = Snapshot(caller);
        std::string lists;
        for (const char* list : {"friends", "incoming", "outgoing", "blocked"}) {
            for (const json& entry : snapshot.at(list)) lists += entry.at("uid") == other.uid ? list : "";
        }
        return lists;
    }

    static json InvitationTo(const Account& receiver) {
        return {{"targetUid", receiver.uid}, {"inviteCode", "eu|Den|7"}, {"invitePassword", "open sesame"},
                {"drawingId", "Ship_2"},     {"roomName", "Den"},        {"mode", "realtime_draw"}};
    }
    std::string Invite(const Account& sender, const Account& receiver) {
        return Call(sender, "friends_sendGameInvite", InvitationTo(receiver)).Outcome();
    }
    json Invitations(const Account& caller) {
        return Call(caller, "friends_fetchPendingGameInvites").Result().at("invites");
    }

    TemporaryFolder folder;
    ApiOptions options;
    UnixMillis now = 1'800'000'000'000;
    std::optional<Api> api;
};

}  // namespace quenrel::server
