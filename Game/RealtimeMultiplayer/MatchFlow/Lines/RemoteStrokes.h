// The finished strokes of another player's seat, in the order they were drawn. The same stroke reaches us in up to
// three ways: drawn live, as a record in one piece right after that, and with all that its author has drawn, after a
// return. This knows them apart, so that the page has each stroke once, and only while its author has it.
#pragma once

#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"

namespace quenrel {

// Points are smoothed and thinned on their way, but these stay as they were.
struct StrokeIdentity {
    int player = 0;  // whoever draws in a seat that was left may copy what is there
    int stepIndex = 0, sortingOrder = 0;
    Vec2 start;
    std::optional<Vec2> end;  // known once its record has come, which is when the room keeps it

    static StrokeIdentity OfRecord(int player, const LineDataForSave& record);
    bool Fits(const StrokeIdentity& record) const;
};

class RemoteStrokes {
public:
    // What a player may have on the page. A part has some 60 strokes, and a child who colours in with the widest brush
    // and never rests has used up this ink after 20 minutes.
    static constexpr size_t kMostStrokes = 3000, kMostPoints = 800'000;
    static constexpr double kMostInk = 15'000;  // square units
    // Their records tell which strokes are within the seat's share of paint. This holds for somebody whose records are
    // shorter than what was drawn.
    static constexpr double kMostPaint = 1.5 * kPaintShare;

    // Gives an empty line for a stroke, or none.
    using MakeLine = std::function<std::unique_ptr<IReplayLineRenderer>(const LineDataForSave&)>;
    explicit RemoteStrokes(MakeLine makeLine) : _makeLine(std::move(makeLine)) {}

    // Others will only ever see the record, once it has come. Whether the stroke as it was drawn looks like that.
    static bool IsTrueTo(const LineDataForSave& record, const LineDataForSave& drawn);

    void AddDrawn(LineDataForSave stroke, const StrokeIdentity& identity);
    // Records have at least two points.
    void AddJustFinished(int player, LineDataForSave record);
    // All that the player has. What else of theirs is here goes. Whether anything was new.
    bool ShowAllOf(int player, std::vector<LineDataForSave> records);

    void Undo(const StrokeIdentity& record);
    void UndoOneWithoutRecord();  // the latest
    // Their records will never come, so their author, who gets the drawing back from the room, has lost them too.
    void DropThoseWithoutRecord();
    void Clear();

    std::vector<LineDataForSave> Saved() const;

private:
    struct Stroke {
        LineDataForSave saved;
        StrokeIdentity identity;
        std::unique_ptr<IReplayLineRenderer> line;
    };
    using Place = std::list<Stroke>::iterator;
    struct Space {
        size_t strokes = 0, points = 0;
        double ink = 0, paint = 0;
    };

    std::unique_ptr<IReplayLineRenderer> Draw(const LineDataForSave& stroke) const;
    bool Insert(Place place, LineDataForSave saved, const StrokeIdentity& identity);
    Place Erase(Place place);
    void Count(const Stroke& stroke, int times);  // -1 gives its space back
    Place FindLast(const std::function<bool(const Stroke&)>& isMeant);

    MakeLine _makeLine;
    std::list<Stroke> _strokes;                          // thousands may come or go at once, each amid the others
    std::optional<StrokeIdentity> _undoneWithoutRecord;  // the latest
    std::map<int, Space> _taken;                         // by player
};

}  // namespace quenrel
