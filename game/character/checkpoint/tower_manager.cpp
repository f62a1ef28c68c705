/*
 * Sets up the tower of a scene and tracks how far the player has climbed. On creation the manager
 * publishes the minigame type, by which Checkpoint_Static picks its manager, and the checkpoint
 * count. On start it numbers the checkpoints and then announces the tower. A checkpoint the player
 * enters compares its number with the saved index and saves the higher one, from which the static
 * lookups count.
 */
#include "game/character/checkpoint/tower_manager.h"

#include "base/core/events/static_bus.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/character/checkpoint/checkpoint_list.h"
#include "game/character/checkpoint/checkpoint_static.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/shell/analytics/log_helper.h"
#include "game/shell/minigame/minigame_static.h"
#include "game/shell/shell_events.h"

namespace Game {

REGISTER_TYPE(Tower_Checkpoint, "Game.Tower_Checkpoint", MonoCached);
REGISTER_TYPE(Tower_Manager, "Game.Tower_Manager", Parlex::MonoBase);

// ---- One checkpoint

void Tower_Checkpoint::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_fxUnlock", _fxUnlock);
  fields("_sfx", _sfx);
}

void Tower_Checkpoint::OnTriggerEnterFunc(Ref<Character> character) {
  Parlex::DataValue<int>& reached = Data_Checkpoint::Get();
  // With 3 saved, entering 5 saves 5, while 3 or lower does nothing. Before the manager has
  // numbered it the index is 0, which doesn't get past a saved 0.
  if (!character->IsPlayer() || reached.Value() >= _index) return;
  reached.SetValue(_index);
  PlayFx();
  Parlex::UINotificationText::Push(Factory_Localize::Get("New checkpoint reached!"));
  LogHelper::LogCheckpoint(_index);
}

void Tower_Checkpoint::PlayFx() {
  if (_fxUnlock) _fxUnlock->Play();
  Parlex::Audio::AudioManager::Play(_sfx);
}

// ---- The tower

void Tower_Manager::Describe(Fields& fields) {
  fields("_minigameType", _minigameType);
  fields("_checkpoints", _checkpoints);
  fields("_boundsCollider", _boundsCollider);
}

void Tower_Manager::OnCreate() {
  MonoSingleton::OnCreate();
  // A duplicate must not replace the type and count that the real instance has published.
  if (!IsTheInstance()) return;
  Minigame_Static::Type().SetValue(_minigameType);
  if (!_boundsCollider) _boundsCollider = Get<BoxCollider>();
  if (_boundsCollider) {
    // A solid box around the tower would block the characters in it, so it becomes a trigger and
    // is switched off.
    _boundsCollider->SetTrigger(true);
    _boundsCollider->SetEnabled(false);
  }
  Checkpoint_Static::CheckpointCount().SetValue(static_cast<int>(_checkpoints.size()));
}

void Tower_Manager::OnStart() {
  MonoSingleton::OnStart();
  // The number is the position in the list, as the lookups expect. An empty entry keeps its slot:
  // with a gap at 2 of 5 the others get 0, 1, 3 and 4, and the count stays 5.
  for (size_t i = 0; i < _checkpoints.size(); ++i) {
    if (_checkpoints[i])
      _checkpoints[i]->SetIndex(static_cast<int>(i));
    else
      Log::Error("Checkpoint at index " + std::to_string(i) +
                 " is null. Please check the Tower_Manager configuration.");
  }
  // Comes last, so listeners find the checkpoints already numbered.
  Parlex::StaticBus<Event_Tower_Constructed>::Post();
}

const std::vector<Ref<Tower_Checkpoint>>& Tower_Manager::CHECKPOINTS() {
  // Has to outlive the call, since a reference to it is returned.
  static const std::vector<Ref<Tower_Checkpoint>> none;
  return HasInstance() ? Instance()->_checkpoints : none;
}

::Bounds Tower_Manager::Bounds() {
  Ref<Tower_Manager> tower = Instance();
  if (!tower) return {};
  // Without a box the result shrinks to a point at the tower's position.
  return tower->_boundsCollider ? tower->_boundsCollider->WorldBounds()
                                : ::Bounds{tower->GetTransform().Position(), Vec3(0)};
}

// Holds just a reference to the manager's vector, so use it at once and don't store it.
static Checkpoint_List<Tower_Checkpoint> AllTowerCheckpoints() {
  return Checkpoint_List<Tower_Checkpoint>(Tower_Manager::CHECKPOINTS());
}
// With 4 saved, this and the next two give 4, 5 and 3. The mode matters only beyond the ends.
Ref<Tower_Checkpoint> Tower_Manager::GetPlayerCheckpoint(GetMode mode) {
  return AllTowerCheckpoints().FromPlayer(0, mode);
}
Ref<Tower_Checkpoint> Tower_Manager::GetNextCheckpoint(GetMode mode) {
  return AllTowerCheckpoints().FromPlayer(1, mode);
}
Ref<Tower_Checkpoint> Tower_Manager::GetPreviousCheckpoint(GetMode mode) {
  return AllTowerCheckpoints().FromPlayer(-1, mode);
}
// Counts from Checkpoint_Static::PlayersIndex(), not straight from the saved index, and wraps at
// the end of the list.
Ref<Tower_Checkpoint> Tower_Manager::GetCheckpointAroundPlayer(int range) {
  return AllTowerCheckpoints().AroundPlayer(range);
}
Ref<Tower_Checkpoint> Tower_Manager::CheckpointNearest(const Vec3& point) {
  return AllTowerCheckpoints().Nearest(point);
}

}  // namespace Game
