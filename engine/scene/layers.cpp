/*
 * Holds the names of the 32 layers and a matrix of bits that says which of them touch, and turns
 * layer masks into text and back for the field system. Set rebuilds the table from the settings,
 * names first, because the pairs are looked up by name. Find and Name translate between names and
 * numbers for the rest of the code here.
 */
#include "engine/scene/layers.h"

#include <array>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/utf8.h"

namespace {

struct LayerTable {
  std::array<std::string, 32> names;
  std::array<uint32_t, 32> meets;
  LayerTable() {
    names[0] = "Default";
    // All bits set: every layer meets every other and itself until a pair is taken out.
    meets.fill(~0u);
  }
};
RunStatic<LayerTable> s_layers;

}  // namespace

int Layers::Find(std::string_view name) {
  for (int layer = 0; layer < 32; ++layer)
    if (!name.empty() && s_layers->names[static_cast<size_t>(layer)] == name) return layer;
  return -1;
}

std::string Layers::Name(int layer) {
  return layer < 0 || layer > 31 ? "" : s_layers->names[static_cast<size_t>(layer)];
}

std::vector<std::string> Layers::Names() {
  std::vector<std::string> names;
  for (const std::string& name : s_layers->names)
    if (!name.empty()) names.push_back(name);
  return names;
}

bool Layers::Meet(int first, int second) {
  if (first < 0 || first > 31 || second < 0 || second > 31) return false;
  return s_layers->meets[static_cast<size_t>(first)] >> second & 1u;
}

void Layers::SetMeet(int first, int second, bool meet) {
  if (first < 0 || first > 31 || second < 0 || second > 31) {
    Log::Error("no such pair of layers: " + std::to_string(first) + ", " + std::to_string(second));
    return;
  }
  // Meet reads only the row of its first layer, so both rows must change together: for 2 and 5,
  // bit 5 of row 2 and bit 2 of row 5.
  for (auto [one, other] : {std::pair(first, second), std::pair(second, first)}) {
    uint32_t& row = s_layers->meets[static_cast<size_t>(one)];
    row = meet ? row | 1u << other : row & ~(1u << other);
  }
}

void Layers::Set(const std::vector<std::string>& names,
                 const std::vector<std::vector<std::string>>& pairsThatIgnoreEachOther) {
  *s_layers = LayerTable();
  // Names beyond the 32nd are dropped, and the first one given replaces "Default".
  for (size_t i = 0; i < names.size() && i < 32; ++i) s_layers->names[i] = names[i];
  for (const auto& pair : pairsThatIgnoreEachOther) {
    // A list that is not a pair, or an unknown name in either place, ends up as -1 in second, so
    // one check covers all cases.
    int first = pair.size() == 2 ? Find(pair[0]) : -1, second = first < 0 ? -1 : Find(pair[1]);
    if (second < 0)
      Log::Error("project settings: ignoringLayers takes pairs of layer names");
    else
      SetMeet(first, second, false);
  }
}

LayerMask LayerMask::Of(std::initializer_list<std::string_view> names) {
  LayerMask mask;
  // Find gives -1 for an unknown name, and the mask of -1 has no bits, so the name adds nothing.
  for (std::string_view name : names) mask = mask | Of(Layers::Find(name));
  return mask;
}

std::string FieldTypeOf<LayerMask>::GetText(const void* value) const {
  uint32_t bits = In(value).bits;
  if (bits == ~0u) return "Everything";
  std::string text;
  for (int layer = 0; layer < 32; ++layer) {
    if (!(bits >> layer & 1u)) continue;
    std::string name = Layers::Name(layer);
    // A layer without a name is written as its number, so its bit is not lost: bits 0 and 2 may
    // become "Default|2". An empty mask gives an empty text.
    text += (text.empty() ? "" : "|") + (name.empty() ? std::to_string(layer) : name);
  }
  return text;
}

bool FieldTypeOf<LayerMask>::SetText(void* value, std::string_view text) const {
  LayerMask mask;
  for (std::string_view name : Utf8::Split(text, '|')) {
    if (name == "Everything") mask = LayerMask::Everything();
    if (name.empty() || name == "Everything") continue;
    // Names come before numbers, so a layer that is called "3" is found by that name even if its
    // number is another.
    int layer = Layers::Find(name);
    if (layer < 0) {
      auto [rest, error] = std::from_chars(name.data(), name.data() + name.size(), layer);
      // The whole part must be a number from 0 to 31; "5x" and "32" are refused.
      if (error != std::errc() || rest != name.data() + name.size() || layer < 0 || layer > 31)
        return false;
    }
    mask = mask | LayerMask::Of(layer);
  }
  // Written only after every part was understood, so a failed call leaves the old value as it was.
  In(value) = mask;
  return true;
}

bool FieldTypeOf<LayerMask>::SetInteger(void* value, int64_t number) const {
  // Keeps the low 32 bits, so -1 becomes the mask of everything.
  In(value).bits = static_cast<uint32_t>(number);
  return true;
}

std::vector<std::string> FieldTypeOf<LayerMask>::KnownTexts() const {
  std::vector<std::string> texts = Layers::Names();
  texts.insert(texts.begin(), "Everything");
  return texts;
}
