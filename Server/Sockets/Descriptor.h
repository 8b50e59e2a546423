// A file descriptor that is closed with its owner.
#pragma once

#include <unistd.h>

#include <utility>

namespace quenrel::server {

class Descriptor {
public:
    explicit Descriptor(int number = -1) : _number(number) {}
    // Leaves -1 behind, so that just one owner closes the number.
    Descriptor(Descriptor&& other) noexcept : _number(std::exchange(other._number, -1)) {}
    // Taken by value, so the swap leaves the old number in the argument, whose destructor closes
    // it.
    Descriptor& operator=(Descriptor other) noexcept {
        std::swap(_number, other._number);
        return *this;
    }
    ~Descriptor() {
        if (IsOpen()) close(_number);
    }

    bool IsOpen() const { return _number >= 0; }
    int operator*() const { return _number; }

private:
    int _number;
};

}  // namespace quenrel::server
