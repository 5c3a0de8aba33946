#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <vector>

namespace tables {

// The first row whose field has this value; nullptr when the table has none.
template <class Row, class Field, class Value>
const Row* FindRow(const std::vector<Row>& rows, Field field, const Value& value) {
    for (const Row& row : rows)
        if (std::invoke(field, row) == value) return &row;
    return nullptr;
}

// Lists that are indexed by league, rarity and the like: beyond either end the nearest entry counts.
template <class T>
T Entry(const std::vector<T>& list, int64_t index) {
    if (list.empty()) return T{};
    return list[static_cast<size_t>(std::clamp<int64_t>(index, 0, static_cast<int64_t>(list.size()) - 1))];
}

}  // namespace tables
