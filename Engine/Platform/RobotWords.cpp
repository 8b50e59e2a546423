// The words of a script that every game understands.
#include <fmt/format.h>

#include <cstdio>
#include <sstream>

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Bitmap.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/Robot.h"
#include "Engine/Platform/RobotSight.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

constexpr auto Number = RobotScript::Number;

// Starts at 1, since words[0] is the command itself.
std::vector<Vec2> Pixels(const Robot::Words& words) {
    std::vector<Vec2> pixels;
    for (size_t i = 1; i < words.size(); ++i) pixels.push_back(RobotScript::Pixel(words[i]));
    return pixels;
}

// Both numbers have to be there and be at least 1: "960" and "0x1050" throw before the screen is
// touched.
void Resize(const std::string& size) {
    int width = 0, height = 0;
    if (std::sscanf(size.c_str(), "%dx%d", &width, &height) != 2 || width < 1 || height < 1) {
        throw RobotError("'" + size + "' is not a size like 960x1050");
    }
    Screen::Set(width, height, {0, 0, static_cast<float>(width), static_cast<float>(height)});
}

// The first word, parted at white space, that has "://" in it. An empty result means there is
// none, which Remember takes as "not yet" and tries again.
std::string LinkIn(const std::string& text) {
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word.find("://") != word.npos) return word;
    }
    return {};
}

}  // namespace

// One command. The table of these serves Run for the lookup, the check and the complaint, and Help
// for its text, so a new entry is enough to add a word.
struct Robot::Word {
    std::string_view usage;  // begins with the word itself
    // The command itself isn't counted: 2 for "hold NAME SECONDS". Words that may be left out
    // aren't counted either; the command looks for them itself, as wait does for its seconds.
    size_t least;            // so many others have to follow it
    // A plain function pointer, so the entries can't capture anything; the robot is handed in.
    void (*run)(Robot&, const Words&);
    std::string_view help;

    // "wait NAME [SECONDS]" gives "wait". In "pause" there is no space, find returns npos and
    // substr takes the whole.
    std::string_view Name() const { return usage.substr(0, usage.find(' ')); }
};

// Help prints the entries in this order. Each name has to be there once, as Run takes the first
// that matches.
const Robot::Word Robot::kWords[] = {
    {"wait NAME [SECONDS]", 1,
     [](Robot& robot, const Words& words) { robot.WaitToSee(words[1], words.size() > 2 ? Number(words[2]) : 10); },
     "until a visible node of that name is there and, if it takes taps, would take one"},
    {"tap NAME", 1, [](Robot& robot, const Words& words) { robot.Tap(words[1]); },
     "a finger on its middle, once it is enabled or after 10 s"},
    {"hold NAME SECONDS", 2, [](Robot& robot, const Words& words) { robot.Tap(words[1], Number(words[2])); },
     "the same for so long"},
    {"stroke X,Y X,Y ...", 1, [](Robot& robot, const Words& words) { robot.Draw(Tool::Finger, Pixels(words)); },
     "a finger across the screen"},
    {"pen X,Y ...", 1, [](Robot& robot, const Words& words) { robot.Draw(Tool::Pen, Pixels(words)); },
     "the same with a pen"},
    {"mouse X,Y ...", 1, [](Robot& robot, const Words& words) { robot.Draw(Tool::Mouse, Pixels(words)); },
     "and with the mouse"},
    {"type NAME \"...\"", 2, [](Robot& robot, const Words& words) { robot.Type(words[1], words[2]); },
     "into a field, in place of what it holds"},
    {"paste NAME", 1, [](Robot& robot, const Words& words) { robot.Paste(words[1]); }, "the same with the clipboard"},
    {"key NAME", 1, [](Robot& robot, const Words& words) { robot.PressKey(words[1]); }, "enter, backspace or escape"},
    {"clipboard \"...\"", 1, [](Robot&, const Words& words) { Clipboard::SetText(words[1]); },
     "as if another program had copied it"},
    {"choose NAME \"option\"", 2, [](Robot& robot, const Words& words) { robot.Choose(words[1], words[2]); },
     "from a dropdown"},
    {"expect NAME WHAT", 2, [](Robot& robot, const Words& words) { robot.Expect(words); },
     "visible, hidden, enabled, disabled, text \"...\", contains \"...\" or value N.\n"
     "Also: expect clipboard [contains] \"...\", and expect X,Y color 232B7A.\n"
     "It has a second to come true, or ends with: within SECONDS"},
    {"remember WORD text NAME", 2, [](Robot& robot, const Words& words) { robot.Remember(words); },
     "or: remember WORD clipboard | link (the one in the clipboard's text).\n"
     "$WORD stands for it in every later line"},
    {"shot FILE", 1, [](Robot& robot, const Words& words) { robot.TakePicture(words[1]); },
     "the finished picture as a PNG"},
    {"focus lost | gained", 1,
     [](Robot& robot, const Words& words) {
         // The table has made sure of a word but not of which. Unchecked, any other word would
         // count as "lost" below.
         if (words[1] != "lost" && words[1] != "gained") throw RobotError("focus lost | gained");
         robot._loop.SetFocus(words[1] == "gained");
         // As with the commands below, a step follows the change, so that the loop has run with it
         // before the next line of the script is played.
         robot.Step();
     },
     "another window comes to the front, or goes"},
    {"pause", 0,
     [](Robot& robot, const Words&) {
         robot._loop.SetPaused(true);
         robot.Step();
     },
     "the window is minimised"},
    {"resume", 0,
     [](Robot& robot, const Words&) {
         robot._loop.SetPaused(false);
         robot.Step();
     },
     "and comes back"},
    {"resize 960x1050", 1,
     [](Robot& robot, const Words& words) {
         Resize(words[1]);
         robot.Step();
     },
     "the window gets this size"},
    {"link URL", 1,
     [](Robot& robot, const Words& words) {
         Links::Opened().Raise(words[1]);
         robot.Step();
     },
     "a link reaches the game"},
    {"sleep SECONDS", 1, [](Robot& robot, const Words& words) { robot.Sleep(Number(words[1])); }, "game time passes"},
};

// Builds two columns from the table. quit is added by hand because it has no entry there.
std::string Robot::Help() {
    std::string help;
    for (const Word& word : kWords) {
        std::string text(word.help);
        // Later lines of a text are moved under its first: 2 spaces, 26 for the usage and 1
        // between make 29. ++at steps over the line break first, so the search goes on behind it
        // and ends.
        for (size_t at = 0; (at = text.find('\n', at)) != text.npos;) text.insert(++at, 29, ' ');
        help += fmt::format("  {:<26} {}\n", word.usage, text);
    }
    return help +
           "  quit\n"
           "A NAME stands in the screen's template. Row[text]/NAME is that one in the row that shows this text.\n"
           "Pixels count from the bottom left.\n";
}

// Commands in _commands go first, so one with the name of a word in the table takes its place.
// There has to be at least one word, as words[0] is read unchecked.
void Robot::Run(const Words& words) {
    if (const auto own = _commands.find(words[0]); own != _commands.end()) return own->second(words);
    const auto word = std::ranges::find(kWords, words[0], &Word::Name);
    if (word == std::end(kWords)) throw RobotError("unknown command '" + words[0] + "'");
    // The size includes the command: "hold Go" has 2 words where least is 2, so it is one short
    // and throws the usage. Surplus words aren't refused here.
    if (words.size() <= word->least) throw RobotError(std::string(word->usage));
    word->run(*this, words);
}

// Takes three words for "remember code link" or "remember code clipboard", four for "remember code
// text NAME". What it stores in memory is what $WORD is replaced with when later lines are read.
void Robot::Remember(const Words& words) {
    const bool isLink = words.size() == 3 && words[2] == "link";
    const bool isClipboard = isLink || (words.size() == 3 && words[2] == "clipboard");
    if (!isClipboard && (words.size() != 4 || words[2] != "text"))
        throw RobotError("remember WORD text NAME | clipboard | link");
    // Looks once a step for up to 10 s, as a label may come, or a program may fill the clipboard,
    // a while after the line before. `continue` still runs Step, without which the time would not
    // pass.
    for (const double end = Time::Now() + 10; Time::Now() < end; Step()) {
        // Looked up anew in each round: between two steps the node may appear, go or be replaced,
        // so a pointer must not be kept.
        const Node* node = isClipboard ? nullptr : RobotSight::Find(words[3]);
        const std::string text = isLink        ? LinkIn(Clipboard::GetText())
                                 : isClipboard ? Clipboard::GetText()
                                 : node        ? RobotSight::TextOf(*node).value_or("")
                                               : "";
        // Empty text counts as not there yet, be it a missing node, a blank label or a clipboard
        // without a link.
        if (text.empty()) continue;
        memory[words[1]] = text;
        return;
    }
    throw RobotError("there is no text to remember");
}

// Pictures are made when they are first seen, so the first painting after a while may still miss some.
void Robot::TakePicture(const std::string& file) {
    // For these steps every frame is painted; at a longer interval three steps might not paint
    // three times. The old interval comes back afterwards.
    const int paintEvery = std::exchange(_loop.paintEvery, 1);
    for (int i = 0; i < 3; ++i) Step();
    _loop.paintEvery = paintEvery;
    Files::WriteAtomically(shotFolder / file, EncodePng(FrameLoop::ReadPicture()));
}

}  // namespace quenrel
