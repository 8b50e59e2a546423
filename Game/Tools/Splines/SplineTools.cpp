/*
 * The commands of the spline tools. A command declares its options, reads the line, lets a
 * component work on containers in a world, and stores the result in a drawing. The commands that
 * change a drawing share Edit, which reads the file, gives out its steps and gathers what was
 * stored. Options have to be declared before the line is read, which Edit does in its constructor.
 * Saving comes last, so an error before it leaves the file on disk as it was.
 */
#include "Game/Tools/Splines/SplineTools.h"

#include <pugixml.hpp>

#include "Engine/Base/Log.h"
#include "Engine/Scene/World.h"
#include "Game/GuidedDrawing/Templates/SvgPath.h"
#include "Game/Tools/Frame/ToolWindow.h"
#include "Game/Tools/Splines/DrawingFile.h"
#include "Game/Tools/Splines/SVGToSplines.h"
#include "Game/Tools/Splines/SplineMatcher.h"
#include "Game/Tools/Splines/SplineMerger.h"
#include "Game/Tools/Splines/SplinePositionResetter.h"
#include "Game/Tools/Splines/TessellationTest.h"

namespace quenrel {

namespace {

// The options are filled in when the line is read, so look has to live until then. Its values
// before that are the defaults.
void LookOptions(CommandLine& line, StepLook& look) {
    line.Option("mesh", look.isMesh, "a new step is a shape to colour in, not a line");
    line.Option("color", look.color, "of a new step");
}

// For example "Step low: open with 3 knots, open with 2 knots".
std::string Describe(const std::string& id, const SplineContainer& step) {
    std::vector<std::string> splines;
    for (const Spline& spline : step.splines) {
        splines.push_back(
            fmt::format("{} with {} knots", spline.IsClosed() ? "closed" : "open", spline.Knots().size()));
    }
    return fmt::format("Step {}: {}\n", id, fmt::join(splines, ", "));
}

// Only paths are imported. Names what else is drawn in the SVG; what stands in its defs isn't, such as a clip's rect.
std::vector<std::string> FindOtherShapes(const std::string& svg) {
    pugi::xml_document document;
    document.load_buffer(svg.data(), svg.size());  // as far as it can be read
    std::vector<std::string> found;
    for (const char* shape : {"circle", "ellipse", "rect", "line", "polyline", "polygon", "text", "image", "use"}) {
        // local-name() also finds elements with a prefix, such as s:circle.
        const auto drawn = fmt::format("//*[local-name()='{}'][not(ancestor::*[local-name()='defs'])]", shape);
        // One match is enough: a shape is named once, however many there are.
        if (document.select_node(drawn.c_str())) found.emplace_back(shape);
    }
    return found;
}

// What the tools share that change a drawing: DRAWING.svg [STEP ...] [--out FILE].
class Edit {
public:
    // Reads the line. Without a step named, all are meant.
    Edit(CommandLine& line, size_t leastSteps) {
        // Comes after the caller's own options and before the line is read.
        line.Option("out", _out, "the file to write, in place of the one that was read");
        // The first word is the drawing and the rest are steps, so leastSteps is 1 where naming
        // none makes no sense.
        const std::vector<std::string> words = line.Read(1 + leastSteps);
        file = DrawingFile(words[0]);
        steps = words.size() > 1 ? std::vector(words.begin() + 1, words.end()) : file.StepIds();
        // Without --out the drawing that was read is written over.
        if (_out.empty()) _out = words[0];
    }

    SplineContainers Containers() const {
        SplineContainers containers;
        // Step makes a new node at each call, so these containers are apart from any that the
        // caller got before.
        for (const std::string& id : steps) containers.emplace_back(file.Step(id));
        return containers;
    }
    void Store(const std::string& id, const SplineContainer& step, const StepLook& look = {}) {
        // Changes the drawing in memory; the disk is untouched until Save.
        file.Store(id, step, look);
        _changes += Describe(id, step);
    }
    void Save() const {
        // Throws if the drawing can't be saved, and then no change is reported.
        file.Save(_out);
        fmt::print("{}Wrote {}\n", _changes, _out);
    }

    DrawingFile file;
    std::vector<std::string> steps;

private:
    // Steps come out as nodes, which need a World; this one lasts as long as the edit.
    World _world;
    std::string _out, _changes;
};

}  // namespace

void ImportSvg(CommandLine& line) {
    StepLook look;
    float scale = 1;
    Vec2 position;
    bool replaces = false;
    LookOptions(line, look);
    line.Option("scale", scale, "units of the drawing for each one of the SVG");
    line.Option("position", position, "where on the page the SVG's origin comes to lie");
    line.Option("replace", replaces, "writes over a drawing that is there, with all that was done in it by hand");
    const std::vector<std::string> files = line.Read(2, 2);
    if (Files::Exists(files[1])) {
        // Checked before --replace is looked at, so that option can't make an SVG overwrite
        // itself. Both checks come before any work is done.
        if (std::filesystem::equivalent(files[0], files[1])) throw ToolError("The drawing needs a file of its own");
        if (!replaces) throw ToolError(files[1] + " is there already; --replace writes over it");
    }

    World world;
    Node& page = Node::Create("Import");
    // A world unit is 100 units of the drawing. With --scale 0.5 and --position "200 100" an x of
    // 750 comes to lie at 200 + 375 = 575. The pose reaches the file because Store takes curves as
    // they lie in the world.
    page.SetLocalPose(DrawingToWorld(position), {}, {scale / 100, scale / 100, 1});
    auto& import = page.Add<SVGToSplines>();
    import.svgContent = Files::Read(files[0]);
    import.ParseAndGenerateSplines();
    if (import.svgContent.find("transform=") != std::string::npos) LogWarning("The SVG's transforms are left out.");
    if (const std::vector<std::string> shapes = FindOtherShapes(import.svgContent); !shapes.empty()) {
        LogWarning(fmt::format("Left out, as they are no paths: {}. Make them paths first.", fmt::join(shapes, ", ")));
    }

    // Starts from an empty page, so nothing of a drawing that is replaced carries over.
    DrawingFile drawing;
    std::string steps;
    for (const SplineContainer* step : page.GetAllBelow<SplineContainer>()) {
        const std::string& id = step->GetNode().Name();
        // The import gives each container exactly one spline, so the first is there, though it may
        // have no length, as with a path that only moves.
        if (step->splines[0].Length() > 0) {
            drawing.Store(id, *step, look);
            steps += Describe(id, *step);
        } else {
            LogWarning(id + " has nothing to trace, and is left out.");
        }
    }
    drawing.Save(files[1]);
    fmt::print("{}Wrote {}\n", steps, files[1]);
}

void MergeSplines(CommandLine& line) {
    std::string into = "Merged";
    bool isSingle = false;
    StepLook look;
    line.Option("into", into, "the step that gets them; it is made when it is missing");
    line.Option("single", isSingle, "as one open spline through all their knots");
    LookOptions(line, look);
    Edit edit(line, 1);

    // An existing step brings its own splines, and the merged ones are added behind them. A
    // missing one starts with an empty container.
    SplineContainer& target =
        edit.file.HasStep(into) ? edit.file.Step(into) : Node::Create(into).Add<SplineContainer>();
    auto& merger = target.GetNode().Add<SplineMerger>();
    merger.sourceContainers = edit.Containers();
    // With --single the splines that the step already had still stay apart; only the sources are
    // joined.
    isSingle ? merger.MergeAllIntoSingleSpline() : merger.MergeSplinesAsSeparate();
    edit.Store(into, target, look);
    edit.Save();
}

void CombineSplines(CommandLine& line) {
    std::string name = "CombinedSpline";
    StepLook look;
    line.Option("name", name, "of the new step");
    LookOptions(line, look);
    Edit edit(line, 1);
    // Store would replace the curves of a step that exists, so a taken name is turned away.
    if (edit.file.HasStep(name)) throw ToolError("There is a step " + name + " already; give another --name");

    auto& matcher = Node::Create("Matcher").Add<SplineMatcher>();
    matcher.splineContainers = edit.Containers();
    matcher.CreateCombinedSpline();  // every step of a file has the two knots that it takes
    // The combined spline is on a child of the matcher's node, not on the node itself.
    edit.Store(name, *matcher.GetNode().GetBelow<SplineContainer>(), look);
    edit.Save();
}

void RoundKnots(CommandLine& line) {
    // Taken from the component, so that the tool and the component share one default.
    float roundStep = SplineMerger().roundStep;
    line.Option("round-step", roundStep, "of the grid, in world units; a cell of a pixel picture is 0.6");
    Edit edit(line, 0);
    // RoundAllKnots would only log a warning, and the file would be written all the same.
    if (!(roundStep > 0)) throw ToolError("roundStep must be > 0.");

    for (const Ref<SplineContainer>& step : edit.Containers()) {
        // The merger rounds the container on its own node, so it is put on the step itself and
        // needs no sources.
        auto& merger = step->GetNode().Add<SplineMerger>();
        merger.roundStep = roundStep;
        merger.RoundAllKnots();
        edit.Store(step->GetNode().Name(), *step);
    }
    edit.Save();
}

void ResetPositions(CommandLine& line) {
    Edit edit(line, 0);
    for (const std::string& id : edit.steps) {
        // Step would give a node that is at the origin already. This one stands where the
        // transform put it, so there is a move to take into the curves.
        SplineContainer& step = edit.file.PlacedStep(id);
        // Adding it is enough: it does its work when it is enabled.
        step.GetNode().Add<SplinePositionResetter>();
        edit.Store(id, step);
    }
    edit.Save();
}

void ShowTessellation(CommandLine& line) {
    Color color = TessellationTest().color;
    line.Option("color", color, "of the square");
    // Made before the line is read, as the window has options of its own, such as --size.
    ToolWindow window(line);
    line.Read(0, 0);

    window.Open("Tessellation");
    // The prefab has to carry a TessellationTest, as the pointer is used unchecked.
    TessellationTest& test = *window.Make("Workshop/Tessellation").Get<TessellationTest>();
    test.color = color;
    test.GenerateSquare();
    window.Run();
}

}  // namespace quenrel
