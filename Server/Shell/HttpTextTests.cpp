#include "Server/Shell/HttpText.h"

#include <gmock/gmock.h>

#include "Server/Common/Refusal.h"
#include "Server/Rooms/MutationTests.h"
#include "Server/Shell/ClientTests.h"

namespace quenrel::server {
namespace {

const std::vector<std::string> kRequests = {
    Get("/", "Folded: a\r\n b\r\n \r\nX-Forwarded-For: ::1, 10.0.0.1\r\n"),
    Post("/", "body"),
    Upgrade(),
    kChunked + "0\r\n\r\n",
    kChunked + "2\r\nab\r\n1;a=\"b\"\r\nc\r\n0;d\r\nLate: x\r\n\r\n",
};

// How many bytes had arrived when it was whole; 0 for never.
size_t WholeAfter(const std::string& request, size_t piece) {
    RequestReader reader;
    std::string input;
    for (size_t at = 0; at < request.size(); at += piece) {
        if (reader.Read(input += request.substr(at, piece))) return std::min(at + piece, request.size()) - input.size();
    }
    return 0;
}

TEST(HttpTextTest, ARequestIsWholeWithItsLastByteHoweverItIsCut) {
    for (const std::string& request : kRequests) {
        for (size_t piece = 1; piece < request.size(); ++piece)
            ASSERT_EQ(WholeAfter(request + "GET", piece), request.size()) << request << " in pieces of " << piece;
    }
}

TEST(HttpTextTest, ASpoiledRequestIsReadAwaitedOrRefused) {
    Mutator mutator;
    for (int round = 0; round < 5000; ++round) {
        const std::string request = mutator.Spoil(mutator.OneOf(kRequests));
        try {
            EXPECT_LE(WholeAfter(request, 1 + mutator.Below(request.size() / 2 + 1)), request.size());
        } catch (const Refusal& refusal) {
            EXPECT_THAT(refusal.ToResponse().status, testing::AnyOf(400, 413));
        }
    }
}

}  // namespace
}  // namespace quenrel::server
