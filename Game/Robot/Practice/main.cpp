// The robot with one more word, `practice`: a bare screen over the game that does real things with the server, for
// trying the robot's own words on (Words.script). The status line says how the last thing went.
#include <fmt/format.h>

#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Network/Channel.h"
#include "Engine/Platform/System.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Widgets.h"
#include "Game/Robot/RobotProgram.h"
#include "Game/Social/Cloud/CloudStorage.h"
#include "Game/Social/Cloud/FirebaseValue.h"
#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"

using namespace quenrel;
using nlohmann::json;

namespace {

// Nearly every control starts an Outcome through Do, which shows "busy" and later the result or
// the error. The widgets are found by name in the world, so the template must contain each name
// used here with the right type on it.
class Practice : public Component {
public:
    // Has to be called before anything else, as _services is null until then.
    void Open(Container& services) {
        _services = &services;
        Widget<Button>("CopyButton").Clicked.Subscribe(this, [this] {
            Clipboard::SetText(Widget<Label>("OwnCodeText").GetText());
        });
        Widget<InputField>("NameInput").Submitted.Subscribe(this, [this](const std::string& name) {
            Do(Rename(name));
        });
        // Off from the start, because Changed is not raised until something is typed.
        Widget<Button>("AskButton").SetInteractable(false);
        Widget<Button>("AskButton").Clicked.Subscribe(this, [this] { Do(Ask()); });
        Widget<InputField>("CodeInput").Changed.Subscribe(this, [this](const std::string& code) {
            // Counts bytes: a code such as "JQ-AAAAAA" has nine, and with eight or ten the button
            // stays off.
            Widget<Button>("AskButton").SetInteractable(code.size() == 9);
        });
        Dropdown& errands = Widget<Dropdown>("Errands");
        errands.SetOptions({"Nothing", "Refresh", "Upload", "Opponents", "Room", "Device"});
        errands.Changed.Subscribe(this, [this, &errands](int index) {
            // One shorter than the options, since "Nothing" has no errand: index 1 is Refresh at
            // 0, and index 5 is DescribeDevice at 4. A new option needs its entry at the same
            // place in both lists.
            constexpr std::array kErrands = {&Practice::Refresh, &Practice::Upload, &Practice::CountOpponents,
                                             &Practice::EnterRoom, &Practice::DescribeDevice};
            // Back to "Nothing", so that choosing the same errand again is a change. It has to be
            // silent: index 0 would come out as a huge number after the subtraction, and at()
            // would throw.
            errands.SelectSilently(0);
            Do((this->*kErrands.at(static_cast<size_t>(index - 1)))());
        });
        Do(Refresh());
    }
    void OnPauseChanged(bool isPaused) override { Say(isPaused ? "paused" : "resumed"); }

private:
    using Outcome = Task<std::string>;

    // Looked up afresh on each call, so no pointer is kept to a widget that may go.
    template <class T>
    T& Widget(const std::string& name) {
        return *World::Current().FindNode(name)->Get<T>();
    }
    void Say(const std::string& status) { Widget<Label>("StatusText").SetText(status); }
    void Do(Outcome outcome) {
        Say("busy");
        // The callback keeps its own copy of the outcome to read the result from. When two
        // overlap, the status shows whichever ended last.
        outcome.Then([this, outcome] { Say(outcome.IsFaulted() ? Describe(outcome.Fault()) : outcome.Result()); });
    }
    // Both parameters are taken by value, because they must outlive the wait for the sign-in. The
    // uid is added here, so callers leave it out, and "getMyCode" is called as
    // "friends_getMyCode".
    Task<json> Call(std::string function, json payload = json::object()) {
        payload["uid"] = co_await _services->Get<IAuthService>().EnsureSignedInAsync({});
        co_return co_await _services->Get<IFirebaseCallable>().CallAsync("friends_" + function, payload, {});
    }

    Outcome Rename(std::string name) {
        co_await Call("setCustomDisplayName", {{"displayName", name}});
        co_return "named " + name;
    }
    // The typed code is first resolved to a player, whose uid the request then needs. If that
    // fails, the exception ends the task before any request is sent, and Do shows the error.
    Outcome Ask() {
        const json found = co_await Call("resolveCode", {{"code", Widget<InputField>("CodeInput").GetText()}});
        co_await Call("sendRequest", {{"otherUid", found.at("targetUid")}});
        co_return "asked " + FirebaseValue::AsString(found, "displayName");
    }
    // Takes the uid by value: the refresh at the end destroys the row whose button holds the
    // original. The status is then the count of friends.
    Outcome Accept(std::string uid) {
        co_await Call("acceptIncoming", {{"otherUid", uid}});
        co_return co_await Refresh();
    }
    Outcome Refresh() {
        Widget<Label>("OwnCodeText").SetText(FirebaseValue::AsString(co_await Call("getMyCode"), "code"));
        const json snapshot = co_await Call("fetchSnapshot");
        // The old rows stay until both calls have succeeded. From here on nothing is awaited, so
        // another refresh cannot come between clearing and filling and leave rows twice.
        for (const Ref<Node>& row : std::exchange(_rows, {})) row->Destroy();
        for (const json& request : snapshot.at("incoming")) {
            Node& row = Template::Load("Tools/RobotPracticeRow")
                            ->Instantiate(&Widget<ScrollView>("Requests").Content()->GetNode());
            row.GetBelow<Label>()->SetText(FirebaseValue::AsString(request, "displayName"));
            row.GetBelow<Button>()->Clicked.Subscribe(
                this, [this, uid = FirebaseValue::AsString(request, "uid")] { Do(Accept(uid)); });
            // Remembered for the next refresh, which destroys exactly these and leaves other
            // content of the list alone.
            _rows.push_back(&row);
        }
        co_return fmt::format("{} friends", snapshot.at("friends").size());
    }
    Outcome Upload() {
        // A new name each time, so an upload does not replace an earlier one.
        co_await _services->Get<CloudStorage>().UploadAsync("player_drawings/Practice/" + NewGuid() + ".json", "{}");
        co_return "uploaded";
    }
    Outcome CountOpponents() {
        const CloudStorage::Page page = co_await _services->Get<CloudStorage>().ListAsync("Drawings/Practice/", "", {});
        // Counts the names of this one page.
        co_return fmt::format("{} opponents", page.names.size());
    }
    // From here on the status is what the room says.
    Outcome EnterRoom() {
        const std::string url = co_await _services->Get<IGameServer>().ChannelUrlAsync("/v1/rooms/eu?version=p", {});
        // Replaces the channel of an earlier visit, if there was one.
        _room = std::make_unique<Channel>(_services->Get<INetwork>(), url);
        // Both subscriptions come before the entry is sent, so that the first reply finds a
        // listener.
        _room->Received.Subscribe(this, [this](const std::string& frame) { Say(json::parse(frame).at("type")); });
        _room->Ended.Subscribe(this, [this](const ChannelEnd& end) { Say(end.reason); });
        json entry = {{"name", "Practice"},
                      {"maxPlayers", 4},
                      {"open", true},
                      {"visible", false},
                      {"password", ""},
                      {"props", json::object()},
                      {"lobbyProps", json::array()},
                      {"player", {{"name", "P"}, {"props", json::object()}}}};
        // Only the exact name "Host" creates the room, and any other text joins, so two players
        // need different names typed in to meet.
        entry["type"] = Widget<InputField>("NameInput").GetText() == "Host" ? "create" : "join";
        _room->Send(entry.dump());
        co_return "connecting";
    }
    Outcome DescribeDevice() {
        const Date today = Date::From(WallClock::LocalNow());
        // Numbers are not padded, so a script has to expect a single digit for the early days and
        // months.
        co_return fmt::format("{}.{}.{} {} {}", today.day, today.month, today.year, SystemInfo::DeviceLanguage(),
                              Links::LaunchUrl());
    }

    Container* _services = nullptr;
    std::vector<Ref<Node>> _rows;
    // Held here because the channel has to live on after EnterRoom has returned "connecting".
    std::unique_ptr<Channel> _room;
};

}  // namespace

int main(int argc, char** argv) {
    return RunRobot(argc, argv, [](Robot& robot, GameApp& game) {
        robot.AddCommand("practice", [&](const Robot::Words&) {
            // Waits for the game's own screen before putting the bare one over it. Open follows at
            // once in the same expression, so the component has its services before the next step.
            robot.WaitFor("GroupView_Animals");
            Template::Load("Tools/RobotPractice")->Instantiate().Add<Practice>().Open(game.services);
        });
    });
}
