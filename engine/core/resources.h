#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/task.h"

class FieldType;

// Content by its path below the content folder. One path is one object while it is loaded, and
// assets may refer to each other in circles.
class Resources {
 public:
  // None when there is no such file or it cannot be read; the next call tries again.
  // Without an ending in the path, ".json" is tried too.
  static Shared<Asset> LoadAsset(const std::string& path);
  template <class T>
  static Shared<T> Load(const std::string& path) {
    return LoadAsset(path).As<T>();
  }

  // Content made by code, under a path that files can name. It goes with DropUnused like any other.
  static void Put(const std::string& path, Shared<Asset> asset);

  static bool Exists(const std::string& path);
  // The content file of the same kind whose path looks most like this one, for messages.
  static std::string NearestPath(const std::string& path);
  // Whatever uses it keeps it, but the next load makes a second object.
  static void Release(const std::string& path);
  static void DropUnused();  // what nothing refers to; assets that refer to each other stay

  // A kind of file, known by how its name ends (".png", ".scene.json"); the longest ending wins.
  // The loader gets the file's bytes, sets up the asset it is given and returns whether it could.
  // The module that owns the kind registers it before the first load.
  struct Kind {
    std::function<Shared<Asset>()> make;
    std::function<bool(Asset&, const std::vector<uint8_t>& bytes)> read;
  };
  static void AddKind(std::string ending, Kind kind);

  // Supplies the objects that settings files name, such as templates.
  using FindObject = std::function<Object*(const std::string& reference, const FieldType&)>;
  static void SetObjectFinder(FindObject find);
  static Object* FindObjectFor(const std::string& reference, const FieldType& wanted);

  static void SetOrigin(Asset& asset, const std::string& path, std::string name);
  static void Clear();  // at the engine's end
};
