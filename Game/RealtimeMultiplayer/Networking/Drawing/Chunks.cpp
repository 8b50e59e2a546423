/*
 * Cuts a UTF-8 text into pieces that fit a call and puts such pieces together again. The cutting
 * returns views into the caller's text, which must outlive them. The gathering keeps one open
 * transfer per sender and id, and gives the joined text once every index is filled.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/Chunks.h"

#include <algorithm>

namespace quenrel {

std::vector<std::string_view> CutIntoPieces(std::string_view json, size_t mostChars, size_t mostBytes) {
    std::vector<std::string_view> pieces;
    size_t start = 0, chars = 0, bytes = 0;
    for (size_t at = 0; at < json.size();) {
        const auto first = static_cast<uint8_t>(json[at]);
        // The lead byte tells how many bytes a letter has: 猫 begins with 0xE7, so 3. Letters of
        // four bytes take two 16-bit units, and a quote or backslash grows to two bytes when
        // quoted.
        const size_t length = first < 0xC0 ? 1 : first < 0xE0 ? 2 : first < 0xF0 ? 3 : 4;
        const size_t units = length == 4 ? 2 : 1, quoted = first == '"' || first == '\\' ? 2 : length;
        if (chars + units > mostChars || bytes + quoted > mostBytes) {
            pieces.push_back(json.substr(start, at - start));
            start = at;
            chars = bytes = 0;
        }
        chars += units;
        bytes += quoted;
        at += length;
    }
    if (start < json.size()) pieces.push_back(json.substr(start));
    return pieces;
}

std::optional<std::string> ChunkAccumulator::Add(int sender, const std::string& id, int index, int totalChunks,
                                                 std::string piece) {
    if (id.empty() || totalChunks <= 0 || totalChunks > _mostChunks) return std::nullopt;
    auto transfer = std::ranges::find_if(_open, [&](const Transfer& t) { return t.sender == sender && t.id == id; });
    if (transfer == _open.end()) {
        // New transfers go to the end, so the first match is the sender's oldest. A fifth one
        // pushes it out.
        if (std::ranges::count(_open, sender, &Transfer::sender) == kMostOpenTransfers) {
            _open.erase(std::ranges::find(_open, sender, &Transfer::sender));
        }
        transfer = _open.insert(_open.end(), {.sender = sender, .id = id, .totalChunks = totalChunks});
    }
    transfer->heardAt = Time::RealNow();
    // The first piece for an index stays, and the range is that of the transfer's first chunk,
    // whatever this one announces. So a full count means that no index is missing.
    if (index >= 0 && index < transfer->totalChunks) transfer->pieces.try_emplace(index, std::move(piece));
    if (std::ssize(transfer->pieces) < transfer->totalChunks) return std::nullopt;

    std::string whole;
    whole.reserve(transfer->pieces.size() * transfer->pieces.begin()->second.size());
    for (const auto& [_, text] : transfer->pieces) whole += text;
    _open.erase(transfer);
    return whole;
}

void ChunkAccumulator::DropFrom(int sender) {
    std::erase_if(_open, [sender](const Transfer& transfer) { return transfer.sender == sender; });
}

void ChunkAccumulator::DropExpired() {
    std::erase_if(_open, [](const Transfer& transfer) { return Time::RealNow() - transfer.heardAt > kExpirySeconds; });
}

}  // namespace quenrel
