/*
 * Routes HTTP requests to accounts, functions, events, objects and polls, and turns what they
 * throw into replies. Handle asks Answer for a response, which picks by method and path; a poll
 * may keep the reply and give none. Tick does the work that no request asks for: it delivers
 * pushes, ends overdue waits and clears out what has expired. Both share the state in Parts and
 * take the time from the caller.
 */
#include "Server/Api/Api.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Server/Common/BodySize.h"
#include "Server/Events/Events.h"
#include "Server/Friends/Invitations.h"
#include "Server/Input/Target.h"
#include "Server/Join/JoinPage.h"
#include "Server/Objects/Objects.h"
#include "Server/Push/Polls.h"
#include "Server/Storage/PrivateFiles.h"

namespace quenrel::server {

namespace {

constexpr UnixMillis kBetweenSweeps = kSecond, kBetweenClearances = kHour;
constexpr std::string_view kObjects = "/v0/b/quenrel/o", kObject = "/v0/b/quenrel/o/";

std::unique_ptr<IDatabase> OpenDatabase(const ApiOptions& options) {
    // Needed with PostgreSQL too, since events and objects lie in this folder either way.
    MakePrivateFolder(options.data);
    if (!options.database.empty()) return OpenPostgres(options.database, kSteps);
    return OpenSqlite(options.data / "players.db", kSteps);
}

std::string RegionsJson(const std::vector<Region>& regions) {
    std::vector<std::map<std::string, std::string>> listed;
    for (const auto& [code, url] : regions) {
        // A region without a URL gets a path on this server: "eu" becomes /v1/rooms/eu.
        listed.push_back({{"code", code}, {"url", url.empty() ? "/v1/rooms/" + code : url}});
    }
    return R"({"regions":)" + ToJson(listed) + "}";
}

[[noreturn]] void RefuseAddress() { throw Refusal{Refused::NotFound, "there is nothing at this address"}; }

}  // namespace

// The order of the fields matters. The initialisers run from top to bottom, so options comes
// before all that reads it, and the database before objects, polls and cards, which are given a
// reference to it and are destroyed before it.
struct Api::Parts {
    // None for a poll that waits, and has taken the reply.
    std::optional<Response> Answer(const Request& request, UnixMillis now, Reply& reply);
    std::string Get(const Request& request, const Target& target);
    std::string Post(const Request& request, const Target& target, UnixMillis now);

    ApiOptions options;
    std::unique_ptr<IDatabase> database = OpenDatabase(options);
    Objects objects{*database, options.data, options.shippedObjects, options.limits};
    Events events{options.data / "events"};
    Polls polls{*database};
    Cards cards{*database};
    Limits limits{options.limits};
    UnixMillis swept = 0, cleared = 0;
};

std::optional<Response> Api::Parts::Answer(const Request& request, UnixMillis now, Reply& reply) {
    const Target target(request.target);
    // Ahead of the routing, so that a body that is too large is refused before it is parsed.
    CheckBodySize(request, request.body.size());
    if (request.method == "POST") return Response{.body = Post(request, target, now)};
    if (request.method != "GET") RefuseAddress();
    if (target.path == "/v1/push/next") return polls.Begin(request, now, reply);
    if (target.path == "/join" || target.path == "/join/") return JoinPage(request);
    return Response{.body = Get(request, target)};
}

std::string Api::Parts::Get(const Request& request, const Target& target) {
    if (target.path == "/v1/health") {
        database->CheckHealth();
        return R"({"ok":true})";
    }
    if (target.path == "/v1/regions") return RegionsJson(options.regions);
    if (target.path == kObjects) {
        return objects.List(target.Parameter("prefix"), target.Parameter("pageToken"), BearerOf(request));
    }
    // Unescaped exactly once: %252E becomes the text %2E and not a dot.
    if (const auto name = target.PathAfter(kObject)) return objects.Read(Unescape(*name), BearerOf(request));
    RefuseAddress();
}

std::string Api::Parts::Post(const Request& request, const Target& target, UnixMillis now) {
    const UnixSeconds seconds = now / kSecond;
    // A function and not a value, because signing up and renewing must work without an id token.
    const auto caller = [&] { return Authenticate(*database, request, seconds); };

    if (const auto function = target.PathAfter("/v1/call/")) {
        // Braces evaluate from left to right, so a caller without a good token is refused before
        // the body is parsed.
        return CallFunction(*function,
                            {*database, cards, limits, caller(), Payload::Parse(request.body).Object("data"), now});
    }
    if (target.path == "/v1/auth/anonymous") {
        Payload::Check(request.body);
        // Looks without counting. With one thread at a time, no other request comes between this
        // and the Spend below, which therefore still has room.
        if (limits.accounts.IsSpent(request.address, now)) throw kTooMany;
        std::string account = CreateAccount(*database, seconds);
        Spend(limits.accounts, request.address, now);  // not before: while the disk is full, games ask again and again
        return account;
    }
    if (target.path == "/v1/auth/token") return RenewIdToken(*database, limits, Payload::Parse(request.body), now);
    if (target.path == "/v1/events") {
        const Player sender = caller();
        // Counts started kilobytes, at least one: an empty body costs 1, and 3000 bytes cost 1 + 2
        // = 3 of the 300 a minute.
        Spend(limits.eventKilobytes, sender.uid, now, static_cast<int>(1 + request.body.size() / 1024));
        ExpectFreeDisk(options.data, options.freeDisk);
        events.Record(Payload::Parse(request.body), sender, request.address, limits, now);
        return "{}";
    }
    if (target.path == kObjects) {
        const Player sender = caller();
        Spend(limits.uploads, sender.uid, now);
        ExpectFreeDisk(options.data / "objects", options.freeDisk);
        const std::string name = target.Parameter("name");
        objects.Upload(name, request, sender, now);
        return R"({"name":)" + ToJson(name) + "}";
    }
    RefuseAddress();
}

Api::Api(ApiOptions options) : _parts(new Parts{.options = std::move(options)}) {}

// Here and not in the header, because unique_ptr needs the whole of Parts to delete it.
Api::~Api() = default;

void Api::Handle(const Request& request, UnixMillis now, Reply reply) {
    std::optional<Response> response;
    try {
        response = _parts->Answer(request, now, reply);
    } catch (const Refusal& refusal) {
        response = refusal.ToResponse();
    } catch (const std::exception& error) {
        LogWarning(error.what());
        response = Refusal{Refused::Unavailable, "the server can't do that now"}.ToResponse();
    }
    // The poll holds the reply now, and answering here as well would be a second time.
    if (!response) return;
    reply(std::move(*response));
    // After the caller's own reply, so that devices that wait get what this request caused without
    // waiting for the next Tick.
    _parts->polls.Deliver(now);
}

int Api::DeletePlayer(const std::string& code) {
    IDatabase& database = *_parts->database;
    // Forgives how the code was typed: " jq-c5kb27 " finds JQ-C5KB27.
    const std::optional<PlayerId> player =
        database.Number("SELECT id FROM players WHERE code = $1", {ToUpperInvariant(Trim(code))});
    if (!player) throw std::runtime_error("Nobody has the friend code " + code);
    int uploads = 0;
    // After a kill the account is still there, and the same call finishes the work.
    InTransaction(database, [&] {
        uploads = _parts->objects.DeleteUploadsOf(*player);
        DeleteAccount(database, *player);
    });
    return uploads;
}

void Api::Tick(UnixMillis now) {
    _parts->database->Mend(now);
    // Deliver goes before EndOverdue, so that a wait whose time is up still gets a push that is
    // there.
    _parts->polls.Deliver(now);
    _parts->polls.EndOverdue(now);
    // The distance counts in both directions: after the clock is set back by an hour, sweeping
    // goes on at once instead of pausing for that hour. Both times start at 0, so the first Tick
    // sweeps and clears.
    if (std::abs(now - _parts->swept) < kBetweenSweeps) return;
    _parts->swept = now;
    if (std::abs(now - _parts->cleared) >= kBetweenClearances) {
        _parts->cleared = now;
        const Path& data = _parts->options.data;
        // The second may be a link to a folder that servers share.
        for (const Path& folder : {data, data / "objects"}) ClearUnfinishedFiles(folder);
    }
    try {
        // The first of these that fails skips the rest until the next sweep, about a second later.
        _parts->cards.LookForOutsideChanges();
        ForgetExpiredInvitations(*_parts->database, now / kSecond);
        ForgetExpiredIdTokens(*_parts->database, now / kSecond);
    } catch (const DatabaseError&) {
        // What has expired counts for nothing, and can wait for the next time.
    }
}

}  // namespace quenrel::server
