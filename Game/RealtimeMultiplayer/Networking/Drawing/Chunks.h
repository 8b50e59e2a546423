// A record that is too long for one call travels as pieces of its JSON text, each in a chunk record of its own.
#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Base/Time.h"
#include "Engine/Data/Json.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

// Pieces of at most so many 16-bit units, and so many bytes once they are quoted. No letter is cut in two.
std::vector<std::string_view> CutIntoPieces(std::string_view json, size_t mostChars, size_t mostBytes = SIZE_MAX);

// The calls' texts for one record, in order; `chunk` has what they all share. A piece that is full of quotes or long
// letters is cut shorter to fit its call, or one odd name in a room would keep every snapshot from arriving.
template <class Chunk>
std::deque<std::string> WriteChunks(Chunk chunk, std::string_view record, size_t pieceChars) {
    chunk.chunkIndex = chunk.totalChunks = INT32_MAX;
    const size_t bytesLeft = RealtimeLimits::MaxRpcBytes - ToJson(chunk).size();
    const std::vector<std::string_view> pieces = CutIntoPieces(record, pieceChars, bytesLeft);
    chunk.totalChunks = static_cast<int>(pieces.size());
    std::deque<std::string> texts;
    std::string text;  // grows once; its copies take no more room than they need
    for (const std::string_view piece : pieces) {
        chunk.chunkIndex = static_cast<int>(texts.size());
        chunk.payload = piece;
        text.clear();
        AppendJson(text, chunk);
        texts.push_back(text);
    }
    return texts;
}

// The time as part of a transfer's id: never the same twice, even while the clock stands still.
class TransferTicks {
public:
    Ticks Next() { return _last = std::max(_last + 1, WallClock::UtcNow()); }

private:
    Ticks _last = 0;
};

// Puts the pieces together again, in whatever order they come. It takes room for what has come, never for what was
// announced, and nobody can touch another sender's transfers.
class ChunkAccumulator {
public:
    static constexpr size_t kMostOpenTransfers = 4;  // of one sender, whose oldest gives way
    static constexpr double kExpirySeconds = 60;     // after its last piece

    explicit ChunkAccumulator(int mostChunks) : _mostChunks(mostChunks) {}

    // The whole text, if this was its last missing piece.
    template <class Chunk>
    std::optional<std::string> Add(int sender, Chunk chunk) {
        return Add(sender, chunk.transferId, chunk.chunkIndex, chunk.totalChunks, std::move(chunk.payload));
    }
    void DropExpired();
    void DropFrom(int sender);
    void Clear() { _open.clear(); }

private:
    struct Transfer {
        int sender;
        std::string id;
        int totalChunks;  // as its first chunk said
        double heardAt = 0;
        std::map<int, std::string> pieces;
    };

    std::optional<std::string> Add(int sender, const std::string& id, int index, int totalChunks, std::string piece);

    int _mostChunks;
    std::vector<Transfer> _open;  // the oldest first
};

}  // namespace quenrel
