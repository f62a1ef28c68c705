#pragma once

#include "engine/scene/scene_object.h"
#include "engine/text/text.h"

namespace Game {

// The common part of components that translate a text or change its font.
class Localize_Component : public Component {
 public:
  // The first one on the object or below it, unless set.
  Ref<::Text> Text() const {
    if (!_text) _text = GetInChildren<::Text>();
    return _text;
  }

  void Describe(Fields& fields) override {
    Component::Describe(fields);
    fields("_text", _text);
  }

 private:
  mutable Ref<::Text> _text;
};

}  // namespace Game
