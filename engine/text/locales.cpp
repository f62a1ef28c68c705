/*
 * Reads the list of locales with one table of texts for each, and looks up and fills in those
 * texts. The first question that needs the tables reads them all; later ones find them in the
 * state of the run. A lookup starts at the selected or given locale, follows the fallbacks and
 * ends at English. The text found then goes through Fill, which puts the arguments in.
 */
#include "engine/text/locales.h"

#include <algorithm>
#include <map>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/run_static.h"

#include <nlohmann/json.hpp>

namespace {

constexpr std::string_view kTable = "LOCALIZE";

struct Tables {
  std::vector<Locale> locales;
  // std::less<> lets a string_view find its entry without a string being built for it.
  std::map<std::string, std::map<std::string, std::string, std::less<>>, std::less<>>
      texts;  // by code
  // A code from the list; empty while no locale has loaded.
  std::string selected;
  Event<> selectedChanged;
  bool isRead = false;
};
RunStatic<Tables> s_tables;

// A table that does not parse leaves out its locale; the others work.
bool ReadTable(const std::string& code) {
  const std::string path = "text/" + code + ".json";
  std::string error;
  std::optional<std::string> content = Files::ReadText(Files::ContentPath(path), &error);
  Json json;
  if (content)
    json = JsonFields::Parse(*content, error);
  else if (error.empty())
    error = "is missing";
  if (error.empty() && !json.is_object()) error = "is no list of texts";
  if (!error.empty()) {
    Log::Error(path + ": " + error);
    return false;
  }
  // Reached only when the file has parsed, so a failed locale leaves no table behind. A single
  // value that is no text is logged and skipped, and the rest still counts.
  auto& texts = s_tables->texts[code];
  for (const auto& [key, text] : json.items())
    if (text.is_string())
      texts[key] = text.get<std::string>();
    else
      Log::Error(path + ": " + key + " is no text");
  return true;
}

Tables& AllTables() {
  Tables& tables = *s_tables;
  if (tables.isRead) return tables;
  // Set before the reading, so that a list that fails is not read again at every lookup.
  tables.isRead = true;
  const std::string path = "text/locales.json";
  std::string error;
  std::optional<std::string> text = Files::ReadText(Files::ContentPath(path), &error);
  Json list = text ? JsonFields::Parse(*text, error) : Json();
  if (!error.empty()) Log::Error(path + ": " + error);
  if (!list.is_array()) return tables;
  for (const Json& entry : list) {
    if (!entry.is_object()) continue;
    auto value = [&entry](const char* name) {
      auto found = entry.find(name);
      return found != entry.end() && found->is_string() ? found->get<std::string>() : std::string();
    };
    tables.locales.push_back({value("code"), value("culture"), value("native"), value("fallback")});
  }
  // The test itself loads the texts: each locale's file is read once here, and a locale whose file
  // fails drops out. The first one left is then selected, so this must come before the next line.
  std::erase_if(tables.locales, [](const Locale& locale) { return !ReadTable(locale.code); });
  if (!tables.locales.empty()) tables.selected = tables.locales.front().code;
  return tables;
}

// An empty text counts as none, so that a key not yet translated falls through to the next locale.
const std::string* FindText(std::string_view key, std::string_view code) {
  auto table = AllTables().texts.find(code);
  if (table == AllTables().texts.end()) return nullptr;
  auto text = table->second.find(key);
  return text == table->second.end() || text->second.empty() ? nullptr : &text->second;
}

}  // namespace

std::string TextArgument::ToText(std::string_view format) const {
  if (auto* text = std::get_if<std::string>(&_value)) return *text;
  if (auto* whole = std::get_if<int64_t>(&_value))
    return format.empty() ? std::to_string(*whole) : NumberText::Format(*whole, format);
  if (auto* small = std::get_if<float>(&_value))
    return format.empty() ? NumberText::Shortest(*small)
                          : NumberText::Format(static_cast<double>(*small), format);
  // The other three kinds have returned above, so the value must be a double here.
  double number = std::get<double>(_value);
  return format.empty() ? NumberText::Shortest(number) : NumberText::Format(number, format);
}

const std::vector<Locale>& Locales::Available() { return AllTables().locales; }

const Locale* Locales::Find(std::string_view code) {
  auto found = std::ranges::find(AllTables().locales, code, &Locale::code);
  return found == AllTables().locales.end() ? nullptr : &*found;
}

bool Locales::IsReady() { return AllTables().isRead; }
void Locales::WhenReady(Object*, std::function<void()> call) {
  AllTables();
  call();
}

const Locale* Locales::Selected() { return Find(AllTables().selected); }

void Locales::Select(std::string_view code) {
  if (!Find(code) || AllTables().selected == code) return;
  // Stored before the event is raised, so that listeners who ask for the selected locale get the
  // new one.
  s_tables->selected = code;
  s_tables->selectedChanged.Raise();
}

Event<>& Locales::SelectedChanged() { return s_tables->selectedChanged; }

std::string Locales::Get(std::string_view table, std::string_view key,
                         const std::vector<TextArgument>& arguments, std::string_view code) {
  if (table != kTable) return {};
  if (code.empty()) code = AllTables().selected;
  const Locale* locale = Find(code);
  // The count of steps ends fallbacks that lead back to each other. With 3 locales, where a names
  // b and b names a, it looks in a, b and a and then stops. A fallback that is not loaded ends the
  // chain earlier.
  for (size_t step = 0; locale && step < AllTables().locales.size(); ++step) {
    if (const std::string* text = FindText(key, locale->code)) return Fill(*text, arguments);
    locale = Find(locale->fallback);
  }
  // An unknown code gets here at once, since Find gives no locale to start from.
  const std::string* text = FindText(key, "en");
  return text ? Fill(*text, arguments) : std::string();
}

// Goes through the pattern once; what an argument puts in is not searched for braces again. With
// the one argument 5, "{0} of {1}" becomes "5 of {1}", because a number without an argument stays
// as typed.
std::string Locales::Fill(std::string_view pattern, const std::vector<TextArgument>& arguments) {
  if (arguments.empty()) return std::string(pattern);
  std::string filled;
  for (size_t at = 0; at < pattern.size();) {
    size_t end = pattern[at] == '{' ? pattern.find('}', at) : std::string_view::npos;
    // An ordinary character, or a brace that nothing closes: it is copied as it is.
    if (end == std::string_view::npos) {
      filled += pattern[at++];
      continue;
    }
    std::string_view inside = pattern.substr(at + 1, end - at - 1);
    size_t colon = inside.find(':');
    std::optional<int64_t> number = NumberText::ParseWhole(inside.substr(0, colon));
    if (number && *number >= 0 && *number < static_cast<int64_t>(arguments.size())) {
      std::string_view format = colon == inside.npos ? "" : inside.substr(colon + 1);
      filled += arguments[static_cast<size_t>(*number)].ToText(format);
    } else {
      filled += pattern.substr(at, end + 1 - at);
    }
    at = end + 1;
  }
  return filled;
}
