/*
 * Moves workers over the ground and gives them their figures. All workers share one speed, which
 * the upgrades set and Walk reads every frame. The renderer may swap the figure at any time, so
 * the walking side looks for its animator again whenever it has lost it.
 */
#include "game/paint/worker/worker_character.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/paint/factory_paint_keyboard.h"
#include "game/paint/paint_character.h"

namespace Game {

REGISTER_TYPE(PKB_Worker_Character, "Game.PKB_Worker_Character", MonoCached, IKB_SpeedSource);
REGISTER_TYPE(PKB_Worker_Renderer, "Game.PKB_Worker_Renderer", Component)
    .Callable("LoadRandomSkin", &PKB_Worker_Renderer::LoadRandomSkin);

// Makes a figure at the place of its parent.
static Ref<SceneObject> MakeFigure(const Ref<SceneObject>& original, Transform& parent) {
  Ref<SceneObject> figure = Clone(original, {.parent = &parent});
  figure->GetTransform().SetLocalPosition({0, 0, 0});
  // With w first, as glm orders it, this quaternion means no rotation, so the figure faces the way
  // its parent does.
  figure->GetTransform().SetLocalRotation({1, 0, 0, 0});
  return figure;
}

// ---- Walking

static RunStatic<float> s_sharedMoveSpeed{[] { return 3.5f; }};

float PKB_Worker_Character::SharedMoveSpeed() { return *s_sharedMoveSpeed; }
// Keeps the speed above zero, so a value of 0 becomes 0.01 and workers still creep to their goal.
void PKB_Worker_Character::SetSharedMoveSpeed(float speed) {
  *s_sharedMoveSpeed = std::max(0.01f, speed);
}

void PKB_Worker_Character::Describe(Fields& fields) {
  fields("_rotationSpeed", _rotationSpeed);
  fields("_skinAnimator", _skinAnimator);
}

// An authored animator wins, then one already below the worker; only without either is the
// fallback skin created. If that prefab is missing too, the worker still walks, just without
// animation.
void PKB_Worker_Character::OnEnable() {
  if (!_skinAnimator) _skinAnimator = GetInChildren<Animator>();
  const Ref<SceneObject>& skin = Factory_PaintKeyboard::WorkerFallbackSkinPrefab();
  if (!_skinAnimator && skin)
    _skinAnimator = MakeFigure(skin, GetTransform())->GetInChildren<Animator>();
}

// Takes the whole remaining way, not a unit direction, because its length limits the step.
void PKB_Worker_Character::Walk(const Vec3& way) {
  static const int kVelocityZ = AnimationId("VelocityZ");
  const Vec3 flat(way.x, 0, way.z);
  // Compares the squared length, so anything within 0.01 counts as standing. This also keeps the
  // division by the distance below away from zero.
  const bool isMoving = glm::dot(flat, flat) > 1e-4f;
  _currentSpeed = isMoving ? SharedMoveSpeed() : 0;
  if (isMoving) {
    const float distance = glm::length(flat);
    const Vec3 direction = flat / distance;
    // At speed 3.5 and a frame of 0.02 seconds the step is 0.07, but with only 0.05 left it is
    // 0.05.
    const float step = std::min(_currentSpeed * Clock::Delta(), distance);  // never past the goal
    Transform& place = GetTransform();
    // Turns by a share of the remaining angle: a rate of 10 and a frame of 0.02 seconds give a
    // fifth. Frames of 0.1 seconds or more turn it fully, as the share stops at 1.
    place.SetPositionAndRotation(
        place.Position() + direction * step,
        Slerp(place.Rotation(), LookRotation(direction), Clamp01(_rotationSpeed * Clock::Delta())));
  }
  if (!_skinAnimator) _skinAnimator = GetInChildren<Animator>();  // the skin has changed
  if (_skinAnimator) _skinAnimator->SetFloat(kVelocityZ, _currentSpeed);
}

bool PKB_Worker_Character::HasArrived(const Vec3& destination, float threshold) const {
  const Vec3 way = destination - GetTransform().Position();
  // Leaves height out just as Walk does; a goal above or below the worker could otherwise never be
  // reached.
  return glm::length(Vec2(way.x, way.z)) <= threshold;
}

// ---- The figure

void PKB_Worker_Renderer::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_skin", _skin);
}

Ref<::Animator> PKB_Worker_Renderer::Animator() const {
  return _skin ? _skin->Animator() : nullptr;
}

void PKB_Worker_Renderer::LoadRandomSkin() {
  Factory_Character::Skins others;
  // Skips empty entries and the skin the player has equipped, so a worker does not look like the
  // player.
  std::ranges::copy_if(Factory_Character::SkinNormal(), std::back_inserter(others),
                       [](const auto& skin) { return skin && !skin->IsEquipped(); });
  const Factory_Character::Skin chosen =
      others.empty() ? nullptr : ExtensionsList::GetRandom(others);
  // Returns before the old figure is destroyed, so the worker keeps it when there is no
  // replacement.
  if (!chosen || !chosen->ReferencePrefab()) return;
  if (_skin) Destroy(Ref<SceneObject>(&_skin->Owner()));
  _skin =
      MakeFigure(chosen->ReferencePrefab(), _root ? *_root : GetTransform())->Get<Character_Skin>();
  // The painter must be given the new figure, since the one it had before has just been destroyed.
  if (const Ref<PKB_Character> painter = Get<PKB_Character>()) painter->SetFigure(_skin);
  if (Animator()) Animator()->SetEnabled(true);
}

}  // namespace Game
