#pragma once

#include <vector>

#include "Engine/Base/Fields.h"
#include "Engine/Network/Network.h"

namespace quenrel {

// What passes between a game and a LocalServer in place of bytes on a socket.
struct Parcel {
    enum class Kind { Request, Answer, NoAnswer, Connect, Frame, HangUp, Event };

    Kind kind = Kind::Request;
    int id = 0;        // of the request or the line
    std::string text;  // a body, a frame or a reason
    int code = 0;
    std::string method, url;
    std::map<std::string, std::string> headers;
    LineEvent::Kind event = LineEvent::Kind::Frame;
    FIELDS(kind, id, text, code, method, url, headers, event)
};
using Parcels = std::vector<Parcel>;

}  // namespace quenrel
