/*
 * Keeps a table of opening and closing markup by name, filled from a JSON file on first use. Find
 * and Set both go through AllStyles, so the file is read before the game's own entries are
 * written, and these replace entries of the same name.
 */
#include "engine/text/text_styles.h"

#include <map>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"

namespace {

// text/styles.json: { "styles": { "shoes": { "opening": "<sprite=\"images/shoes.png\">" } } }
struct Styles {
  std::map<std::string, TextStyles::Style> styles;
  bool isRead = false;
  void Describe(Fields& fields) { fields("styles", styles); }
};
RunStatic<Styles> s_styles;

Styles& AllStyles() {
  if (s_styles->isRead) return *s_styles;
  // Set before the reading, so a file that is absent or has problems is not read again at each
  // call.
  s_styles->isRead = true;
  const std::string path = "text/styles.json";
  if (std::optional<std::string> text = Files::ReadText(Files::ContentPath(path)))
    for (const auto& problem : JsonFields::ReadText(*text, JsonFields::Describing(*s_styles),
                                                    JsonFields::Unknown::Report))
      Log::Error(path + ": " + problem.field + " " + problem.message);
  return *s_styles;
}

}  // namespace

void TextStyles::Style::Describe(Fields& fields) {
  fields("opening", opening);
  fields("closing", closing);
}

const TextStyles::Style* TextStyles::Find(std::string_view name) {
  auto found = AllStyles().styles.find(std::string(name));
  return found == AllStyles().styles.end() ? nullptr : &found->second;
}

void TextStyles::Set(const std::string& name, Style style) {
  AllStyles().styles[name] = std::move(style);
}
