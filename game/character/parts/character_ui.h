#pragma once

#include <optional>

#include "engine/render/sprite.h"
#include "engine/text/text.h"
#include "engine/ui/image.h"
#include "game/character/character_component.h"
#include "game/presentation/fx/effect_type.h"

namespace Game {

class Character_Skin;

// Shows over a character's head which effect it is under, and for how long. It keeps its place over
// a figure that has fallen, and fades with one that is too close to the camera.
class Character_UI : public Character_Component {
 public:
  void ShowEffect(Effect_Type type, float seconds);
  void HideEffect();
  Shared<Sprite> GetIcon(Effect_Type type) const;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void InitOffset();
  void FadeWith(const Character_Skin& figure);

  Ref<Image> _icon;
  Ref<Text> _txtDesc;
  Shared<Sprite> _iconBurn, _iconFreeze, _iconPoison;
  std::optional<Vec3> _offset;  // from the character
};

}  // namespace Game
