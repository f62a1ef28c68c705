#pragma once

#include <algorithm>
#include <iterator>
#include <memory>
#include <stdexcept>
#include <unordered_set>
#include <utility>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/random.h"

// Arrays and lists are both std::vector. Element access throws std::out_of_range on an empty
// list; GetTry, Pop and IsOutOfBounds are the safe forms.
namespace ExtensionsList {

template <class T>
bool IsNullOrEmpty(const std::vector<T>& list) {
  return list.empty();
}

template <class T>
bool IsOutOfBounds(const std::vector<T>& list, int index) {
  return index < 0 || std::cmp_greater_equal(index, list.size());
}

template <class List>
auto& First(List& list) {
  return list.at(0);
}

template <class List>
auto& Last(List& list) {
  return list.at(list.size() - 1);
}

// An index outside the list gives the element at the nearer end.
template <class List>
auto& GetClamp(List& list, int index) {
  auto last = static_cast<int>(list.size()) - 1;
  return list.at(static_cast<size_t>(std::clamp(index, 0, std::max(last, 0))));
}

// Wraps around: -1 is the last element, the size is the first.
template <class T>
int GetLoopIndex(const std::vector<T>& list, int index) {
  if (list.empty()) throw std::out_of_range("an empty list has no index");
  auto size = static_cast<int>(list.size());
  int rest = index % size;
  return rest < 0 ? rest + size : rest;
}

template <class List>
auto& GetLoop(List& list, int index) {
  return list[static_cast<size_t>(GetLoopIndex(list, index))];
}

template <class T>
void SetLoop(std::vector<T>& list, int index, std::type_identity_t<T> item) {
  GetLoop(list, index) = std::move(item);
}

template <class List>
auto& GetRandom(List& list) {
  return list.at(static_cast<size_t>(Random::Global().Range(0, static_cast<int>(list.size()))));
}

template <class T>
void Swap(std::vector<T>& list, int indexA, int indexB) {
  std::swap(list.at(static_cast<size_t>(indexA)), list.at(static_cast<size_t>(indexB)));
}

template <class T>
void Resize(std::vector<T>& list, int newSize, const std::type_identity_t<T>& defaultValue = T()) {
  list.resize(static_cast<size_t>(std::max(newSize, 0)), defaultValue);
}

// For elements that can be none: removes and returns the last one, none when the list is empty.
template <class T>
T Pop(std::vector<T>& list) {
  if (list.empty()) return T();
  T last = std::move(list.back());
  list.pop_back();
  return last;
}

// Clones each element, or copies it if it is a plain value.
template <class T>
std::vector<T> Clone(const std::vector<T>& list) {
  if constexpr (requires(const T& element) { T(element.Clone()); }) {
    std::vector<T> clones;
    clones.reserve(list.size());
    for (const T& element : list) clones.push_back(element.Clone());
    return clones;
  } else {
    static_assert(!std::is_pointer_v<T>, "a copied pointer is no clone");
    return list;
  }
}

// Repeatable with the same seed, and different in each frame. Draws from a copy, so all other draws
// stay as they are.
template <class T>
void Shuffle(std::vector<T>& list) {
  Random copy = Random::Global();
  const auto frame = static_cast<uint64_t>(Clock::Frame());
  std::shuffle(list.begin(), list.end(), Random(copy.Next() + frame));
}

}  // namespace ExtensionsList

namespace ExtensionsArray {

using ExtensionsList::First;
using ExtensionsList::GetClamp;
using ExtensionsList::GetLoop;
using ExtensionsList::GetLoopIndex;
using ExtensionsList::GetRandom;
using ExtensionsList::Last;
using ExtensionsList::SetLoop;

// For elements that can be none: returns none for an index outside the array.
template <class T>
T GetTry(const std::vector<T>& array, int index) {
  return ExtensionsList::IsOutOfBounds(array, index) ? T() : array[static_cast<size_t>(index)];
}

// Returns the resized array and leaves the given one as it is.
template <class T>
[[nodiscard]] std::vector<T> Resize(std::vector<T> array, int size,
                                    const std::type_identity_t<T>& defaultValue = T()) {
  ExtensionsList::Resize(array, size, defaultValue);
  return array;
}

template <class T>
void SwapElements(std::vector<T>& array, int index0, int index1) {
  ExtensionsList::Swap(array, index0, index1);
}

struct StrongGenerator {
  using result_type = uint64_t;
  static constexpr uint64_t min() { return 0; }
  static constexpr uint64_t max() { return UINT64_MAX; }
  uint64_t operator()() { return StrongRandomSeed(); }
};

// Shuffles with a generator that nobody can predict.
template <class T>
void Shuffle(std::vector<T>& array) {
  std::shuffle(array.begin(), array.end(), StrongGenerator());
}

}  // namespace ExtensionsArray

namespace ExtensionsLinq {

// The elements whose key has not come before, in their order. Nothing is computed until it is
// walked, and every walk starts anew. The source has to outlive it.
template <class Source, class KeyOf>
class Distinct {
  using Inner = decltype(std::begin(std::declval<const Source&>()));
  using Key =
      std::remove_cvref_t<std::invoke_result_t<const KeyOf&, decltype(*std::declval<Inner>())>>;

 public:
  Distinct(const Source& source, KeyOf keyOf) : _source(source), _keyOf(std::move(keyOf)) {}

  class Iterator {
   public:
    using iterator_category = std::input_iterator_tag;
    using value_type = std::iter_value_t<Inner>;
    using difference_type = std::ptrdiff_t;
    using pointer = void;
    using reference = std::iter_reference_t<Inner>;

    Iterator(const Distinct& all, Inner at) : _all(&all), _at(std::move(at)) { SkipSeen(); }

    reference operator*() const { return *_at; }
    Iterator& operator++() {
      ++_at;
      SkipSeen();
      return *this;
    }
    void operator++(int) { ++*this; }
    bool operator==(const Iterator& other) const { return _at == other._at; }

   private:
    void SkipSeen() {
      while (_at != std::end(_all->_source) && !_seen.insert(_all->_keyOf(*_at)).second) ++_at;
    }

    const Distinct* _all;
    Inner _at;
    std::unordered_set<Key> _seen;
  };

  Iterator begin() const { return {*this, std::begin(_source)}; }
  Iterator end() const { return {*this, std::end(_source)}; }

 private:
  const Source& _source;
  KeyOf _keyOf;
};

template <class Source, class KeyOf>
Distinct<Source, KeyOf> DistinctBy(const Source& source, KeyOf keyOf) {
  return {source, std::move(keyOf)};
}

}  // namespace ExtensionsLinq
