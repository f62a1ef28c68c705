/*
 * Loads assets by path and keeps one shared copy of each in a cache. LoadAsset answers from the
 * cache, or picks a Kind by the path's ending to read the bytes, or builds a settings object from
 * JSON when no kind fits. An asset enters the cache before its content is read, so that assets
 * that refer to each other get the same copy instead of loading without end.
 */
#include "engine/core/resources.h"

#include <map>
#include <set>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

#include <nlohmann/json.hpp>

namespace {

struct Cache {
  std::map<std::string, Shared<Asset>> assets;
  std::map<std::string, Resources::Kind> kinds;
  Resources::FindObject findObject;
  std::set<std::string> failures;  // that were reported
};
RunStatic<Cache> s_cache;

// The longest matching ending wins: were there kinds for ".json" and ".atlas.json",
// "hero.atlas.json" would go to the second. Null when none matches.
const Resources::Kind* KindOf(const std::string& path) {
  const Resources::Kind* best = nullptr;
  size_t length = 0;
  for (const auto& [ending, kind] : s_cache->kinds)
    if (path.ends_with(ending) && ending.size() >= length) {
      best = &kind;
      length = ending.size();
    }
  return best;
}

// "rooms/Hall.scene.json" loses its folder, then ".json", then ".scene", and is named "Hall".
// Without a slash, rfind gives npos, and npos + 1 is 0, so the whole path is kept.
std::string NameOf(const std::string& path) {
  std::string name = path.substr(path.rfind('/') + 1);
  if (name.ends_with(".json")) name.resize(name.size() - 5);
  // "Game.Factory_Pool" keeps its dot: only known endings are taken off.
  for (const auto& [ending, kind] : s_cache->kinds)
    if (name.ends_with(ending)) return name.substr(0, name.size() - ending.size());
  return name.ends_with(".template") || name.ends_with(".scene") ? name.substr(0, name.rfind('.'))
                                                                 : name;
}

void ReportProblems(const std::string& path, const std::vector<JsonFields::Problem>& problems) {
  for (const auto& problem : problems)
    Log::Error(path + ": " + (problem.field.empty() ? "" : problem.field + " ") + problem.message);
}

// Callers may try the same file in each frame.
void ReportFailure(const std::string& message) {
  if (s_cache->failures.insert(message).second) Log::Error(message);
}

// A settings file: {"type": "Game.Factory_Pool", fields of that class}.
Shared<Asset> LoadSettings(const std::string& path, const std::vector<uint8_t>& bytes) {
  std::string error;
  Json json = JsonFields::Parse(JsonFields::TextIn(bytes), error);
  if (!error.empty()) {
    ReportFailure(path + ": " + error);
    return nullptr;
  }
  std::string typeName = JsonFields::TypeNameIn(json);
  const TypeInfo* type = TypeRegistry::Find(typeName);
  std::unique_ptr<Object> made = type ? type->Create() : nullptr;
  // The cast passes null on, so an unknown type name and a class that is no Asset end in the same
  // message.
  auto* raw = dynamic_cast<Asset*>(made.get());
  if (!raw) {
    ReportFailure(path + ": '" + typeName + "' is no kind of settings; the nearest is '" +
                  TypeRegistry::NearestName(typeName) + "'");
    return nullptr;
  }
  // The unique_ptr must let go before the shared one takes over, or both would delete the object.
  made.release();
  Shared<Asset> asset{std::shared_ptr<Asset>(raw)};
  s_cache->assets[path] = asset;  // before its fields are read: they may lead back to it
  Resources::SetOrigin(*asset, path, NameOf(path));
  // A bad field is reported but doesn't stop the load: the asset is still returned and stays
  // cached.
  ReportProblems(path,
                 JsonFields::Read(json, JsonFields::Describing(*asset), JsonFields::Unknown::Report,
                                  {&Resources::FindObjectFor, &Resources::LoadAsset,
                                   [](const std::string& reference, FieldKind) {
                                     return Resources::NearestPath(reference);
                                   }}));
  asset->OnLoaded();
  return asset;
}

// Clears the references that a thing holds to assets, so that circles of assets can be freed.
class ShareDropper : public Fields {
 public:
  // Containers are cleared whole, whatever they hold. A record can't be emptied like that, so its
  // fields are visited in turn. Plain values stay as they are.
  void Visit(std::string_view, const FieldType& type, void* value) override {
    switch (type.kind) {
      case FieldKind::Asset: type.SetAsset(value, nullptr); break;
      case FieldKind::List:
      case FieldKind::Map:
      case FieldKind::Optional: type.Clear(value); break;
      case FieldKind::Record: type.Describe(value, *this); break;
      case FieldKind::Owned: type.Own(value, nullptr); break;
      default: break;
    }
  }
};

}  // namespace

void Resources::SetOrigin(Asset& asset, const std::string& path, std::string name) {
  asset._path = path;
  asset._name = std::move(name);
}

Shared<Asset> Resources::LoadAsset(const std::string& path) {
  if (auto found = s_cache->assets.find(path); found != s_cache->assets.end()) return found->second;
  const Kind* kind = KindOf(path);
  // Happens once at most, since the longer path ends in ".json". The asset is then cached under
  // that longer path, which is why Release erases both.
  if (!kind && !path.ends_with(".json")) return LoadAsset(path + ".json");

  std::string error;
  std::optional<std::vector<uint8_t>> bytes = Files::ReadBytes(Files::ContentPath(path), &error);
  if (!error.empty()) ReportFailure(error);
  if (!bytes) return nullptr;
  if (!kind) return LoadSettings(path, *bytes);

  Shared<Asset> asset = kind->make();
  s_cache->assets[path] = asset;
  SetOrigin(*asset, path, NameOf(path));
  if (!kind->read(*asset, *bytes)) {
    // Without this the next call would find the half-read asset in the cache and return it.
    s_cache->assets.erase(path);
    return nullptr;
  }
  asset->OnLoaded();
  return asset;
}

// The asset must not be null. It replaces one already cached under the path, and OnLoaded is not
// called.
void Resources::Put(const std::string& path, Shared<Asset> asset) {
  SetOrigin(*asset, path, NameOf(path));
  s_cache->assets[path] = std::move(asset);
}

bool Resources::Exists(const std::string& path) {
  return s_cache->assets.contains(path) || Files::Exists(Files::ContentPath(path)) ||
         Files::Exists(Files::ContentPath(path + ".json"));
}

std::string Resources::NearestPath(const std::string& path) {
  std::string name = path.substr(path.rfind('/') + 1);
  // Without a dot, min turns npos into the length of the name, which gives an empty ending that
  // fits each file.
  std::string ending = name.substr(std::min(name.rfind('.'), name.size()));
  // The last dot alone would leave ".json" for "Hall.scene.json" and let settings files compete
  // with scenes.
  for (const char* known : {".template.json", ".scene.json"})
    if (name.ends_with(known)) ending = known;
  for (const auto& [known, kind] : s_cache->kinds)
    if (name.ends_with(known) && known.size() > ending.size()) ending = known;
  // A stack of folders still to search takes the place of recursion. Each one below the root ends
  // in a slash, so names can simply be appended.
  std::vector<std::string> paths, folders{""};
  while (!folders.empty()) {
    std::string folder = std::move(folders.back());
    folders.pop_back();
    for (const std::string& below : Files::ListFolders(Files::ContentPath(folder)))
      folders.push_back(folder + below + "/");
    for (const std::string& file : Files::List(Files::ContentPath(folder)))
      if (file.ends_with(ending)) paths.push_back(folder + file);
  }
  return TypeRegistry::Nearest(path, paths);
}

void Resources::Release(const std::string& path) {
  s_cache->assets.erase(path);
  s_cache->assets.erase(path + ".json");
}

void Resources::DropUnused() {
  // A count of 1 is the cache's own share. If b holds a, the first pass skips a and drops b, and
  // the next pass can drop a; so passes repeat until one drops nothing. Assets that hold each
  // other in a circle keep higher counts and stay.
  for (bool dropped = true; dropped;) {
    dropped = false;
    for (auto entry = s_cache->assets.begin(); entry != s_cache->assets.end();) {
      if (entry->second.UseCount() > 1) {
        ++entry;
        continue;
      }
      entry = s_cache->assets.erase(entry);
      dropped = true;
    }
  }
}

void Resources::AddKind(std::string ending, Kind kind) {
  s_cache->kinds[std::move(ending)] = std::move(kind);
}

void Resources::SetObjectFinder(FindObject find) { s_cache->findObject = std::move(find); }

Object* Resources::FindObjectFor(const std::string& reference, const FieldType& wanted) {
  return s_cache->findObject ? s_cache->findObject(reference, wanted) : nullptr;
}

void Resources::Clear() {
  auto assets = std::move(s_cache->assets);
  // A map that was moved from is valid but not promised to be empty.
  s_cache->assets.clear();
  ShareDropper dropper;
  // The local map still holds a share of each asset while the references between them are cleared,
  // so none is destroyed during the walk. They go with the map, unless someone else holds them.
  for (auto& [path, asset] : assets) asset->Describe(dropper);
}
