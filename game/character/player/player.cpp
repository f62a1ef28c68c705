/*
 * Ties the character to its camera, its controls on the screen and the game's events. OnCreate
 * subscribes the handlers, and Tick updates the fuel gauges and lets a fallen character get up. A
 * death starts a delayed task that either revives the player or offers a popup, and a revival by
 * any route cancels that task. The carpet has one switch, SetModeCarpetEnabled, which keeps asset,
 * camera, character and buttons in step. Popups shelter the player through TakeShelter, and a
 * second task widens the lens after a trampoline bounce.
 */
#include "game/character/player/player.h"

#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/ui/joystick.h"
#include "game/character/camera/camera_manager.h"
#include "game/character/camera/factory_camera.h"
#include "game/character/character.h"
#include "game/character/character_extensions.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/character/item/booster_asset.h"
#include "game/character/item/factory_carpet.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/item_static.h"
#include "game/character/parts/character_item.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player_control.h"
#include "game/character/player/player_gui.h"
#include "game/character/player/popup_shelter.h"
#include "game/character/result/factory_result.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/ads/ads_helper.h"
#include "game/shell/ads/minigame_helper.h"
#include "game/shell/loading/scene_change.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/save/data_checkpoint.h"

namespace Game {

REGISTER_TYPE(Player, "Game.Player", Parlex::MonoBase);

namespace {

// Counted from the moment the figure has settled, not from the fall.
constexpr double kAllowGetUpDelay = 1;  // seconds of lying still
constexpr float kGetUpPush = 0.2f;      // of the stick
constexpr float kBouncePeakFOV = 45;    // degrees
constexpr float kBounceRiseSpeed = 55;  // degrees a second
constexpr float kBounceLongestTime = 2.5f;

}  // namespace

void Player::Describe(Fields& fields) {
  fields("_character", _character);
  fields("_cameraManager", _cameraManager);
  fields("_GUI", _GUI);
  fields("_control", _control);
}

void Player::OnCreate() {
  MonoSingleton::OnCreate();
  // A duplicate must neither replace the player in GameStatic nor subscribe to anything.
  if (!IsTheInstance()) return;
  GameStatic::SetPlayer(this);

  if (_character->Renderer())
    _character->Renderer()->EventSkinLoaded.Add(this, &Player::OnSkinLoaded);
  if (_character->Item()) _character->Item()->EventEquipped.Add(this, &Player::OnEquipped);
  if (const Ref<CharacterKC>& controller = _character->Controller())
    controller->FlyCarpetEnabled().OnValueChanged.Add(this, &Player::OnFlightChanged);
  Item_Static::IsItemAvailable().OnValueChanged.Add(this, &Player::OnArmsAllowed);
  _character->ForceNoWeapon().OnValueChanged.Add(this, &Player::OnArmsAllowed);
  _character->EventRevive().Add(this, &Player::OnRevive);
  _character->EventDead().Add(this, &Player::OnDead);
  _character->EventRagdollGetUpAllowed.Add(this, &Player::OnGetUpAllowed);

  using Parlex::StaticBus;
  StaticBus<Event_CutScene_Start>::Subscribe(this, &Player::OnCutSceneStart);
  StaticBus<Event_CutScene_Complete>::Subscribe(this, &Player::OnCutSceneComplete);
  StaticBus<Event_Character_Booster>::Subscribe(this, &Player::OnBooster);
  StaticBus<Event_Character_Control_Enable>::Subscribe(this, &Player::OnControlEnable);
  StaticBus<Event_Gacha_Box_Open>::Subscribe(this, &Player::OnGachaOpen);
  StaticBus<Event_Gacha_Box_Open_End>::Subscribe(this, &Player::OnGachaEnd);
  StaticBus<Event_Trampoline_Player_Bounced>::Subscribe(this, &Player::OnTrampoline);
  StaticBus<Event_Home_Return>::Subscribe(this, &Player::OnHomeReturn);
  PopupShelter::EventChanged().Add(this, &Player::TakeShelter);
  // A popup may be open already when the player is created, and no change would be reported for
  // it.
  TakeShelter();
  AdsBreak_Static::EventAsked().Add(this, &Player::OnAdsBreakAsked);
}

void Player::OnDestroy() {
  // The waiting task works on this object and must not wake up after it is gone.
  _reviveDelay.Stop();
  MonoSingleton::OnDestroy();
}

Shared<Character_Skin_Asset> Player::SkinAsset() const {
  return _character && _character->Renderer() ? _character->Renderer()->SkinAsset() : nullptr;
}

void Player::OnSkinLoaded(Ref<Character_Skin>) {
  UpdateAttackButton();
  Parlex::StaticBus<Event_Player_Skin_Changed>::Post({.character = _character});
}

// ---- Death and back

void Player::OnDead() {
  Haptics::Play(HapticKind::Medium);
  // A new death replaces the wait of an earlier one, so that only one result follows.
  _reviveDelay.Stop();
  _reviveDelay = ResultDeadLater();
}

// The checkpoint is read after the delay. Only an offer waits for PopupShelter to allow an
// interruption, because a plain revival opens no popup of its own.
Task<> Player::ResultDeadLater() {
  co_await WaitSeconds(static_cast<double>(Factory_Character::ReviveDelay()));
  const bool isOffer = Data_Checkpoint::Get().Value() > 0;
  if (isOffer) co_await WaitUntil(&PopupShelter::MayInterrupt);
  ResultDead();
}

// Without a checkpoint above 0 the player revives at once. Otherwise a popup offers it, and an
// unknown killer is tested before the type of minigame: at checkpoint 3 with a skin but no weapon,
// even Zoomtile shows the plain popup.
void Player::ResultDead() {
  if (Data_Checkpoint::Get().Value() <= 0) {
    // No ad may follow a player home, or cover the popup that leads there.
    if (!PopupShelter::IsBehindPopup() && !IsSceneChanging())
      AdsHelper::ShowInterstitial(Minigame_Helper::ToDeath(Minigame_Static::Type().Value()));
    Revive();
  } else if (!_character->AttackerSkin || !_character->AttackerWeapon) {
    Factory_Result::ShowReviveCheckpoint();
  } else if (Minigame_Static::Type().Value() == Minigame_Type::Zoomtile) {
    Factory_Result::ShowReviveStage();
  } else {
    Factory_Result::ShowReviveCheckpointWithKiller(_character->AttackerSkin,
                                                   _character->AttackerWeapon);
  }
}

void Player::Revive() {
  Ref<ICheckpoint> checkpoint = Checkpoint_Static::GetCheckpointPlayer(GetMode::Clamp);
  // If no checkpoint is found, nothing happens and the character stays dead.
  if (checkpoint) _character->Revive(&checkpoint->Place());
}

void Player::OnRevive() {
  // The player may come back while the delay still runs. Without this stop a result would appear
  // for someone already alive.
  _reviveDelay.Stop();
  if (_GUI && _GUI->JoystickMove()) _GUI->JoystickMove()->ResetStick();
  // The shield was left off for a dead character, so it has to be worked out again now.
  TakeShelter();
}

// ---- The flying carpet

void Player::SetModeCarpetEnabled(bool on) {
  Shared<Item_Asset> buff = Factory_Item::GetEquippedBuff();
  Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  // An equipped buff decides alone: if it is another item, the carpet stays off even when
  // unlocked. With no buff equipped, an unlocked carpet is enough.
  bool isUsable = carpet && (buff ? buff == carpet : carpet->IsUnlocked());
  bool isOn = on && isUsable;
  // The asset is marked before the character changes its mode. If that change reports back to
  // OnFlightChanged, the carpet no longer counts as active and is not switched off a second time.
  if (carpet) carpet->SetActived(isOn);

  Ref<CameraThirdPerson> rig = _cameraManager ? CameraManager::CameraThirdPerson() : nullptr;
  if (rig && isOn && !rig->IsInCarpetMode()) {  // a flight may go on in the next scene
    rig->SetBottomRig(Factory_Camera::BottomRigNormal());
    rig->PlayModeCarpet(1);
  } else if (rig && !isOn && rig->IsInCarpetMode()) {
    rig->SetBottomRig(Factory_Camera::BottomRigCarpet());
    rig->StopModeCarpet(1);
  }
  UpdateAttackButton(true);
  _character->SetModeCarpetEnabled(isOn);
  if (!_GUI) return;
  _GUI->UpdateBtnCarpet();
  _GUI->SetCarpetFuelVisible(carpet && carpet->IsActived());
}

// Applying the present state again makes the switch check the buff anew, so putting on another
// buff ends a flight.
void Player::OnEquipped(Shared<Item_Info>) {
  UpdateAttackButton();
  if (Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet))
    SetModeCarpetEnabled(carpet->IsActived());
}

// Its motor ends the flight when the fuel is gone.
void Player::OnFlightChanged(const bool& isFlying) {
  const Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  // When SetModeCarpetEnabled itself ended the flight, the asset is inactive already and there is
  // nothing left to do.
  if (!isFlying && carpet && carpet->IsActived()) SetModeCarpetEnabled(false);
}

// With includesSkin an Oddball skin counts as armed without any item. Only SetModeCarpetEnabled
// asks for that.
void Player::UpdateAttackButton(bool includesSkin) {
  if (!_GUI) return;
  Shared<Item_Info> item = Character_Extensions::GetEquippedItem(_character);
  Shared<Character_Skin_Asset> skin = SkinAsset();
  bool isArmed = (item && item->IsAttackable()) ||
                 (includesSkin && skin && skin->Type() == Character_Skin_Type::Oddball);
  // Being armed is not enough: items must be available and the character must not be barred from
  // weapons. Both values call this method again when they change.
  _GUI->SetButtonAttackEnabled(isArmed && Item_Static::IsItemAvailable().Value() &&
                               !_character->ForceNoWeapon().Value());
  // With shoes or a cape on, the hand holds the weapon that goes with them.
  Shared<Item_Info> weapon = item ? item->SubInfo() : nullptr;
  // With no item equipped the last picture stays.
  if (item) _GUI->SetAttackPicture((weapon ? weapon : item)->Thumbnail());
  _GUI->UpdateBag();
}

void Player::UpdateFuel() {
  const Ref<CharacterKC>& controller = _character->Controller();
  if (!controller || !_GUI) return;
  _GUI->SetJetPackFuel(controller->JetpackFuel());
  // Without the fuel system the carpet's gauges are left alone, while the jetpack's gauge is
  // updated either way.
  if (!Factory_Carpet::UseFuelSystem()) return;
  bool isFlying = controller->IsFlyCarpetEnabled();
  if (isFlying) _GUI->SetCarpetFuel(controller->CarpetFuel());
  // The cooldown gets the fuel on the ground too, along with whether the carpet flies, but the
  // fuel bar moves only in flight.
  _GUI->SetCarpetCooldownProgress(controller->CarpetFuel(), isFlying);
}

// ---- Lying on the ground

void Player::Tick() {
  if (!_character) return;
  UpdateFuel();
  // While the body tumbles, the physics moves the skin and not the character. Copying the position
  // keeps the character with it. Without a skin the tick ends here, so getting up waits as well.
  if (_character->State() == Character_State::Ragdoll) {
    Ref<Character_Skin> skin = _character->Renderer() ? _character->Renderer()->Skin() : nullptr;
    if (!skin) return;
    _character->SetPosition(skin->RagdollCameraFollower().Position());
  }
  GetUpIfWanted();
}

bool Player::IsRagdollSettled() const {
  constexpr float kSlow = 2;  // units a second
  Ref<Character_Skin> skin = _character->Renderer() ? _character->Renderer()->Skin() : nullptr;
  Ref<RigidBody> body = skin ? skin->MainBody() : nullptr;
  // A figure without a body counts as settled, or it could never get up. Squared lengths avoid a
  // root: velocity (1, 1, 1) gives 3, within the limit of 4, but (2, 1, 0) gives 5 and is too
  // fast.
  return !body || (SquaredLength(body->Velocity()) <= kSlow * kSlow &&
                   std::abs(body->Velocity().y) <= kSlow);
}

// Runs on each tick once getting up is allowed. The figure must first settle, then lie for more
// than a second, and the stick must be pushed if that is required.
void Player::GetUpIfWanted() {
  if (!_isCharacterAllowedGetUp) return;
  if (_character->State() == Character_State::Ragdoll) {
    // Settling is noted once. A later nudge does not restart the wait.
    if (!_wasSettled) {
      if (!IsRagdollSettled()) return;
      _wasSettled = true;
      _settledSince = Clock::Time();
    }
    // No push is needed if the player was thrown into a checkpoint, where the stick stops counting.
    const bool needsPush = _character->IsAllowRagdollGetUpByJoystick().Value();
    Vec3 push = _character->Controller() ? _character->Controller()->MoveInput() : Vec3(0);
    // Only the horizontal part counts: (0.15, 0.15) has a length of about 0.21 and is enough,
    // while 0.2 along one axis is not. Without a controller the push is 0.
    if (needsPush && std::hypot(push.x, push.z) <= kGetUpPush) return;
    if (Clock::Time() - _settledSince <= kAllowGetUpDelay) return;
    _character->EscapseFromRagdoll();
  }
  // Also reached when the character is no longer a ragdoll, so that an old permission cannot carry
  // over to the next fall.
  _isCharacterAllowedGetUp = _wasSettled = false;
}

// ---- Visibility and control

void Player::SetEnabled(bool enabled) {
  // The scale is restored when disabling too, so the character has its normal size when it next
  // appears.
  _character->GetTransform().SetLocalScale({1, 1, 1});
  SetEnabledUI(enabled);
}

void Player::SetEnabledUI(bool enabled) {
  _character->Owner().SetActive(enabled);
  SetEnabledUIControl(enabled);
}

void Player::SetEnabledUIControl(bool enabled) {
  if (_GUI) _GUI->Owner().SetActive(enabled);
  if (_control) _control->SetEnabled(enabled);
}

void Player::OnControlEnable(const Event_Character_Control_Enable* event) {
  // Only the controls on the screen follow this event. The key handling in _control keeps its
  // state.
  if (_GUI && event->character == _character) _GUI->Owner().SetActive(event->enable);
}

void Player::OnGachaOpen(const Event_Gacha_Box_Open*) { _character->Owner().SetActive(false); }
void Player::OnGachaEnd(const Event_Gacha_Box_Open_End*) { _character->Owner().SetActive(true); }

void Player::OnBooster(const Event_Character_Booster* event) {
  if (event->character != _character || !event->config) return;
  Booster_Type type = event->config->Type();
  _character->SetBoosterEnable(type, event->isActive);
  if (!_GUI) return;
  // The end of any booster brings the jump button back. A booster that is neither shoes nor
  // jetpack leaves the button as it was when it starts.
  if (!event->isActive || type == Booster_Type::Shoes)
    _GUI->SetJump();
  else if (type == Booster_Type::JetPack)
    _GUI->SetJetpack();
}

// Shelters the player while a popup is open, also when it comes back to life meanwhile.
void Player::TakeShelter() {
  const bool isBehindPopup = PopupShelter::IsBehindPopup();
  // The stick is let go, or a direction held when the popup opened would still count behind it.
  if (isBehindPopup && _GUI && _GUI->JoystickMove()) _GUI->JoystickMove()->ResetStick();
  if (_character->Controller()) _character->Controller()->SetHangs(isBehindPopup);
  // A fallen character is carried by its ragdoll, so that has to hang as well as the controller.
  if (Character_Extensions::IsSkinAvailable(_character))
    if (const Ref<Character_Ragdoll> fallen = _character->Renderer()->Skin()->Ragdoll())
      fallen->SetHangs(isBehindPopup);
  // The shield depends on whether shelter is on, not on an open popup alone, and a dead character
  // gets none.
  _character->SetPermanentShieldEnabled(PopupShelter::IsOn() && !_character->IsDead());
}

void Player::OnAdsBreakAsked(bool& isOK) {
  const Ref<CharacterKC>& controller = _character->Controller();
  // Handlers share this answer. It is only ever turned to false here, so a refusal by another
  // listener stands.
  if (_character->IsDead() || (controller && controller->IsAirborne())) isOK = false;
}

bool Player::OpenAtPlace(const std::function<void()>& open) {
  if (_character->State() != Character_State::Alive || Parlex::PopupManager::Count() > 0)
    return false;
  open();
  // The callback may decide to open nothing. The count was 0 before it, so still 0 means no popup
  // came, and the player walks on undisturbed.
  if (Parlex::PopupManager::Count() == 0) return false;
  StopWalking();
  return true;
}

// Both halves are needed: a key still held would start the walk again, and the controller still
// has the last movement.
void Player::StopWalking() {
  if (_control) _control->ForgetHeldKeys();
  if (_character->Controller()) _character->Controller()->StandStill();
}

// ---- The lens widens while a trampoline throws the player up

void Player::OnTrampoline(const Event_Trampoline_Player_Bounced* event) {
  if (event->character != _character) return;
  // Stopping first lets the old task put its lens back before the new one measures the resting
  // angle. Otherwise that reset could disturb the new bounce.
  _bounce.Stop();
  _bounce = BounceFOVAsync(event->requiredVelocity);
}

// Works in three steps: wait until the feet leave the ground, follow the vertical speed with the
// lens, and restore it. It gives up early without a rig or a motor.
Task<> Player::BounceFOVAsync(float requiredVelocity) {
  Ref<CameraThirdPerson> rig = CameraManager::CameraThirdPerson();
  Ref<Motor> motor = _character->Motor();
  if (!rig || !motor) co_return;

  // Goes back to the mode's lens however the task ends, even when the next bounce stops it.
  struct Restore {
    Ref<CameraThirdPerson> rig;
    ~Restore() {
      if (!rig) return;
      rig->SetFxSpeedLinesActive(false);
      rig->ResetFOV();
    }
  } restore{rig};
  rig->ResetFOV();
  // A lens already wider than 45 degrees becomes its own peak. It then does not move, and the
  // clamps below keep a valid range.
  const float rest = rig->FOV(), peak = std::max(kBouncePeakFOV, rest);
  // Narrowing takes a bit over half a second: from 45 to a rest of 35 it runs at 18 degrees a
  // second. Small differences use at least 6.
  const float fallSpeed = std::max((peak - rest) * 1.8f, 6.0f);

  // The bounce may be reported while the character still stands. Without this wait the next loop
  // would take that ground for the landing. After a quarter of a second it goes on regardless.
  for (float waited = 0; motor && motor->Ground().stable && waited < 0.25f;) {
    co_await WaitNextFrame();
    waited += Clock::Delta();
  }
  // Starting one degree wider puts the lens above the threshold for the speed lines at once,
  // unless rest and peak are equal.
  float current = std::clamp(rest + 1, rest, peak);
  bool hasRisen = false;
  for (float airborne = 0; motor && rig && airborne < kBounceLongestTime;) {
    if (airborne > 0.03f && motor->Ground().stable) break;
    // The carpet has a camera mode of its own, so the bounce gives way to it.
    if (_character->Controller()->IsFlyCarpetEnabled()) break;
    float delta = Clock::Delta();
    airborne += delta;
    float up = glm::dot(motor->BaseVelocity(), motor->Up());
    if (up > 0.01f) {
      hasRisen = true;
      float share = requiredVelocity > 1e-4f ? Clamp01(up / requiredVelocity) : 0;
      // The lens follows the share of launch speed that is left. With rest 35 and a required
      // velocity of 10, rising at 5 aims for 40 degrees, approached by at most 55 degrees a
      // second.
      current = MoveTowards(current, rest + share * (peak - rest), kBounceRiseSpeed * delta);
    } else if (up < -0.01f && (hasRisen || airborne > 0.18f)) {
      current = MoveTowards(current, rest, fallSpeed * delta);
    }
    rig->SetFOV(std::clamp(current, rest, peak));
    rig->SetFxSpeedLinesActive(current > rest + 0.5f);
    co_await WaitNextFrame();
  }
}

}  // namespace Game
