#pragma once

#include "base/Namespaces.h"

#include <cstddef>
#include <deque>

namespace base {

// The last items of many, the oldest first.
template <class T>
class FixedSizeQueue {
public:
    explicit FixedSizeQueue(size_t limit) : _limit(limit) {}

    void Enqueue(T item) {
        _items.push_back(std::move(item));
        while (_items.size() > _limit) _items.pop_front();
    }
    void Clear() { _items.clear(); }

    size_t Size() const { return _items.size(); }
    auto begin() const { return _items.begin(); }
    auto end() const { return _items.end(); }

private:
    size_t _limit;
    std::deque<T> _items;
};

}  // namespace base
