/*
 * Flies a carpet in behind a character, keeps it at the follow pose and finally sends it off.
 * SpawnAndFollow creates the instance and starts the approach; OnLateUpdate eases it in, lifts the
 * rider once on the way and then holds it to the pose. ReleaseAndLaunch hands the instance over to
 * tweens and a delayed destroy, so a new carpet can come while the old one is still leaving.
 * Whichever method ends the ride clears the instance, the rider and the source together.
 */
#include "game/character/item/carpet_controller.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"
#include "engine/render/renderer.h"
#include "game/character/character.h"
#include "game/character/motor/factory_character_kc.h"

namespace Game {

REGISTER_TYPE(CarpetController, "Game.CarpetController", Component);

void CarpetController::Describe(Fields& fields) {
  fields("carpetPrefab", carpetPrefab);
  fields("spawnBehindDistance", spawnBehindDistance);
  fields("spawnAboveOffset", spawnAboveOffset);
  fields("approachDuration", approachDuration);
  fields("jumpTriggerPercent", jumpTriggerPercent);
  fields("followHeight", followHeight);
  fields("followDistanceBack", followDistanceBack);
  fields("launchDistance", launchDistance);
  fields("launchDuration", launchDuration);
  fields("fadeDuration", fadeDuration);
}

// A source dictates the pose as it stands. Otherwise it is worked out from the rider, so
// _character must be set: by default 1.5 above and 0.5 behind, facing the same way.
CarpetController::Pose CarpetController::FollowPose() const {
  if (_source) return {_source->GetTransform().Position(), _source->GetTransform().Rotation()};
  const Transform& rider = _character->GetTransform();
  return {rider.Position() + kUp * followHeight - rider.Forward() * followDistanceBack,
          LookRotation(rider.Forward())};
}

void CarpetController::SpawnAndFollow(const Ref<Character>& character,
                                      const Ref<SceneObject>& source) {
  if (!character || !carpetPrefab) return;
  // Has to come before the two assignments below, because it also clears _character and _source.
  DestroyInstanceImmediate();
  _character = character;
  _source = source;
  Pose pose = FollowPose();
  _instance = ExtensionsGameObject::Create(source ? source : carpetPrefab);
  Transform& carpet = _instance->GetTransform();
  carpet.SetParent(nullptr);
  // Without a source the defaults add up to a start 1.5 + 2 = 3.5 above the rider and 0.5 + 3 =
  // 3.5 behind.
  carpet.SetPositionAndRotation(pose.position + kUp * spawnAboveOffset -
                                    character->GetTransform().Forward() * spawnBehindDistance,
                                pose.rotation);
  _instance->SetActive(true);
  _approachTimer = 0;
  _isApproaching = true;
  _hasTriggeredJump = false;
}

void CarpetController::OnLateUpdate() {
  if (!_instance || !_character) return;
  Pose pose = FollowPose();
  Transform& carpet = _instance->GetTransform();
  if (!_isApproaching) return carpet.SetPositionAndRotation(pose.position, pose.rotation);

  _approachTimer += Clock::Delta();
  // The lower limit keeps an approach duration of 0 from dividing by zero.
  float share = Clamp01(_approachTimer / std::max(approachDuration, 0.01f));
  // Cubic ease-out: at half the time it is 1 - 0.125 = 0.875. As the blend below starts from the
  // current place each frame, not from the spawn point, the carpet closes in even faster than this
  // curve.
  float eased = 1 - std::pow(1 - share, 3.0f);
  carpet.SetPositionAndRotation(Lerp(carpet.Position(), pose.position, eased),
                                Slerp(carpet.Rotation(), pose.rotation, eased));
  // The exchange is reached only once the share is high enough, and lets the lift happen a single
  // time per spawn. By default that is 0.3 s into the 0.5 s approach.
  if (share >= jumpTriggerPercent && !std::exchange(_hasTriggeredJump, true))
    LiftCharacter(pose.position.y);
  _isApproaching = share < 1;
}

// Gives the rider just enough speed to reach this height.
void CarpetController::LiftCharacter(float height) {
  // The speed comes from v = sqrt(2 * g * rise): with a gravity of 10 and a rise of 1.25 it is 5.
  // A rider already at or above the height gets no push, which also keeps the root from a negative
  // number.
  float rise = height - _character->GetTransform().Position().y;
  if (rise <= 0) return;
  if (_character->Controller())
    _character->Controller()->AddVelocity(
        kUp * std::sqrt(2 * glm::length(Factory_CharacterKC::Get().gravity) * rise));
  else if (const Ref<RigidBody>& body = _character->Rigidbody())
    body->SetVelocity({body->Velocity().x, std::sqrt(2 * glm::length(Physics::Gravity()) * rise),
                       body->Velocity().z});
}

void CarpetController::ReleaseAndLaunch() {
  if (!_instance) return;
  // From here on the tweens and the delayed destroy own the carpet; IsFollowing is false at once.
  Ref<SceneObject> carpet = std::exchange(_instance, nullptr);
  _character = nullptr;
  _source = nullptr;
  Transform& place = carpet->GetTransform();
  place.SetParent(nullptr);
  Vec3 start = place.Position(), back = -place.Forward() * launchDistance,
       up = kUp * launchDistance;
  // With a launch distance of 30 the path runs through 12 back and 1.5 up, 22.5 back and 9 up,
  // then 30 back and 36 up: flat at first, steep at the end.
  Tween::Path(place, PathType::CatmullRom,
              {start + back * 0.4f + up * 0.05f, start + back * 0.75f + up * 0.3f,
               start + back + up * 1.2f},
              launchDuration, {.lookAhead = 0.01f})
      .SetEase(Ease::InQuad);
  for (const Ref<Renderer>& part : carpet->GetAllInChildren<Renderer>())
    for (const Shared<Material>& material : part->OwnMaterials()) {
      int color = material->Has("_BaseColor") ? ShaderProperty::Id("_BaseColor")
                                              : ShaderProperty::Id("_Color");
      if (!material->Has(color)) continue;
      // Fades from the alpha each material has now. The callback reads the colour again every
      // time, so it changes nothing but the alpha.
      Tween::Value(carpet.Get(), material->GetColor(color).a, 0, fadeDuration,
                   [material, color](float alpha) {
                     material->SetColor(color, material->GetColor(color).WithAlpha(alpha));
                   });
    }
  // Waits for the longer of the two tweens and a little more, so that neither loses its object
  // midway.
  Destroy(carpet, std::max(launchDuration, fadeDuration) + 0.1f);
}

// A launched carpet is out of reach here, since _instance was given up at the launch.
void CarpetController::DestroyInstanceImmediate() {
  if (_instance) DestroyNow(_instance);
  _instance = _source = nullptr;
  _character = nullptr;
}

}  // namespace Game
