/*
 * Lets code read, write and copy the fields of a class without knowing their C++ types. A class
 * lists its fields in Describe; each call on Fields turns the field's static type into the one
 * shared FieldType for it and hands that, with the field's address, to the visitor's Visit. The
 * visitor branches on kind and goes deeper through Element, or through Describe for records.
 * FieldTypeOf<T> is picked at compile time, so a field of a type with no specialisation doesn't
 * compile. Copying an Owned<T> field clones its object field by field through the same mechanism.
 */
#pragma once

#include <algorithm>
#include <charconv>
#include <concepts>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/curve.h"
#include "engine/core/enum_names.h"
#include "engine/core/maths.h"
#include "engine/core/ref.h"

class Fields;

// The order matters: Remapper in fields.cpp takes List and the kinds after it as ones that may
// contain references. A new kind that holds other values belongs after List.
enum class FieldKind {
  Bool,
  Integer,  // any size
  Float,    // float or double
  Text,
  Coded,   // written as one text: enumerations, layer masks
  Floats,  // vectors, rotations, colours, rectangles
  Object,  // Ref<T>
  Asset,   // Shared<T>
  List,
  Map,       // keyed by number, text or enumeration
  Optional,  // may be none
  Record,    // a value with fields of its own
  Owned,     // an object of its own, of a registered class
};

// Describes what a field holds and how to reach it, without knowing its C++ type. Only the
// operations for its own kind are ever called.
class FieldType {
 public:
  FieldType(FieldKind fieldKind, std::string name) : kind(fieldKind), typeName(std::move(name)) {}
  virtual ~FieldType() = default;

  const FieldKind kind;
  const std::string typeName;  // "float", "Game.ZTL_Character", "list of Transform"

  // Both addresses must be of the C++ type this FieldType was made for; nothing checks that.
  virtual void Copy(void* to, const void* from) const = 0;  // owned objects are cloned

  // Bool, Integer
  virtual int64_t GetInteger(const void*) const { return 0; }
  virtual bool SetInteger(void*, int64_t) const { return false; }  // false: out of range
  // Float
  virtual double GetFloat(const void*) const { return 0; }
  virtual void SetFloat(void*, double) const {}
  virtual bool IsDouble() const { return false; }
  // Text, Coded
  virtual std::string GetText(const void*) const { return {}; }
  virtual bool SetText(void*, std::string_view) const { return false; }  // false: unknown name
  virtual std::vector<std::string> KnownTexts() const { return {}; }
  // Floats
  virtual int FloatCount() const { return 0; }
  virtual void GetFloats(const void*, float*) const {}
  virtual bool SetFloats(void*, const float*, int) const { return false; }
  // Object, Asset, Owned
  virtual Object* GetObject(const void*) const { return nullptr; }
  virtual bool SetObject(void*, Object*) const { return false; }  // false: of another class
  virtual bool Accepts(Object*) const { return false; }
  virtual bool SetAsset(void*, const Shared<Asset>&) const { return false; }
  virtual void SetStandIn(void*) const {}  // for an asset that a file names and that is missing
  virtual bool Own(void*, std::unique_ptr<Object>) const { return false; }
  // List
  virtual size_t Size(const void*) const { return 0; }
  // The address from At or Append points into the list itself, so a later Append, RemoveLast or
  // Clear can leave it dangling.
  virtual void* At(void*, size_t) const { return nullptr; }
  virtual void* Append(void*) const { return nullptr; }
  virtual void RemoveLast(void*) const {}
  // Map: in the order of the keys
  virtual void ForEach(void*, const std::function<void(const std::string&, void*)>&) const {}
  virtual void* Put(void*, std::string_view) const { return nullptr; }  // none: not a key
  virtual void Remove(void*, std::string_view) const {}
  // Optional
  virtual void* Value(void*) const { return nullptr; }
  virtual void* MakeValue(void*) const { return nullptr; }
  // List, Map, Optional
  virtual void Clear(void*) const {}
  virtual const FieldType& Element() const { return *this; }
  // Record
  virtual void Describe(void*, Fields&) const {}

  // There is one instance for each T, made on first use and never destroyed, so its address can be
  // kept, as Collector does.
  template <class T>
  static const FieldType& Of();
};

// Walks the fields of a class. Loading, cloning, saving and tests are such walks:
//   void Describe(Fields& fields) override { fields("_speedText", _speedText); }
class Fields {
 public:
  virtual ~Fields() = default;

  // T is deduced from the field, so the FieldType fits the address. Only the address is handed on:
  // a visitor that keeps it has to be done with it before the object moves or dies.
  template <class T>
  void operator()(std::string_view name, T& value) {
    Visit(name, FieldType::Of<T>(), &value);
  }
  // The name is only a view, to be copied if it is kept. Elements of containers have none:
  // Remapper passes an empty one for them.
  virtual void Visit(std::string_view name, const FieldType& type, void* value) = 0;
};

// An object that belongs to one field, of any registered class derived from T. Copies are deep:
// a cloned template has its own.
template <class T>
class Owned {
 public:
  Owned() = default;
  Owned(std::unique_ptr<T> object) : _object(std::move(object)) {}
  Owned(const Owned& other);
  Owned(Owned&&) noexcept = default;
  // The clone is complete before the old object goes, so assigning a field to itself leaves it
  // with a clone, and a clone that throws leaves the field as it was.
  Owned& operator=(const Owned& other) { return *this = Owned(other); }
  Owned& operator=(Owned&&) noexcept = default;

  T* Get() const { return _object.get(); }
  // Goes through operator*, so using an empty field throws MissingObject, where Get would return
  // null.
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!_object) throw MissingObject(TypeNameOf<T>());
    return *_object;
  }
  explicit operator bool() const { return _object != nullptr; }

  // For callers that may keep it longer than this field lives.
  Shared<T> Share() const { return Shared<T>(_object); }

 private:
  // Share hands out further owners of this same object. Moving the field passes the object on,
  // while copying makes a new one.
  std::shared_ptr<T> _object;
};

// Both are of the same class.
void CopyFields(Object& to, Object& from);

// A new object of the same class with the same field values.
std::unique_ptr<Object> CloneByFields(Object& original);

// Gives every object reference below these fields a new value: clones point into their copy.
void RemapObjects(const std::function<void(Fields&)>& describe,
                  const std::function<Object*(Object*)>& remap);

// ---- How each C++ type becomes a FieldType. A module adds its own kinds by specialising
// FieldTypeOf<T> for a type that derives from FieldType.

template <class T>
struct FieldTypeOf;

template <class T>
const FieldType& FieldType::Of() {
  static const FieldTypeOf<T>& type = *new FieldTypeOf<T>;  // outlives static destructors
  return type;
}

// Copies by the type's own assignment, which lets one Copy serve all the kinds below: a Ref goes
// on pointing at the same object, while an Owned clones, also as an element of a list.
template <class T>
class TypedField : public FieldType {
 public:
  using FieldType::FieldType;
  void Copy(void* to, const void* from) const override { In(to) = In(from); }

 protected:
  static T& In(void* value) { return *static_cast<T*>(value); }
  static const T& In(const void* value) { return *static_cast<const T*>(value); }
};

template <class T>
std::string FieldTypeName() {
  std::string name(TypeNameOf<T>());
  for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, 1, '.');
  return name;
}

template <>
struct FieldTypeOf<bool> : TypedField<bool> {
  FieldTypeOf() : TypedField(FieldKind::Bool, "bool") {}
  int64_t GetInteger(const void* value) const override { return In(value); }
  bool SetInteger(void* value, int64_t number) const override {
    // Any number but 0 is stored as true, and the result tells whether it was a plain 0 or 1: the
    // number 2 stores true and returns false.
    In(value) = number != 0;
    return number == 0 || number == 1;
  }
};

template <std::integral T>
struct FieldTypeOf<T> : TypedField<T> {
  FieldTypeOf() : TypedField<T>(FieldKind::Integer, sizeof(T) > 4 ? "long" : "int") {}
  int64_t GetInteger(const void* value) const override {
    return static_cast<int64_t>(this->In(value));
  }
  bool SetInteger(void* value, int64_t number) const override {
    // Tested before the cast, which would wrap: for a uint8_t, 255 is stored, while 256 and -1 are
    // refused and the old value stays.
    if (!std::in_range<T>(number)) return false;
    this->In(value) = static_cast<T>(number);
    return true;
  }
};

template <std::floating_point T>
struct FieldTypeOf<T> : TypedField<T> {
  FieldTypeOf() : TypedField<T>(FieldKind::Float, IsDouble() ? "double" : "float") {}
  double GetFloat(const void* value) const override { return static_cast<double>(this->In(value)); }
  void SetFloat(void* value, double number) const override {
    this->In(value) = static_cast<T>(number);
  }
  bool IsDouble() const override { return sizeof(T) > 4; }
};

template <>
struct FieldTypeOf<std::string> : TypedField<std::string> {
  FieldTypeOf() : TypedField(FieldKind::Text, "text") {}
  std::string GetText(const void* value) const override { return In(value); }
  bool SetText(void* value, std::string_view text) const override {
    In(value) = text;
    return true;
  }
};

template <NamedEnum E>
struct FieldTypeOf<E> : TypedField<E> {
  FieldTypeOf() : TypedField<E>(FieldKind::Coded, FieldTypeName<E>()) {}
  int64_t GetInteger(const void* value) const override {
    return static_cast<int64_t>(this->In(value));
  }
  bool SetInteger(void* value, int64_t number) const override {
    E read = static_cast<E>(number);
    // A number that has no name in the enumeration is refused, and the old value stays.
    if (EnumText(read).empty()) return false;
    this->In(value) = read;
    return true;
  }
  std::string GetText(const void* value) const override {
    std::string text(EnumText(this->In(value)));
    // A value without a name is written as its number, so an unnamed 7 gives "7" and not an empty
    // text.
    return text.empty() ? std::to_string(GetInteger(value)) : text;
  }
  bool SetText(void* value, std::string_view text) const override {
    auto read = ParseEnum<E>(text);
    if (read) this->In(value) = *read;
    return read.has_value();
  }
  std::vector<std::string> KnownTexts() const override {
    std::vector<std::string> texts;
    for (const auto& entry : NamesOfEnum(E{})) texts.emplace_back(entry.name);
    return texts;
  }
};

// For types that are nothing but Count floats in a row: the casts below treat the value as a plain
// array. A type with another layout, or with another order in files, needs a specialisation of its
// own, as Quat has.
template <class T, int Count>
struct FloatsField : TypedField<T> {
  explicit FloatsField(const char* name) : TypedField<T>(FieldKind::Floats, name) {}
  int FloatCount() const override { return Count; }
  void GetFloats(const void* value, float* floats) const override {
    std::copy_n(reinterpret_cast<const float*>(value), Count, floats);
  }
  bool SetFloats(void* value, const float* floats, int count) const override {
    if (count != Count) return false;
    std::copy_n(floats, Count, reinterpret_cast<float*>(value));
    return true;
  }
};
template <>
struct FieldTypeOf<Vec2> : FloatsField<Vec2, 2> {
  FieldTypeOf() : FloatsField("Vec2") {}
};
template <>
struct FieldTypeOf<Vec3> : FloatsField<Vec3, 3> {
  FieldTypeOf() : FloatsField("Vec3") {}
};
template <>
struct FieldTypeOf<Vec4> : FloatsField<Vec4, 4> {
  FieldTypeOf() : FloatsField("Vec4") {}
};
template <>
struct FieldTypeOf<IVec2> : TypedField<IVec2> {  // in files two whole numbers
  FieldTypeOf() : TypedField(FieldKind::Floats, "IVec2") {}
  int FloatCount() const override { return 2; }
  void GetFloats(const void* value, float* floats) const override {
    for (int i = 0; i < 2; ++i) floats[i] = static_cast<float>(In(value)[i]);
  }
  bool SetFloats(void* value, const float* floats, int count) const override {
    // The count is tested first, since only then are both floats known to exist. Fractions are
    // refused rather than cut off: {3, -4} is stored, {2.5, 1} isn't, and neither is NaN, which
    // differs from itself.
    if (count != 2 || floats[0] != std::floor(floats[0]) || floats[1] != std::floor(floats[1]))
      return false;
    In(value) = IVec2(floats[0], floats[1]);
    return true;
  }
};
template <>
struct FieldTypeOf<Rect> : FloatsField<Rect, 4> {
  FieldTypeOf() : FloatsField("Rect") {}
};
template <>
struct FieldTypeOf<Color> : FloatsField<Color, 4> {
  FieldTypeOf() : FloatsField("Color") {}
  std::string GetText(const void* value) const override;
  bool SetText(void* value, std::string_view text) const override;             // "#FFAA00"
  bool SetFloats(void* value, const float* floats, int count) const override;  // 3: opaque
};
// Written as x, y, z, w. Three numbers are read as angles in degrees.
template <>
struct FieldTypeOf<Quat> : TypedField<Quat> {
  FieldTypeOf() : TypedField(FieldKind::Floats, "Quat") {}
  int FloatCount() const override { return 4; }
  void GetFloats(const void* value, float* floats) const override;
  bool SetFloats(void* value, const float* floats, int count) const override;
};

template <class T>
struct FieldTypeOf<Ref<T>> : TypedField<Ref<T>> {
  FieldTypeOf() : TypedField<Ref<T>>(FieldKind::Object, FieldTypeName<T>()) {}
  Object* GetObject(const void* value) const override {
    T* pointer = this->In(value).Get();
    // T may be an interface that doesn't derive from Object; the dynamic_cast then crosses over to
    // the Object part of the same instance.
    return pointer ? dynamic_cast<Object*>(pointer) : nullptr;
  }
  bool SetObject(void* value, Object* object) const override {
    T* wanted = object ? dynamic_cast<T*>(object) : nullptr;
    // An object of another class isn't merely refused: the reference ends up null and the result
    // is false. Null itself is accepted and clears the reference.
    this->In(value) = wanted;
    return !object || wanted;
  }
  bool Accepts(Object* object) const override { return dynamic_cast<T*>(object) != nullptr; }
};

template <class T>
struct FieldTypeOf<Shared<T>> : TypedField<Shared<T>> {
  FieldTypeOf() : TypedField<Shared<T>>(FieldKind::Asset, FieldTypeName<T>()) {}
  Object* GetObject(const void* value) const override { return this->In(value).Get(); }
  bool SetAsset(void* value, const Shared<Asset>& asset) const override {
    this->In(value) = asset.template As<T>();
    // An empty asset clears the field and counts as success. False means that there was an asset
    // but the field ended up empty, because it didn't convert to T.
    return !asset || this->In(value);
  }
  void SetStandIn(void* value) const override {
    // For asset classes with no static StandIn this does nothing, and the field keeps its value.
    if constexpr (requires { T::StandIn(); }) this->In(value) = T::StandIn();
  }
};

template <class T>
struct FieldTypeOf<Owned<T>> : TypedField<Owned<T>> {
  FieldTypeOf() : TypedField<Owned<T>>(FieldKind::Owned, FieldTypeName<T>()) {}
  Object* GetObject(const void* value) const override { return this->In(value).Get(); }
  bool Own(void* value, std::unique_ptr<Object> object) const override {
    T* wanted = dynamic_cast<T*>(object.get());
    // The object is released only once the cast has succeeded. Until then the parameter owns it,
    // so one of another class is destroyed on return. No object at all returns true and leaves the
    // field as it was.
    if (!wanted) return !object;
    object.release();
    this->In(value) = Owned<T>(std::unique_ptr<T>(wanted));
    return true;
  }
};

template <class T>
struct FieldTypeOf<std::vector<T>> : TypedField<std::vector<T>> {
  // std::vector<bool> packs its elements into bits, so At and Append would have no address to
  // return.
  static_assert(!std::is_same_v<T, bool>, "a list of truth values is a std::vector<uint8_t>");
  FieldTypeOf()
      : TypedField<std::vector<T>>(FieldKind::List, "list of " + FieldType::Of<T>().typeName) {}
  size_t Size(const void* list) const override { return this->In(list).size(); }
  // The place isn't checked and has to be below Size. In the same way RemoveLast needs a list that
  // isn't empty.
  void* At(void* list, size_t place) const override { return &this->In(list)[place]; }
  void* Append(void* list) const override { return &this->In(list).emplace_back(); }
  void RemoveLast(void* list) const override { this->In(list).pop_back(); }
  void Clear(void* list) const override { this->In(list).clear(); }
  const FieldType& Element() const override { return FieldType::Of<T>(); }
};

template <class Map>
struct MapField : TypedField<Map> {
  using Key = typename Map::key_type;
  using Value = typename Map::mapped_type;
  MapField() : TypedField<Map>(FieldKind::Map, "map of " + FieldType::Of<Value>().typeName) {}

  void ForEach(void* map,
               const std::function<void(const std::string&, void*)>& call) const override {
    // Entries are gathered by address before the first call. Both kinds of map keep their elements
    // in place when others are added, so the callback may add entries, but it must not remove any
    // that are still to come.
    std::vector<std::pair<const Key*, Value*>> entries;
    for (auto& [key, value] : this->In(map)) entries.emplace_back(&key, &value);
    // Gives an unordered_map the same order each time. Numbers sort as numbers, 2 before 10,
    // though their texts would not.
    std::ranges::sort(entries, [](auto& a, auto& b) { return *a.first < *b.first; });
    for (auto& [key, value] : entries) call(TextOf(*key), value);
  }
  void* Put(void* map, std::string_view text) const override {
    std::optional<Key> key = KeyOf(text);
    // A key that exists gives its present value; a new key gets a default value first.
    return key ? &this->In(map)[std::move(*key)] : nullptr;
  }
  void Remove(void* map, std::string_view text) const override {
    if (std::optional<Key> key = KeyOf(text)) this->In(map).erase(*key);
  }
  void Clear(void* map) const override { this->In(map).clear(); }
  const FieldType& Element() const override { return FieldType::Of<Value>(); }

 private:
  static std::string TextOf(const Key& key) {
    if constexpr (std::is_integral_v<Key>)
      return std::to_string(key);
    else
      return FieldType::Of<Key>().GetText(&key);
  }
  // Has to undo TextOf, or written maps couldn't be read back. Numbers must also fit Key: with
  // uint8_t keys "200" is a key, while "300" parses as a number and is then refused by SetInteger.
  static std::optional<Key> KeyOf(std::string_view text) {
    Key key{};
    if constexpr (std::is_integral_v<Key>) {
      std::optional<int64_t> number = WholeNumber(text);
      if (!number || !FieldType::Of<Key>().SetInteger(&key, *number)) return std::nullopt;
    } else if (!FieldType::Of<Key>().SetText(&key, text)) {
      return std::nullopt;
    }
    return key;
  }
  static std::optional<int64_t> WholeNumber(std::string_view text) {
    int64_t number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text has to be the number: "12x" stops at the x and is refused. So are an empty
    // text, a leading plus sign or space, and numbers beyond a signed 64-bit integer.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
  }
};
template <class K, class V, class C>
struct FieldTypeOf<std::map<K, V, C>> : MapField<std::map<K, V, C>> {};
template <class K, class V, class H>
struct FieldTypeOf<std::unordered_map<K, V, H>> : MapField<std::unordered_map<K, V, H>> {};

template <class T>
struct FieldTypeOf<std::optional<T>> : TypedField<std::optional<T>> {
  FieldTypeOf()
      : TypedField<std::optional<T>>(FieldKind::Optional,
                                     FieldType::Of<T>().typeName + " or none") {}
  void* Value(void* value) const override { return this->In(value) ? &*this->In(value) : nullptr; }
  // Replaces a value that is already there by a default one; Value gives the present one.
  void* MakeValue(void* value) const override { return &this->In(value).emplace(); }
  void Clear(void* value) const override { this->In(value).reset(); }
  const FieldType& Element() const override { return FieldType::Of<T>(); }
};

// A plain value with a Describe of its own.
template <class T>
concept Described = !std::is_base_of_v<Object, T> && requires(T & value, Fields& fields) {
  value.Describe(fields);
};

// Classes derived from Object don't get here, even with a Describe: a field holds them through Ref
// or Owned. The constructor asks only for the name, not for the fields, so a record may contain a
// list of its own type without Of calling itself while the instance is being made.
template <Described T>
struct FieldTypeOf<T> : TypedField<T> {
  FieldTypeOf() : TypedField<T>(FieldKind::Record, FieldTypeName<T>()) {}
  void Describe(void* value, Fields& fields) const override { this->In(value).Describe(fields); }
};

// Curve and its keys are described from outside the types themselves. An explicit specialisation
// has to be declared before its first use, so the one for the key comes ahead of Curve.
template <>
struct FieldTypeOf<Curve::Key> : TypedField<Curve::Key> {
  FieldTypeOf() : TypedField(FieldKind::Record, "Curve.Key") {}
  void Describe(void* value, Fields& fields) const override;
};
template <>
struct FieldTypeOf<Curve> : TypedField<Curve> {
  FieldTypeOf() : TypedField(FieldKind::Record, "Curve") {}
  void Describe(void* value, Fields& fields) const override { fields("keys", In(value).keys); }
};

template <class T>
Owned<T>::Owned(const Owned& other) {
  if (!other._object) return;
  // The clone is made from the object's real class, so a derived object isn't cut down to T, and
  // the cast holds because both are of the same class. If the class isn't registered there is no
  // clone, and the copy is empty.
  _object.reset(static_cast<T*>(CloneByFields(*other._object).release()));
}
