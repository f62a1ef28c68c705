#pragma once

#include <string>
#include <vector>

#include "engine/core/json_fields.h"
#include "engine/scene/scene_object.h"

// Reads the object trees of scene and template files:
//   { "objects": [ { "name": "Ground", "template": "course/key.template.json", "active": true,
//       "layer": "Default", "tag": "", "position": [0,0,0], "rotation": [0,90,0], "scale": 2,
//       "rect": { "anchorMin": [0,0], ... }, "components": [ { "type": "Camera", ... } ],
//       "children": [ ... ] } ] }
// An object with a template changes what it names and keeps the rest; children are matched by
// name, components by type. What is wrong is logged with file and object; the rest loads.
//
// Fields name other objects by path from the file's top ("Canvas/Panel"), from their own object
// ("." or "./Child" or "../Beside"), or in a template file ("ui/toast.template.json#Label").
// ":Type" at the end picks one of several fitting components.
class SceneFile {
 public:
  // Objects without a parent that no hook has seen yet.
  static std::vector<SceneObject*> Build(const std::string& file, const Json& objects,
                                         bool asTemplate);

  // What a reference means from outside any tree: templates only.
  static Object* FindInTemplate(const std::string& reference, const FieldType& wanted);
};
