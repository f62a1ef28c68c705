/*
 * Numbers the pads of the course and reports the characters that enter them. When the manager is
 * created, it gives each pad its place in the _checkpoints list; a pad that is entered posts
 * Event_EasyObby_Checkpoint and leaves it to subscribers whether that counts. Other code finds
 * pads and stages through the manager's static methods.
 */
#include "game/obstacle_course/obby_checkpoint.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "game/obstacle_course/easy_obby_ai.h"
#include "game/obstacle_course/obby_events.h"

namespace Obby {

REGISTER_TYPE(Obby_Checkpoint, "Obby.Obby_Checkpoint", Parlex::MonoCached);
REGISTER_TYPE(EasyObby_StageManager, "Obby.EasyObby_StageManager", Parlex::MonoBase);

// ---- Checkpoints

void Obby_Checkpoint::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_objTrigger", _objTrigger);
  fields("_vfx", _vfx);
  fields("_sfx", _sfx);
}

void Obby_Checkpoint::Construct(int index) {
  _index = index;
  // Switched on after the index is set, so that a trigger that fires at once reports the right
  // place.
  if (_objTrigger) _objTrigger->SetActive(true);
}

void Obby_Checkpoint::OnTriggerEnterFunc(Ref<Character> character) {
  Parlex::StaticBus<Event_EasyObby_Checkpoint>::Post({.checkpoint = this, .character = character});
}

void Obby_Checkpoint::PlayFX() {
  const Transform& place = GetTransform();
  if (_vfx) ExtensionsGameObject::Create(_vfx, place.Position(), place.Rotation());
  Parlex::Audio::AudioManager::Play(_sfx);
  Haptics::Play(HapticKind::Success);
}

Vec3 Obby_Checkpoint::GetRandomPosition() const {
  constexpr float kInner = 0.3f;  // of the pad, to each side
  Random& random = Random::Global();
  // On a pad 8 wide this is up to 2.4 to each side of the middle and 0.5 up, in the pad's own
  // space, so a turned pad works too.
  return GetTransform().PointToWorld(
      {random.Range(-kInner, kInner) * SIZE.x, SIZE.y / 2, random.Range(-kInner, kInner) * SIZE.z});
}

// ---- The way

void EasyObby_StageManager::Describe(Fields& fields) {
  fields("_checkpoints", _checkpoints);
  fields("_stages", _stages);
}

void EasyObby_StageManager::OnCreate() {
  MonoSingleton::OnCreate();
  if (!IsTheInstance()) return;
  // The order of the list is the order of the course, and every slot must hold a pad.
  for (size_t i = 0; i < _checkpoints.size(); ++i) _checkpoints[i]->Construct(static_cast<int>(i));
}

const std::vector<Ref<Obby_Checkpoint>>& EasyObby_StageManager::Checkpoints() {
  return Instance()->_checkpoints;
}

const std::vector<Ref<EasyObby_Stage>>& EasyObby_StageManager::Stages() {
  return Instance()->_stages;
}

Ref<Obby_Checkpoint> EasyObby_StageManager::Checkpoint(int index) {
  const auto& all = Checkpoints();
  if (all.empty()) return {};
  // With 10 pads, -1 gives pad 0 and 10 gives pad 9. The empty list is handled first, as clamp
  // needs a lower bound no higher than the upper.
  return all[static_cast<size_t>(std::clamp(index, 0, static_cast<int>(all.size()) - 1))];
}

}  // namespace Obby
