#pragma once

#include <memory>

#include "engine/core/event.h"
#include "engine/core/fields.h"

namespace Parlex {

template <class T>
class DataCell;

// A value that others can follow. Listeners are called at every assignment, even of an equal value.
// One that needs the newest value reads Value(), because it may change again meanwhile.
template <class T>
class DataValue {
 public:
  DataValue() = default;
  explicit DataValue(T value) : _value(std::move(value)) {}

  Event<const T&> OnValueChanged;

  const T& Value() const { return _value; }
  void SetValue(T value) {
    _value = std::move(value);
    T told = _value;
    OnValueChanged.Raise(told);
  }

 private:
  friend struct FieldTypeOf<DataCell<T>>;
  T _value{};
};

// A value in a save block. It does not exist until it has been loaded or made by its block's Init,
// and it never moves after that: the game may hold references to it for the whole run.
template <class T>
class DataCell {
 public:
  DataCell() = default;
  explicit DataCell(T value) : _cell(std::make_unique<DataValue<T>>(std::move(value))) {}
  DataCell(DataCell&&) noexcept = default;
  DataCell& operator=(DataCell&&) noexcept = default;
  DataCell(const DataCell& other) {
    if (other) *this = DataCell(other->Value());
  }
  DataCell& operator=(const DataCell& other) { return *this = DataCell(other); }

  explicit operator bool() const { return _cell != nullptr; }
  DataValue<T>* operator->() const { return &**this; }
  DataValue<T>& operator*() const {
    if (!_cell) throw MissingObject(TypeNameOf<DataValue<T>>());
    return *_cell;
  }

 private:
  std::unique_ptr<DataValue<T>> _cell;
};

// Makes a missing cell with its default.
template <class T>
DataValue<T>& EnsureCell(DataCell<T>& cell, std::type_identity_t<T> otherwise) {
  if (!cell) cell = DataCell<T>(std::move(otherwise));
  return *cell;
}
template <class Map, class T>
auto& EnsureCell(Map& cells, const typename Map::key_type& key, T otherwise) {
  return EnsureCell(cells[key], std::move(otherwise));
}

}  // namespace Parlex

// In files a cell is its bare value.
template <class T>
struct FieldTypeOf<Parlex::DataCell<T>> : TypedField<Parlex::DataCell<T>> {
  FieldTypeOf()
      : TypedField<Parlex::DataCell<T>>(FieldKind::Optional, FieldType::Of<T>().typeName) {}
  void* Value(void* cell) const override {
    return this->In(cell) ? &this->In(cell)->_value : nullptr;
  }
  void* MakeValue(void* cell) const override {
    this->In(cell) = Parlex::DataCell<T>(T{});
    return &this->In(cell)->_value;
  }
  void Clear(void* cell) const override { this->In(cell) = {}; }
  const FieldType& Element() const override { return FieldType::Of<T>(); }
};
