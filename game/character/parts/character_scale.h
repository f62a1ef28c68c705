#pragma once

#include "engine/scene/component.h"

namespace Game {

class CharacterKC;

// Makes a character larger or smaller from its start on.
class Character_Scale : public Component {
 public:
  void Apply(float scale, float duration);

  void Describe(Fields& fields) override;
  void OnStart() override { Apply(_scale, _duration); }

 private:
  float _scale = 1.25f, _duration = 0;
  Ref<CharacterKC> _controller;  // the one above or below it, if none is authored
};

}  // namespace Game
