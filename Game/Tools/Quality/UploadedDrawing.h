#pragma once

#include <memory>

#include "Game/Multiplayer/Storage/RemoteDrawingData.h"

namespace quenrel {

// A record as the game would take it for the part in whose folder it lies, so that a moderator judges what children
// would see. A null among its lines is a line without points, which is neither drawn nor counted as drawable; only in
// the first place does it mean more.
struct UploadedDrawing : RemoteDrawingData {
    std::string DrawingId;
    int Part = 0;
    bool IsFirstLineMissing = false;
};
using UploadedDrawingRef = std::shared_ptr<const UploadedDrawing>;

// Its path on the server, or of a copy on this machine, says whose part it is: ".../TeaParty/TeaParty_0/....json". None
// for "null". Throws for what is no record, and for a path that names no part of a picture that the game has.
UploadedDrawingRef ReadUploadedDrawing(std::string_view json, std::string_view path);

inline constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
inline std::string_view WithoutByteOrderMark(std::string_view text) {
    return text.starts_with(kByteOrderMark) ? text.substr(kByteOrderMark.size()) : text;
}

inline bool IsDrawable(const LineDataForSave& line) {
    return line.Kind == SavedLineKind::LineRenderer && !line.Points.empty();
}

}  // namespace quenrel
