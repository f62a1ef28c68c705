/*
 * Turns template files into object trees and hands out their root. The reader that AddKind
 * registers parses the bytes and lets SceneFile build the tree; Borrow fetches the asset through
 * Resources, and Load also makes it hold itself.
 */
#include "engine/scene/template.h"

#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/scene/application.h"
#include "engine/scene/scene_file.h"
#include "engine/scene/world.h"

Template::~Template() {
  if (_root) World::Free(*_root);
}

void Template::Describe(Fields& fields) { fields("_self", _self); }

Shared<Template> Template::Borrow(const std::string& path) {
  Shared<Template> file = Resources::Load<Template>(path);
  // The reader sets _root last, so a file found without one is still being built further up the
  // stack.
  if (file && !file->_root) Log::Error(path + ": templates are built on each other in a circle");
  return file;
}

Ref<SceneObject> Template::Load(const std::string& path) {
  Shared<Template> file = Borrow(path);
  if (!file) return {};
  // The reference to itself keeps the count above zero after the local one is gone.
  file->_self = file;
  return file->_root;
}

void Template::AddKind() {
  Resources::AddKind(".template.json",
                     {[] { return Shared<Template>::Make(); },
                      [](Asset& asset, const std::vector<uint8_t>& bytes) {
                        std::string error;
                        Json json = JsonFields::Parse(JsonFields::TextIn(bytes), error);
                        if (!error.empty()) {
                          Log::Error(asset.Path() + ": " + error);
                          return false;
                        }
                        auto roots = SceneFile::Build(asset.Path(), Json::array({json}), true);
                        if (roots.empty()) return false;
                        static_cast<Template&>(asset)._root = roots[0];
                        return true;
                      }});
  Resources::SetObjectFinder(&SceneFile::FindInTemplate);
}
