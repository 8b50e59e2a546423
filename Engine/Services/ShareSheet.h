// How a picture or a text leaves the game for somebody else.
#pragma once

#include <functional>
#include <string>

#include "Engine/Async/Task.h"
#include "Engine/Data/Files.h"

namespace quenrel {

struct ShareRequest {
    std::string subject, text;
    Path file;  // may be empty
};

class IShareSheet {
public:
    virtual ~IShareSheet() = default;
    // Gives the folder in which the file is kept now; none for a text, which is on the clipboard. Fails when nothing
    // came of it.
    virtual Task<Path> Show(ShareRequest request) = 0;
};

// A desktop has no such sheet. A file is kept in a folder, under a name that no other has there, and opened; a text
// alone goes to the clipboard.
class DesktopShareSheet : public IShareSheet {
public:
    using Open = std::function<void(const Path&)>;  // on a worker

    DesktopShareSheet(Path folder, Open open) : _folder(std::move(folder)), _open(std::move(open)) {}
    Task<Path> Show(ShareRequest request) override;

private:
    Path _folder;
    Open _open;
};

}  // namespace quenrel
