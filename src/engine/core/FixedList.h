#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <initializer_list>
#include <stdexcept>

namespace engine {

class FootballerOnField;

// A list that lives where it stands: copying and returning one allocates nothing. Order is kept.
template <class T, size_t CAPACITY>
class FixedList {
public:
    using value_type = T;
    using const_iterator = const T*;

    FixedList() {}
    FixedList(std::initializer_list<T> items) {
        for (const T& item : items) push_back(item);
    }
    FixedList(const FixedList& other) { *this = other; }
    FixedList& operator=(const FixedList& other) {
        std::copy(other.begin(), other.end(), begin());
        _size = other._size;
        return *this;
    }

    T* begin() { return _items.data(); }
    T* end() { return _items.data() + _size; }
    const T* begin() const { return _items.data(); }
    const T* end() const { return _items.data() + _size; }
    size_t size() const { return _size; }
    bool empty() const { return _size == 0; }
    T& operator[](size_t i) { return _items[i]; }
    const T& operator[](size_t i) const { return _items[i]; }
    T& back() { return _items[_size - 1]; }
    const T& back() const { return _items[_size - 1]; }

    void push_back(const T& item) {
        if (_size == CAPACITY) throw std::runtime_error("a list of the engine is full");
        _items[_size++] = item;
    }
    void insert(size_t position, const T& item) {
        push_back(item);
        std::rotate(begin() + position, end() - 1, end());
    }
    void removeAt(size_t position) {
        std::move(begin() + position + 1, end(), begin() + position);
        --_size;
    }
    // Takes out the first such item; false: there is none.
    bool remove(const T& item) {
        T* found = std::find(begin(), end(), item);
        if (found == end()) return false;
        removeAt(found - begin());
        return true;
    }
    bool contains(const T& item) const { return std::find(begin(), end(), item) != end(); }
    void clear() { _size = 0; }

private:
    std::array<T, CAPACITY> _items;  // Those from _size on were never set.
    size_t _size = 0;
};

// Room for both teams with everybody who comes on to celebrate.
using FootballerList = FixedList<FootballerOnField*, 64>;

}  // namespace engine
