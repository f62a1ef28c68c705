/*
 * Declares a base that owns a panel with its punch animation, and two badges that decide when to
 * show it and what it says. The root and the tween are private to the base, so the badges reach
 * them through SetVisible and PlayPunch, and their Describe must call the base's to include its
 * fields.
 */
#pragma once

#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/timed_event/event_part.h"

namespace Game {

// A panel on the screen that jumps when its number changes.
class ZTL_MinigameEvent_Badge : public ZTL_MinigameEvent_Part {
 public:
  void Describe(Fields& fields) override;

 protected:
  void SetVisible(bool visible);
  void PlayPunch();

 private:
  Ref<SceneObject> _root;
  float _punchScale = 1.3f, _punchDuration = 0.25f;
  Ease _punchEase = Ease::OutBack;
  // Kept so that a new punch, or hiding the panel, can stop the one still running.
  Tween _punchTween;
};

// The mini-bosses beaten, and how many more the next weapon needs.
class ZTL_MinigameEvent_BotKillCountUI : public ZTL_MinigameEvent_Badge {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 protected:
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>& config) override;
  void OnEventEnd() override;

 private:
  void OnKillCount(const int&);
  void ShowKills(int kills);
  void ShowProgress(int total, int filled);

  Ref<::Text> _txtKillCount;
  Ref<Image> _currentWeaponIcon, _nextWeaponIcon;
  Color _colorStackFull = Color::Yellow;
  Ref<Image> _progressArrowStackPrefab;
  Ref<Transform> _progressArrowPos;
  std::vector<Ref<SceneObject>> _objectHideIfNoNextWeapon;

  // The arrows created so far, one per kill in a step; ShowProgress creates and destroys them.
  std::vector<Ref<Image>> _stackImages;
};

// How many times faster speed grows at the moment.
class ZTL_MinigameEvent_SpeedBuffUI : public ZTL_MinigameEvent_Badge {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 protected:
  // Hidden until a speed phase with a multiplier above 1 is announced.
  void OnEventStart(const Shared<ZTL_MinigameEvent_Config>&) override { SetVisible(false); }
  void OnEventEnd() override { SetVisible(false); }

 private:
  void OnSpeedPhase(const Event_ZTL_MinigameEvent_SpeedPhaseChange* event);
  void Show(float multiplier);

  Ref<::Text> _txtSpeed;
};

}  // namespace Game
