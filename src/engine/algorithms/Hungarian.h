#pragma once

#include "engine/core/FixedList.h"

#include <array>
#include <cstdint>

namespace engine {

// Gives each row of a square table its own column, so that the sum of the cells is largest. Of several best answers
// always the same one.
class Hungarian {
public:
    static constexpr int MAX_SIZE = 32;

    // cell(row, column) gives a whole number.
    template <class Cell>
    Hungarian(int size, Cell cell) : _size(checkedSize(size)) {
        for (int row = 0; row < size; ++row)
            for (int column = 0; column < size; ++column) _cells[row][column] = cell(row, column);
    }

    // The column of each row.
    FixedList<int, MAX_SIZE> KuhnMunkres();

private:
    static constexpr int NONE = -1;
    template <class T>
    using Line = std::array<T, MAX_SIZE>;

    static int checkedSize(int size);
    void match(int root);
    int findFreeColumn(int root);
    void adjustLabels();

    const int _size;
    std::array<Line<int32_t>, MAX_SIZE> _cells;
    // The sum of both labels is never below the cell; where it equals the cell, row and column may be matched.
    Line<int64_t> _rowLabels;
    Line<int64_t> _columnLabels;
    Line<int> _columnOfRow;
    Line<int> _rowOfColumn;
    Line<int> _rowReachedBy;     // The column through which the search came to a row; the root has itself.
    Line<int> _columnReachedBy;  // The row from which it came to a column.
};

}  // namespace engine
