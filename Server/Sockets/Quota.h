// So much of something for all threads together, and no more than a part of it for one address. A share of it comes
// back by itself.
#pragma once

#include <mutex>
#include <string>
#include <unordered_map>
#include <utility>

namespace quenrel::server {

class Quota {
public:
    Quota(size_t most, size_t mostOfAnAddress) : _most(most), _mostOfAnAddress(mostOfAnAddress) {}

    class Share {
    public:
        explicit Share(Quota& quota) : _quota(quota) {}
        Share(Share&& other) noexcept
            : _quota(other._quota), _size(std::exchange(other._size, 0)), _address(std::move(other._address)) {}
        ~Share() { GiveBack(); }

        // Makes the share this large, if so much is left; else there is none.
        bool Resize(size_t size, const std::string& address) {
            GiveBack();
            if (size == 0) return true;
            if (!_quota.Take(size, address)) return false;
            _size = size;
            _address = address;
            return true;
        }
        void GiveBack() {
            if (_size > 0) _quota.Return(std::exchange(_size, 0), _address);
        }

    private:
        Quota& _quota;
        size_t _size = 0;
        std::string _address;
    };

private:
    bool Take(size_t size, const std::string& address) {
        const std::lock_guard lock(_mutex);
        const size_t held = _takenBy.contains(address) ? _takenBy[address] : 0;
        if (_taken + size > _most || held + size > _mostOfAnAddress) return false;
        _taken += size;
        _takenBy[address] += size;
        return true;
    }
    void Return(size_t size, const std::string& address) {
        const std::lock_guard lock(_mutex);
        _taken -= size;
        if ((_takenBy[address] -= size) == 0) _takenBy.erase(address);
    }

    const size_t _most, _mostOfAnAddress;
    std::mutex _mutex;
    size_t _taken = 0;
    std::unordered_map<std::string, size_t> _takenBy;
};

}  // namespace quenrel::server
