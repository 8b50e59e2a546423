// The server's way of saying no. Thrown wherever a request turns out not to be served, and made an answer once.
#pragma once

#include <string>

#include "Server/Common/Http.h"

namespace quenrel::server {

enum class Refused {
    InvalidArgument,
    TooLarge,  // an invalid argument with a status of its own
    FailedPrecondition,
    Unauthenticated,
    PermissionDenied,
    NotFound,
    AlreadyExists,
    ResourceExhausted,
    Unavailable,
};

struct Refusal {
    Refused code;
    std::string why;  // our own words, never the request's

    // {"error": {"code": "not-found", "message": "not-found: <why>"}} with the code's status.
    Response ToResponse() const;
};

}  // namespace quenrel::server
