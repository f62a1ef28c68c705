/*
 * Gives other code one place to reach the cameras, and places the third-person rig. Static methods
 * that need the instance do nothing or fall back when there is none. Placing takes two steps: free
 * look is held at once, and the rig moves after a wait for the next frame.
 */
#include "game/character/camera/camera_manager.h"

#include "engine/core/type_registry.h"
#include "engine/scene/application.h"
#include "game/character/character.h"
#include "game/character/player/game_static.h"
#include "game/presentation/device/device.h"
#include "game/presentation/ui/world_sign.h"
#include "game/shell/device/device_policy.h"

namespace Game {

REGISTER_TYPE(CameraManager, "Game.CameraManager", Parlex::MonoBase);

static const StartHook s_answers(StartMoment::BeforeFirstScene, [] {
  // Answers 0 without a main camera or a rig, so a sign then counts as not zoomed out.
  World_Sign::MetresZoomedOut = [] {
    Ref<Camera> camera = Camera::Main();
    Ref<Game::CameraThirdPerson> rig = CameraManager::CameraThirdPerson();
    return camera && rig ? rig->MetresZoomedOut(camera->GetTransform().Position()) : 0;
  };
});

void CameraManager::Describe(Fields& fields) {
  fields("_camera", _camera);
  fields("_cameraThirdPerson", _cameraThirdPerson);
  fields("_cameraGacha", _cameraGacha);
  fields("_offset", _offset);
}

void CameraManager::OnCreate() {
  MonoSingleton::OnCreate();
  // A surplus copy must not subscribe, or each event would be handled twice.
  if (!IsTheInstance()) return;
  using Parlex::StaticBus;
  StaticBus<Event_Character_Revive>::Subscribe(this, &CameraManager::OnRevive);
  StaticBus<Event_Camera_Reset>::Subscribe(this, &CameraManager::OnReset);
  StaticBus<Event_Gacha_Box_Open>::Subscribe(this, &CameraManager::OnGachaOpen);
  StaticBus<Event_Gacha_Box_Open_End>::Subscribe(this, &CameraManager::OnGachaEnd);
}

void CameraManager::OnStart() {
  MonoBase::OnStart();
  SetCameraGachaActive(false);
  ApplyLowEndPostProcessing();
}

Ref<Game::CameraThirdPerson> CameraManager::CameraThirdPerson() {
  return HasInstance() ? Instance()->_cameraThirdPerson : nullptr;
}

// Camera::Main stands in only while there is no instance; with one, an unassigned _camera comes
// back as null.
Ref<Camera> CameraManager::Main() { return HasInstance() ? Instance()->_camera : Camera::Main(); }

// Distance from the point to the box, 0 inside it: with extents of 1 around the origin, (4, 0, 0)
// gives 3.
static float Gap(const Bounds& box, const Vec3& point) {
  return glm::length(glm::max(glm::abs(point - box.center) - box.extents, Vec3(0)));
}

// How much of a body to show, from 0 to 1, so that it does not block the view. The smaller of two
// shares counts: one falls to 0 as the body comes near the eye, the other to 0.5 as it nears the
// line of sight to the player. Without a camera or a player the body is shown whole.
float CameraManager::ShareShown(const Bounds& body) {
  constexpr float kGone = 2, kWhole = 3.5f, kBeside = 0.5f;  // metres
  constexpr float kBehindPlayer = 0.85f;                     // as a share of the way to the player
  const Ref<Camera> camera = Camera::Main();
  const Ref<Character> player = GameStatic::PlayersCharacter();
  if (!camera || !player) return 1;
  const Vec3 eye = camera->GetTransform().Position();
  const Vec3 sight = player->GetTransform().Position() + Vec3(0, 0.8f, 0) - eye;
  const float along = glm::dot(body.center - eye, sight) / glm::dot(sight, sight);
  // The clamp ends the line at 85% of the way, so a body at or behind the player is measured from
  // that end, and one behind the eye from the eye.
  const Vec3 nearest = eye + sight * std::clamp(along, 0.0f, kBehindPlayer);
  // A body 2.75 m from the eye gets 0.5 and, if it is 0.25 m from the line, 0.75; the result is
  // 0.5.
  return std::min(Clamp01((Gap(body, eye) - kGone) / (kWhole - kGone)),
                  0.5f + 0.5f * Clamp01(Gap(body, nearest) / kBeside));
}

void CameraManager::SetCameraGachaActive(bool active) {
  if (HasInstance() && Instance()->_cameraGacha) Instance()->_cameraGacha->SetActive(active);
}

void CameraManager::Follow(const Ref<Transform>& target) {
  if (Ref<Game::CameraThirdPerson> rig = CameraThirdPerson()) rig->SetTarget(target);
}

void CameraManager::SetCameraOutline() {
  constexpr int kWithHighlights = 1;
  if (Ref<Camera> camera = Main(); camera && Device::UseOutlineEffect())
    camera->SetRendererIndex(kWithHighlights);
}

void CameraManager::UpdateInput(float x, float y, float z) {
  if (_cameraThirdPerson) _cameraThirdPerson->UpdateInput(x, y, z);
}

void CameraManager::FollowPlayer() {
  Ref<Character> character = GameStatic::PlayersCharacter();
  if (!character) return;
  const Transform& place = character->GetTransform();
  // _offset is in the player's own axes, so the camera's place turns with the player.
  SetPositionAndRotation(place.PointToWorld(_offset), place.Rotation());
}

void CameraManager::SetPositionAndRotation(const Vec3& position, const Quat& rotation) {
  // Drops an earlier placement that still waits for its frame, so that the latest call decides.
  _placing.Stop();
  if (_cameraThirdPerson && _cameraThirdPerson->FreeLook())
    _cameraThirdPerson->FreeLook()->Hold();
  _placing = Place(position, rotation);
}

bool CameraManager::IsPlacing() const {
  // The first half covers the wait for the frame, the second whatever the rig still has to do
  // after it.
  return _placing.IsRunning() || (_cameraThirdPerson && _cameraThirdPerson->IsPlacing());
}

Task<> CameraManager::Place(Vec3 position, Quat rotation) {
  co_await WaitNextFrame();
  if (_cameraThirdPerson) _cameraThirdPerson->SetPositionAndRotation(position, rotation);
}

void CameraManager::ApplyLowEndPostProcessing() { DevicePolicy::ApplyCameraPolicy(_camera); }

void CameraManager::OnRevive(const Event_Character_Revive* event) {
  // NPCs can be revived too, and the camera must not jump for them.
  if (event->character && event->character->IsPlayer()) FollowPlayer();
}

}  // namespace Game
