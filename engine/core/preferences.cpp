/*
 * Holds the preferences as one JSON object in memory, which Load fills from a single file. Getters
 * look up the key and fall back to the caller's value when it is missing or holds another type.
 * Setters and deletions change only the memory; HandInPreferences passes the text to Commit, and
 * Flush merely asks for a commit.
 */
#include "engine/core/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/utf8.h"

namespace {

constexpr char kFile[] = "preferences.json";

std::string SetAsideNote(const std::string& path) {
  std::optional<std::string> aside = Files::SetAside(path);
  return aside ? "; it is kept as " + *aside : "; it can't be set aside";
}

// 3000000000 is whole but too large for int, so it doesn't count and GetInt gives the fallback.
bool IsInt(const nlohmann::json& value) {
  return value.is_number_integer() && std::in_range<int>(value.get<int64_t>());
}

nlohmann::json Load() {
  std::string path = Files::PersistentPath(kFile);
  std::string error;
  std::optional<std::string> text = Commit::Read(kFile, &error);
  if (!error.empty()) Log::Error(error + SetAsideNote(path));
  if (!text) return nlohmann::json::object();
  Commit::SetKnown(kFile, *text);

  nlohmann::json values = JsonFields::ParseSorted(*text, error);
  // An array or a bare number may parse too, but it has no keys to look up, so it counts as
  // damage.
  if (!values.is_object()) {
    Log::Error("the preferences in " + path + " are damaged" + SetAsideNote(path));
    return nlohmann::json::object();
  }
  for (const auto& [key, value] : values.items())
    if (!IsInt(value) && !value.is_string())
      Log::Warning(path + ": " + key + " takes a whole number or a text");
  return values;
}

// What is neither a number nor a text, because a person or another version wrote it, stays as it
// is.
RunStatic<nlohmann::json> s_values{&Load};

const nlohmann::json* Find(std::string_view key) {
  auto found = s_values->find(key);
  return found == s_values->end() ? nullptr : &*found;
}

void HandInPreferences() {
  if (s_values.IsTouched()) Commit::HandIn(kFile, s_values->dump(2) + "\n");
}
const Commit::Part s_part([] { return std::vector<std::string>{kFile}; }, &HandInPreferences);

}  // namespace

int Preferences::GetInt(std::string_view key, int otherwise) {
  const nlohmann::json* value = Find(key);
  return value && IsInt(*value) ? value->get<int>() : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
  const nlohmann::json* value = Find(key);
  return value && value->is_string() ? value->get<std::string>() : std::string(otherwise);
}

void Preferences::SetInt(std::string_view key, int value) {
  (*s_values)[Utf8::Repaired(key)] = value;
}

// dump throws on text that isn't valid UTF-8, so key and value are repaired on the way in.
void Preferences::SetText(std::string_view key, std::string_view value) {
  (*s_values)[Utf8::Repaired(key)] = Utf8::Repaired(value);
}

// True for a value of whatever type: a key holding a list is present, though both getters fall
// back.
bool Preferences::Has(std::string_view key) { return Find(key); }

void Preferences::Delete(std::string_view key) { s_values->erase(key); }

void Preferences::DeleteAll() { s_values->clear(); }

void Preferences::Flush() { Commit::Ask(); }
