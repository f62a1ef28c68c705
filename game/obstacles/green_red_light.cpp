/*
 * Runs a game of red light, green light. The doll switches between its two phases with delayed
 * calls and posts on the static bus who enters or leaves its zone. Each character's party
 * component listens, remembers the doll while its character is inside, and asks it on every tick
 * whether it is watching. If so, a character that moves within the attack area is shot, by a task
 * that the component keeps so that shots at one character don't overlap.
 */
#include "game/obstacles/green_red_light.h"

#include "base/core/data/data_settings.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/render/particle_system.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/checkpoint/free_place.h"
#include "game/obstacles/lines.h"
#include "game/presentation/audio/bgm_helper.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Obs_GreenRedLight, "Game.Obs_GreenRedLight", MonoCached);
REGISTER_TYPE(Character_Party, "Game.Character_Party", MonoCached);

using Parlex::StaticBus;

static constexpr float TIME_GREEN_LIGHT = 5;
static constexpr Vec2 TIME_RED_TO_GREEN_RANGE{1, 3};
static constexpr float kTimeToReact = 0.3f;  // seconds after the head has turned
static constexpr float kAimDuration = 0.2f, kFlyDuration = 0.15f;
// 0.2 + 0.15 + 0.1 = 0.45 seconds. RedLight stops watching this long before green, so it must grow
// with the waits in Shoot.
static constexpr float kShotDuration = kAimDuration + kFlyDuration + 0.1f;  // and some frames

void Obs_GreenRedLight::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_lightTxt", _lightTxt);
  fields("_light", _light);
  fields("_dollHead", _dollHead);
  fields("_audioSource", _audioSource);
  fields("_boxAttack", _boxAttack);
  fields("_timeRotateHead", _timeRotateHead);
  fields("_shootLine", _shootLine);
  fields("_bullet", _bullet);
  fields("_sfxShoot", _sfxShoot);
}

// ---- The lights

void Obs_GreenRedLight::OnStart() {
  GreenLight();
  // The end of a cutscene starts a fresh green phase, whatever phase was running.
  StaticBus<Event_CutScene_Complete>::Subscribe(this, &Obs_GreenRedLight::OnCutSceneComplete);
  Locales::SelectedChanged().Add(this, &Obs_GreenRedLight::ShowText);
}

void Obs_GreenRedLight::ShowText() {
  _lightTxt->SetContent(Factory_Localize::Get(_isGreenLight ? "Green Light" : "Red Light"));
}

// The state is set before ShowText, which picks its words by it. A turn still in progress is
// stopped so that two tweens don't pull at the head.
void Obs_GreenRedLight::Turn(bool isGreen, const Color& color, float angle) {
  _isGreenLight = isGreen;
  _light->SetColor(color);
  ShowText();
  _tweenRotate.Stop();
  _tweenRotate =
      Tween::LocalRotate(_dollHead, {0, angle, 0}, _timeRotateHead).SetEase(Ease::Linear);
}

void Obs_GreenRedLight::GreenLight() {
  Turn(true, {0, 1, 0, 1}, 0);
  _audioSource->Play();
  // The time for the head to turn back is added to the green light: 5 + 0.5 = 5.5 seconds by
  // default.
  _timeRemaining = TIME_GREEN_LIGHT + _timeRotateHead;
  // Needed because a cutscene can call this in the middle of a phase. The old delay would
  // otherwise go on beside the new one, and two chains of phases would switch the light.
  _nextPhase.Stop();
  _nextPhase = TweenHandle::Delay(this, _timeRemaining, [this] { RedLight(); });
}

// Runs only from the delay set in GreenLight, which has then elapsed, so there is none to stop.
void Obs_GreenRedLight::RedLight() {
  Turn(false, {1, 0, 0, 1}, 180);
  float duration = Random::Global().Range(TIME_RED_TO_GREEN_RANGE.x, TIME_RED_TO_GREEN_RANGE.y);
  // If red starts at 10 and lasts 2 seconds, the doll watches from 10.8 to 11.55 with the default
  // head time. Below 1.25 seconds the end comes before the start, and IsWatching stays false for
  // that whole phase.
  _watchesFrom = Clock::Time() + _timeRotateHead + kTimeToReact;
  _watchesUntil = Clock::Time() + duration - kShotDuration;  // nobody dies in green light
  _nextPhase = TweenHandle::Delay(this, duration, [this] { GreenLight(); });
}

void Obs_GreenRedLight::OnUpdate() {
  // Stops at 0 and stays there through the red light.
  _timeRemaining = std::max(0.0f, _timeRemaining - Clock::Delta());
  // Applied every frame, so a change of the sound setting is heard at once. _volume is just the
  // switch: 1 while the player is in the zone, 0 after leaving.
  _audioSource->SetVolume(_volume * Parlex::Settings::DataSettings::SoundVolume().Value());
}

void Obs_GreenRedLight::OnDisable() {
  OptCollisionRegister::OnDisable();
  // _volume above 0 means that the player's entry has muted the background music, which must not
  // stay mute when the doll is disabled.
  if (_volume > 0) BGMHelper::SetVolume(1);
}

// ---- Entering and leaving its zone

void Obs_GreenRedLight::OnTriggerEnterFunc(Ref<Character> character) {
  // The song and the music change for the player alone, but the event goes out for bots as well.
  if (character->IsPlayer()) {
    _volume = 1;
    BGMHelper::SetVolume(0);
  }
  StaticBus<Event_Character_Party_Enter_DollLight>::Post({.character = character, .light = this});
}

void Obs_GreenRedLight::OnTriggerExitFunc(Ref<Character> character) {
  if (character->IsPlayer()) {
    _volume = 0;
    BGMHelper::SetVolume(1);
  }
  StaticBus<Event_Character_Party_Exit_DollLight>::Post({.character = character, .light = this});
}

// ---- Shots

bool Obs_GreenRedLight::IsWatching() const {
  return !_isGreenLight && Clock::Time() >= _watchesFrom && Clock::Time() <= _watchesUntil;
}

// Compares x and z only, so jumping doesn't take a character out of the area. The border counts as
// inside.
bool Obs_GreenRedLight::IsNeedShoot(const Ref<Character>& character) const {
  Bounds area = _boxAttack->WorldBounds();
  Vec3 way = glm::abs(character->GetTransform().Position() - area.center);
  return way.x <= area.extents.x && way.z <= area.extents.z;
}

namespace {

// A visual effect that ends with the task that holds it.
struct Effect {
  // Clones on construction and destroys on destruction, so the object goes away however the task
  // ends.
  explicit Effect(const Ref<SceneObject>& prefab) : object(Clone(prefab)) {}
  ~Effect() { Destroy(object); }
  // A copy would destroy the same object a second time.
  Effect(const Effect&) = delete;
  const Ref<SceneObject> object;
};

}  // namespace

// Aims, fires and kills. The character must exist at the start. It is checked again after each
// wait, as it may be gone by then.
Task<> Obs_GreenRedLight::Shoot(Ref<Character> character) {
  Effect line(_shootLine);
  // The line follows both ends while the doll aims, and ends one unit above the character's
  // position.
  line.object->GetInChildren<Line>(true)->Set(_dollHead, &character->GetTransform(), {}, {0, 1, 0});
  co_await WaitSeconds(kAimDuration);
  Vec3 head = _dollHead->Position();
  Parlex::Audio::AudioManager::Play(_sfxShoot, head);
  Effect bullet(_bullet);
  bullet.object->GetTransform().SetPosition(head);
  if (Ref<ParticleSystem> trail = bullet.object->GetInChildren<ParticleSystem>(true))
    trail->Owner().SetActive(true);
  if (character) {
    // The target is fixed when the bullet leaves. Moving on during the flight doesn't help: the
    // kill depends on the character still existing, not on where it is.
    Vec3 target = character->GetTransform().Position() + Vec3(0, 0.5f, 0);
    co_await WaitFor(
        Tween::Move(bullet.object->GetTransform(), target, kFlyDuration).SetEase(Ease::Linear));
  }
  if (character) character->Kill(Killer_Type::Other);
}

// ---- The rules

void Character_Party::OnCreate() {
  StaticBus<Event_Character_Party_Enter_DollLight>::Subscribe(this,
                                                              &Character_Party::OnEnterDollLight);
  StaticBus<Event_Character_Party_Exit_DollLight>::Subscribe(this,
                                                             &Character_Party::OnExitDollLight);
  // A bot that was stopped before its revival must be able to walk again.
  Character()->EventRevive().Add(this, &Character_Party::Go);
  Character()->EventTick.Add(this, &Character_Party::OnTick);
}

// Every party hears of every entry. Its own character's entry sets the doll; the player's entry
// brings the other characters nearer.
void Character_Party::OnEnterDollLight(const Event_Character_Party_Enter_DollLight* event) {
  if (event->character == Character())
    _light = event->light;
  else if (event->character->IsPlayer())
    ComeNearPlayer();
}

void Character_Party::OnExitDollLight(const Event_Character_Party_Exit_DollLight* event) {
  if (event->character != Character()) return;
  _light = nullptr;
  // Without a doll, OnTick no longer decides about stopping, so a bot halted here would stay
  // halted. A shot already under way is not called off.
  Go();
}

// Brings a bot that is far behind or ahead to the player's checkpoint. The bots line up there.
void Character_Party::ComeNearPlayer() {
  constexpr float kSide = 4;  // metres
  Ref<Character_Checkpoint> own = Character()->Checkpoint();
  // One checkpoint apart is near enough: with the player at 4, a bot at 3 stays and a bot at 2 is
  // moved.
  if (!own || std::abs(own->Now().Value() - Data_Checkpoint::Get().Value()) <= 1) return;
  Ref<ICheckpoint> checkpoint = Checkpoint_Static::GetCheckpointPrevious(GetMode::Clamp);
  if (!checkpoint) return;
  const Transform& place = checkpoint->Place();
  const auto draw = [&place] {
    return place.Position() + place.Right() * Random::Global().Range(-kSide, kSide);
  };
  // If no free place is found, a random one on the same line is taken, up to 4 metres to either
  // side.
  Character()->Revive(FreePlace::Find(draw).value_or(draw()), place.Rotation());
  own->Now().SetValue(checkpoint->Index());
}

void Character_Party::Go() {
  if (const Ref<CharacterKC>& controller = Character()->Controller()) controller->Unstop();
}

void Character_Party::OnTick() {
  // While a shot runs nothing is decided, so a bot keeps its last order to stop or go and no
  // second shot starts.
  if (!_light || _shot.IsRunning()) return;
  if (!IsPlayer()) DecideToStop();
  Ref<Game::Character> character = Character();
  if (!_light->IsWatching() || character->State() != Character_State::Alive || StandsStill())
    return;
  if (!_light->IsNeedShoot(character) || !character->IsKillable()) return;
  _shot = _light->Shoot(character);
}

// Every 2 to 3 seconds a bot draws anew, with even odds, whether it is willing to stop. A willing
// bot halts in the last second of green and in red; an unwilling one runs on and may be shot. A
// new draw during red can also set a halted bot moving.
void Character_Party::DecideToStop() {
  constexpr Vec2 ConsiderTimeRange{2, 3};
  if (Clock::Time() >= _nextTimeConsiderStop) {
    _isConsiderStop = Random::Global().Value() > 0.5f;
    _nextTimeConsiderStop =
        Clock::Time() + Random::Global().Range(ConsiderTimeRange.x, ConsiderTimeRange.y);
  }
  bool isSoonRed = !_light->IsGreenLight() || _light->RemainingTime() <= 1;
  if (_isConsiderStop && isSoonRed)
    Character()->Controller()->Stop();
  else
    Go();
}

// An attack animation counts as movement, even on the spot. A character without an attack
// component is judged by its velocity alone.
bool Character_Party::StandsStill() {
  Ref<Character_Attack> attack = Character()->Attack();
  return glm::length(Character()->Motor()->BaseVelocity()) < 1e-5f &&
         !(attack && attack->IsAnimatingAttack());
}

}  // namespace Game
