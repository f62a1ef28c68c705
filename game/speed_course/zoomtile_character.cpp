/*
 * Turns time spent running or training into speed points, points into levels and levels into
 * movement speed. OnUpdate pays one gain per earning period; Gain writes the points, whose change
 * handler raises the level, whose own handler sets the controller's speed. The factor of a gain is
 * kept ready by RecalculateMultiplier, which has to run after a change of the step bonus, trail,
 * rebirths or ad boost. OnStart picks the saved values for the player, or the racer's own for
 * others, before it subscribes to them. Treadmills come and go through SwitchState, which also
 * moves the controller.
 */
#include "game/speed_course/zoomtile_character.h"

#include "base/core/optimize/script_lookup.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_list.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/scene/frame_loop.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/checkpoint/character_checkpoint.h"
#include "game/character/checkpoint/checkpoint.h"
#include "game/character/item/item_static.h"
#include "game/character/motor/factory_character_kc.h"
#include "game/character/parts/character_animator.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/character/skin/factory_character.h"
#include "game/presentation/device/device.h"
#include "game/presentation/fx/text_spread.h"
#include "game/presentation/localize/factory_localize_number.h"
#include "game/shell/save/data_currency.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/speed_course/course_events.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/speed_course/stations/step_stand.h"
#include "game/speed_course/stations/treadmill.h"
#include "game/speed_course/timed_event/event_manager.h"
#include "game/speed_course/timed_event/player_combat.h"
#include "game/speed_course/trails/trail_provider.h"
#include "game/speed_course/zoomtile_spawner.h"
#include "game/speed_course/zoomtile_static.h"

namespace Game {

REGISTER_TYPE(ZTL_Character, "Game.ZTL_Character", MonoCached);

namespace {

constexpr double kLevelUpFxCooldown = 3;     // seconds
constexpr float kLowEndTextInterval = 0.3f;  // seconds
constexpr float kLeastEarningSpeed = 0.5f;
constexpr float kLeavingInput = 0.1f;  // push of the stick that ends the training

}  // namespace

void ZTL_Character::Describe(Fields& fields) {
  fields("_type", _type);
  fields("_trailSlotProvider", _trailSlotProvider);
}

void ZTL_Character::OnCreate() {
  using Parlex::StaticBus;
  StaticBus<Event_Character_Trail_Equip>::Subscribe(this, &ZTL_Character::OnTrailEquip);
  StaticBus<Event_Checkpoint_Enter>::Subscribe(this, &ZTL_Character::OnCheckpoint);
  ZTL_Static::Now().WorldID.OnValueChanged.Add(this, &ZTL_Character::OnWorldChanged);
  Character()->EventDead().Add(this, &ZTL_Character::OnDead);
  Character()->EventRevive().Add(this, &ZTL_Character::OnRevive);
  Character()->EventMovedAway().Add(this, &ZTL_Character::OnMovedAway);
  if (IsPlayer() && !Character()->Get<ZTL_MinigameEvent_PlayerCombat>())
    Character()->Owner().Add<ZTL_MinigameEvent_PlayerCombat>();
}

// The order matters: StartPlayer redirects the value pointers, so the subscriptions further down
// must come after it or they would listen to the racer's own values. The state machine comes last;
// until it exists OnUpdate does nothing and CurrentState answers Moving.
void ZTL_Character::OnStart() {
  if (IsPlayer())
    StartPlayer();
  else
    StartOther();
  // StartOther sets the rebirth level without a subscriber, so the multiplier from its trail is
  // computed again here.
  RecalculateMultiplier();
  if (Ref<CharacterKC> controller = Character()->Controller()) {
    if (IsPlayer()) {
      controller->SetProjectOnGroundSurface(false);
      controller->SetAirMomentumDecayRate(0.7f);
    }
    // Reverses the figure's own setting for the course, where keys and steps must not throw a
    // runner up.
    controller->SetLimitNoJumpUpwardPop(!controller->LimitsNoJumpUpwardPop());
  }
  _level->OnValueChanged.Add(this, &ZTL_Character::OnLevelChanged);
  _levelPoint->OnValueChanged.Add(this, &ZTL_Character::OnLevelPointChanged);
  // Values that came from the save raised no change here, so both handlers run once by hand: one
  // applies the speed, the other turns surplus points into levels.
  OnLevelChanged(_level->Value());
  OnLevelPointChanged(_levelPoint->Value());

  using State = ZTL_Character_State;
  _stateMachine = std::make_unique<Parlex::StateMachine<State>>(*this);
  _stateMachine->AddState(State::Moving);
  _stateMachine->AddState(State::AutoTraining, {}, [this] { LeaveTreadmillIfWanted(); });
  _stateMachine->ChangeState(State::Moving);
  ApplyActualSpeed();
}

void ZTL_Character::StartPlayer() {
  SetNoWeapon();
  ZTL_Static::Now().EquippedStepBonus.OnValueChanged.Add(this, &ZTL_Character::OnStandEquipped);
  const Ref<ZTL_Step_Stand>& stand = ZTL_Static::Now().EquippedStepBonus.Value();
  SetStepBonus(stand ? stand->Config() : ZTL_Static::GetBestStepBonus());
  LoadTrail(Factory_Zoomtile::GetEquippedTrail());

  _rebirthLevel = &Data_Zoomtile::RebirthLevel();
  _level = &Data_Zoomtile::Level();
  _levelPoint = &Data_Zoomtile::LevelPoint();
  _speedLogic = &Data_Zoomtile::SpeedLogic();
  _rebirthLevel->OnValueChanged.Add(this, &ZTL_Character::OnRebirthChanged);
  FrameLoop::Resumed().Add(this, &ZTL_Character::IgnoreHeldKeys);
  Parlex::PopupManager::EventPopupClosed().Add(this, [this](const auto&) { IgnoreHeldKeys(); });

  Parlex::DataValue<double>& cups = Data_Currency::Cup();
  cups.OnValueChanged.Add(this, &ZTL_Character::OnCupsChanged);
  OnCupsChanged(cups.Value());
  if (Ref<CameraThirdPerson> rig = CameraManager::CameraThirdPerson())
    rig->SetBindingModeOverride(CameraBinding::WorldSpace);
}

void ZTL_Character::StartOther() {
  LoadRandomTrail();
  // The random points below only fill the total; they do not pass through the level points, so
  // they leave an NPC's level as it is.
  _rebirthLevel->SetValue(Random::Global().Range(0, 10));
  _speedLogic->SetValue(Random::Global().Range(0, 10000));
}

void ZTL_Character::OnDestroy() {
  // The delayed respawn holds this object and must not run after it is gone.
  _respawn.Stop();
  _treadmillSound.Stop();
  if (!IsPlayer()) return;
  if (Ref<CameraThirdPerson> rig = CameraManager::CameraThirdPerson())
    rig->ClearBindingModeOverride();
}

// ---- Gains

ZTL_Character_State ZTL_Character::CurrentState() const {
  return _stateMachine ? _stateMachine->CurrentState() : ZTL_Character_State::Moving;
}

// On a treadmill the runner earns without moving. Elsewhere only horizontal speed counts: a
// velocity of (0.6, -9, 0.8) gives 1 and earns, a plain fall of (0, -9, 0) gives 0 and does not.
bool ZTL_Character::Earns() {
  Ref<Game::Character> character = Character();
  if (!character || character->State() != Character_State::Alive) return false;
  if (CurrentState() == ZTL_Character_State::AutoTraining) return true;
  if (!character->Motor()) return false;
  const Vec3& velocity = character->Motor()->BaseVelocity();
  return std::hypot(velocity.x, velocity.z) >= kLeastEarningSpeed;
}

void ZTL_Character::OnUpdate() {
  if (!_stateMachine) return;
  _stateMachine->Update();
  // Placed after the state machine, so a racer that may not gain can still leave a treadmill.
  if (_isPreventLevelUp) return;
  float delta = Clock::Delta();
  if (Earns()) {
    float period = CurrentState() == ZTL_Character_State::AutoTraining
                       ? Factory_Zoomtile::SpeedEarnInTreadmillEverySeconds()
                       : Factory_Zoomtile::SpeedEarnInMovingEverySeconds();
    _moveTimer += delta;
    if (_moveTimer >= period) {
      // Keeps the remainder, so the average rate does not hang on the frame rate: 0.52 with a
      // period of 0.5 leaves 0.02. A long frame still pays once, and what is left over is paid in
      // later frames.
      _moveTimer -= period;
      Gain();
    }
  }
  if (_pendingSpeedText > 0) ShowPendingGain(delta);
}

void ZTL_Character::Gain() {
  double boost = IsPlayer() ? 1 + WornBoosts() : 1;
  // With a multiplier of 2, a treadmill of 3, a doubling event, a minigame factor of 1 and boosts
  // of 0.25, one gain is 1.25 * (2 * 3 * 2 * 1) = 15.
  double gain =
      boost * (_speedLogicMultiplier * static_cast<double>(_treadmillPointMultiplier) *
               static_cast<double>(ZTL_Static::ActiveExpMultiplier()) *
               static_cast<double>(ZTL_Static::Now().MinigameEventSpeedMultiplier.Value()));
  // An infinite or undefined gain would stay in the totals for good.
  if (!std::isfinite(gain)) return;
  if (IsPlayer()) _pendingSpeedText += gain;
  _speedLogic->SetValue(_speedLogic->Value() + gain);
  _levelPoint->SetValue(_levelPoint->Value() + gain);
}

void ZTL_Character::ShowPendingGain(float delta) {
  // Runs only while something is pending, so on a slow device the gains of at least 0.3 seconds
  // gather in one text.
  if (Device::IsLowEnd()) {
    _textSpawnTimer += delta;
    if (_textSpawnTimer < kLowEndTextInterval) return;
    _textSpawnTimer = 0;
  }
  if (Ref<Text_Spread> text = Factory_Zoomtile::CreateSpeedText())
    text->ShowBeside(
        "<style=\"shoes\">+" + Factory_Localize_Number::CompactRounded(_pendingSpeedText, 2),
        Character()->GetTransform());
  // Cleared even when no text could be made, so that amount is not shown later.
  _pendingSpeedText = 0;
}

void ZTL_Character::RecalculateMultiplier() {
  double bonus = _stepBonus ? std::max(0.0, _stepBonus->BonusValuePerStep()) : 0;
  double ads = _isAdsMultiplierEnabled ? AdsMultiplierValue() : 1;
  // A bonus of 2, 3 for rebirths, a trail of 1.5 and an ad factor of 4 give 36; without a step
  // bonus the result is 0 and running earns nothing. With 0.0 as its first argument, std::max also
  // turns a NaN into 0.
  _speedLogicMultiplier =
      std::max(0.0, ads * (static_cast<double>(TrailMultiplier()) * (bonus * RebirthMultiplier())));
}

int ZTL_Character::RebirthMultiplier() const {
  return Factory_Zoomtile::GetRebirthMultiplierAtLevel(_rebirthLevel->Value());
}

int ZTL_Character::AdsMultiplierValue() const {
  return Factory_Zoomtile::GetAdsSpeedMultiplierAtStep(
      ZTL_Static::Now().WorldID.Value(), ZTL_Static::AdsSpeedBoostStepIndex().Value());
}

void ZTL_Character::SetAdsMultiplierEnabled(bool on) {
  _isAdsMultiplierEnabled = on;
  RecalculateMultiplier();
}

void ZTL_Character::SetStepBonus(const Shared<ZTL_Step_Bonus_Asset>& bonus) {
  _stepBonus = bonus;
  RecalculateMultiplier();
}

void ZTL_Character::OnCupsChanged(const double&) {
  Shared<ZTL_Step_Bonus_Asset> best = ZTL_Static::GetBestStepBonus();
  if (!best || best == _stepBonus) return;
  SetStepBonus(best);
  Parlex::StaticBus<Event_ZTL_StepBonus_AutoEquip>::Post({.asset = best});
}

void ZTL_Character::OnStandEquipped(const Ref<ZTL_Step_Stand>&) {
  const Ref<ZTL_Step_Stand>& stand = ZTL_Static::Now().EquippedStepBonus.Value();
  SetStepBonus(stand ? stand->Config() : nullptr);
}

// ---- Levels

double ZTL_Character::PointToNextLevel() const {
  return Factory_Zoomtile::GetPointToNextLevel(_level->Value());
}

// Writing the points calls this handler again; the second pass finds nothing to raise and stops.
// From level 1, 300 points pay about 115 and 132.25 and leave 52.75 at level 3.
void ZTL_Character::OnLevelPointChanged(const double&) {
  const auto [level, points] = Factory_Zoomtile::RaiseLevel(_level->Value(), _levelPoint->Value());
  if (points == _levelPoint->Value()) return;
  // The level goes first: a remainder of 120 at level 3 would otherwise be held against level 1's
  // cost of 115 and raise the level once more.
  _level->SetValue(level);
  _levelPoint->SetValue(points);
}

void ZTL_Character::OnLevelChanged(const int&) {
  ApplyActualSpeed();
  TrySpawnLevelUpFx();
}

Ref<ZTL_Character> ZTL_Character::Players() {
  Ref<Game::Character> character = GameStatic::PlayersCharacter();
  return character ? character->GetCached<ZTL_Character>() : nullptr;
}

void ZTL_Character::GrantSpeed(double amount) {
  // The negated comparison refuses NaN as well as zero and negative amounts.
  if (!(amount > 0) || !std::isfinite(amount)) return;
  Data_Zoomtile::SpeedLogic().SetValue(Data_Zoomtile::SpeedLogic().Value() + amount);
  // Raises the level itself because there may be no racer to listen. The points written last are
  // already below the next cost, so a racer that does listen has nothing left to raise.
  const auto [level, points] = Factory_Zoomtile::RaiseLevel(
      Data_Zoomtile::Level().Value(), Data_Zoomtile::LevelPoint().Value() + amount);
  if (level != Data_Zoomtile::Level().Value()) Data_Zoomtile::Level().SetValue(level);
  Data_Zoomtile::LevelPoint().SetValue(points);
}

void ZTL_Character::ApplyActualSpeed() {
  Ref<CharacterKC> controller = Character() ? Character()->Controller() : nullptr;
  if (!controller) return;
  int world = ZTL_Static::Now().WorldID.Value();
  // Level 1 adds nothing. At 0.5 per level, level 11 adds 5; if the world's limit is 12 and the
  // controller's minimum 8, the cap is 4 and 4 is added.
  float add = static_cast<float>(_level->Value() - 1) *
              Factory_Zoomtile::GetCharacterSpeedAdditivePerLevel(world);
  float fastest = Factory_Zoomtile::GetMaxDisplaySpeed(world);
  if (fastest > 0) {
    float cap = Factory_Zoomtile::DisplaySpeedToReal(fastest) - controller->SpeedMin();
    // The inner max keeps the upper bound from falling below 0, for which std::clamp is undefined.
    // A display limit of 0 or less skips this and leaves the speed uncapped.
    add = std::clamp(add, 0.0f, std::max(0.0f, cap));
  }
  controller->SetStableMoveSpeedAdd(add);
  controller->SetAirMoveSpeedAdd(add);
  controller->SetLadderClimbSpeedAdd(add);
}

void ZTL_Character::TrySpawnLevelUpFx() {
  // Level 1 is where a racer starts or returns to, not a level gained, so it gets no effect.
  if (!IsPlayer() || _level->Value() == 1 || !Factory_Zoomtile::FxLevelUp()) return;
  if (Clock::Time() - _lastLevelUpFxTime < kLevelUpFxCooldown) return;
  _lastLevelUpFxTime = Clock::Time();
  const Ref<Transform> place = &Character()->GetTransform();
  Ref<SceneObject> effect = ExtensionsGameObject::Create(Factory_Zoomtile::FxLevelUp(), place);
  effect->GetTransform().SetLocalPosition({0, 0, 0});
  effect->GetTransform().SetLocalRotation({1, 0, 0, 0});
  effect->GetTransform().SetLocalScale({0.5f, 0.5f, 0.5f});
  TweenHandle::Delay(this, 0.6f, [this] {
    Parlex::Audio::AudioManager::Play(Factory_Zoomtile::SfxLevelUp(),
                                      Character()->GetTransform().Position());
  });
  Haptics::Play(HapticKind::Medium);
}

// Plays the figure's movements as fast as it runs.
void ZTL_Character::OnLateUpdate() {
  Ref<Game::Character> character = Character();
  if (!character || !character->Controller() || !character->Animator()) return;
  // A player who stands still plays its movements at normal speed, however fast it could run.
  bool stands = CurrentState() == ZTL_Character_State::Moving && IsPlayer() &&
                character->Controller()->MoveInput() == Vec3(0);
  // A top speed of 12 against the factory's 8 plays the movements 1.5 times as fast.
  float ratio = stands ? 1
                       : character->Controller()->StableMoveSpeedMax() /
                             Factory_CharacterKC::Get().stableMoveSpeedMax;
  if (std::abs(ratio - _lastAppliedAnimatorSpeed) <= 0.0001f) return;
  _lastAppliedAnimatorSpeed = ratio;
  character->Animator()->SetSpeedMultiplier(ratio);
}

// ---- Trails

void ZTL_Character::LoadTrail(const Shared<ZTL_Trail_Asset>& trail) {
  if (trail == _trailAsset) return;
  // Must be set before RecalculateMultiplier, which reads it through TrailMultiplier.
  _trailAsset = trail;
  _trail.Show(trail, Character()->GetTransform(), WornTrail::kPlace, _trailSlotProvider);
  RecalculateMultiplier();
}

void ZTL_Character::LoadRandomTrail() {
  const auto& trails = Factory_Zoomtile::AllTrails();
  if (!trails.empty()) LoadTrail(ExtensionsList::GetRandom(trails));
}

void ZTL_Character::OnTrailEquip(const Event_Character_Trail_Equip* event) {
  if (Character_Extensions::Is(Character(), event->character)) LoadTrail(event->trail);
}

// ---- The course

void ZTL_Character::OnCheckpoint(const Event_Checkpoint_Enter* event) {
  if (!event->checkpoint || !Character_Extensions::Is(Character(), event->character)) return;
  if (!IsPlayer()) return;
  Value<int>& reached = Data_Zoomtile::GetTeleport(ZTL_Static::Now().WorldID.Value());
  // Progress is the highest index + 1: checkpoint 2 stores 3, and passing checkpoint 1 later
  // leaves it at 3.
  if (reached.Value() < event->checkpoint->Index() + 1)
    reached.SetValue(event->checkpoint->Index() + 1);
}

// Only for NPCs: Player brings the player back.
void ZTL_Character::OnDead() {
  if (IsPlayer()) return;
  _respawn.Stop();
  _respawn = TweenHandle::Delay(this, Factory_Character::ReviveDelay(), [this] {
    if (Character()->IsDead()) ZTL_Spawner::Respawn(Character());
  });
}

void ZTL_Character::OnRevive() {
  _respawn.Stop();
  if (!IsPlayer()) {
    LoadRandomTrail();
  } else if (ZTL_MinigameEvent_SceneManager::HasInstance()) {
    ApplyActualSpeed();
  }
}

void ZTL_Character::OnCollisionEnter(const Contact& contact) {
  if (_type != ZTL_Character_Type::Boss || _isHarmless ||
      ZTL_MinigameEvent_SceneManager::HasInstance())
    return;
  auto touched = Parlex::OptScriptLookup::TryFindFirst<Game::Character>(contact.other);
  if (touched && touched->IsKillable()) touched->Kill(Killer_Type::Other);
}

void ZTL_Character::SetNoWeapon() {
  // The flag is set between letting go and equipping again, so the second equip leaves the weapon
  // out.
  Character_Extensions::DoReleaseItem(Character());
  Character()->ForceNoWeapon().SetValue(true);
  Character_Extensions::DoEquipItem(Character());  // other items stay on
}

void ZTL_Character::SetWeaponEnabled() {
  Character()->ForceNoWeapon().SetValue(false);
  Character_Extensions::DoEquipItem(Character());
}

// ---- Treadmills

void ZTL_Character::SwitchState(ZTL_Character_State state) {
  // Keeps controller and state machine in step; a call before OnStart or for the current state
  // changes nothing.
  if (!_stateMachine || state == CurrentState()) return;
  _stateMachine->ChangeState(state);
  if (Ref<CharacterKC> controller = Character()->Controller())
    controller->SwitchState(state == ZTL_Character_State::AutoTraining
                                ? CharacterKC::State::Treadmill
                                : CharacterKC::State::Default);
}

void ZTL_Character::EnterTreadmill(const Ref<ZTL_Treadmill>& treadmill) {
  if (!treadmill->TryTakeSlot(Character())) return;
  _treadmill = treadmill;
  if (IsPlayer()) {
    treadmill->SetHighlightActive(false);
    _treadmillSound.Play();
    GameStatic::Player()->StopWalking();  // or held keys would end the training at once
  }
  treadmill->SnapToSlot(Character());
  _treadmillPointMultiplier = treadmill->SpeedMultiplierValue();
  SwitchState(ZTL_Character_State::AutoTraining);
}

void ZTL_Character::ExitTreadmill(const Ref<ZTL_Treadmill>& treadmill) {
  // A late exit from another treadmill must not end the training on the present one.
  if (_treadmill != treadmill) return;
  _treadmill = nullptr;
  _treadmillPointMultiplier = 1;
  if (IsPlayer()) _treadmillSound.Stop();
  SwitchState(ZTL_Character_State::Moving);
}

void ZTL_Character::LeaveTreadmillIfWanted() {
  if (Clock::Delta() == 0) return;  // the game rests before an ad
  const Ref<CharacterKC>& controller = Character()->Controller();
  // A stick at (0.05, 0, 0.05) has length 0.07 and is taken as rest.
  const bool wants = controller && glm::length(controller->MoveInput()) > kLeavingInput;
  const bool lies = Character()->State() == Character_State::Ragdoll;
  // Goes through the treadmill rather than ExitTreadmill, since the slot was taken there.
  if (_treadmill && (wants || lies)) _treadmill->ForceExitCharacter(Character());
}

// Keys pressed behind an ad or a popup must not end the training.
void ZTL_Character::IgnoreHeldKeys() {
  if (_treadmill) GameStatic::Player()->StopWalking();
}

}  // namespace Game
