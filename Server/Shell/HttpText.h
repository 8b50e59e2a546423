// HTTP/1.1's bytes: reads a request as it arrives, within our bounds, and writes the head of an answer.
#pragma once

#include <memory>

#include "Server/Common/Http.h"

namespace quenrel::server {

// A request, and what its headers say to the shell.
struct Arrived {
    Request request;
    std::string forwardedFor;  // the last entry
    std::string webSocketKey;  // of an upgrade to the one version there is
    std::string host, origin;  // a browser says from which page it asks
    bool expectsContinue = false;
    bool keepAlive = false;
};

class RequestReader {
public:
    RequestReader();
    ~RequestReader();

    // Takes what it can use off the front, and says whether the request is whole. Throws Refusal.
    bool Read(std::string& input);

    Arrived arrived;  // filled once the headers are in; the body grows

private:
    class Parser;
    std::unique_ptr<Parser> _parser;
};

std::string AnswerHead(const Response& response, bool keepAlive);

}  // namespace quenrel::server
