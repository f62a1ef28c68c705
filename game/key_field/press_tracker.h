#pragma once

#include "engine/physics/contact.h"
#include "game/key_field/press_source.h"

namespace Game {

class Keyboard;

// Knows the key fields that its collider touches. It must have only one: when the first of several
// leaves a field, the field is forgotten.
class KeyFieldSensor : public MonoCached, public IContactReceiver {
 public:
  void OnTriggerEnter(const Contact& contact) override;
  void OnTriggerExit(const Contact& contact) override;

 protected:
  // The set may change while fields react.
  template <class Call>
  void ForEachField(Call&& call) {
    ForgetGone();
    _copy = _inside;
    for (const Ref<Keyboard>& field : _copy)
      if (field) call(*field);
  }
  bool IsOnAnyField() const { return !_inside.empty(); }
  Ref<Keyboard> FieldUnder(const Vec3& place);  // the nearest, where several meet

 private:
  void ForgetGone();

  std::vector<Ref<Keyboard>> _inside, _copy;
};

// Presses the keys under a character's feet, faster at a higher speed. In the painting game it
// paints them, too.
class Keyboard_Vertex_CharacterPressTracker : public KeyFieldSensor {
 public:
  static int SharedPaintRadiusCells();  // the player's, at least 1
  static void SetSharedPaintRadiusCells(int cells);

  void Describe(Fields& fields) override { fields("_speedSourceObject", _speedSourceObject); }
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  float PressDownDuration(float speed);

  Ref<Component> _speedSourceObject;  // none: the one above this object
  Ref<IKB_SpeedSource> _speedSource;
  Ref<IKB_Painter> _painter;
  Vec3 _lastPlace{0, 0, 0};
};

// Presses the keys under an object that lies or rolls on them.
class ZTL_Keyboard_Vertex_ObjectPressTracker : public KeyFieldSensor {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  float _pressDownDuration = 0.1f;
  int _pressRadiusCells = 1;  // 1: 2 x 2 keys, 2: 4 x 4
};

}  // namespace Game
