#include "engine/algorithms/Hungarian.h"

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <string>

namespace engine {

int Hungarian::checkedSize(int size) {
    if (size > MAX_SIZE) throw std::runtime_error("too many rows to assign: " + std::to_string(size));
    return size;
}

FixedList<int, Hungarian::MAX_SIZE> Hungarian::KuhnMunkres() {
    std::fill_n(_columnLabels.begin(), _size, 0);
    std::fill_n(_columnOfRow.begin(), _size, NONE);
    std::fill_n(_rowOfColumn.begin(), _size, NONE);
    for (int row = 0; row < _size; ++row)
        _rowLabels[row] = *std::max_element(_cells[row].begin(), _cells[row].begin() + _size);
    for (int row = 0; row < _size; ++row) match(row);

    FixedList<int, MAX_SIZE> result;
    for (int row = 0; row < _size; ++row) result.push_back(_columnOfRow[row]);
    return result;
}

void Hungarian::match(int root) {
    int column = findFreeColumn(root);
    while (column == NONE) {
        adjustLabels();
        column = findFreeColumn(root);
    }
    // Back along the path that the search took: each row on it moves on to the column it led to.
    for (;;) {
        const int row = _columnReachedBy[column];
        _columnOfRow[row] = column;
        _rowOfColumn[column] = row;
        if (row == root) return;
        column = _rowReachedBy[row];
    }
}

int Hungarian::findFreeColumn(int root) {
    std::fill_n(_rowReachedBy.begin(), _size, NONE);
    std::fill_n(_columnReachedBy.begin(), _size, NONE);
    _rowReachedBy[root] = root;

    Line<int> open;
    int openCount = 0;
    open[openCount++] = root;
    while (openCount > 0) {
        const int row = open[--openCount];
        for (int column = 0; column < _size; ++column) {
            if (_columnReachedBy[column] != NONE || _rowLabels[row] + _columnLabels[column] != _cells[row][column])
                continue;
            _columnReachedBy[column] = row;
            const int holder = _rowOfColumn[column];
            if (holder == NONE) return column;
            _rowReachedBy[holder] = column;
            open[openCount++] = holder;
        }
    }
    return NONE;
}

// Makes at least one more column reachable.
void Hungarian::adjustLabels() {
    int64_t slack = std::numeric_limits<int64_t>::max();
    for (int row = 0; row < _size; ++row) {
        if (_rowReachedBy[row] == NONE) continue;
        for (int column = 0; column < _size; ++column)
            if (_columnReachedBy[column] == NONE)
                slack = std::min(slack, _rowLabels[row] + _columnLabels[column] - _cells[row][column]);
    }
    for (int i = 0; i < _size; ++i) {
        if (_rowReachedBy[i] != NONE) _rowLabels[i] -= slack;
        if (_columnReachedBy[i] != NONE) _columnLabels[i] += slack;
    }
}

}  // namespace engine
