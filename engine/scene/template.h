#pragma once

#include "engine/scene/scene_object.h"

// A tree of objects that is never alive itself, only cloned. Files (*.template.json) hold it;
// fields point into it with "ui/popup.template.json" or "ui/popup.template.json#Panel/Close".
class Template : public Asset {
 public:
  ~Template() override;
  void Describe(Fields& fields) override;

  const Ref<SceneObject>& Root() const { return _root; }
  // Its root, or none. Fields hold its objects, so it stays until the game ends.
  static Ref<SceneObject> Load(const std::string& path);
  // Loads only the file: unless somebody else holds it, it is freed at the next change of scenes.
  static Shared<Template> Borrow(const std::string& path);
  static void AddKind();  // teaches Resources to read template files

 private:
  Ref<SceneObject> _root;
  Shared<Template> _self;  // fields hold its objects, not itself, so it keeps itself loaded
};
