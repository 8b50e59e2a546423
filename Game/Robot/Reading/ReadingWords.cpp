/*
 * Adds the robot's commands for a tour on which the game's texts are proofread. The commands share
 * one Reading, which collects faults from line to line instead of failing at the first; only
 * verdict turns them into an error. Each check goes through AtBothSizes, which first teaches the
 * proofreader the words of the player's language and then looks once per window size. Beside the
 * faults, Reading remembers what kind of nodes it has seen labels in, so that verdict can also
 * tell which templates the tour has missed.
 */
#include "Game/Robot/Reading/ReadingWords.h"

#include <fmt/format.h>
#include <glib.h>

#include <typeinfo>

#include "Engine/Base/Text.h"
#include "Engine/Data/Resources.h"
#include "Engine/Platform/RobotSight.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Canvas.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/Localization/ILocalizationTableProvider.h"
#include "Game/Robot/Reading/Proofreader.h"

namespace quenrel {

namespace {

using Words = Robot::Words;

// The second stays in force after a command, and as a later sighting replaces an earlier one, a
// fault at both sizes is listed under it.
constexpr const char* kSizes[] = {"2400x1080", "1440x1080"};

// As long as they usually are.
const TextArgs kExamples = {{"room", "Room_4821"},  {"count", "4"},
                            {"region", "eu1"},      {"num", "4"},
                            {"place", "4"},         {"name", "CuriousPanda47"},
                            {"msg", "Error_32758"}, {"cause", "ServerTimeout1"},
                            {"folder", "Pictures1"}};

// By which a template is known again on the screen, where it may have another name and more children.
std::set<std::string> MarksOf(const Node& node) {
    // The types of the node's components, and the names of its direct children that have a label.
    // Children without one are left out, as they say nothing about texts.
    std::set<std::string> marks;
    for (const auto& owned : node.Components()) {
        const Component& component = *owned;
        marks.insert(typeid(component).name());
    }
    for (const Node* child : node.Children()) {
        if (child->GetBelow<Label>()) marks.insert(child->Name());
    }
    return marks;
}

// Keeps references to the robot and the services, so both have to outlive the commands.
class Reading {
public:
    Reading(Robot& robot, Container& services) : _robot(robot), _services(services) {}

    void Read(const Words& words) {
        AtBothSizes([&](const std::string& size) {
            const std::string place = words.back() + " at " + size;
            for (const Label* label : Proofreader::LabelsInSight()) Check(*label, place);
            for (const std::string& name : Proofreader::ButtonsOffScreen())
                _faults[name + " leaves the screen"] = place;
        });
    }

    void Try(const Words& words) {
        if (words.size() < 3) throw RobotError("try NAME KEY ...");
        // The first two words are the command itself and the label's name.
        const std::vector<std::string> keys = KeysLike({words.begin() + 2, words.end()});
        AtBothSizes([&](const std::string& size) {
            // Looked up anew at each size, after the screen has had its frame to rearrange itself.
            const Node* node = RobotSight::Find(words[1]);
            Label* label = node ? node->GetBelow<Label>(false) : nullptr;
            if (!label) throw RobotError("there is no label '" + words[1] + "'");
            const std::string own = label->GetText();
            for (const std::string& key : keys) {
                label->SetText(_services.Get<ILocalizationService>().Format(key, "", kExamples));
                // The layout has to follow the new text before its place is measured, or Check
                // would judge it by the boxes of the one before.
                Canvas::UpdateAll();
                Check(*label, key + " at " + size);
            }
            // The label gets its own text back, so that the tour goes on with the screen as it
            // was.
            label->SetText(own);
        });
    }

    void Allow(const Words& words) {
        for (const std::string& word : std::span(words).subspan(1)) _reader.Learn(word);
    }

    // The faults are kept afterwards, so a second verdict would list them again. Templates without
    // a label are passed over, as there is nothing in them to read.
    void Verdict(const Words& excused) {
        Node& hidden = Node::Create("Templates");
        hidden.SetActive(false);
        for (const char* folder : {"UI", "Preview"}) {
            for (const std::string& key : Resources::KeysBelow(folder, ".xml")) {
                if (key == "UI/Styles" || std::ranges::count(excused, key) > 0) continue;
                const Node& root = Template::Load(key)->Instantiate(&hidden);
                // A template counts as read when its marks are a subset of those of one node seen:
                // one with a Title and a Hint is found in a node that has a Title, a Hint and a
                // Price, but not in one with only a Title. Both sets are sorted, as
                // std::ranges::includes demands.
                const auto isIt = [marks = MarksOf(root)](const auto& seen) {
                    return std::ranges::includes(seen, marks);
                };
                if (root.GetBelow<Label>() && std::ranges::none_of(_seen, isIt))
                    _faults[key + " was never read"] = "tour";
            }
        }
        // Before the error is thrown, so that the instances are gone either way.
        hidden.Destroy();
        std::string all;
        for (const auto& [fault, place] : _faults) all += fmt::format("\n  {} ({})", fault, place);
        if (!all.empty()) throw RobotError("the texts have faults:" + all);
    }

private:
    void AtBothSizes(const std::function<void(const std::string&)>& look) {
        // Has to come before the first look, as it teaches the proofreader the language.
        Table();
        for (const char* size : kSizes) {
            _robot.Run({"resize", size});
            _robot.Step();  // some screens arrange themselves a frame later
            look(size);
        }
    }

    void Check(const Label& label, const std::string& place) {
        for (const std::string& fault : _reader.FaultsOf(label)) {
            // Keeps each fault on one line of the verdict.
            const std::string text = ReplaceAll(label.GetText(), "\n", " ");
            _faults[fmt::format("{} \"{}\" {}", label.GetNode().Name(), text, fault)] = place;
        }
        // All nodes above are noted too, since the root of a template may be far above its label.
        // This also happens when the label has no fault, or shows a name and isn't judged.
        for (const Node* node = &label.GetNode(); node; node = node->Parent()) _seen.insert(MarksOf(*node));
    }

    // That of the player's language; only scripts that read have to wait for it.
    const LocalizationTable& Table() {
        // Loaded once, so a change of language later in the script goes unnoticed.
        if (!_table.empty()) return _table;
        const auto& localization = _services.Get<ILocalizationService>();
        _table = _services.Get<ILocalizationTableProvider>().LoadLanguage(localization.CurrentLanguageCode());
        // The words are taken through Get and not from the table's raw text, since they are
        // compared letter by letter with what stands on the screen.
        for (const auto& [key, text] : _table) _reader.Learn(localization.Get(key, ""));
        return _table;
    }

    // Each pattern has to match at least one key, so that a misspelt or outdated one fails instead
    // of trying nothing. A key that two patterns match is tried twice.
    std::vector<std::string> KeysLike(const Words& patterns) {
        std::vector<std::string> keys;
        for (const std::string& pattern : patterns) {
            const size_t before = keys.size();
            for (const auto& [key, text] : Table()) {
                if (g_pattern_match_simple(pattern.c_str(), key.c_str())) keys.push_back(key);
            }
            if (keys.size() == before) throw RobotError("there is no key like " + pattern);
        }
        return keys;
    }

    Robot& _robot;
    Container& _services;
    Proofreader _reader;
    LocalizationTable _table;
    std::map<std::string, std::string> _faults;  // and where each was seen last
    std::set<std::set<std::string>> _seen;       // the marks of all nodes with a label that was read
};

}  // namespace

void AddReadingWords(Robot& robot, GameApp& game) {
    // The commands hold copies of this pointer, so the Reading lives as long as the last of them.
    const auto reading = std::make_shared<Reading>(robot, game.services);
    robot.AddCommand("blind", [&](const Words&) { game.loop.paintEvery = std::numeric_limits<int>::max(); });
    robot.AddCommand("read", [=](const Words& words) { reading->Read(words); });
    robot.AddCommand("try", [=](const Words& words) { reading->Try(words); });
    robot.AddCommand("foreign", [=](const Words& words) { reading->Allow(words); });
    robot.AddCommand("verdict", [=](const Words& words) { reading->Verdict(words); });
}

}  // namespace quenrel
