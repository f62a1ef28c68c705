#include "base/core/pool/pool_prefab.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/resources.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character_extensions.h"
#include "game/character/character_static.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/fx_tornado.h"
#include "game/character/item/item_inventory.h"
#include "game/character/parts/character_effect.h"
#include "game/npc/battle/area_battle.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The developers' room with all weapons, its two dummies ahead.
struct CombatRoom : Road {
  CombatRoom() : Road("scenes/dev_combat.scene.json") { Seconds(0.5); }

  Ref<Character> Left() { return Get<Character>("Left dummy"); }
  Ref<Character> Right() { return Get<Character>("Right dummy"); }
  void Stand(const Vec3& position, float yaw = 0) {
    Runner()->Teleport(position, EulerDegrees({0, yaw, 0}));
    Seconds(0.3);
  }
  void Hold(Item_Type type) {
    Factory_Item::Get(type)->UnlockAndEquipThisMinigame();
    Seconds(0.1);
  }
  void Attack() { InputScript::Tap(KeyCode::F); }
  // Attacks, and keeps a picture every tenth of a second.
  void Film(const std::string& name, int pictures) {
    Attack();
    for (int i = 0; i < pictures; ++i) {
      Seconds(0.1);
      Keep(name + "_" + std::to_string(i));
    }
  }
};

TEST(CombatCheckTest, ASwordKnocksOverCharactersInFront) {
  CombatRoom room;
  room.Keep("room");
  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifeDefault);
  room.Keep("sword_held");
  room.Film("sword", 6);
  EXPECT_EQ(room.Left()->State(), Character_State::Ragdoll);
  EXPECT_EQ(room.Left()->Attacker, Road::Runner());
  room.Seconds(3);
  room.Keep("sword_after");
  EXPECT_EQ(room.Left()->State(), Character_State::Alive);
}

TEST(CombatCheckTest, MagicSwordsFreezePoisonAndBurn) {
  CombatRoom room;
  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifeIce);
  room.Film("ice", 4);
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::Freeze));
  room.Seconds(3);
  room.Keep("ice_after");
  room.Seconds(7);
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::None));

  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifePoison);
  room.Film("poison", 4);
  room.Seconds(3);
  room.Keep("poison_after");
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::Poison));
  room.Seconds(4);

  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifeFire);
  room.Film("fire", 12);
  room.Seconds(0.4);
  EXPECT_TRUE(room.Left()->IsDead());
  room.Keep("fire_after");
  room.Seconds(3);
  EXPECT_FALSE(room.Left()->IsDead());
}

TEST(CombatCheckTest, ThrownThingsHitFromAfar) {
  for (Item_Type type : {Item_Type::Shuriken, Item_Type::RoundShield, Item_Type::StormHammer,
                         Item_Type::ThrowBanana, Item_Type::Gun_Electric}) {
    CombatRoom room;
    room.Stand({-1.2f, 0, 1.5f});
    room.Hold(type);
    std::string name(EnumText(type));
    room.Keep(name + "_held");
    room.Film(name, 10);
    room.Seconds(1);
    EXPECT_EQ(room.Left()->Attacker, Road::Runner()) << name;
  }
}

TEST(CombatCheckTest, AStormSwordSendsATornado) {
  CombatRoom room;
  room.Stand({0, 0, 2});
  room.Hold(Item_Type::SwordGreat);
  room.Attack();
  float highest = 0;
  for (int i = 0; i < 15; ++i) {
    room.Seconds(0.1);
    room.Keep("storm_" + std::to_string(i));
    highest = std::max(highest, room.Left()->GetTransform().Position().y);
  }
  EXPECT_GT(highest, 1) << "the blade alone only knocks over";
}

TEST(CombatCheckTest, ATornadoWhirlsThePlayerUp) {
  CombatRoom room;
  room.Stand({0, 0, 3});
  Ref<Fx_Tornado> storm = Parlex::PoolPrefabGlobal::Get<Fx_Tornado>(
      Resources::Load<Parlex::PoolPrefabConfig>("fx/tornado.json"));
  storm->Play({0, 0, 4}, kForward, 1, 0.75f, 1.25f, 0);
  storm->SetOwner(room.Left());
  float highest = 0;
  for (int i = 0; i < 24; ++i) {
    room.Seconds(0.1);
    room.Keep("whirl_" + std::to_string(i));
    highest = std::max(highest, Road::RunnersPlace().y);
  }
  EXPECT_GT(highest, 2);
}

TEST(CombatCheckTest, ItemsAreChosenInTheInventory) {
  CombatRoom room;
  for (const Shared<Item_Asset>& item : Factory_Item::Configs()) item->UnlockThisMinigame();
  room.Hold(Item_Type::KnifeDefault);
  room.Keep("hud");
  room.Tap("Player/Controls/Root/Items");
  EXPECT_EQ(Parlex::PopupManager::Count(), 1);
  room.Keep("inventory");
  room.Tap(&Scenes::FindAll<Item_Inventory_Selection>()[1]->Owner(), 0.1);
  EXPECT_EQ(Character_Extensions::GetEquippedItem(Road::Runner())->Type(), Item_Type::KnifeIce);
}

TEST(CombatCheckTest, ACarpetCarriesItsRider) {
  CombatRoom room;
  Factory_Item::Get(Item_Type::Carpet)->UnlockAndEquipThisMinigame();
  room.Seconds(0.1);
  room.Keep("carpet_hud");
  GameStatic::Player()->SetModeCarpetEnabled(true);
  for (int i = 0; i < 6; ++i) {
    room.Seconds(0.2);
    room.Keep("carpet_" + std::to_string(i));
  }
  EXPECT_EQ(Road::Runner()->Controller()->CurrentState(), CharacterKC::State::FlyCarpet);
  const float start = Road::RunnersPlace().z;
  InputScript::Press(KeyCode::W);
  room.Seconds(0.6);
  room.Keep("carpet_flight");
  EXPECT_GT(Road::RunnersPlace().z, start + 2);
  Road::Runner()->Effect()->AddEffect(Effect_Type::Freeze);
  room.Seconds(0.1);
  EXPECT_EQ(Road::Runner()->Controller()->CurrentState(), CharacterKC::State::Freeze);
  room.Seconds(0.4);
  room.Keep("carpet_frozen");
}

TEST(CombatCheckTest, WarriorsFightInTheirArea) {
  CombatRoom room;
  room.Stand({0, 0, 14});
  auto arena = room.Get<Area_Battle>("Arena");
  const auto isInside = [&](const Ref<Character>& character) {
    return arena->IsContains(character);
  };
  std::ptrdiff_t mostInside = 0;
  for (int i = 0; i < 10; ++i) {
    room.Seconds(0.7);
    room.Keep("arena_" + std::to_string(i));
    mostInside =
        std::max(mostInside, std::ranges::count_if(Character_Static::Characters(), isInside));
  }
  EXPECT_GE(mostInside, 3);
  EXPECT_TRUE(std::ranges::any_of(Character_Static::Characters(), [](const auto& character) {
    return character->Attacker != nullptr;
  }));
}

TEST(CombatCheckTest, WingsAreLentInTheirZone) {
  CombatRoom room;
  room.Stand({-10.5f, 0, 1}, 180);
  room.Seconds(0.3);
  room.Keep("wings");
  const auto jump = [] { return Road::Runner()->Controller()->JumpVerticalMultiplier(); };
  const float lent = jump();
  EXPECT_GT(lent, 1);
  room.Hold(Item_Type::SwordGreat);
  EXPECT_EQ(jump(), lent) << "another weapon doesn't take them away";
  room.Stand({0, 0, 0});
  room.Seconds(0.3);
  EXPECT_GT(jump(), 1) << "the sword has wings of its own";
  EXPECT_LT(jump(), lent);
  room.Hold(Item_Type::KnifeDefault);
  EXPECT_EQ(jump(), 1);
}

}  // namespace
}  // namespace Game
