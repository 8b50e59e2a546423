// What it takes to paint a stroke, in square units of a brush's stamps. Each player of a match has a fixed share of
// that, so that a frame in which all is painted anew stays a frame on a weak machine. Strokes beyond the share are
// plain ink.
//
// It goes by the finished strokes and their order alone, never by a device or a clock: so all games come to the same.
#pragma once

namespace quenrel {

struct FinalStrokeData;
struct LineDataForSave;

inline constexpr double kPaintShare = 5500;
inline constexpr float kWidestBrush = 0.35f;  // that there is; a wider one is shown like it

double PaintCostOf(const FinalStrokeData& stroke);  // 0 for plain ink
double PaintCostOf(const LineDataForSave& stroke);
void MakePlain(LineDataForSave& stroke);

}  // namespace quenrel
