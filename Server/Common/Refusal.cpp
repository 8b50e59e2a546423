#include "Server/Common/Refusal.h"

#include "Engine/Data/Json.h"

namespace quenrel::server {

namespace {

std::pair<int, std::string> StatusAndName(Refused code) {
    switch (code) {
        case Refused::InvalidArgument:
            return {400, "invalid-argument"};
        case Refused::TooLarge:
            return {413, "invalid-argument"};
        case Refused::FailedPrecondition:
            return {400, "failed-precondition"};
        case Refused::Unauthenticated:
            return {401, "unauthenticated"};
        case Refused::PermissionDenied:
            return {403, "permission-denied"};
        case Refused::NotFound:
            return {404, "not-found"};
        case Refused::AlreadyExists:
            return {409, "already-exists"};
        case Refused::ResourceExhausted:
            return {429, "resource-exhausted"};
        case Refused::Unavailable:
            break;
    }
    return {503, "unavailable"};
}

}  // namespace

Response Refusal::ToResponse() const {
    const auto [status, name] = StatusAndName(code);
    return {.status = status,
            .body = R"({"error":{"code":")" + name + R"(","message":)" + ToJson(name + ": " + why) + "}}"};
}

}  // namespace quenrel::server
