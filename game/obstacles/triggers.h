#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "engine/core/authored_event.h"
#include "engine/text/text.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"

namespace Parlex {
class Popup;
}

namespace Game {

enum class Trigger_Character_Mode { Player = 0, All = 1 };
ENUM_NAMES(Trigger_Character_Mode, Player, All)

// Raises an authored event when a character enters.
class Trigger_Character_Event : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  bool CanTrigger(const Ref<Character>& character) const;

  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;

 private:
  Trigger_Character_Mode _mode = Trigger_Character_Mode::Player;
  bool _triggerOnce = false;
  float _retriggerCooldown = 0;  // seconds
  AuthoredEvent<> _onCharacterEnter;
  bool _hasTriggered = false;
  double _nextTriggerTime = 0;
};

// Shows a popup while the player stands in it.
class Trigger_Popup : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  Ref<SceneObject> _popupTemplate;
  Ref<Parlex::Popup> _spawnedPopup;
};

// Switches its object off in its first frame.
class Runtime_AutoDeactive : public Component {
 public:
  void OnStart() override { Owner().SetActive(false); }
};

// Counts down, raises an authored event, and starts over.
class Countdown_KickOff_Something : public Component {
 public:
  void StartLoop();
  void StopLoop();

  void Describe(Fields& fields) override;
  void OnStart() override { StartLoop(); }
  void OnDisable() override { StopLoop(); }

 private:
  void CountDown();
  void KickOff();
  void Show(const std::string& content, bool isWarning);

  Ref<::Text> _text;
  float _countdownDuration = 4, _delayAfterInvoke = 1;
  std::string _waitMessage = "wait...";
  Color _warningColor{1, 0, 0, 1};  // in the last second
  AuthoredEvent<> _onKickOff;
  std::optional<Color> _normalColor;
  TweenHandle _tween;  // of the countdown, or of the wait after it
};

}  // namespace Game
