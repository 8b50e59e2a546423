#include "Engine/Services/ShareSheet.h"

#include <fmt/format.h>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Time.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

Path FreeName(const Path& folder, Ticks now, const std::string& ending) {
    const Date date = Date::From(now);
    const TimeOfDay time = TimeOfDay::From(now);
    const std::string moment = fmt::format("{}-{:02}-{:02} {:02}.{:02}.{:02}", date.year, date.month, date.day,
                                           time.hour, time.minute, time.second);
    Path file = folder / (moment + ending);
    for (int copy = 2; Files::Exists(file); ++copy) file = folder / fmt::format("{} ({}){}", moment, copy, ending);
    return file;
}

}  // namespace

Task<Path> DesktopShareSheet::Show(ShareRequest request) {
    if (request.file.empty()) {
        Clipboard::SetText(request.text);
        co_return Path();
    }
    co_await Background([folder = _folder, open = _open, file = request.file, now = WallClock::LocalNow()] {
        const Path kept = FreeName(folder, now, file.extension());
        Files::CopyOver(file, kept);
        open(kept);
    });
    co_return _folder;
}

}  // namespace quenrel
