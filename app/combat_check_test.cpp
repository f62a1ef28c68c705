#include "game/combat/attack/character_attack.h"
#include "game/combat/character_effect.h"
#include "game/combat/item/factory_item.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// In the developers' room, on the way to its sword.
struct Room : Road {
  Room() : Road("scenes/dev_combat.scene.json") { Seconds(0.5); }

  Ref<Character> Dummy(const char* name = "Left dummy") { return Get<Character>(name); }
  void Place(const Vec3& position, float yaw = 0) {
    Runner()->SetPositionAndRotation(position, EulerDegrees({0, yaw, 0}));
    Seconds(0.3);
  }
  void Hold(Item_Type type) {
    Factory_Item::Get(type)->UnlockAndEquipThisMinigame();
    Seconds(0.1);
  }
};

TEST(CombatCheckTest, PlaysEveryWeapon) {
  Room room;
  room.Keep("combat_room");
  InputScript::Press(KeyCode::W);
  room.Seconds(1.2);
  InputScript::Release(KeyCode::W);
  room.Seconds(0.3);
  room.Keep("combat_before");
  InputScript::Tap(KeyCode::F);
  room.Seconds(0.12);
  room.Keep("combat_swing_1");
  room.Seconds(0.08);
  room.Keep("combat_swing_2");
  room.Seconds(0.22);
  room.Keep("combat_hit_1");
  room.Seconds(0.2);
  room.Keep("combat_hit_2");
}

}  // namespace
}  // namespace Game
