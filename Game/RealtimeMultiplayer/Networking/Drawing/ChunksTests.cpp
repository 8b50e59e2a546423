/*
 * Tests the cutting by units and by bytes, then the gathering: order, repeats, crowding and
 * expiry. Most of them feed single pieces through the fixture's Add, where "(open)" stands for no
 * text yet.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"

#include "Engine/Testing/TestWorld.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeChunks.h"

namespace quenrel {
namespace {

using Chunk = RealtimeFinalStrokeChunkDto;
using Pieces = std::vector<std::string_view>;

struct Chunks : TestWorld {
    std::string Add(int sender, std::string id, int index, int total, std::string piece) {
        return incoming.Add(sender, Chunk{sender, id, index, total, piece}).value_or("(open)");
    }

    ChunkAccumulator incoming{100};
};

TEST_F(Chunks, AreCutBySixteenBitUnitsAndBetweenLetters) {
    EXPECT_EQ(CutIntoPieces("abcdef", 3), (Pieces{"abc", "def"}));
    EXPECT_EQ(CutIntoPieces("abcdefg", 3), (Pieces{"abc", "def", "g"}));
    // "ä猫ü" is three units in seven bytes. The emoji counts as two, so after "ab" it would make
    // four and moves on whole.
    EXPECT_EQ(CutIntoPieces("ä猫üab😀c", 3), (Pieces{"ä猫ü", "ab", "😀c"}));
}

TEST_F(Chunks, AreCutShorterWhereTheyWouldNotFitACall) {
    std::string record(160, 'a');
    for (int i = 0; i < 200; ++i) record += "猫猫猫\"";
    const auto texts = WriteChunks(Chunk{.actorNumber = 3, .transferId = "3_7"}, record, 160);
    // By units alone, the 800 after the first piece would fill five more, six in all. The bytes of
    // 猫 and the quotes make it seven.
    EXPECT_EQ(texts.at(0), R"({"actorNumber":3,"transferId":"3_7","chunkIndex":0,"totalChunks":7,"payload":")" +
                               std::string(160, 'a') + "\"}");
    std::optional<std::string> whole;
    for (const std::string& text : texts) {
        EXPECT_LE(text.size(), 490u);
        whole = incoming.Add(3, FromJson<Chunk>(text));
    }
    EXPECT_EQ(whole, record);
}

TEST_F(Chunks, ComeTogetherInAnyOrderWhateverElseArrives) {
    EXPECT_EQ(Add(1, "t", 2, 3, "c"), "(open)");
    EXPECT_EQ(Add(1, "t", 2, 3, "again"), "(open)");
    // This transfer began with a total of 3, so index 3 is out of range although this chunk says
    // 9.
    EXPECT_EQ(Add(1, "t", 3, 9, "beyond"), "(open)");
    EXPECT_EQ(Add(1, "t", -1, 3, "before"), "(open)");
    EXPECT_EQ(Add(2, "t", 1, 3, "another's"), "(open)");
    EXPECT_EQ(Add(1, "t", 0, 1, "a"), "(open)");
    EXPECT_EQ(Add(1, "t", 1, 3, "b"), "abc");
}

TEST_F(Chunks, OfOneSenderCrowdOutOnlyItsOwn) {
    Add(1, "t", 0, 2, "a");
    for (int i = 0; i < 100; ++i) Add(2, std::to_string(i), 0, 2, "x");
    // Of the hundred only the last four, 96 to 99, are still open. The second piece of "90"
    // therefore begins a new transfer.
    EXPECT_EQ(Add(2, "99", 1, 2, "y"), "xy");
    EXPECT_EQ(Add(2, "90", 1, 2, "y"), "(open)");
    EXPECT_EQ(Add(1, "t", 1, 2, "b"), "ab");
    // One more than the accumulator's limit of 100, so nothing is gathered even when all the
    // pieces have come.
    for (int i = 0; i < 101; ++i) EXPECT_EQ(Add(3, "long", i, 101, "x"), "(open)");
}

TEST_F(Chunks, ExpireOnlyWhenTheyStopComing) {
    Add(1, "slow", 0, 3, "a");
    Add(1, "dead", 0, 2, "a");
    Frame(40);
    Add(1, "slow", 1, 3, "b");
    Frame(40);
    incoming.DropExpired();
    // "slow" was last heard 40 seconds ago, within the 60. "dead" has been silent for 80 and was
    // dropped.
    EXPECT_EQ(Add(1, "slow", 2, 3, "c"), "abc");
    EXPECT_EQ(Add(1, "dead", 1, 2, "b"), "(open)");
}

}  // namespace
}  // namespace quenrel
