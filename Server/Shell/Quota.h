// So much of something for all threads together. A share of it comes back by itself.
#pragma once

#include <atomic>
#include <cstddef>

namespace quenrel::server {

class Quota {
public:
    explicit Quota(size_t most) : _most(most) {}

    class Share {
    public:
        explicit Share(Quota& quota) : _quota(quota) {}
        Share(const Share&) = delete;
        ~Share() { _quota._taken -= _size; }

        // Makes the share this large, if so much is left.
        bool Resize(size_t size) {
            const size_t more = size - _size;  // wraps around for less, and back again when it is added
            if ((_quota._taken += more) > _quota._most && size > _size) {
                _quota._taken -= more;
                return false;
            }
            _size = size;
            return true;
        }

    private:
        Quota& _quota;
        size_t _size = 0;
    };

private:
    const size_t _most;
    std::atomic<size_t> _taken = 0;
};

}  // namespace quenrel::server
