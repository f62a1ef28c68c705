#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/scene/layers.h"
#include "engine/text/text.h"
#include "game/character/i_character_collidable.h"
#include "game/presentation/ui/ui_button_focus.h"

namespace Game {

class PKB_Field;

// The place on a field where the next one is sold.
class PKB_Field_Expand : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  const Ref<PKB_Field>& TargetField() const { return _field; }
  double Price() const;
  Ref<Transform> Focus() const;          // its button floats there
  bool Covers(const Vec3& point) const;  // at any height
  void TryBuy();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  void ShowTexts();
  void Unselect();
  void SetSignActive(bool active);

  Ref<::Text> _txtTitle, _txtPrice;
  Ref<Transform> _focus;
  Ref<PKB_Field> _field;
  std::string _priceStr = "1K";  // compact notation
  std::string _titleKey = "EXPAND_LAND";
};

// The button that buys the next field. Floats over the place of sale where the player stands.
class PKB_Field_Expand_Button : public UI_Button_Focus {
 public:
  void Describe(Fields& fields) override;
  void OnUpdate() override;

 protected:
  void Button_OnClick() override;

 private:
  void ShowPrice(double price) const;
  void FollowTap();
  Ref<PKB_Field_Expand> LandAt(const Vec2& screenPoint) const;

  Ref<::Text> _txtPrice;
  bool _allowDirectWorldTapToBuy = true;  // a tap on the place buys, too
  LayerMask _worldTapLayerMask = LayerMask::Everything();
  float _worldTapMaxDistance = 100;

  Ref<PKB_Field_Expand> _tapped;  // until the finger moves on
  int _tapFinger = 0;
  Vec2 _tapStart{0, 0};
};

}  // namespace Game
