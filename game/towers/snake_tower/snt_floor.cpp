/*
 * Links the trigger volumes of a floor to the characters and the snake on it. A part finds its
 * floor and, through that, the snake, which is told of an event only while there is one. The room
 * detector maintains the characters' lists of floors, snake detectors report who comes into view
 * or leaves it, and shelters set the flag that marks a character as sheltered. The floor itself
 * gathers its parts on creation, picks patrol nodes and tells whether a character is seen.
 */
#include "game/towers/snake_tower/snt_floor.h"

#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/towers/snake_tower/character_snt_tower.h"
#include "game/towers/snake_tower/snt_snake.h"
#include "game/towers/snake_tower/snt_tower.h"

namespace Game {

REGISTER_TYPE(Neuron_Node, "Game.Neuron_Node", Component);
REGISTER_TYPE(SNT_Tower_Floor, "Game.SNT_Tower_Floor", Component);
REGISTER_TYPE(SNT_Tower_Floor_Detector, "Game.SNT_Tower_Floor_Detector", MonoCached);
REGISTER_TYPE(SNT_Snake_Detector, "Game.SNT_Snake_Detector", MonoCached);
REGISTER_TYPE(SNT_SafeZone, "Game.SNT_SafeZone", MonoCached);
REGISTER_TYPE(SNT_Snake_Pit, "Game.SNT_Snake_Pit", MonoCached);

// ---- A floor

void SNT_Tower_Floor::OnCreate() {
  if (_nodes.empty()) _nodes = Owner().GetAllInChildren<Neuron_Node>(true);
  _detectors = Owner().GetAllInChildren<SNT_Snake_Detector>(true);
  // Looked up once, so a pit added later does not count.
  _hasPit = static_cast<bool>(GetInChildren<SNT_Snake_Pit>());
}

bool IsWithin(const Ref<Collider>& volume, const Ref<Character>& character) {
  const Vec3 waist = character->GetTransform().Position() + Vec3(0, 0.6f, 0);
  // The closest point of a volume to a point inside it is that point itself, so a distance near 0
  // means inside; the centimetre allows for rounding. A missing volume holds nobody.
  return volume && glm::distance(volume->ClosestPoint(waist), waist) < 0.01f;
}

bool SNT_Tower_Floor::Sees(const Ref<Character>& character) const {
  // Tests the volumes at the present positions, so the answer does not depend on enter and exit
  // events having come.
  return std::ranges::any_of(_detectors, [&](const Ref<SNT_Snake_Detector>& detector) {
    return std::ranges::any_of(detector->Colliders(), [&](const Ref<Collider>& volume) {
      return IsWithin(volume, character);
    });
  });
}

Ref<Neuron_Node> SNT_Tower_Floor::GetRandomNode(const Ref<Neuron_Node>& exclude) const {
  // An empty exclude gives a null pointer, which equals no node's address, so all nodes can be
  // picked.
  return PickRandom(_nodes, [&](const Neuron_Node& node) { return &node != exclude.Get(); });
}

Ref<Neuron_Node> SNT_Tower_Floor::GetRandomNode(float minDistance, const Vec3& fromPosition,
                                                const Ref<Neuron_Node>& exclude) const {
  Ref<Neuron_Node> far = PickRandom(_nodes, [&](const Neuron_Node& node) {
    return &node != exclude.Get() &&
           glm::distance(node.GetTransform().Position(), fromPosition) >= minDistance;
  });
  // With a minimum of 5 and nodes at 2, 6 and 9 metres, one of the last two is picked; if all are
  // nearer than 5, any node but the excluded one will do.
  return far ? far : GetRandomNode(exclude);
}

// ---- Its parts

void SNT_Tower_Floor_Detector::OnTriggerEnterFunc(Ref<Character> character) {
  if (Ref<Character_SNTTower> guest = character->GetCached<Character_SNTTower>())
    guest->EnterFloor(Floor());
}
void SNT_Tower_Floor_Detector::OnTriggerExitFunc(Ref<Character> character) {
  if (Ref<Character_SNTTower> guest = character->GetCached<Character_SNTTower>())
    guest->LeaveFloor(Floor());
  if (Ref<SNT_Snake> snake = Snake()) snake->OnCharacterExitVisible(character);
}
void SNT_Tower_Floor_Detector::OnTriggerExitFunc(Ref<SNT_Snake> snake) {
  // A snake from another floor may pass through this room, and its exit must not count as leaving
  // home.
  if (snake == Snake()) snake->OnExitSnakePitFloor();
}

void SNT_Snake_Detector::OnTriggerEnterFunc(Ref<Character> character) {
  if (Ref<SNT_Snake> snake = Snake()) snake->OnCharacterEnterVisible(character);
}
void SNT_Snake_Detector::OnTriggerExitFunc(Ref<Character> character) {
  if (Ref<SNT_Snake> snake = Snake()) snake->OnCharacterExitVisible(character);
}

void SNT_SafeZone::OnCreate() {
  SNT_FloorPart::OnCreate();
  // The list is shared by the whole tower, so OnDestroy has to take the shelter out again.
  SNT_Tower::SafeZones().push_back(this);
}
void SNT_SafeZone::OnDestroy() { std::erase(SNT_Tower::SafeZones(), Ref(this)); }

void SNT_SafeZone::OnTriggerEnterFunc(Ref<Character> character) {
  // Collisions and triggers both lead here, so a repeated entry is dropped and the snake is told
  // once.
  if (character->IsInSafeZone().Value()) return;
  character->IsInSafeZone().SetValue(true);
  if (Ref<SNT_Snake> snake = Snake()) snake->OnCharacterExitVisible(character);
}
void SNT_SafeZone::OnTriggerExitFunc(Ref<Character> character) {
  character->IsInSafeZone().SetValue(false);
}

}  // namespace Game
