#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <variant>
#include <vector>

#include "engine/core/fields.h"

// The argument of an operation: what an authored event carries, or a value from its file.
using OperationArgument =
    std::variant<std::monostate, bool, int64_t, double, std::string, Ref<Object>>;

// One registered class.
class TypeInfo {
 public:
  using Operation = std::function<void(Object&, const OperationArgument&)>;

  const std::string& FullName() const { return _fullName; }  // "Game.ZTL_Treadmill"
  std::string_view ShortName() const;                        // "ZTL_Treadmill"

  std::unique_ptr<Object> Create() const;  // none for a class that is only a base
  bool IsA(const TypeInfo& base) const;

  const Operation* FindOperation(std::string_view name) const;  // of a base too
  std::vector<std::string> OperationNames() const;

  // Makes a method callable by name from files. Append it to the line that registers the class:
  // .Callable("Close", &Popup::Close)
  template <class T, class... Args>
  TypeInfo& Callable(std::string name, void (T::*method)(Args...)) {
    static_assert(sizeof...(Args) <= 1, "an authored call carries at most one argument");
    return AddOperation(std::move(name), [method](Object& object, const OperationArgument& given) {
      T& target = dynamic_cast<T&>(object);
      if constexpr (sizeof...(Args) == 0)
        (target.*method)();
      else
        (target.*method)(Convert<std::decay_t<Args>...>(given));
    });
  }

 private:
  friend class TypeRegistry;

  TypeInfo& AddOperation(std::string name, Operation operation);

  template <class A>
  static A Convert(const OperationArgument& given) {
    if constexpr (std::is_same_v<A, std::string>)
      return ToText(given);
    else if constexpr (std::is_arithmetic_v<A>)
      return static_cast<A>(ToNumber(given));
    else
      return ConvertObject<A>(ToObject(given));
  }
  template <class A>
  static A ConvertObject(Object* object) {
    A reference;
    FieldType::Of<A>().SetObject(&reference, object);
    return reference;
  }
  static std::string ToText(const OperationArgument&);
  static double ToNumber(const OperationArgument&);
  static Object* ToObject(const OperationArgument&);

  std::string _fullName;
  std::type_index _type = typeid(void);
  std::vector<std::type_index> _bases;
  std::function<std::unique_ptr<Object>()> _create;
  std::map<std::string, Operation, std::less<>> _operations;
};

// Every class that files may name, by full or short name. One line in the .cpp registers it:
//   REGISTER_TYPE(ZTL_Treadmill, "Game.ZTL_Treadmill");
//   REGISTER_TYPE(Popup, "Parlex.Popup", MonoBase).Callable("Close", &Popup::Close);
class TypeRegistry {
 public:
  template <class T, class... Bases>
  static TypeInfo& Register(std::string fullName) {
    std::function<std::unique_ptr<Object>()> create;
    if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>)
      create = [] { return std::unique_ptr<Object>(new T()); };
    return Add(std::move(fullName), typeid(T), {typeid(Bases)...}, std::move(create));
  }

  static const TypeInfo* Find(std::string_view fullOrShortName);  // none if several share it
  static const TypeInfo* Find(std::type_index type);
  static const TypeInfo* Of(const Object& object) { return Find(typeid(object)); }
  static std::vector<const TypeInfo*> All();

  // The registered name that looks most like this one, for messages.
  static std::string NearestName(std::string_view name);
  static std::string Nearest(std::string_view name, const std::vector<std::string>& known);

 private:
  static TypeInfo& Add(std::string fullName, std::type_index type,
                       std::vector<std::type_index> bases,
                       std::function<std::unique_ptr<Object>()> create);
};

#define REGISTER_TYPE_JOIN(a, b) a##b
#define REGISTER_TYPE_NAME(number) REGISTER_TYPE_JOIN(registeredType, number)
#define REGISTER_TYPE(Class, fullName, ...)                                       \
  [[maybe_unused]] static const TypeInfo* const REGISTER_TYPE_NAME(__COUNTER__) = \
      &TypeRegistry::Register<Class __VA_OPT__(, ) __VA_ARGS__>(fullName)
