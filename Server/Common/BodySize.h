// How large a request's body may be. The shell asks while it arrives, the Api of what it is handed.
#pragma once

#include "Server/Common/Refusal.h"

namespace quenrel::server {

// An upload may be larger than any other request, and take longer.
inline bool IsUpload(const Request& request) {
    return request.method == "POST" && request.target.starts_with("/v0/b/quenrel/o?");
}

inline void CheckBodySize(const Request& request, uint64_t bytes) {
    if (bytes > (IsUpload(request) ? 1024 : 64) * 1024u) throw Refusal{Refused::TooLarge, "the body is too large"};
}

}  // namespace quenrel::server
