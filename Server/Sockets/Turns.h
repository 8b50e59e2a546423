// A queue in which addresses take turns: who asks for much waits for itself, and nobody else for it.
#pragma once

#include <deque>
#include <string>
#include <unordered_map>

namespace quenrel::server {

template <class Item>
class Turns {
public:
    bool IsEmpty() const { return _next.empty(); }

    void Push(const std::string& address, Item item) {
        auto& line = *_lines.try_emplace(address).first;
        if (line.second.empty()) _next.push_back(&line);
        line.second.push_back(std::move(item));
    }

    Item Pop() {
        auto& line = *_next.front();
        _next.pop_front();
        Item item = std::move(line.second.front());
        line.second.pop_front();
        if (line.second.empty()) {
            _lines.erase(line.first);
        } else {
            _next.push_back(&line);
        }
        return item;
    }

private:
    using Lines = std::unordered_map<std::string, std::deque<Item>>;

    Lines _lines;  // by address; none is empty
    std::deque<typename Lines::value_type*> _next;
};

}  // namespace quenrel::server
