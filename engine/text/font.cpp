/*
 * Loads font files as resources and finds the fonts that stand in for missing characters. A file
 * is read into a font with a single face; the fallbacks named in fonts/fonts.json join it when
 * Faces is first called. The list, the default font and the text material are shared by all fonts
 * and made at first use.
 */
#include "engine/text/font.h"

#include <algorithm>
#include <map>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/material.h"
#include "engine/scene/application.h"
#include "engine/text/font_face.h"

#include <nlohmann/json.hpp>

REGISTER_TYPE(Font, "Font");

namespace {

// fonts/fonts.json: the fonts by name, and which others supply the characters that a font lacks.
// "Default" is used where no font is named.
//   { "Default": { "file": "latin.ttf", "fallbacks": ["Japanese"] }, "Japanese": ... }
struct FontEntry {
  std::string file;
  std::vector<std::string> fallbacks;
  void Describe(Fields& fields) {
    fields("file", file);
    fields("fallbacks", fallbacks);
  }
};
struct FontList {
  std::map<std::string, FontEntry> fonts;
  bool isRead = false;
};
struct State {
  FontList list;
  Shared<Font> defaultFont;
  Shared<Material> material;
};
RunStatic<State> s_fonts;

const std::map<std::string, FontEntry>& List() {
  FontList& list = s_fonts->list;
  if (list.isRead) return list.fonts;
  // Set before the reading, so a missing or broken file is reported once and then counts as an
  // empty list.
  list.isRead = true;
  const std::string path = "fonts/fonts.json";
  std::string error;
  std::optional<std::string> text = Files::ReadText(Files::ContentPath(path), &error);
  Json json = text ? JsonFields::Parse(*text, error) : Json();
  if (!error.empty()) Log::Error(path + ": " + error);
  if (!json.is_object()) return list.fonts;
  // The entry is created before its fields are read, so a name with a faulty field stays in the
  // list, and each problem is logged with its name and field.
  for (const auto& [name, entry] : json.items())
    for (const auto& problem : JsonFields::Read(entry, JsonFields::Describing(list.fonts[name]),
                                                JsonFields::Unknown::Report))
      Log::Error(path + ": " + name + "." + problem.field + " " + problem.message);
  return list.fonts;
}

// An unknown name gives an empty path, which the callers check for. An entry with the file
// "latin.ttf" gives "fonts/latin.ttf".
std::string PathOf(const std::string& name) {
  auto entry = List().find(name);
  return entry == List().end() ? "" : "fonts/" + entry->second.file;
}

// The cast holds because Start registers this reader together with a maker of Font.
bool ReadFont(Asset& asset, const std::vector<uint8_t>& bytes) {
  auto& font = static_cast<Font&>(asset);
  std::shared_ptr<FontFace> face = FontFace::Open(bytes);
  if (!face) {
    Log::Error(asset.Path() + " is no font");
    return false;
  }
  // The font's own face comes first; Faces relies on this when it takes the front face of a
  // fallback.
  font.faces = {std::move(face)};
  return true;
}

bool Start() {
  for (const char* ending : {".ttf", ".otf", ".ttc"})
    Resources::AddKind(ending, {[] { return Shared<Font>::Make(); }, &ReadFont});
  return true;
}

EngineModule module(StartOrder::Fonts, "fonts", &Start, nullptr);

}  // namespace

Font::Font() = default;
Font::~Font() = default;

Shared<Font> Font::Load(const std::string& path) {
  if (Shared<Font> font = Resources::Load<Font>(path)) return font;
  Log::Error(path + " is missing or broken; its texts use the default font");
  return Default();
}

// When no font can be read, an empty one is stored, so callers get a font in any case and the
// error is logged once.
const Shared<Font>& Font::Default() {
  Shared<Font>& font = s_fonts->defaultFont;
  if (font) return font;
  if (std::string path = PathOf("Default"); !path.empty()) font = Resources::Load<Font>(path);
  if (!font) {
    Log::Error("fonts/fonts.json names no default font that can be read");
    font = Shared<Font>::Make();  // every character is a box
  }
  return font;
}

// Adds the faces of the fallbacks on the first call. If Default is latin.ttf with the fallback
// Japanese, latin.ttf gets its own face and the Japanese one, and the Japanese font gets its own
// and the latin one. Fallbacks of a fallback are not followed.
const std::vector<std::shared_ptr<FontFace>>& Font::Faces() {
  if (_resolved) return faces;
  _resolved = true;
  std::vector<std::string> paths;
  for (const auto& [name, entry] : List())
    if ("fonts/" + entry.file == Path())
      for (const std::string& fallback : entry.fallbacks) paths.push_back(PathOf(fallback));
  // Last, so it is asked only for what the named fallbacks lack.
  paths.push_back(PathOf("Default"));
  for (const std::string& path : paths) {
    // Leaves out names that are not in the list, and the font itself.
    if (path.empty() || path == Path()) continue;
    Shared<Font> font = Resources::Load<Font>(path);
    if (!font) {
      Log::Error(path + ", the fallback for " + Path() + ", is missing or broken");
      continue;
    }
    // A font that is both a named fallback and the default is added once.
    if (!font->faces.empty() && std::ranges::find(faces, font->faces.front()) == faces.end())
      faces.push_back(font->faces.front());
  }
  return faces;
}

const Shared<Material>& Font::GetMaterial() {
  Shared<Material>& material = s_fonts->material;
  if (!material) material = Material::Make("UI/Text");
  return material;
}
