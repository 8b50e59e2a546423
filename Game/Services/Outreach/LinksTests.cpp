/*
 * Checks links in both directions: how incoming ones are parsed and queued, and how outgoing ones
 * are built. Incoming links are raised through Links::Opened and read back with Consume, without a
 * running game. The last test joins both halves by feeding a link that the game has built to the
 * parser.
 */
#include "Engine/Base/Time.h"
#include "Engine/Platform/System.h"
#include "Game/Infrastructure/Banners/AppNotificationService.h"
#include "Game/Services/Device/Settings.h"
#include "Game/Services/Outreach/DeepLinkService.h"
#include "Game/Services/Outreach/InviteLinks.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using LinksTests = RunningGame;
// Short names for the two factories keep the table of cases readable.
const auto Friend = DeepLinkResult::Friend;
const auto Room = DeepLinkResult::Multiplayer;

// Each call has a new service, so no link from an earlier case can be waiting or count as a
// repeat.
std::optional<DeepLinkResult> Receive(const std::string& url) {
    AppNotificationService banners;
    DeepLinkService service(&banners);
    Links::Opened().Raise(url);
    return service.Consume();
}

// The cases fix the rules for parsing: names ignore case, a blank value gives way to the next
// name, the last of two equal names wins, and a plus sign stays a plus sign. A broken escape such
// as "100%" is kept as text, but bytes that are not valid text, as in %FF, or a zero byte reject
// the link.
TEST_F(LinksTests, AreKnownByTheirQueryWhichIsNeverLogged) {
    const LogCapture log;
    const std::pair<const char*, std::optional<DeepLinkResult>> cases[] = {
        {"https://a.org/join/?friendCode=jq%20ab12cd", Friend("JQ-AB12CD")},
        {"quenrel://join?invite=secret&code=--ab12cd", Friend("JQ-AB12CD")},
        {"quenrel://join?code=%20&friend=secret", Friend("JQ-SECRET")},
        {"quenrel://join??INVITE=a%2Bb&&PWD=secret=1&DID=+Ship#top", Room("a+b", "secret=1", "+Ship")},
        {"quenrel://join?room=old&room=%20secret&password", Room("secret", "", "")},
        {"quenrel://join?invite=100%&pwd=%zz%4", Room("100%", "%zz%4", "")},
        {"quenrel://join?invite=secret%FF", {}},
        {"quenrel://join?invite=secret%00", {}},
        {"quenrel://join?pwd=secret", {}},
        {"quenrel://join", {}},
        {"join?invite=secret:1", {}},
        {"?invite=secret", {}},
    };
    for (const auto& [url, link] : cases) EXPECT_EQ(Receive(url), link) << url;
    // Six cases expect no link, and each of them leaves one warning that must not quote the query.
    EXPECT_EQ(log.Count("Unsupported deep link"), 6);
    EXPECT_EQ(log.Count("secret") + log.Count("?"), 0);
}

TEST_F(LinksTests, WaitInOrderAndTheSameTwiceWithinTwoSecondsIsOne) {
    Links::SetLaunchUrl("quenrel://join?invite=1");
    // The launch link is set before the service exists and is still the first one consumed.
    AppNotificationService banners;
    DeepLinkService service(&banners);
    Links::SetLaunchUrl("");
    int announced = 0;
    service.Received.Subscribe(this, [&](const DeepLinkResult&) { ++announced; });
    // The link comes at 0, 1.9 and 2.1 seconds. The second is dropped, the third counts: the two
    // seconds run from the last link accepted, not from the last one seen, or 0.2 seconds would be
    // too short.
    for (const float secondsLater : {0.0f, 1.9f, 0.2f}) {
        Time::BeginFrame(secondsLater, secondsLater);
        Links::Opened().Raise("quenrel://join?invite=2");
    }
    EXPECT_EQ(announced, 2);
    for (const char* invite : {"1", "2", "2"}) EXPECT_EQ(service.Consume(), Room(invite, "", ""));
    EXPECT_FALSE(service.Consume());
}

TEST_F(LinksTests, ThoseThatWeMakeLeadToTheWebHostOrTheServer) {
    const struct {
        std::string webHost, server, join;
    } cases[] = {{"https://web.org", "http://school:7420", "https://web.org/join"},
                 {"", "http://school:7420", "http://school:7420/join"},
                 {"", "", "quenrel://join"}};
    for (const auto& [webHost, server, join] : cases) {
        Launch([&](Container& services) {
            services.Get<Settings>().webHost = webHost;
            services.Get<Settings>().server = server;
        });
        for (const char* code : {"jq-ab12cd", " JQAB12CD", "--AB12CD"}) {
            EXPECT_EQ(Get<FriendInviteLinkBuilder>().Build(code), join + "/?friendCode=JQ-AB12CD");
        }
        // Only the ends are trimmed. The space inside stays and is escaped, after "JQ" has been
        // taken off and "JQ-" put in front.
        EXPECT_EQ(Get<FriendInviteLinkBuilder>().Build("jq ab12cd"), join + "/?friendCode=JQ-%20AB12CD");
        EXPECT_EQ(Get<InviteLinks>().Room("R", "", ""), join + "?invite=R&pwd=&did=");
    }
    // Characters that have a meaning in a query must survive the way out and back.
    const std::string link = Get<InviteLinks>().Room("R 1", "ä&#+=%", "Ship");
    game.reset();
    EXPECT_EQ(Receive(link), Room("R 1", "ä&#+=%", "Ship"));
}

}  // namespace
}  // namespace quenrel
