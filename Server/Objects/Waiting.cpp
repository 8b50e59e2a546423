#include "Server/Objects/Waiting.h"

#include "Server/Common/RateLimit.h"
#include "Server/Common/Refusal.h"

namespace quenrel::server {

namespace {

// Some 50,000 drawings, and 6,000 from one address: a class of thirty plays for weeks before anybody has to moderate.
constexpr uint64_t kMost = 2ull << 30, kMostOfAnAddress = kMost / 8;
constexpr UnixMillis kBetweenCounts = 10 * kMinute;

// However small a file is, it and each of its folders take a block of the disk.
uint64_t SpaceOf(uint64_t bytes, ptrdiff_t parts) { return bytes + 4096 * static_cast<uint64_t>(parts); }

}  // namespace

Waiting::Waiting(Path objects, std::vector<std::string_view> folders, bool countsAddresses)
    : _objects(std::move(objects)), _folders(std::move(folders)), _countsAddresses(countsAddresses) {
    Count();
}

void Waiting::Admit(const std::string& name, size_t bytes, const std::string& address, UnixMillis now) {
    const uint64_t space = SpaceOf(bytes, 1 + std::ranges::count(name, '/'));
    const auto isTooMuch = [&] {
        return _space + space > kMost || (_countsAddresses && _spaceByAddress[address] + space > kMostOfAnAddress);
    };
    if (isTooMuch() && std::abs(now - _counted) >= kBetweenCounts) {
        Count();  // a moderator may have made room
        _counted = now;
    }
    if (isTooMuch()) throw Refusal{Refused::ResourceExhausted, "too many uploads wait for a moderator"};
    _uploads[name] = {address, space};
    _space += space;
    _spaceByAddress[address] += space;
}

void Waiting::Count() {
    _space = 0;
    std::error_code gone;  // a moderator may be moving things
    for (const std::string_view folder : _folders) {
        using Walk = std::filesystem::recursive_directory_iterator;
        for (Walk entry(_objects / folder, gone), end; !gone && entry != end; entry.increment(gone)) {
            std::error_code noFile;
            const uint64_t bytes = entry->file_size(noFile);
            if (!noFile) _space += SpaceOf(bytes, entry.depth() + 2);
        }
    }
    _spaceByAddress.clear();
    std::erase_if(_uploads, [&](const auto& upload) { return !Files::Exists(_objects / upload.first); });
    for (const auto& [name, upload] : _uploads) _spaceByAddress[upload.address] += upload.space;
}

}  // namespace quenrel::server
