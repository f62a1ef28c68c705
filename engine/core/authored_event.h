#pragma once

#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/type_registry.h"

// One line of an authored event: call this operation on that object. Without an argument of
// its own the operation gets what the event carries.
struct AuthoredCall {
  Ref<Object> target;
  std::string operation;
  std::optional<std::string> argument;
  Ref<Object> object;  // the argument when the operation takes an object

  void Describe(Fields& fields);
  void Invoke(const OperationArgument& carried) const;  // skips a dead target

  // What is wrong with the calls below these fields: operations their targets do not have.
  static std::vector<std::string> Problems(const std::function<void(Fields&)>& describe);
};

// An event that files can fill too. Authored calls run before the handlers added by code.
template <class... Args>
class AuthoredEvent : public Event<Args...> {
 public:
  std::vector<AuthoredCall> calls;

  void Raise(Args... args) {
    if (!calls.empty()) {
      OperationArgument carried;
      if constexpr (sizeof...(Args) == 1) ((carried = Carried(args)), ...);
      for (const AuthoredCall& call : std::vector<AuthoredCall>(calls)) call.Invoke(carried);
    }
    Event<Args...>::Raise(args...);
  }

 private:
  template <class T>
  static OperationArgument Carried(const T& value) {
    if constexpr (std::is_same_v<T, bool> || std::is_same_v<T, std::string>)
      return value;
    else if constexpr (std::is_floating_point_v<T>)
      return static_cast<double>(value);
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
      return static_cast<int64_t>(value);
    else
      return {};
  }
};

template <class... Args>
struct FieldTypeOf<AuthoredEvent<Args...>> : FieldType {
  FieldTypeOf() : FieldType(FieldKind::List, "event") {}
  void Copy(void* to, const void* from) const override {
    Calls(to) = static_cast<const AuthoredEvent<Args...>*>(from)->calls;
  }
  size_t Size(const void* event) const override {
    return static_cast<const AuthoredEvent<Args...>*>(event)->calls.size();
  }
  void* At(void* event, size_t place) const override { return &Calls(event)[place]; }
  void* Append(void* event) const override { return &Calls(event).emplace_back(); }
  void RemoveLast(void* event) const override { Calls(event).pop_back(); }
  void Clear(void* event) const override { Calls(event).clear(); }
  const FieldType& Element() const override { return FieldType::Of<AuthoredCall>(); }

 private:
  static std::vector<AuthoredCall>& Calls(void* event) {
    return static_cast<AuthoredEvent<Args...>*>(event)->calls;
  }
};
