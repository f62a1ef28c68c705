/*
 * Packs flags of one enumeration into an integer and lets the field system read and write them.
 * Both setters check their input against the enumeration's names and return false, with the stored
 * value untouched, when something in it is unknown.
 */
#pragma once

#include "engine/core/fields.h"
#include "engine/core/utf8.h"

// Several values of an enumeration whose numbers are single bits. In files a list of names in one
// text, "Restart|PlayBackwards", or their sum.
template <NamedEnum E>
struct FlagSet {
  int bits = 0;

  FlagSet() = default;
  FlagSet(std::initializer_list<E> flags) {
    for (E flag : flags) bits |= static_cast<int>(flag);
  }
  bool Has(E flag) const { return (bits & static_cast<int>(flag)) != 0; }
  explicit operator bool() const { return bits != 0; }
  bool operator==(const FlagSet&) const = default;
};

template <NamedEnum E>
struct FieldTypeOf<FlagSet<E>> : TypedField<FlagSet<E>> {
  FieldTypeOf() : TypedField<FlagSet<E>>(FieldKind::Coded, FieldTypeName<E>()) {}
  int64_t GetInteger(const void* value) const override { return this->In(value).bits; }
  bool SetInteger(void* value, int64_t number) const override {
    int known = 0;
    for (const auto& entry : NamesOfEnum(E{})) known |= static_cast<int>(entry.value);
    // With flags 2 and 4 the known bits are 6, so 6 and 0 pass while 1 and 8 are refused. The
    // check is on all 64 bits, before the narrowing to int.
    if ((number & ~static_cast<int64_t>(known)) != 0) return false;
    this->In(value).bits = static_cast<int>(number);
    return true;
  }
  std::string GetText(const void* value) const override {
    std::string text;
    // Names come out in the order of NamesOfEnum, whatever order they were read in.
    for (const auto& entry : NamesOfEnum(E{})) {
      if (!this->In(value).Has(entry.value)) continue;
      if (!text.empty()) text += '|';
      text += entry.name;
    }
    return text;
  }
  bool SetText(void* value, std::string_view text) const override {
    FlagSet<E> read;
    for (std::string_view name : Utf8::Split(text, '|')) {
      // Empty parts are passed over, so an empty text reads as the empty set.
      if (name.empty()) continue;
      auto flag = ParseEnum<E>(name);
      if (!flag) return false;
      read.bits |= static_cast<int>(*flag);
    }
    this->In(value) = read;
    return true;
  }
  std::vector<std::string> KnownTexts() const override {
    std::vector<std::string> texts;
    for (const auto& entry : NamesOfEnum(E{})) texts.emplace_back(entry.name);
    return texts;
  }
};
