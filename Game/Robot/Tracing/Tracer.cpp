#include "Game/Robot/Tracing/Tracer.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Pointer.h"
#include "Game/DadiZaze/Battle/DadiZazeBattleManager.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Robot/Tracing/Colouring.h"
#include "Game/Robot/Tracing/PixelWays.h"

namespace quenrel {

namespace {

constexpr float kFlatness = 0.001f;      // world units: a hand draws round
constexpr double kCameraGlide = 1.1;     // seconds
constexpr float kColouringPace = 3;      // times a line's speed
constexpr float kNoDrift = 0.03f;        // world units: it gets no more careful than that
constexpr double kChoosingAColor = 1.2;  // seconds

// A stroke can't begin on top of a tool: begin at the other end, or somewhere else on a closed line.
void BeginBesideTools(Way& stroke, bool isClosed, const Camera& camera) {
    const auto isCovered = [&](Vec2 point) { return Pointer::IsOverUi(camera.WorldToScreen(point)); };
    if (!isCovered(stroke.front())) return;
    if (!isClosed) return (void)std::ranges::reverse(stroke);
    stroke.pop_back();
    std::ranges::rotate(stroke, std::ranges::find_if_not(stroke, isCovered));
    stroke.push_back(stroke.front());
}

// A child's hand strays to either side of its way, a few times along each line, by up to so many world units.
void Wobble(Way& stroke, float wobble) {
    for (Vec2& p : stroke) p += Vec2(std::sin(3 * (p.x + p.y)), std::sin(4 * (p.y - p.x))) * (wobble / std::sqrt(2.0f));
}

// Slowly, and alike for all that is drawn at one place: the picture gets other proportions, but stays in one piece.
void Drift(Way& stroke, const Hand& hand) {
    for (Vec2& p : stroke) {
        const float direction = hand.speed + 0.35f * p.x + 0.5f * p.y;  // another for every hand
        p += Vec2(std::cos(direction), std::sin(direction)) * hand.drift;
    }
}

void Draw(Robot& robot, const Way& stroke, float share, const Camera& camera, float speed) {
    float length = 0;
    for (size_t i = 1; i < stroke.size(); ++i) length += Distance(stroke[i - 1], stroke[i]);
    float left = length * share;
    std::vector<Vec2> pixels{camera.WorldToScreen(stroke.front())};
    for (size_t i = 1; i < stroke.size() && left > 0; ++i) {
        const float way = Distance(stroke[i - 1], stroke[i]);
        if (way > 0) pixels.push_back(camera.WorldToScreen(Lerp(stroke[i - 1], stroke[i], std::min(1.0f, left / way))));
        left -= way;
    }
    robot.Draw(Robot::Tool::Finger, pixels, speed);
}

const SplineStepHost* FigureOnSheet() {
    const auto* battle = World::Current().Find<DadiZazeBattleManager>();
    return battle ? battle->ActiveHint() : nullptr;
}

// None during a countdown and after the last step. To be asked anew after every wait: a match's time may run out in the
// middle of a stroke, and take its scene along.
const Step* StepOf(Ref<GuidedDrawingSession> session) {
    const Step* step = session && session->CanNavigateSteps() ? session->StepManager()->CurrentStep() : nullptr;
    return step && step->StepHost ? step : nullptr;
}

Ref<GuidedDrawingSession> AwaitSession(Robot& robot) {
    for (const double end = Time::Now() + 30; Time::Now() < end; robot.Step()) {
        if (auto* session = World::Current().Find<GuidedDrawingSession>(); StepOf(session)) return session;
    }
    throw RobotError("nothing is being drawn");
}

struct Stroke {
    Way way;
    float pace = 1;  // times the hand's speed
};

// Only a hand that takes its time has habits: it colours the edge first, and then at a slant.
std::vector<Stroke> StrokesFor(SplineStepHostBase& hint, const Hand& hand, const Camera& camera) {
    const std::vector<Spline>& splines = hint.GetReferenceSplines()->splines;
    std::vector<Way> paths;
    for (const Spline& spline : splines) {
        Way& path = paths.emplace_back();
        for (const Vec3 point : spline.Flatten(kFlatness)) path.push_back(hint.GetNode().WorldPoint(point).XY());
    }
    std::vector<Stroke> strokes;
    const auto add = [&](std::vector<Way> ways, float pace, bool areClosed = false) {
        for (Way& way : ways) {
            Wobble(way, hand.wobble);
            Drift(way, hand);
            BeginBesideTools(way, areClosed, camera);
            strokes.push_back({std::move(way), pace});
        }
    };
    if (hint.settings.LineType() == LineDrawnType::Pixel) {
        add(PixelWays(paths, hint.settings.pixelBrushSize).strokes, kColouringPace);
        return strokes;
    }
    const float width = hint.settings.lineWidth * kInkWidthMul;
    for (size_t i = 0; i < paths.size(); ++i) {
        if (hint.ReferenceKind() != HintReferenceKind::Mesh) {
            add({paths[i]}, 1, splines[i].IsClosed());
        } else if (hand.pause > 0) {
            add(EdgeStrokes(paths[i], width), kColouringPace / 2);
            add(FillStrokes(paths[i], width, Random::Range(0.3f, 0.9f)), kColouringPace);
        } else {
            add(FillStrokes(paths[i], width, 0), kColouringPace);
            add(EdgeStrokes(paths[i], width), kColouringPace);
        }
    }
    return strokes;
}

// Around its usual length, and now and then much longer: a child looks at what the others do.
void Hesitate(Robot& robot, float seconds) {
    if (seconds > 0) robot.Sleep(seconds * (Random::Value() < 0.12f ? 3 : Random::Range(0.5f, 1.3f)));
}

// Ink, white, greys and browns stay what they are, and no colour turns into a glaring one.
Color ToTaste(Color color, float degrees) {
    constexpr std::pair<float, float> kGlaring[] = {{46, 110}, {160, 196}, {280, 322}};  // lime, cyan, magenta
    Hsv hsv = ToHsv(color);
    const float was = hsv.h * 360;
    const bool isBrown = was < 60 && hsv.v < 0.92f;
    if (degrees == 0 || hsv.s < 0.25f || hsv.v < 0.7f || isBrown) return color;
    float hue = std::fmod(was + degrees + 360, 360.0f);
    for (const auto& [from, to] : kGlaring) {
        if (hue > from && hue < to) hue = degrees > 0 ? std::max(was, from) : std::min(was, to);
    }
    hsv.h = hue / 360;
    return FromHsv(hsv, color.a);
}

// And no more: without a stroke, Back leads to the step before.
void TakeAllBack(Robot& robot, Ref<GuidedDrawingSession> session) {
    for (size_t left = StepOf(session) ? StepOf(session)->Lines.size() : 0; left > 0; --left)
        robot.Run({"tap", "BackButton"});
}

// Begins the stroke, drifts off, looks at it and takes it back.
void Slip(Robot& robot, Ref<GuidedDrawingSession> session, Way way, const Hand& hand) {
    constexpr float kDrift = 0.16f;  // sideways, for each unit from where it began
    const Vec2 start = way.front();
    for (Vec2& p : way) p += (p - start).Perpendicular() * kDrift;
    Draw(robot, way, 0.4f, *Camera::Main(), hand.speed);
    robot.Sleep(0.5 + hand.pause);
    TakeAllBack(robot, session);
    Hesitate(robot, hand.pause / 2);
}

void TraceStep(Robot& robot, Hand hand, bool slips) {
    const Ref<GuidedDrawingSession> session = AwaitSession(robot);
    robot.Sleep(kCameraGlide);  // to the hint
    if (!StepOf(session)) throw RobotError("nothing is being drawn");
    const Ref<Camera> camera = Camera::Main();
    const Color hinted = StepOf(session)->StepHost->settings.color;
    std::vector<Stroke> strokes = StrokesFor(*StepOf(session)->StepHost, hand, *camera);
    if (const Color color = ToTaste(hinted, hand.taste); color != hinted) {
        session->UpdateLineColor(color);
        robot.Sleep(kChoosingAColor);
    }
    Hesitate(robot, hand.pause);
    if (slips && camera && !strokes.empty()) Slip(robot, session, strokes.front().way, hand);

    for (size_t next = 0; next < strokes.size() && StepOf(session);) {
        const Stroke& stroke = strokes[next++];
        const size_t gone = StepOf(session)->DeletedLines.size();
        const float mood = hand.pause > 0 ? Random::Range(0.75f, 1.3f) : 1;
        Draw(robot, stroke.way, hand.share, *camera, hand.speed * stroke.pace * mood);
        Hesitate(robot, hand.pause / 3);
        if (hand.drift < kNoDrift || !StepOf(session) || StepOf(session)->DeletedLines.size() == gone) continue;
        // Too far off, the game has dissolved it. Rather than leave a gap, once more from the step's start, with care.
        TakeAllBack(robot, session);
        hand.drift *= 0.7f;
        if (StepOf(session)) strokes = StrokesFor(*StepOf(session)->StepHost, hand, *camera);
        next = 0;
    }
}

}  // namespace

void Trace(Robot& robot, const Hand& hand) { TraceStep(robot, hand, hand.slips > 0); }

void DrawAllSteps(Robot& robot, const Hand& hand) {
    const Ref<GuidedDrawingSession> session = AwaitSession(robot);
    const int steps = session->StepManager()->TotalSteps();
    int slipsLeft = static_cast<int>(hand.slips);
    for (int step = session->StepManager()->CurrentStepIndex(); step < steps; ++step) {
        // Early on: that is where the long strokes are.
        const bool slips = slipsLeft > 0 && Random::Range(step, steps / 2) < step + slipsLeft;
        slipsLeft -= slips;
        TraceStep(robot, hand, slips);
        robot.Run({"tap", "NextButton"});
        if (StepOf(session) && StepOf(session)->StepIndex == step)
            throw RobotError("step " + std::to_string(step + 1) + " doesn't lead on");
    }
}

void CastFigure(Robot& robot, const Hand& hand) {
    constexpr int kSteps = 200;  // a hand strays from straight lines too
    const Ref<const SplineStepHost> figure = FigureOnSheet();
    if (!figure) throw RobotError("no battle is running");
    Way way;
    for (int i = 0; i <= kSteps; ++i) {
        const Vec3 point = figure->GetReferenceSplines()->splines.front().At(static_cast<float>(i) / kSteps);
        way.push_back(figure->GetNode().WorldPoint(point).XY());
    }
    Wobble(way, hand.wobble);
    robot.Sleep(hand.pause);
    if (figure) Draw(robot, way, hand.share, *Camera::Main(), hand.speed);
}

void FightBattle(Robot& robot, const Hand& hand) {
    do {
        CastFigure(robot, hand);
    } while (FigureOnSheet());
}

}  // namespace quenrel
