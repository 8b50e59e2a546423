#pragma once

#include <memory>

#include "Game/Multiplayer/Storage/RemoteDrawingData.h"

namespace quenrel {

// A record as the game would take it, so that a moderator judges what children would see. A null among its lines is a
// line without points, which is neither drawn nor counted as drawable; only in the first place does it mean more.
struct UploadedDrawing : RemoteDrawingData {
    bool IsFirstLineMissing = false;
};
using UploadedDrawingRef = std::shared_ptr<const UploadedDrawing>;

// None for "null". Throws for what is no record.
UploadedDrawingRef ReadUploadedDrawing(std::string_view json);

inline constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
inline std::string_view WithoutByteOrderMark(std::string_view text) {
    return text.starts_with(kByteOrderMark) ? text.substr(kByteOrderMark.size()) : text;
}

inline bool IsDrawable(const LineDataForSave& line) {
    return line.Kind == SavedLineKind::LineRenderer && !line.Points.empty();
}

Rect AreaOf(const RemoteDrawingData& drawing);  // in its own units; empty when nothing is drawable

}  // namespace quenrel
