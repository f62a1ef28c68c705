#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/render/renderer.h"
#include "engine/text/text.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"
#include "game/speed_course/course_assets.h"
#include "game/speed_course/course_events.h"

namespace Game {

// A tile in the ground that makes every further step worth more. "Stand_4" has the fourth bonus of
// its world's list, and the fourth picture. It sinks when somebody stands on it; the player gets
// its bonus only with enough cups.
class ZTL_Step_Stand : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  const Shared<ZTL_Step_Bonus_Asset>& Config() const { return _config; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  bool IsUnlocked(double cups) const { return _config && cups >= _config->EntrophyRequired(); }
  bool IsAsGoodAs(const Shared<ZTL_Step_Bonus_Asset>& bonus) const;
  void OnCupsChanged(const double&) { UpdateLook(); }
  void OnEquippedChanged(const Ref<ZTL_Step_Stand>&) { UpdateLook(); }
  void OnAutoEquip(const Event_ZTL_StepBonus_AutoEquip* event);
  void UpdateLook();
  void UpdateTexts();
  void SetTile();
  void FindBonus();
  int64_t Number() const;  // at the end of its object's name; 0 without one
  void MoveTo(float localY);

  Ref<MeshRenderer> _renderer;
  Ref<::Text> _txtStep, _txtEntrophyRequired;
  Ref<Transform> _pressedTrans;  // the part that sinks; none: all of it
  Shared<ZTL_Step_Bonus_Asset> _config;
  float _pressedLocalY = -0.08f, _moveDuration = 0.12f;
  Ease _moveEase = Ease::OutQuad;

  TweenHandle _move;
  int _charactersInTrigger = 0;
  float _restY = 0;
};

}  // namespace Game
