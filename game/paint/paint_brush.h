#pragma once

#include "engine/render/renderer.h"
#include "game/key_field/press_tracker.h"

namespace Game {

class PKB_Character;

// The visible roller. Only its width grows. Its handle lies in both hands and leads to the drum.
class PKB_Paint_Roller : public Component {
 public:
  void SetColor(const Color& color);
  void SetSizeScale(float scale);
  void SetHands(const Ref<Transform>& left, const Ref<Transform>& right);

  void Describe(Fields& fields) override;
  void OnLateUpdate() override;

 private:
  std::vector<Ref<MeshRenderer>> _rollerRenderers;
  Ref<Transform> _rollerTrans;  // its own when none is authored
  Ref<Transform> _handle;       // from its origin a metre along z
  Ref<Transform> _handL, _handR;
  std::optional<Vec3> _baseLocalScale;
};

// The player's roller at work: presses and paints a row of keys in every frame. Also works while
// the roller is hidden, because touching a field is what takes it out.
class ZTL_Keyboard_Paint_Brush : public KeyFieldSensor {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnter(const Contact& contact) override;
  void OnTriggerExit(const Contact& contact) override;
  void OnEnable() override { UpdateEquipped(); }
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  void UpdateEquipped();

  Ref<Transform> _brushPivot;                       // its own when none is authored
  int _brushWidthCells = 3, _brushHeightCells = 1;  // keys across and ahead, at the first size
  Color _paintColor{1, 0, 0, 1};                    // without ink
  bool _pressKeys = true;
  float _pressDownDuration = 0.1f;  // seconds
  Ref<PKB_Character> _pkbCharacter;
};

}  // namespace Game
