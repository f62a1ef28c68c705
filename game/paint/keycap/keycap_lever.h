#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/task.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"
#include "game/paint/keycap/keycap_item.h"
#include "game/presentation/ui/ui_button_focus.h"

namespace Game {

class ZTL_Key;

// While the lever is down, keycaps are rolled one after another: shapes flicker past on a key, the
// winner shows its colours, and then it flies off to the fields.
class PKB_Item_RNG_Lever : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  static Event<const Shared<PKB_Item_Asset>&>& OnItemRolled();
  static void PrewarmAllItemVisualPools();  // so that no roll has to wait for a model

  bool IsRolling() const { return _isRolling; }
  void PressOn();
  void PressOff();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  Task<> Roll();
  Task<> RollOnce();
  Task<> Spin();
  Task<> Throw(Ref<SceneObject> visual);
  void TurnLever(float degrees);
  void Announce();

  void EnsureDisplay();
  void PaintKey(const Color& color);
  void PulseKey();
  void ResetDisplay();
  Ref<SceneObject> VisualOf(const Shared<PKB_Item_Asset>& item);
  Ref<SceneObject> Show(const Shared<PKB_Item_Asset>& item, bool black);

  Ref<Transform> _leverPivot;  // the part that tilts; by default the whole lever
  Vec3 _leverRotationAxis{0, 0, 1};
  float _leverEnabledAngle = 45, _leverRotateDuration = 0.25f;
  Ref<Transform> _keyContainer;                 // parent of the keycap that is shown
  Shared<Material> _spinBlackMaterialTemplate;  // of the key during the flicker; may be none
  float _spinTickIntervalStart = 0.04f, _spinTickIntervalEnd = 0.35f;  // the flicker slows down
  float _revealHoldDuration = 0.5f;
  Ref<Transform> _throwTarget;
  float _pivotThrowDuration = 0.5f, _throwReleaseProgress = 0.8f;  // share until the keycap flies
  float _throwDuration = 0.6f, _throwJumpPower = 2, _fadeStartProgress = 0.8f;
  Ref<SceneObject> _throwTrailPrefab;  // may be none

  bool _isRolling = false;
  Task<> _rolls;
  Shared<PKB_Item_Asset> _won;  // until it is announced
  Quat _restRotation{1, 0, 0, 0};
  TweenHandle _leverTween, _pulse;
  Ref<SceneObject> _display;
  Ref<ZTL_Key> _key;
  std::vector<Shared<Material>> _keyMaterials;
  std::map<std::string, Ref<SceneObject>> _visuals;  // by item
  Ref<SceneObject> _shown, _trail;
};

// The buttons over the lever where the player stands: one pulls it, the other lets go.
class PKB_Item_RNG_Button : public UI_Button_Focus {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnUpdate() override;

 private:
  void OnAutoRoll();
  void OnStopRoll();

  Ref<::Button> _btnAutoRoll, _btnStopRoll;
};

}  // namespace Game
