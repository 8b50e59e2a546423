#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

std::vector<std::string_view> CutIntoPieces(std::string_view text, size_t pieceChars) {
    std::vector<std::string_view> pieces;
    size_t start = 0, chars = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        const auto byte = static_cast<uint8_t>(text[at]);
        const bool continuesALetter = (byte & 0xC0) == 0x80;
        if (continuesALetter) continue;
        const size_t units = byte >= 0xF0 ? 2 : 1;
        if (chars + units > pieceChars) {
            pieces.push_back(text.substr(start, at - start));
            start = at;
            chars = 0;
        }
        chars += units;
    }
    if (start < text.size()) pieces.push_back(text.substr(start));
    return pieces;
}

bool FitsInOneCall(std::string_view what, std::string_view chunkJson, int chunkIndex, int totalChunks) {
    if (chunkJson.size() <= RealtimeLimits::MaxRpcBytes) return true;
    LogWarning(fmt::format("[RTM] DROP {} chunk {}/{}: bytes={} > {}", what, chunkIndex + 1, totalChunks,
                           chunkJson.size(), RealtimeLimits::MaxRpcBytes));
    return false;
}

std::optional<std::string> ChunkAccumulator::Add(int sender, const std::string& id, int index, int totalChunks,
                                                 std::string piece) {
    if (id.empty() || totalChunks <= 0 || totalChunks > _mostChunks) return std::nullopt;
    auto transfer = std::ranges::find_if(_open, [&](const Transfer& t) { return t.sender == sender && t.id == id; });
    if (transfer == _open.end()) {
        if (std::ranges::count(_open, sender, &Transfer::sender) == kMostOpenTransfers) {
            _open.erase(std::ranges::find(_open, sender, &Transfer::sender));
        }
        transfer = _open.insert(_open.end(), {.sender = sender, .id = id, .totalChunks = totalChunks});
    }
    transfer->heardAt = Time::RealNow();
    if (index >= 0 && index < transfer->totalChunks) transfer->pieces.try_emplace(index, std::move(piece));
    if (std::ssize(transfer->pieces) < transfer->totalChunks) return std::nullopt;

    std::string whole;
    whole.reserve(transfer->pieces.size() * transfer->pieces.begin()->second.size());
    for (const auto& [_, text] : transfer->pieces) whole += text;
    _open.erase(transfer);
    return whole;
}

void ChunkAccumulator::DropExpired() {
    std::erase_if(_open, [](const Transfer& transfer) { return Time::RealNow() - transfer.heardAt > kExpirySeconds; });
}

}  // namespace quenrel
