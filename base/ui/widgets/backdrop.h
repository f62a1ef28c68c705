#pragma once

#include "engine/core/fields.h"
#include "engine/render/sprite.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"

namespace Parlex {

// Dims whatever is behind a popup or a view, with a sheet over its whole parent, right below it.
class Backdrop {
 public:
  explicit Backdrop(Color color) : _color(color) {}

  Tween FadeIn(const std::string& name, Transform& front, float duration);
  template <class Body>
  void CloseOnClick(Body& body) {  // unless a file forbids it
    if (_closeOnClick && _sheet) _sheet->Add<Button>()->clicked.Add(&body, &Body::Close);
  }
  void SetActive(bool active) {
    if (_sheet) _sheet->SetActive(active);
  }
  void Remove() { Destroy(_sheet); }

  void Describe(Fields& fields);

 private:
  bool _closeOnClick = true;
  Shared<Sprite> _sprite;
  Color _color;
  Ref<SceneObject> _sheet;
};

}  // namespace Parlex
