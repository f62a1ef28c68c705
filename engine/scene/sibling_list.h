#pragma once

#include <algorithm>
#include <vector>

class Transform;

// The children of one parent, in order. Taking out the first or the last costs the same however
// many there are, so a crowd can be destroyed in either order.
class SiblingList {
 public:
  auto begin() const { return _items.begin() + static_cast<std::ptrdiff_t>(_first); }
  auto end() const { return _items.end(); }
  size_t size() const { return _items.size() - _first; }
  bool empty() const { return size() == 0; }
  Transform* operator[](size_t place) const { return _items[_first + place]; }
  Transform* at(size_t place) const { return _items.at(_first + place); }

  void push_back(Transform* item) { _items.push_back(item); }
  void Insert(size_t place, Transform* item) {
    _items.insert(begin() + static_cast<std::ptrdiff_t>(place), item);
  }
  void Remove(const Transform* item) {
    for (size_t low = 0, high = size(); low < high; ++low) {
      if ((*this)[low] == item) return RemoveAt(low);
      if ((*this)[--high] == item) return RemoveAt(high);
    }
  }
  void clear() {
    _items.clear();
    _first = 0;
  }

 private:
  void RemoveAt(size_t place) {
    auto at = _items.begin() + static_cast<std::ptrdiff_t>(_first + place);
    if (place >= size() / 2) {
      _items.erase(at);
      return;
    }
    auto first = _items.begin() + static_cast<std::ptrdiff_t>(_first);
    std::move_backward(first, at, at + 1);
    if (++_first * 2 <= _items.size()) return;
    _items.erase(_items.begin(), first + 1);
    _first = 0;
  }

  std::vector<Transform*> _items;
  size_t _first = 0;  // the places before it are free
};
