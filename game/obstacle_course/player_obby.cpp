/*
 * Connects the player's character with its camera, its controls and the rest of the game.
 * Player_Obby reacts to events: it passes on deaths, revivals, sizes and skins, and it protects
 * the character behind popups. Player_Control_Obby gathers touches and keys, turns them into
 * directions relative to the camera and hands them to the character's controller. Drags are
 * collected as they come and go to the camera in the late update.
 */
#include "game/obstacle_course/player_obby.h"

#include "base/ui/popup/popup_manager.h"
#include "base/ui/widgets/ui_pointer.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "engine/input/input.h"
#include "engine/scene/device_info.h"
#include "game/character/player/popup_shelter.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/obstacle_course/camera_manager.h"
#include "game/obstacle_course/character.h"
#include "game/obstacle_course/character_scale.h"
#include "game/obstacle_course/obby_config.h"
#include "game/obstacle_course/player_gui_obby.h"
#include "game/shell/ads/ads_break.h"
#include "game/shell/loading/scene_change.h"

namespace Obby {

REGISTER_TYPE(Player_Obby, "Obby.Player_Obby", Parlex::MonoBase);
REGISTER_TYPE(Player_Control_Obby, "Obby.Player_Control_Obby", Parlex::MonoCached);

// ---- The player

void Player_Obby::Describe(Fields& fields) {
  fields("_character", _character);
  fields("_cameraManager", _cameraManager);
  fields("_gui", _gui);
  fields("_guiScale", _guiScale);
  fields("_control", _control);
}

Ref<Character> Player_Obby::Character() { return HasInstance() ? Instance()->_character : nullptr; }

void Player_Obby::OnCreate() {
  MonoSingleton::OnCreate();
  // A second player object must not listen, or it would handle the shared events as well.
  if (!IsTheInstance()) return;
  _character->EventDead().Add(this, &Player_Obby::OnDead);
  _character->EventRevive().Add(this, &Player_Obby::OnRevive);
  if (_character->Scale())
    _character->Scale()->EventScaleChanged.Add(this, &Player_Obby::OnScaleChanged);
  _character->Renderer()->EventSkinLoaded.Add(this, &Player_Obby::OnSkinLoaded);
  Game::AdsBreak_Static::EventAsked().Add(this, &Player_Obby::OnAdsBreakAsked);
  Game::PopupShelter::EventChanged().Add(this, &Player_Obby::TakeShelter);
  // A popup may already be open, and the event tells only of later changes.
  TakeShelter();
}

void Player_Obby::OnStart() {
  MonoBase::OnStart();
  // Comes after OnCreate(), so OnSkinLoaded() is already listening when the skin arrives.
  _character->Renderer()->LoadSkin(Game::Factory_Character::GetEquipped());
  if (_guiScale) _guiScale->EventValueChanged.Add(this, &Player_Obby::OnScaleWished);
}

void Player_Obby::SetEnabled(bool enabled) {
  _character->Owner().SetActive(enabled);
  _gui->Owner().SetActive(enabled);
  _control->SetEnabled(enabled);
}

void Player_Obby::OnDead() {
  Haptics::Play(HapticKind::Medium);
  // The shield depends on whether the character is dead, so it is worked out anew at each death
  // and revival.
  TakeShelter();
}
void Player_Obby::OnRevive() {
  _cameraManager->ResetTransform();
  TakeShelter();
}

void Player_Obby::TakeShelter() {
  // Hanging ends with the popup, while the shield lasts as long as the shelter is on. The dead get
  // no shield.
  _character->Controller()->SetHangs(Game::PopupShelter::IsBehindPopup());
  _character->SetShielded(Game::PopupShelter::IsOn() && !_character->IsDead());
}

void Player_Obby::OnAdsBreakAsked(bool& isOK) {
  // Only ever refuses. It never sets true, so the refusal of another listener stands.
  if (_character->IsDead() || _character->Controller()->StateCurrent() == CharacterKC::State::Air)
    isOK = false;
}

void Player_Obby::OnUpdate() {
  // A size wished for during death waits for the revival. The exchange empties the wish, so it is
  // applied only once.
  if (_wishedScale && !_character->IsDead())
    _character->Scale()->SetScale(*std::exchange(_wishedScale, {}), true);
}

void Player_Obby::OnScaleChanged(float scale) {
  _cameraManager->CameraThirdPerson()->SetCharacterScale(scale, 0);
  if (_guiScale) _guiScale->SetValue(scale);
}

void Player_Obby::OnSkinLoaded(Ref<Game::Character_Skin>) {
  const Shared<Game::Character_Skin_Asset>& skin = _character->Renderer()->SkinAsset();
  if (!skin) return;
  bool isTiny = skin->Type() == Game::Character_Skin_Type::Tiny;
  _cameraManager->CameraThirdPerson()->SwitchBindingMode(
      isTiny ? CameraBinding::WorldSpace : CameraBinding::SimpleFollowWorldUp);
}

// ---- Its controls

void Player_Control_Obby::Describe(Fields& fields) {
  fields("_cameraManager", _cameraManager);
  fields("_playerGUI", _playerGUI);
  fields("_character", _character);
  fields("_orientationMethod", _orientationMethod);
}

void Player_Control_Obby::OnStart() {
  using Parlex::UIPointerClick, Parlex::UIPointerDrag;
  _playerGUI->ObjLook()->Get<UIPointerDrag>()->EventDrag.Add(this, &Player_Control_Obby::OnDrag);
  _playerGUI->ObjJump()->Get<UIPointerClick>()->EventDown.Add(this,
                                                              &Player_Control_Obby::OnJumpDown);
  if (_playerGUI->ObjAction()) _playerGUI->ObjAction()->SetActive(false);  // the course has none
}

void Player_Control_Obby::OnDrag(const PointerEvent& event) {
  float dpi = DeviceInfo::Facts().dotsPerInch;
  // Counts in inches, so the same stroke turns the view equally far on any screen. At 96 dots per
  // inch, 48 pixels give 0.5. An unknown density of 0 is taken as 96.
  _inputLook += event.delta / (dpi > 0 ? dpi : 96);
}

Vec2 Player_Control_Obby::ReadMove() {
  const Ref<Joystick>& stick = _playerGUI->JoystickMove();
  // A joystick in use goes before the keys; the two are not added up.
  if (stick && stick->Direction() != Vec2(0)) return stick->Direction();
  return {Input::Axis("Horizontal"), Input::Axis("Vertical")};
}

void Player_Control_Obby::OnInput() {
  // Ignores the keys behind a popup or a loading screen, where they would still act.
  const bool isFree = Parlex::PopupManager::Count() == 0 && !Game::IsSceneChanging();
  Vec2 push = isFree && !_cameraManager->IsResetting() ? ReadMove() : Vec2(0);
  Vec3 up = _character->Motor()->Up();
  const Transform& camera = _cameraManager->CameraTransform();
  Vec3 planar = Normalized(ProjectOnPlane(camera.Forward(), up));
  // A camera that looks straight down has no forward direction on the ground. Its upper edge then
  // shows where forward is.
  if (planar == Vec3(0)) planar = Normalized(ProjectOnPlane(camera.Up(), up));

  // W and D together give a push of length 1.41. It is cut to 1, so diagonal moves aren't faster,
  // while a joystick pushed halfway stays slow.
  _input.move = LookRotation(planar, up) * ClampLength(Vec3(push.x, 0, push.y), 1);
  _input.look = _orientationMethod == Game::OrientationMethod::TowardsCamera
                    ? planar
                    : Normalized(_input.move);
  // The exchange stands first, so it clears the touch in every frame. A press behind a popup is
  // thus dropped and makes no jump later.
  const bool isJumpPressed = std::exchange(_inputJump, false) || Input::WentDown(KeyCode::Space);
  _input.jump = isFree && isJumpPressed;
  _character->Controller()->SetInputs(_input);
}

void Player_Control_Obby::OnDisable() {
  _input.Reset();
  _inputJump = false;
  _inputLook = {0, 0};
  // The controller would otherwise keep the last inputs, and the character would walk on without
  // controls.
  if (_character && _character->Controller()) _character->Controller()->SetInputs(_input);
}

void Player_Control_Obby::OnLateUpdate() {
  // Empties the collected drags, so each one turns the camera only once. The arrow keys are added
  // on top.
  Vec2 look = std::exchange(_inputLook, Vec2(0));
  look += Vec2(Input::Axis("HorizontalArrow"), Input::Axis("VerticalArrow"));
  _cameraManager->UpdateInput(look * Factory_Config_Obby::ControlLookSensity());
}

}  // namespace Obby
