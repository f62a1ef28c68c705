#pragma once

#include <algorithm>
#include <array>
#include <cctype>
#include <optional>
#include <string_view>

// Gives an enumeration a name table, written right below it, in the same namespace:
//   enum class Currency_Type { Money = 0, Gem = 10, Cup = 20 };
//   ENUM_NAMES(Currency_Type, Money, Gem, Cup)
// Files, saves and printed texts use these names; they are read in any letter case. List every
// value: a value without a name is lost in saves.
template <class E>
struct EnumName {
  E value;
  std::string_view name;
};

#define ENUM_NAMES_EXPAND(...) \
  ENUM_NAMES_EXPAND4(ENUM_NAMES_EXPAND4(ENUM_NAMES_EXPAND4(ENUM_NAMES_EXPAND4(__VA_ARGS__))))
#define ENUM_NAMES_EXPAND4(...) \
  ENUM_NAMES_EXPAND3(ENUM_NAMES_EXPAND3(ENUM_NAMES_EXPAND3(ENUM_NAMES_EXPAND3(__VA_ARGS__))))
#define ENUM_NAMES_EXPAND3(...) \
  ENUM_NAMES_EXPAND2(ENUM_NAMES_EXPAND2(ENUM_NAMES_EXPAND2(ENUM_NAMES_EXPAND2(__VA_ARGS__))))
#define ENUM_NAMES_EXPAND2(...) \
  ENUM_NAMES_EXPAND1(ENUM_NAMES_EXPAND1(ENUM_NAMES_EXPAND1(ENUM_NAMES_EXPAND1(__VA_ARGS__))))
#define ENUM_NAMES_EXPAND1(...) __VA_ARGS__
#define ENUM_NAMES_NONE()
#define ENUM_NAMES_EACH(E, name, ...) \
  EnumName<E>{E::name, #name}, __VA_OPT__(ENUM_NAMES_AGAIN ENUM_NAMES_NONE()()(E, __VA_ARGS__))
#define ENUM_NAMES_AGAIN() ENUM_NAMES_EACH

#define ENUM_NAMES(E, ...)                                                                   \
  [[maybe_unused]] constexpr auto NamesOfEnum(E) {                                           \
    return std::to_array<EnumName<E>>({ENUM_NAMES_EXPAND(ENUM_NAMES_EACH(E, __VA_ARGS__))}); \
  }

// For an enumeration inside a class, written below that class: the values are named by a using.
//   ENUM_NAMES_IN_CLASS(Keyboard::LayoutMode, Grid, Surface)
#define ENUM_NAMES_IN_CLASS(E, ...)                                                               \
  [[maybe_unused]] constexpr auto NamesOfEnum(E) {                                                \
    using Values = E;                                                                             \
    return std::to_array<EnumName<E>>({ENUM_NAMES_EXPAND(ENUM_NAMES_EACH(Values, __VA_ARGS__))}); \
  }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires {
  NamesOfEnum(E{});
};

// The name of a value; empty for a number without a name.
template <NamedEnum E>
std::string_view EnumText(E value) {
  static constexpr auto names = NamesOfEnum(E{});
  for (const auto& entry : names)
    if (entry.value == value) return entry.name;
  return {};
}

template <NamedEnum E>
std::optional<E> ParseEnum(std::string_view text) {
  static constexpr auto names = NamesOfEnum(E{});
  auto sameLetter = [](unsigned char a, unsigned char b) {
    return std::tolower(a) == std::tolower(b);
  };
  for (const auto& entry : names)
    if (std::ranges::equal(entry.name, text, sameLetter)) return entry.value;
  return std::nullopt;
}
