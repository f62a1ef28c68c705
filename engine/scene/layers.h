#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/fields.h"

// A set of layers. In files: a list of names in one text, "Default|Character", or "Everything".
struct LayerMask {
  uint32_t bits = 0;

  static LayerMask Everything() { return {~0u}; }
  static LayerMask Of(int layer) { return {layer < 0 || layer > 31 ? 0 : 1u << layer}; }
  static LayerMask Of(std::initializer_list<std::string_view> names);  // unknown ones are left out
  bool Has(int layer) const { return layer >= 0 && layer < 32 && (bits >> layer & 1u); }
  LayerMask operator|(LayerMask other) const { return {bits | other.bits}; }
  bool operator==(const LayerMask&) const = default;
};

// The 32 layers of the project settings.
class Layers {
 public:
  static int Find(std::string_view name);  // -1 for an unknown name
  static std::string Name(int layer);      // empty when it has none
  static std::vector<std::string> Names();

  // Whether things on these two layers touch. Without a matrix in the settings all do.
  static bool Meet(int first, int second);
  static void SetMeet(int first, int second, bool meet);

  static void Set(const std::vector<std::string>& names,
                  const std::vector<std::vector<std::string>>& pairsThatIgnoreEachOther);
};

template <>
struct FieldTypeOf<LayerMask> : TypedField<LayerMask> {
  FieldTypeOf() : TypedField(FieldKind::Coded, "LayerMask") {}
  std::string GetText(const void* value) const override;
  bool SetText(void* value, std::string_view text) const override;
  bool SetInteger(void* value, int64_t number) const override;
  std::vector<std::string> KnownTexts() const override;
};
