/*
 * Runs two badges of the timed event: one counts beaten mini-bosses and shows the way to the next
 * weapon, the other shows the speed multiplier while it is above 1. Both take their visibility and
 * their punch from a common base. The kill badge listens to the shared count only between event
 * start and end, while the speed badge subscribes to phase changes once, in its own start.
 */
#include "game/speed_course/timed_event/event_badges.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "game/character/item/item_asset.h"
#include "game/speed_course/timed_event/event_config.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_MinigameEvent_BotKillCountUI, "Game.ZTL_MinigameEvent_BotKillCountUI", Component);
REGISTER_TYPE(ZTL_MinigameEvent_SpeedBuffUI, "Game.ZTL_MinigameEvent_SpeedBuffUI", Component);

void ZTL_MinigameEvent_Badge::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_punchScale", _punchScale);
  fields("_punchDuration", _punchDuration);
  fields("_punchEase", _punchEase);
}

// Hiding also ends a running punch and restores the scale to 1, or the badge would come back at
// the size where the tween was cut off.
void ZTL_MinigameEvent_Badge::SetVisible(bool visible) {
  _root->SetActive(visible);
  if (visible) return;
  _punchTween.Kill();
  _root->GetTransform().SetLocalScale(Vec3(1));
}

// Jumps to the punch scale at once, then eases back to 1. The earlier tween is killed first, so
// that two of them never write the same scale when changes come quickly.
void ZTL_MinigameEvent_Badge::PlayPunch() {
  _punchTween.Kill();
  _root->GetTransform().SetLocalScale(Vec3(_punchScale));
  _punchTween = Tween::Scale(_root->GetTransform(), 1, _punchDuration).SetEase(_punchEase);
}

// ---- Kills and weapons

void ZTL_MinigameEvent_BotKillCountUI::Describe(Fields& fields) {
  ZTL_MinigameEvent_Badge::Describe(fields);
  fields("_txtKillCount", _txtKillCount);
  fields("_currentWeaponIcon", _currentWeaponIcon);
  fields("_nextWeaponIcon", _nextWeaponIcon);
  fields("_colorStackFull", _colorStackFull);
  fields("_progressArrowStackPrefab", _progressArrowStackPrefab);
  fields("_progressArrowPos", _progressArrowPos);
  fields("_objectHideIfNoNextWeapon", _objectHideIfNoNextWeapon);
}

void ZTL_MinigameEvent_BotKillCountUI::OnStart() {
  SetVisible(false);
  ZTL_MinigameEvent_Badge::OnStart();
}

void ZTL_MinigameEvent_BotKillCountUI::OnEventStart(const Shared<ZTL_MinigameEvent_Config>&) {
  SetVisible(true);
  Parlex::DataValue<int>& kills = ZTL_Static::Now().MinigameEventBotKillCount;
  // The count at the start is shown without a punch; only later changes get one.
  ShowKills(kills.Value());
  // Removing before adding keeps a repeated start from registering the handler twice.
  kills.OnValueChanged.Remove(this, &ZTL_MinigameEvent_BotKillCountUI::OnKillCount);
  kills.OnValueChanged.Add(this, &ZTL_MinigameEvent_BotKillCountUI::OnKillCount);
}

void ZTL_MinigameEvent_BotKillCountUI::OnEventEnd() {
  ZTL_Static::Now().MinigameEventBotKillCount.OnValueChanged.Remove(
      this, &ZTL_MinigameEvent_BotKillCountUI::OnKillCount);
  SetVisible(false);
}

void ZTL_MinigameEvent_BotKillCountUI::OnKillCount(const int&) {
  ShowKills(ZTL_Static::Now().MinigameEventBotKillCount.Value());
  PlayPunch();
}

// Turns the kill count into a weapon level and a row of arrows. With three weapons and 5 kills per
// step, 7 kills give level 1, the second weapon, and 2 of 5 arrows filled. From 10 kills on the
// last weapon is shown, the objects for the next one are hidden and all 5 arrows are filled.
void ZTL_MinigameEvent_BotKillCountUI::ShowKills(int kills) {
  _txtKillCount->SetContent("x" + std::to_string(kills));
  auto showNext = [this](bool isShown) {
    for (const Ref<SceneObject>& object : _objectHideIfNoNextWeapon)
      if (object) object->SetActive(isShown);
  };
  const Shared<ZTL_MinigameEvent_Config> event = ZTL_Static::Now().ActiveMinigameEvent.Value();
  if (!event || event->WeaponEvolutions.empty()) return showNext(false);

  auto showWeapon = [&event](const Ref<Image>& icon, int level) {
    if (!icon) return;
    const Shared<Item_Asset>& weapon = event->WeaponEvolutions[static_cast<size_t>(level)];
    // A level without a weapon or thumbnail switches its icon off instead of leaving an empty
    // image.
    icon->SetSprite(weapon ? weapon->Thumbnail() : nullptr);
    icon->SetEnabled(icon->GetSprite() != nullptr);
  };
  // At least 1, so a configured 0 can't cause a division by zero.
  const int perStep = std::max(1, event->WeaponEvolutionKillCount);
  const int last = static_cast<int>(event->WeaponEvolutions.size()) - 1;
  const int level = std::min(kills / perStep, last);
  const bool hasNext = level < last;
  showWeapon(_currentWeaponIcon, level);
  showNext(hasNext);
  // Only with a next weapon is level + 1 a valid index.
  if (hasNext) showWeapon(_nextWeaponIcon, level + 1);
  ShowProgress(perStep, hasNext ? kills - perStep * level : perStep);
}

// Adjusts the row to the wanted length, reusing the images already there, and then recolours all
// of them, with the filled ones at the front. Recolouring everything matters because the filled
// part shrinks again when a new level begins.
void ZTL_MinigameEvent_BotKillCountUI::ShowProgress(int total, int filled) {
  if (!_progressArrowStackPrefab || !_progressArrowPos) return;
  while (static_cast<int>(_stackImages.size()) < total) {
    _stackImages.push_back(
        ExtensionsGameObject::Create(_progressArrowStackPrefab, _progressArrowPos));
    _stackImages.back()->Owner().SetActive(true);
  }
  while (static_cast<int>(_stackImages.size()) > total) {
    Destroy(Ref<SceneObject>(&_stackImages.back()->Owner()));
    _stackImages.pop_back();
  }
  for (int i = 0; i < total; ++i)
    _stackImages[static_cast<size_t>(i)]->SetColor(i < filled ? _colorStackFull : Color::White);
}

// ---- Speed

void ZTL_MinigameEvent_SpeedBuffUI::Describe(Fields& fields) {
  ZTL_MinigameEvent_Badge::Describe(fields);
  fields("_txtSpeed", _txtSpeed);
}

void ZTL_MinigameEvent_SpeedBuffUI::OnStart() {
  Parlex::StaticBus<Event_ZTL_MinigameEvent_SpeedPhaseChange>::Subscribe(
      this, &ZTL_MinigameEvent_SpeedBuffUI::OnSpeedPhase);
  ZTL_MinigameEvent_Badge::OnStart();
  // The multiplier may have risen before this badge subscribed, so the current value is read once.
  // Doing it after the base start gives this value the last word on visibility.
  Show(ZTL_Static::Now().MinigameEventSpeedMultiplier.Value());
}

void ZTL_MinigameEvent_SpeedBuffUI::OnSpeedPhase(
    const Event_ZTL_MinigameEvent_SpeedPhaseChange* event) {
  Show(event->speedMultiplier);
  // A multiplier of 1 or less has just hidden the badge, so there is nothing to punch.
  if (event->speedMultiplier > 1) PlayPunch();
}

void ZTL_MinigameEvent_SpeedBuffUI::Show(float multiplier) {
  SetVisible(multiplier > 1);
  _txtSpeed->SetContent("x" + NumberText::Format(static_cast<double>(multiplier), "0.#"));
}

}  // namespace Game
