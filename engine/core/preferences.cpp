#include "engine/core/preferences.h"

#include <map>
#include <nlohmann/json.hpp>
#include <variant>

#include "engine/core/commit.h"
#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/utf8.h"

namespace {

// What is neither a number nor a text, because a person or another version wrote it, stays as it
// is.
using Value = std::variant<int, std::string, nlohmann::json>;

struct Store {
  std::map<std::string, Value, std::less<>> values;
};

constexpr char kFile[] = "preferences.json";

std::string SetAsideNote(const std::string& path) {
  std::optional<std::string> aside = Files::SetAside(path);
  return aside ? "; it is kept as " + *aside : "; it can't be set aside";
}

Store Load() {
  Store store;
  std::string path = Files::PersistentPath(kFile);
  std::string error;
  std::optional<std::string> text = Commit::Read(kFile, &error);
  if (!error.empty()) Log::Error(error + SetAsideNote(path));
  if (!text) return store;
  Commit::SetKnown(kFile, *text);

  const nlohmann::json json = JsonFields::ParseSorted(*text, error);
  if (!json.is_object()) {
    Log::Error("the preferences in " + path + " are damaged" + SetAsideNote(path));
    return store;
  }
  for (const auto& [key, value] : json.items()) {
    if (value.is_number_integer() && std::in_range<int>(value.get<int64_t>())) {
      store.values[key] = value.get<int>();
    } else if (value.is_string()) {
      store.values[key] = value.get<std::string>();
    } else {
      store.values[key] = value;
      Log::Warning(path + ": " + key + " takes a whole number or a text");
    }
  }
  return store;
}

RunStatic<Store> s_store{&Load};

template <class T>
const T* Find(std::string_view key) {
  auto found = s_store->values.find(key);
  return found == s_store->values.end() ? nullptr : std::get_if<T>(&found->second);
}

void Set(std::string_view key, Value value) {
  s_store->values.insert_or_assign(Utf8::Repaired(key), std::move(value));
}

void HandInPreferences() {
  if (!s_store.IsTouched()) return;
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, value] : s_store->values)
    json[key] = std::visit([](const auto& held) { return nlohmann::json(held); }, value);
  Commit::HandIn(kFile, json.dump(2) + "\n");
}
const Commit::Part s_part([] { return std::vector<std::string>{kFile}; }, &HandInPreferences);

}  // namespace

int Preferences::GetInt(std::string_view key, int otherwise) {
  const int* value = Find<int>(key);
  return value ? *value : otherwise;
}

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
  const std::string* value = Find<std::string>(key);
  return value ? *value : std::string(otherwise);
}

void Preferences::SetInt(std::string_view key, int value) { Set(key, value); }

void Preferences::SetText(std::string_view key, std::string_view value) {
  Set(key, Utf8::Repaired(value));
}

bool Preferences::Has(std::string_view key) { return s_store->values.contains(key); }

void Preferences::Delete(std::string_view key) {
  auto found = s_store->values.find(key);
  if (found != s_store->values.end()) s_store->values.erase(found);
}

void Preferences::DeleteAll() { s_store->values.clear(); }

void Preferences::Flush() { Commit::Ask(); }
