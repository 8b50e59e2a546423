// The robot's word `expect`.
#include <fmt/format.h>

#include "Engine/Base/Time.h"
#include "Engine/Platform/Robot.h"
#include "Engine/Platform/RobotSight.h"
#include "Engine/Platform/System.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

// `found` is worded to complete the message "'NAME' is ...".
struct Finding {
    bool holds;
    std::string found;
};

Finding CompareText(const std::string& text, const std::string& how, const std::string& wanted) {
    return {how == "contains" ? text.find(wanted) != std::string::npos : text == wanted, "\"" + text + "\""};
}

Finding LookAtWidget(const Node& node, const std::string& what, const std::string& wanted) {
    if (what == "text" || what == "contains") {
        const std::optional<std::string> text = RobotSight::TextOf(node);
        return text ? CompareText(*text, what, wanted) : Finding{false, "without a text"};
    }
    if (what == "value") {
        const std::optional<double> value = RobotSight::ValueOf(node);
        if (!value) return {false, "without a value"};
        const double number = RobotScript::Number(wanted);
        // The tolerance is a hundredth of the wanted number, but at least 0.01: 200 accepts about
        // 198 to 202, and 0.5 about 0.49 to 0.51.
        return {std::abs(*value - number) <= 0.01 * std::max(1.0, std::abs(number)), std::to_string(*value)};
    }
    if (what == "enabled" || what == "disabled") {
        const Selectable* control = node.GetBelow<Selectable>(false);
        // A node without a control is neither enabled nor disabled, so both expectations fail on
        // it.
        const std::string found = !control ? "no control" : control->IsInteractable() ? "enabled" : "disabled";
        return {found == what, found};
    }
    // This ends the waiting in Expect at once, but an unknown word is noticed only when the node
    // is there.
    throw RobotError("can't expect '" + what + "'");
}

Finding Look(const Robot::Words& words) {
    const std::string& name = words[1];
    const std::string& what = words[2];
    const std::string wanted = words.size() > 3 ? words[3] : "";
    // `expect clipboard TEXT` has its text where WHAT stands otherwise, and is compared as a
    // whole. With a fourth word, as in `expect clipboard contains TEXT`, the third says how to
    // compare.
    if (name == "clipboard") return CompareText(Clipboard::GetText(), words.size() > 3 ? what : "text", words.back());
    if (what == "color") {
        const Vec2 place = RobotScript::Pixel(name);
        const Rgba8 color = FrameLoop::ReadPixel(static_cast<int>(place.x), static_cast<int>(place.y));
        // Compared as text, so the script must write six capital hex digits without a #: 255, 128,
        // 0 is FF8000.
        const std::string found = fmt::format("{:02X}{:02X}{:02X}", color.r, color.g, color.b);
        return {found == wanted, found};
    }
    const Node* node = RobotSight::Find(name);
    // Comes before the check for a missing node, since a missing node is just what `hidden` wants.
    // Visible means active, even if scrolled out of view.
    if (what == "visible" || what == "hidden") {
        const std::string found = node ? "visible" : "hidden";
        return {found == what, found};
    }
    return node ? LookAtWidget(*node, what, wanted) : Finding{false, "not there"};
}

}  // namespace

// Looks once before any frame is run, then again after each one, until the finding holds or the
// game time is up. The words are a copy, as the time limit is cut off them.
void Robot::Expect(Words words) {
    double seconds = 1;
    // Five words are the fewest that leave NAME and WHAT after the cut: `expect Save visible
    // within 3` becomes `expect Save visible`.
    if (words.size() >= 5 && words[words.size() - 2] == "within") {
        seconds = RobotScript::Number(words.back());
        words.resize(words.size() - 2);
    }
    if (words.size() < 3 || words.size() > 4) throw RobotError("expect NAME WHAT [VALUE] [within SECONDS]");
    for (const double end = Time::Now() + seconds;; Step()) {
        const Finding finding = Look(words);
        if (finding.holds) return;
        if (Time::Now() >= end) throw RobotError("'" + words[1] + "' is " + finding.found);
    }
}

}  // namespace quenrel
