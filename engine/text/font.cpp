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

REGISTER_TYPE(Font, "Font");

namespace {

// fonts/fonts.json: which font is used where none is named, and who stands in for whom.
//   { "default": "fonts/a.ttf", "fallbacks": { "fonts/a.ttf": ["fonts/b.ttf"] } }
struct FontList {
  std::string defaultFont;
  std::map<std::string, std::vector<std::string>> fallbacks;
  bool isRead = false;

  void Describe(Fields& fields) {
    fields("default", defaultFont);
    fields("fallbacks", fallbacks);
  }
};
struct State {
  FontList list;
  Shared<Font> defaultFont;
  Shared<Material> material;
};
RunStatic<State> s_fonts;

FontList& List() {
  FontList& list = s_fonts->list;
  if (list.isRead) return list;
  list.isRead = true;
  const std::string path = "fonts/fonts.json";
  if (std::optional<std::string> text = Files::ReadText(Files::ContentPath(path)))
    for (const auto& problem :
         JsonFields::ReadText(*text, JsonFields::Describing(list), JsonFields::Unknown::Report))
      Log::Error(path + ": " + problem.field + " " + problem.message);
  return list;
}

bool ReadFont(Asset& asset, const std::vector<uint8_t>& bytes) {
  auto& font = static_cast<Font&>(asset);
  std::shared_ptr<FontFace> face = FontFace::Open(bytes);
  if (!face) {
    Log::Error(asset.Path() + " is no font");
    return false;
  }
  font.faces = {std::move(face)};
  return true;
}

bool Start() {
  for (const char* ending : {".ttf", ".otf", ".ttc"})
    Resources::AddKind(ending, {[] { return Shared<Font>::Make(); }, &ReadFont});
  return true;
}

EngineModule module(300, "fonts", &Start, nullptr);

}  // namespace

Font::Font() = default;
Font::~Font() = default;

Shared<Font> Font::Load(const std::string& path) {
  if (Shared<Font> font = Resources::Load<Font>(path)) return font;
  Log::Error(path + " is missing or broken; its texts use the default font");
  return Default();
}

const Shared<Font>& Font::Default() {
  Shared<Font>& font = s_fonts->defaultFont;
  if (font) return font;
  if (!List().defaultFont.empty()) font = Resources::Load<Font>(List().defaultFont);
  if (!font) {
    Log::Error("fonts/fonts.json names no default font that can be read");
    font = Shared<Font>::Make();  // every character is a box
  }
  return font;
}

const std::vector<std::shared_ptr<FontFace>>& Font::Faces() {
  if (_resolved) return faces;
  _resolved = true;
  std::vector<std::string> paths = fallbacks;
  if (auto named = List().fallbacks.find(Path()); named != List().fallbacks.end())
    paths.insert(paths.end(), named->second.begin(), named->second.end());
  paths.push_back(List().defaultFont);
  for (const std::string& path : paths) {
    if (path.empty() || path == Path()) continue;
    Shared<Font> font = Resources::Load<Font>(path);
    if (!font) {
      Log::Error(path + ", which stands in for " + Path() + ", is missing or broken");
      continue;
    }
    if (!font->faces.empty() && std::ranges::find(faces, font->faces.front()) == faces.end())
      faces.push_back(font->faces.front());
  }
  return faces;
}

bool Font::HasCharacter(char32_t character) {
  return std::ranges::any_of(Faces(), [=](const auto& face) { return face->Has(character); });
}

const Shared<Material>& Font::GetMaterial() {
  Shared<Material>& material = s_fonts->material;
  if (!material) material = Material::Make("UI/Text");
  return material;
}
