#include "engine/core/preferences.h"

#include <map>
#include <nlohmann/json.hpp>
#include <variant>

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/utf8.h"

namespace {

using Value = std::variant<int, std::string>;

struct Store {
  std::map<std::string, Value, std::less<>> values;
  std::string path;
  bool changed = false;
};

std::string SetAsideNote(const std::string& path) {
  std::optional<std::string> aside = Files::SetAside(path);
  return aside ? "; it is kept as " + *aside : "; it can't be set aside";
}

Store Load() {
  Store store;
  store.path = Files::PersistentPath("preferences.json");
  std::string error;
  std::optional<std::string> text = Files::ReadText(store.path, &error);
  if (!error.empty()) Log::Error(error + SetAsideNote(store.path));
  if (!text) return store;

  nlohmann::json json = nlohmann::json::parse(*text, nullptr, false);
  bool damaged = !json.is_object();
  if (!damaged) {
    for (auto& [key, value] : json.items()) {
      if (value.is_number_integer() && std::in_range<int>(value.get<int64_t>()))
        store.values[key] = value.get<int>();
      else if (value.is_string())
        store.values[key] = value.get<std::string>();
      else
        damaged = true;
    }
  }
  if (damaged) {
    store.values.clear();
    Log::Error("the preferences in " + store.path + " are damaged" + SetAsideNote(store.path));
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
  auto [entry, isNew] = s_store->values.try_emplace(Utf8::Repaired(key));
  if (!isNew && entry->second == value) return;
  entry->second = std::move(value);
  s_store->changed = true;
}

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
  if (found == s_store->values.end()) return;
  s_store->values.erase(found);
  s_store->changed = true;
}

void Preferences::DeleteAll() {
  if (s_store->values.empty()) return;
  s_store->values.clear();
  s_store->changed = true;
}

bool Preferences::Flush() {
  if (!s_store.IsTouched() || !s_store->changed) return true;
  nlohmann::json json = nlohmann::json::object();
  for (const auto& [key, value] : s_store->values)
    std::visit([&](const auto& held) { json[key] = held; }, value);
  FileResult written =
      Files::Write(s_store->path, json.dump(2) + "\n", Files::Readers::OnlyTheUser);
  if (!written) {
    Log::Error("the preferences are not saved: " + written.error);
    return false;
  }
  s_store->changed = false;
  return true;
}
