#pragma once

#include <algorithm>
#include <iterator>
#include <utility>

namespace engine {

// Sorts the engine's short lists; equal items keep their order. Comparisons within a tolerance aren't transitive, and
// with those std::sort may leave the list's memory. This one ends with any comparison, in the same order everywhere.
template <class List, class Before>
void stableSort(List& items, Before isBefore) {
    const auto first = std::begin(items), last = std::end(items);
    if (first == last) return;
    for (auto next = first + 1; next != last; ++next) {
        auto low = first, high = next;
        while (low != high) {
            const auto middle = low + (high - low) / 2;
            if (isBefore(*next, *middle))
                high = middle;
            else
                low = middle + 1;
        }
        if (low == next) continue;
        auto item = std::move(*next);
        std::move_backward(low, next, next + 1);
        *low = std::move(item);
    }
}

}  // namespace engine
