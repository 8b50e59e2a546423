#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"

#include <set>

#include <fmt/format.h>
#include <pugixml.hpp>

#include "Engine/Base/Hash.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"
#include "Engine/Data/Resources.h"
#include "Engine/Scene/FromText.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationAuthoring.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/GuidedDrawing/Templates/SvgShapes.h"

namespace quenrel {

namespace {

using Step = DrawingTemplate::Step;
using PartPlan = FinalDrawingAnimationPartPlan;

constexpr int kFirstLineLayer = 19;  // lines lie above every colour

// Runs the reader, and puts in front of its complaint whom it is about.
template <class Reader>
void About(const std::string& whom, Reader read) {
    try {
        read();
    } catch (const DrawingError& error) {
        throw DrawingError(whom + ": " + error.what());
    }
}

// The attributes of an element. Whatever nobody asked for is a slip of the pen.
class Attributes {
public:
    explicit Attributes(pugi::xml_node node) : _node(node) {}

    template <class T>
    void Read(const char* name, T& value) {
        _known.insert(name);
        const pugi::xml_attribute attribute = _node.attribute(name);
        if (attribute && !FromText(attribute.value(), value)) {
            throw DrawingError(fmt::format("{}=\"{}\" makes no sense", name, attribute.value()));
        }
    }
    void ExpectNoOthers(std::string_view beginningWith = "") const {
        for (const pugi::xml_attribute attribute : _node.attributes()) {
            if (StartsWith(attribute.name(), beginningWith) && !_known.contains(attribute.name())) {
                throw DrawingError(fmt::format("there is no such attribute as {}", attribute.name()));
            }
        }
    }

private:
    pugi::xml_node _node;
    std::set<std::string, std::less<>> _known = {"id"};  // drawing programs give everything one
};

HintRenderLayer ReadLayer(const std::string& name, int automatic) {
    int number = automatic;
    if (!name.empty() && !(StartsWith(name, "Layer") && name.size() == 7 && FromText(name.substr(5), number))) {
        throw DrawingError("there is no such layer as " + name);
    }
    if (number < 1 || number > 35) throw DrawingError("there are no layers but Layer01 to Layer35");
    return static_cast<HintRenderLayer>(static_cast<int>(HintRenderLayer::Layer01) + number - 1);
}

void CheckWidth(const HintSettings& settings) {
    HintSettings clamped = settings;
    clamped.ClampForHint();
    if (std::abs(clamped.lineWidth - settings.lineWidth) > 1e-5f || clamped.pixelBrushSize != settings.pixelBrushSize) {
        throw DrawingError("widths go from 0.01 to 0.35 in steps of 0.005, pixel sizes from 1 to 3");
    }
}

// The brush paints whole cells, so a shape that was moved by half of one could never be filled.
void CheckLiesOnCells(const Spline& shape) {
    for (const Knot& knot : shape.Knots()) {
        const Vec2 corner = knot.position.XY(), cells = corner / kPixelCell;
        if (Distance(cells, Vec2{std::round(cells.x), std::round(cells.y)}) < 0.02f) continue;
        throw DrawingError(fmt::format("its corner at {:.0f} {:.0f} lies between the cells", 1000 + 100 * corner.x,
                                       500 - 100 * corner.y));
    }
}

void ReadStep(pugi::xml_node group, int index, Step& step) {
    Attributes attributes(group);
    std::string hint = "line", layer;
    attributes.Read("data-hint", hint);
    if (hint != "line" && hint != "mesh") throw DrawingError("a hint is a line or a mesh, not a " + hint);
    const bool isMesh = hint == "mesh";
    step.mode = isMesh ? UnifiedSplineHintMode::Mesh : UnifiedSplineHintMode::Line;

    LineDrawnType lineType = isMesh ? LineDrawnType::Fill : LineDrawnType::Contour;
    LineAnimationType effect = LineAnimationType::None;
    step.settings.lineWidth = isMesh ? 0.35f : 0.14f;
    attributes.Read("data-line-type", lineType);
    attributes.Read("data-width", step.settings.lineWidth);
    attributes.Read("data-pixel-size", step.settings.pixelBrushSize);
    attributes.Read("data-effect", effect);
    attributes.Read("data-layer", layer);
    attributes.ExpectNoOthers("data-");
    CheckWidth(step.settings);
    step.settings.SetLineType(lineType);
    step.settings.SetAnimationType(effect);
    step.settings.SetRenderLayer(ReadLayer(layer, index + (isMesh ? 1 : kFirstLineLayer)));

    SvgShapes shapes = ReadSvgShapes(group, isMesh);
    step.splines = std::move(shapes.splines);
    step.settings.color = shapes.color;
    if (isMesh && lineType == LineDrawnType::Pixel) std::ranges::for_each(step.splines, CheckLiesOnCells);
}

// A drawing program leaves a copy behind when its step is moved; the picture would show the step twice.
void CheckLiesOnItsStep(pugi::xml_node copy, const std::vector<Step>& steps) {
    const std::string_view link = copy.attribute("href").as_string(copy.attribute("xlink:href").value());
    for (const Step& step : steps) {
        if (link != "#" + step.id || !copy.attribute("transform")) continue;
        throw DrawingError("step '" + step.id + "': the <use> that repeats it has to lie on it, without a transform");
    }
}

void ReadMotion(pugi::xml_node element, PartPlan& part) {
    FinalDrawingAnimationMotionPlan motion;
    bool isEnabled = true;
    Attributes attributes(element);
    attributes.Read("enabled", isEnabled);
    attributes.Read("type", motion.MotionType);
    attributes.Read("space", motion.Space);
    attributes.Read("loopMode", motion.LoopMode);
    attributes.Read("composeMode", motion.ComposeMode);
    attributes.Read("sequenceGroup", motion.SequenceGroup);
    attributes.Read("from", motion.From);
    attributes.Read("to", motion.To);
    attributes.Read("duration", motion.Duration);
    attributes.Read("delay", motion.Delay);
    attributes.Read("phaseOffset", motion.PhaseOffset);
    attributes.Read("loops", motion.Loops);
    attributes.Read("ease", motion.Ease);
    attributes.Read("useUnscaledTime", motion.UseUnscaledTime);
    attributes.ExpectNoOthers();
    if (motion.MotionType == FinalMotionType::None) throw DrawingError("a motion needs a type");
    if (!(motion.Duration > 0)) throw DrawingError("a motion takes time");
    if (isEnabled) part.Motions.push_back(motion);
}

std::vector<int> FindSteps(std::string_view ids, const std::vector<Step>& steps) {
    std::vector<int> indices;
    for (ids = Trim(ids); !ids.empty(); ids = Trim(ids)) {
        const std::string_view id = ids.substr(0, ids.find_first_of(" \t\r\n"));
        ids.remove_prefix(id.size());
        const auto step = std::find_if(steps.begin(), steps.end(), [&](const Step& s) { return s.id == id; });
        if (step == steps.end()) throw DrawingError(fmt::format("there is no step {}", id));
        const auto index = static_cast<int>(step - steps.begin());
        if (std::ranges::find(indices, index) == indices.end()) indices.push_back(index);
    }
    return indices;
}

// The parts and motions in an element; a part in another one moves with it.
void ReadParts(pugi::xml_node element, int parent, const std::vector<Step>& steps, std::vector<PartPlan>& parts) {
    for (const pugi::xml_node child : element.children()) {
        const std::string_view kind = child.name();
        if (kind == "motion" && parent >= 0) {
            ReadMotion(child, parts[static_cast<size_t>(parent)]);
        } else if (kind == "part") {
            About(fmt::format("part '{}'", child.attribute("name").value()), [&] {
                PartPlan& part = parts.emplace_back();
                const int index = static_cast<int>(parts.size()) - 1;
                Attributes attributes(child);
                std::string ids;
                Vec2 pivot{1000, 500};
                attributes.Read("name", part.PartName);
                attributes.Read("type", part.AnimatedPartType);
                attributes.Read("steps", ids);
                attributes.Read("pivot", pivot);
                attributes.Read("optional", part.Optional);
                attributes.ExpectNoOthers();
                if (IsBlank(part.PartName)) part.PartName = EnumName(part.AnimatedPartType);
                part.ParentPartIndex = parent;
                part.StepIndices = FindSteps(ids, steps);
                part.PivotLocalPosition = DrawingToWorld(pivot);
                ReadParts(child, index, steps, parts);
            });
        } else if (kind.find(':') == kind.npos) {  // those with a prefix are a drawing program's own notes
            throw DrawingError(fmt::format("<{}> is nothing that moves", kind));
        }
    }
}

}  // namespace

std::shared_ptr<const DrawingTemplate> DrawingTemplate::Load(const std::string& key) {
    const std::optional<std::string> svg = Resources::ReadText(key, {".svg"});
    if (!svg) return nullptr;
    try {
        return std::make_shared<const DrawingTemplate>(key, *svg);
    } catch (const DrawingError& error) {
        LogError("Resources/" + key + ".svg: " + error.what());
        return nullptr;
    }
}

std::shared_ptr<const DrawingTemplate> DrawingTemplate::LoadPart(const std::string& drawingId, int partIndex) {
    return Load(fmt::format("MultiplayerDrawings/{0}/{0} {1}", drawingId, partIndex));
}

DrawingTemplate::DrawingTemplate(std::string key, const std::string& svg) : _key(std::move(key)) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(svg.data(), svg.size());
    if (!result) {
        const auto line = 1 + std::count(svg.begin(), svg.begin() + result.offset, '\n');
        throw DrawingError(fmt::format("line {}: {}", line, result.description()));
    }
    const pugi::xml_node drawing = document.child("svg");
    if (std::string_view(drawing.attribute("viewBox").value()) != "0 0 2000 1000") {
        throw DrawingError("a drawing is made on viewBox=\"0 0 2000 1000\"");
    }
    if (drawing.find_node(
            [](pugi::xml_node node) { return std::string_view(node.name()) == "style" && node.first_child(); })) {
        throw DrawingError("its colours have to stand with their paths, not in a <style>");
    }
    for (const pugi::xml_node group : drawing.children("g")) {
        const std::string id = group.attribute("id").value();
        About(id.empty() ? fmt::format("step {}", _steps.size() + 1) : "step '" + id + "'", [&] {
            if (id.empty()) throw DrawingError("it needs an id");
            if (std::any_of(_steps.begin(), _steps.end(), [&](const Step& step) { return step.id == id; })) {
                throw DrawingError("there are two of them");
            }
            Step step{id, {}, {}, {}};
            ReadStep(group, static_cast<int>(_steps.size()), step);
            _steps.push_back(std::move(step));
        });
    }
    if (_steps.empty()) throw DrawingError("it has no steps");
    for (const pugi::xml_node copy : drawing.children("use")) CheckLiesOnItsStep(copy, _steps);
    for (const pugi::xml_node metadata : drawing.children("metadata")) ReadParts(metadata, -1, _steps, _parts);
}

GuidedDrawingSession& DrawingTemplate::Instantiate(Node* parent) const {
    Node& root = Node::Create(_key.substr(_key.rfind('/') + 1), parent);
    auto& session = root.Add<GuidedDrawingSession>();
    if (!_parts.empty()) root.Add<FinalDrawingAnimationAuthoring>().Parts = _parts;
    for (const Step& step : _steps) {
        Node& node = Node::Create(step.id, &root);
        node.Add<SplineContainer>().splines = step.splines;
        auto& host = node.Add<SplineStepHost>();
        host.mode = step.mode;
        host.settings = step.settings;
        host.referenceId = static_cast<int>(Fnv1a32(step.id, Fnv1a32(_key)) | 1);
        session.renderables.push_back(host);
    }
    return session;
}

}  // namespace quenrel
