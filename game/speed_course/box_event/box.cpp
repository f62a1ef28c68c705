/*
 * Takes a box through its cycle: it pops up, waits for the player, opens and lets a chaser out.
 * Contacts with the trigger go to the manager, which picks the button's target; a click calls
 * Open, which tells the manager and ends in SpawnChaser. Appear and LetChaserOut share _routine,
 * so that one of them runs at a time. Init has to come before contacts count, since without a
 * manager they are dropped.
 */
#include "game/speed_course/box_event/box.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_vector.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/speed_course/box_event/box_event.h"
#include "game/speed_course/box_event/chaser.h"
#include "game/speed_course/effect_copy.h"

namespace Game {

REGISTER_TYPE(ZTL_BoxEvent_BoxObj, "Game.ZTL_BoxEvent_BoxObj", MonoCached);
REGISTER_TYPE(ZTL_BoxEvent_Button, "Game.ZTL_BoxEvent_Button", UI_Button_Focus);

using Parlex::Audio::AudioManager;

constexpr float kScaling = 0.5f;  // seconds

void ZTL_BoxEvent_BoxObj::Describe(Fields& fields) {
  fields("_visualRoot", _visualRoot);
  fields("_effectOpen", _effectOpen);
  fields("_effectSpawnChaser", _effectSpawnChaser);
  fields("_chaserPrefab", _chaserPrefab);
  fields("_animator", _animator);
  fields("_openClip", _openClip);
  fields("_triggerInteract", _triggerInteract);
  fields("_soundOpen", _soundOpen);
  fields("_soundSpawnChaser", _soundSpawnChaser);
}

void ZTL_BoxEvent_BoxObj::OnCreate() {
  _originalLocalPos = _visualRoot->GetTransform().LocalPosition();
  _originalLocalRot = _visualRoot->GetTransform().LocalRotation();
}

// A trigger that goes off doesn't report that the player has left it.
void ZTL_BoxEvent_BoxObj::SetTriggerOn(bool on) {
  if (_triggerInteract) _triggerInteract->SetEnabled(on);
  if (!on && _manager) _manager->OnPlayerExitBox(this);
}

Tween ZTL_BoxEvent_BoxObj::ScaleTo(float scale) {
  // Two tweens on the same scale would work against each other, so the old one ends first.
  _scaling.Kill();
  return _scaling = Tween::Scale(_visualRoot->GetTransform(), scale, kScaling);
}

// Sets the opening clip to its first frame. Appear uses this to close the lid, LetChaserOut to
// play the clip from its beginning.
bool ZTL_BoxEvent_BoxObj::PoseLid() {
  if (!_animator || _openClip.empty()) return false;
  _animator->Play(_openClip, 0);
  _animator->Evaluate(0);
  return true;
}

// ---- Coming and going

void ZTL_BoxEvent_BoxObj::ResetBox() {
  // Has to be cleared before Show, which does nothing for an open box.
  _isOpen = false;
  _visualRoot->GetTransform().SetLocalPosition(_originalLocalPos);
  _visualRoot->GetTransform().SetLocalRotation(_originalLocalRot);
  Show();
}

void ZTL_BoxEvent_BoxObj::Show() {
  if (_isOpen) return;
  _visualRoot->SetActive(true);
  SetTriggerOn(false);
  _routine.Stop();
  _routine = Appear();
}

Task<> ZTL_BoxEvent_BoxObj::Appear() {
  PoseLid();
  // Off while the box waits, so that the lid doesn't open by itself. LetChaserOut switches it on
  // again.
  if (_animator) _animator->SetEnabled(false);
  _visualRoot->GetTransform().SetLocalScale(Vec3(0));
  co_await WaitFor(ScaleTo(1));
  SetTriggerOn(true);
}

void ZTL_BoxEvent_BoxObj::Hide(bool anim) {
  SetTriggerOn(false);
  _routine.Stop();
  _scaling.Kill();
  if (!anim) return _visualRoot->SetActive(false);
  ScaleTo(0).OnComplete([this] { _visualRoot->SetActive(false); });
}

// ---- The player at it

static bool IsPlayer(const Contact& contact) {
  auto character = Parlex::OptScriptLookup::TryFindFirst<Character>(contact.other);
  return character && character->IsPlayer();
}

void ZTL_BoxEvent_BoxObj::OnTriggerEnter(const Contact& contact) {
  if (!_isOpen && _manager && IsPlayer(contact)) _manager->OnPlayerEnterBox(this);
}

void ZTL_BoxEvent_BoxObj::OnTriggerExit(const Contact& contact) {
  // Unlike entering, leaving is passed on for an open box too, so that the manager can let go of
  // it.
  if (_manager && IsPlayer(contact)) _manager->OnPlayerExitBox(this);
}

void ZTL_BoxEvent_BoxObj::Open() {
  if (_isOpen) return;
  // Set before the manager is told: OnBoxOpened looks at this flag, and a second click during the
  // opening has to end at the check above.
  _isOpen = true;
  if (_manager) _manager->OnBoxOpened(this);
  AudioManager::Play(_soundOpen);
  SetTriggerOn(false);
  PlayEffect(_effectOpen, GetTransform().Position());
  _routine.Stop();
  _routine = LetChaserOut();
}

// Waits as long as the clip lasts. Without an animator or a clip, or with a length of 0, the
// chaser comes out at once.
Task<> ZTL_BoxEvent_BoxObj::LetChaserOut() {
  if (_animator) _animator->SetEnabled(true);
  if (PoseLid())
    if (float length = _animator->ClipLength(_openClip); length > 0)
      co_await WaitSeconds(static_cast<double>(length));
  PlayEffect(_effectSpawnChaser, _visualRoot->GetTransform().Position());
  _scaling.Kill();
  _visualRoot->SetActive(false);
  SpawnChaser();
}

void ZTL_BoxEvent_BoxObj::SpawnChaser() {
  if (!_chaserPrefab || !GameStatic::PlayersCharacter()) {
    // No pursuer will report the end in this case. Without this call the event would stay on and
    // the other boxes hidden.
    if (_manager) _manager->OnEventEnded();
    return;
  }
  const Vec3 place = GetTransform().Position();
  Ref<ZTL_BoxEvent_Chaser> chaser =
      ExtensionsGameObject::Create(_chaserPrefab, place, Quat(1, 0, 0, 0));
  chaser->Owner().SetActive(true);
  // Also works without a manager, and then yields the settings of Unset.
  auto config = ZTL_BoxEvent_Manager::ConfigOf(_manager);
  chaser->Init(place, ExtensionsVector2::RandomWithin(config->ChaserDuration()), config, _manager);
  AudioManager::Play(_soundSpawnChaser, place);
}

// ---- The button

static RunStatic<Ref<ZTL_BoxEvent_BoxObj>> s_target;

// The target is static, so the buttons share one box. Null takes it away, and OnUpdate then clears
// the focus.
void ZTL_BoxEvent_Button::SetTarget(const Ref<ZTL_BoxEvent_BoxObj>& box) { *s_target = box; }

void ZTL_BoxEvent_Button::OnCreate() {
  UI_Button_Focus::OnCreate();
  SetOffset({0, 2, 0});
}

// Nobody opens a box while lying beside it.
static bool CanBeOpened(const Ref<ZTL_BoxEvent_BoxObj>& box) {
  const Ref<Character> player = GameStatic::PlayersCharacter();
  return box && !box->IsOpen() && player && player->State() == Character_State::Alive;
}

void ZTL_BoxEvent_Button::OnUpdate() {
  SetFocus(CanBeOpened(*s_target) ? &(*s_target)->GetTransform() : nullptr);
}

void ZTL_BoxEvent_Button::Button_OnClick() {
  // Asked again at the click, as the player may have fallen or the box been opened since the last
  // update.
  if (CanBeOpened(*s_target)) (*s_target)->Open();
}

}  // namespace Game
