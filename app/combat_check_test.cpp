/*
 * Plays fights in the weapons room by script and checks what becomes of the player and the
 * dummies. CombatRoom supplies the usual steps: Stand places the player, Hold gives a weapon,
 * Attack or Film strikes. Each of them except Attack also lets game time pass, so the moments at
 * which a test looks are sums of those waits. The dummies revive by themselves, which lets several
 * blows follow each other in one room.
 */
#include "base/core/data/data_file_handler.h"
#include "base/core/pool/pool_prefab.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/clock.h"
#include "engine/core/resources.h"
#include "game/character/attack/character_attack.h"
#include "game/character/attack/character_other_detector.h"
#include "game/character/character_extensions.h"
#include "game/character/character_static.h"
#include "game/character/item/factory_item.h"
#include "game/character/item/fx_tornado.h"
#include "game/character/item/item_activator.h"
#include "game/character/item/item_inventory.h"
#include "game/character/item/item_throw_parabola.h"
#include "game/character/parts/character_effect.h"
#include "game/character/skin/character_renderer.h"
#include "game/character/skin/character_skin.h"
#include "game/character/skin/factory_character.h"
#include "game/npc/battle/area_battle.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The developers' room with all weapons, its two dummies ahead.
struct CombatRoom : Road {
  // Lets the scene run for half a second before a test touches it.
  CombatRoom() : Road("scenes/dev_combat.scene.json") { Seconds(0.5); }

  Ref<Character> Left() { return Get<Character>("Left dummy"); }
  Ref<Character> Right() { return Get<Character>("Right dummy"); }
  // Places the player with a yaw in degrees, where 0 looks along +z, and gives it 0.3 seconds to
  // settle.
  void Stand(const Vec3& position, float yaw = 0) {
    Runner()->Teleport(position, EulerDegrees({0, yaw, 0}));
    Seconds(0.3);
  }
  // Unlocks the item for this minigame only and leaves 0.1 seconds for it to get into the hand.
  void Hold(Item_Type type) {
    Factory_Item::Get(type)->UnlockAndEquipThisMinigame();
    Seconds(0.1);
  }
  void Attack() { InputScript::Tap(KeyCode::F); }
  // Attacks, and keeps a picture every tenth of a second.
  void Film(const std::string& name, int pictures) {
    // The blow comes before the first wait, so picture i shows the moment (i + 1) / 10 seconds
    // after it. Filming also moves the game on: 6 pictures take 0.6 seconds, which the checks that
    // follow have to count in.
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
  const Ref<Text> cooldown = room.Get<Text>("Player/Controls/Root/Attack/Seconds");
  EXPECT_NE(cooldown->Content(), "");
  room.Seconds(3);
  room.Keep("sword_after");
  EXPECT_EQ(room.Left()->State(), Character_State::Alive);
  EXPECT_EQ(cooldown->Content(), "");
  // The button on the screen has to strike just as the F key does.
  room.Tap("Player/Controls/Root/Attack", 0.5);
  EXPECT_EQ(room.Left()->State(), Character_State::Ragdoll);

  room.Seconds(3);
  // From x = 0, between the dummies, instead of in front of the left one as before.
  room.Stand({0, 0, 5});
  InputScript::Tap(KeyCode::Space);
  room.Seconds(0.2);
  room.Attack();
  room.Seconds(0.4);
  for (const Ref<Character>& dummy : {room.Left(), room.Right()})
    EXPECT_EQ(dummy->State(), Character_State::Ragdoll) << "a blow in a jump reaches both";
}

TEST(CombatCheckTest, MagicSwordsFreezePoisonBurnAndKill) {
  CombatRoom room;
  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifeIce);
  room.Film("ice", 4);
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::Freeze));
  room.Seconds(3);
  room.Keep("ice_after");
  // With 0.4 seconds of filming and the 3 above, the effect is checked 10.4 seconds after the
  // blow.
  room.Seconds(7);
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::None));

  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifePoison);
  room.Film("poison", 4);
  room.Seconds(3);
  room.Keep("poison_after");
  // 3.4 seconds after the blow the poison still works; at 7.4 seconds, below, it has to be over.
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::Poison));
  room.Seconds(4);
  EXPECT_TRUE(room.Left()->Effect()->IsEffectActive(Effect_Type::None));

  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::KnifeFire);
  // Fire needs time to kill: 12 pictures and the 0.4 seconds below make 1.6 seconds before the
  // check.
  room.Film("fire", 12);
  room.Seconds(0.4);
  EXPECT_TRUE(room.Left()->IsDead());
  room.Keep("fire_after");
  // CombatDummy revives itself 2 seconds after its death, so 3 seconds suffice. The next blow
  // needs a living target.
  room.Seconds(3);
  EXPECT_FALSE(room.Left()->IsDead());

  room.Stand({-1.2f, 0, 5});
  room.Hold(Item_Type::SwordDeadly);
  room.Film("deadly", 4);
  // Only 0.4 seconds after the blow, so the dummy's own revival can't hide the death.
  EXPECT_TRUE(room.Left()->IsDead());
}

// As after a revival.
TEST(CombatCheckTest, AShieldHoldsOffBlows) {
  CombatRoom room;
  const Ref<Character>& runner = Road::Runner();
  room.Seconds(2);
  for (Item_Type weapon : {Item_Type::KnifeDefault, Item_Type::KnifeIce, Item_Type::SwordDeadly}) {
    SCOPED_TRACE(EnumText(weapon));
    Character_Extensions::DoEquipItem(room.Left(), Factory_Item::Get(weapon)->BaseInfo());
    // Undoes what the previous weapon did, so that each round begins with a player who can act. It
    // comes before SetShield, so that the shield under test is the one set here.
    runner->Revive({0, 0, 0}, {1, 0, 0, 0});
    runner->SetShield(2);
    // The hit is reported directly, so neither distance nor the timing of a swing plays a part.
    room.Left()->Attack()->OnHit(runner);
    EXPECT_TRUE(runner->IsAbleToAct());
    runner->ClearShield();  // a deadly blow has broken it
    // The same blow without a shield has to work; otherwise the check above would also pass for a
    // weapon that does nothing.
    room.Left()->Attack()->OnHit(runner);
    EXPECT_FALSE(runner->IsAbleToAct());
  }
}

TEST(CombatCheckTest, ThrownThingsHitFromAfarAndComeBack) {
  std::map<Item_Type, float> thrown;  // metres that the hit character flies
  for (Item_Type type : {Item_Type::Shuriken, Item_Type::RoundShield, Item_Type::StormHammer,
                         Item_Type::ThrowBanana, Item_Type::Gun_Electric}) {
    // A new room for each weapon, so that no effect, cooldown or displaced dummy carries over into
    // the next measurement.
    CombatRoom room;
    room.Stand({-1.2f, 0, 1.5f});
    room.Hold(type);
    std::string name(EnumText(type));
    room.Keep(name + "_held");
    const Vec3 place = room.Left()->GetTransform().Position();
    room.Film(name, 10);
    room.Seconds(1);
    EXPECT_EQ(room.Left()->Attacker, Road::Runner()) << name;
    // Measured 2 seconds after the throw: one second of pictures and one of waiting.
    thrown[type] = glm::distance(room.Left()->GetTransform().Position(), place);
    room.Seconds(0.5);
    const Ref<Item> held = Character_Extensions::ItemActivator(Road::Runner())->Equipped();
    // 2.5 seconds after the throw the thing has to be visible in the hand again.
    EXPECT_TRUE(held->Owner().ActiveSelf()) << name;
  }
  // Only these two are compared: the hammer has to throw its victim over a tenth further than the
  // shuriken.
  EXPECT_GT(thrown[Item_Type::StormHammer], 1.1f * thrown[Item_Type::Shuriken]);
}

TEST(CombatCheckTest, ABananaOnTheGroundFellsWhoeverRunsIntoIt) {
  CombatRoom room;
  const Ref<Character> thrower = room.Left();
  Character_Extensions::DoEquipItem(thrower, Factory_Item::Get(Item_Type::ThrowBanana)->BaseInfo());
  for (float yaw : {0.0f, 80.0f, 200.0f}) {
    // Keeps the player off to the side while the dummy throws, so that the banana lands without
    // hitting anyone.
    room.Stand({8, 0, 0});
    // After quick throws the hand may still be empty.
    Character_Extensions::ItemActivator(thrower)->Equipped()->Owner().SetActive(false);
    const Vec3 place = thrower->GetTransform().Position();
    thrower->Attack()->Attack();
    room.Seconds(1.5);
    // The thrown banana must not shove its own thrower; 5 centimetres are allowed.
    EXPECT_LT(glm::distance(thrower->GetTransform().Position(), place), 0.05f) << "it pushes";
    const Ref<Item_Throw_Parabola> banana = Scenes::FindFirst<Item_Throw_Parabola>();
    ASSERT_TRUE(banana) << yaw;
    const Vec3 ahead = EulerDegrees({0, yaw, 0}) * kForward;
    // Multiplying by (1, 0, 1) drops the height, so the player starts on the ground, 2 metres
    // short of the banana and facing it. With yaw 0 and a banana at (x, h, z) that is (x, 0, z -
    // 2). The other angles approach from other sides.
    room.Stand(banana->GetTransform().Position() * Vec3(1, 0, 1) - 2.0f * ahead, yaw);
    const auto runsIntoIt = [&] {
      // Steering is part of the condition, so it is renewed at each check until the player falls
      // or the time is up.
      Road::Steer(ahead, false);
      return Road::Runner()->State() == Character_State::Ragdoll;
    };
    EXPECT_TRUE(room.Until(runsIntoIt, 1)) << yaw;
    // Lets go of the steering before the revival, or the player would run on from its new place.
    Road::Steer({}, false);
    Road::Runner()->Revive({8, 0, 0}, {1, 0, 0, 0});
    room.Seconds(1);
  }
}

TEST(CombatCheckTest, AStormSwordSendsATornadoWithEachBlow) {
  CombatRoom room;
  // The second round makes sure that the tornado is not a matter of the first blow alone.
  for (int blow = 0; blow < 2; ++blow) {
    room.Stand({0, 0, 2});
    room.Hold(Item_Type::SwordGreat);
    room.Attack();
    float highest = 0;
    for (int i = 0; i < 15; ++i) {
      room.Seconds(0.1);
      room.Keep("storm_" + std::to_string(i));
      highest = std::max(highest, room.Left()->GetTransform().Position().y);
      // Looks at the tornado once, 0.9 seconds after the blow, when i is 8. It is used unchecked,
      // so it has to exist at that moment.
      if (i != 8) continue;
      const Ref<Fx_Tornado> storm = Scenes::FindFirst<Fx_Tornado>();
      EXPECT_NEAR(storm->GetTransform().Find("Funnel")->Position().y, 0, 0.2f) << "it hovers";
    }
    EXPECT_GT(highest, 1) << "the blade alone only knocks over";
    const Vec3 place = Road::RunnersPlace();
    // The blow lies 1.5 seconds back by now, so the player has to be free again: S must carry it
    // over a metre towards -z in half a second.
    InputScript::Press(KeyCode::S);
    room.Seconds(0.5);
    InputScript::Release(KeyCode::S);
    EXPECT_LT(Road::RunnersPlace().z, place.z - 1) << "a heavy blow holds its owner for a moment";
    room.Seconds(2);
  }
}

TEST(CombatCheckTest, ATornadoWhirlsThePlayerUp) {
  CombatRoom room;
  room.Stand({0, 0, 3});
  // Taken straight from the pool, so that the test depends on no weapon or blow.
  Ref<Fx_Tornado> storm = Parlex::PoolPrefabGlobal::Get<Fx_Tornado>(
      Resources::Load<Parlex::PoolPrefabConfig>("fx/tornado.json"));
  storm->Play({0, 0, 4}, kForward, 1, 0.75f, 1.25f, 0);
  // The dummy is the owner, so to the player this is somebody else's storm.
  storm->SetOwner(room.Left());
  // Follows the limbs while the character is a ragdoll. Its distance from the character's own
  // place shows whether the two drift apart; the largest gap in 2.4 seconds counts.
  const Transform& figure = Road::Runner()->Renderer()->Skin()->RagdollCameraFollower();
  float highest = 0, furthest = 0;
  for (int i = 0; i < 24; ++i) {
    room.Seconds(0.1);
    room.Keep("whirl_" + std::to_string(i));
    highest = std::max(highest, Road::RunnersPlace().y);
    furthest = std::max(furthest, glm::distance(Road::RunnersPlace(), figure.Position()));
  }
  EXPECT_GT(highest, 2);
  EXPECT_LT(furthest, 3) << "it gets up where its limbs lie";
  // The whirling has to end by itself; the player gets 5 more seconds to be able to act again.
  EXPECT_TRUE(room.Until([] { return Road::Runner()->IsAbleToAct(); }, 5)) << "it lets go";
}

TEST(CombatCheckTest, ItemsAreChosenInTheInventory) {
  CombatRoom room;
  // Everything is unlocked first, so that the inventory has entries to choose from.
  for (const Shared<Item_Asset>& item : Factory_Item::Configs()) item->UnlockThisMinigame();
  room.Hold(Item_Type::KnifeDefault);
  room.Keep("hud");
  room.Tap("Player/Controls/Root/Items");
  EXPECT_EQ(Parlex::PopupManager::Count(), 1);
  room.Keep("inventory");
  // Picks by position: entry 1 is expected to be KnifeIce, so a change in the order of the items
  // breaks this test.
  room.Tap(&Scenes::FindAll<Item_Inventory_Selection>()[1]->Owner(), 0.1);
  EXPECT_EQ(Character_Extensions::GetEquippedItem(Road::Runner())->Type(), Item_Type::KnifeIce);
  InputScript::Tap(KeyCode::Escape);
  room.Seconds(0.5);

  // Monsters hold nothing, but can be chosen there, too.
  const Shared<Character_Skin_Asset> yeti = Factory_Character::SkinOddball().front();
  // Unlocks without putting it on, so that wearing it can only come from the tap on its entry.
  yeti->UnlockOnly();
  room.Tap("Player/Controls/Root/Items");
  const auto tap = [&room](size_t entry) {
    const Ref<Item_Inventory_Selection> chosen = Scenes::FindAll<Item_Inventory_Selection>()[entry];
    room.Tap(&chosen->Owner(), 0.1);
    EXPECT_TRUE(chosen->GetTransform().Find("In use")->Owner().ActiveSelf());
  };
  tap(0);
  EXPECT_EQ(GameStatic::Player()->SkinAsset(), yeti);
  InputScript::Tap(KeyCode::Escape);
  room.Seconds(0.5);
  room.Tap("Player/Controls/Root/Items");
  // The monster's entry stands before the items and moves them on by one: entry 1 was KnifeIce
  // above and is KnifeDefault now.
  tap(1);
  EXPECT_EQ(Character_Extensions::GetEquippedItem(Road::Runner())->Type(), Item_Type::KnifeDefault);
  // The inventory is still open here, and the player's death has to close it.
  Road::Runner()->Kill(Killer_Type::Fall);
  room.Seconds(0.5);
  EXPECT_EQ(Parlex::PopupManager::Count(), 0);
}

TEST(CombatCheckTest, LentThingsHelpAsLongAsTheyAreHeld) {
  CombatRoom room;
  struct Feat {
    float run, jump;  // metres
    double fall;      // seconds
  };
  // Measures a jump on the spot, a fall from a height of 4 and a run of half a second. Each part
  // ends on the ground, where the next can begin, and all start from the same place, so that
  // results with different items can be compared.
  const auto measure = [&room] {
    Feat feat{};
    room.Stand({8, 0, 6});
    InputScript::Tap(KeyCode::Space);
    room.Until([&feat] {
      feat.jump = std::max(feat.jump, Road::RunnersPlace().y);
      // The player also stands below 0.1 before it takes off. Asking for a height over 0.5 first
      // keeps the wait from ending at once.
      return feat.jump > 0.5f && Road::RunnersPlace().y < 0.1f;
    });
    Road::Runner()->Teleport({8, 4, 6}, {1, 0, 0, 0});
    const double start = Clock::Time();
    room.Until([] { return Road::RunnersPlace().y < 0.1f; });
    feat.fall = Clock::Time() - start;
    InputScript::Press(KeyCode::W);
    room.Seconds(0.5);
    InputScript::Release(KeyCode::W);
    // The run starts at z = 6, where the teleport above put the player, and goes along +z.
    feat.run = Road::RunnersPlace().z - 6;
    return feat;
  };
  const Feat usual = measure();
  room.Hold(Item_Type::Shoes);
  EXPECT_GT(measure().run, 1.1f * usual.run);
  EXPECT_TRUE(room.Find("Player/Controls/Root/Attack")->ActiveSelf()) << "the hand is free";
  room.Hold(Item_Type::CoilSpring);
  const Feat spring = measure();
  EXPECT_GT(spring.jump, 1.1f * usual.jump);
  EXPECT_GT(spring.fall, 1.1 * usual.fall);
  Factory_Item::Get(Item_Type::CoilSpring)->Lock();  // the loan ends
  const Feat after = measure();
  // Ending the loan has to bring back the usual values, within a tolerance for each measurement.
  EXPECT_NEAR(after.run, usual.run, 0.2f);
  EXPECT_NEAR(after.jump, usual.jump, 0.1f);
  EXPECT_NEAR(after.fall, usual.fall, 0.05);

  const auto countOverlooked = [&room] {
    int count = 0;
    // Asks a hundred times, because with the cape the answer need not be the same each time.
    // Without it not one may be true; with it a single one is enough.
    for (int i = 0; i < 100; ++i) count += room.Left()->OtherDetector()->OverlooksPlayer();
    return count;
  };
  room.Stand({-1.2f, 0, 5});
  EXPECT_EQ(countOverlooked(), 0);
  room.Hold(Item_Type::Cape);
  EXPECT_GT(countOverlooked(), 0);
}

TEST(CombatCheckTest, FiguresAndWeaponsAreSavedAtOnceAndWornAfterARestart) {
  CombatRoom room;
  // Finishes earlier saves, so that a file changing below can be put down to the change under
  // test.
  Commit::Finish();
  // Tells whether a change reaches the block's file within 5 seconds of real time, by comparing
  // the text before and after. An empty optional differs from any text, so a file that first
  // appears counts as saved, too.
  const auto saves = [&room](const char* block, const std::function<void()>& change) {
    const std::string file = Parlex::DataFileHandler::GetDevicePath(block);
    const std::optional<std::string> before = Files::ReadText(file);
    change();
    return room.UntilReal([&] { return Files::ReadText(file) != before; }, 5);
  };
  EXPECT_TRUE(saves("Game.Data_Item", [] { Factory_Item::Get(Item_Type::KnifeIce)->Unlock(); }));
  EXPECT_TRUE(saves("Game.Data_Character", [] { Factory_Character::Get("frog")->UnlockOnly(); }));
  Factory_Item::Get(Item_Type::KnifeIce)->Equip();
  Factory_Character::Get("frog")->Equip();
  // Comes on top of the frog instead of replacing it: after the restart the keycap is seen, and
  // blocking it brings the frog back.
  Factory_Character::Get("keycap")->UnlockAndEquip();
  Factory_Item::Get(Item_Type::Cape)->UnlockThisMinigame();

  room.Restart();
  room.Seconds(0.5);
  EXPECT_FALSE(Factory_Item::Get(Item_Type::Cape)->IsUnlocked()) << "it was only lent";
  // Compares the mesh being drawn, so it checks what the player sees and not what the data says.
  const auto looksLike = [](const char* id) {
    return Road::Runner()->Renderer()->Skin()->Renderer()->GetMesh() ==
           Factory_Character::Get(id)->CachedMesh();
  };
  EXPECT_TRUE(looksLike("keycap"));
  Factory_Character::BlockSkinVIP();
  EXPECT_TRUE(looksLike("frog"));
  EXPECT_EQ(Character_Extensions::GetEquippedItem(Road::Runner())->Type(), Item_Type::KnifeIce);
  Factory_Character::SkinDefault()->Equip();
  EXPECT_FALSE(looksLike("frog"));
  Factory_Character::Get("party_bunny")->UnlockAndEquip();
  // Changing the figure must not cost the player its weapon.
  EXPECT_EQ(Character_Extensions::GetEquippedItem(Road::Runner())->Type(), Item_Type::KnifeIce);
}

TEST(CombatCheckTest, ACarpetCarriesItsRider) {
  CombatRoom room;
  const Shared<Item_Asset> carpet = Factory_Item::Get(Item_Type::Carpet);
  carpet->UnlockByStandShop(Unlock_Type::FreeWithWaitingTimeAndLockWhenUse);
  carpet->UnlockAndEquipThisMinigame();
  room.Seconds(0.1);
  room.Keep("carpet_hud");
  // No wait after the tap, so that the pictures begin with the start of the ride.
  room.Tap("Player/Controls/Root/Carpet", 0);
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
  InputScript::Release(KeyCode::W);
  // Half a metre up and on the carpet, a blow still has to reach the dummy.
  room.Stand({-1.2f, 0.5f, 3.5f});
  room.Attack();
  room.Seconds(0.4);
  EXPECT_EQ(room.Left()->State(), Character_State::Ragdoll);
  Road::Runner()->Effect()->AddEffect(Effect_Type::Freeze);
  room.Seconds(0.1);
  // Being frozen takes precedence over flying.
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
  // Has the type that count_if returns here, since std::max needs both arguments to be of one
  // type.
  std::ptrdiff_t mostInside = 0;
  for (int i = 0; i < 10; ++i) {
    room.Seconds(0.7);
    room.Keep("arena_" + std::to_string(i));
    // Keeps the best of ten counts over 7 seconds, because fighters may be outside the area at any
    // single moment.
    mostInside =
        std::max(mostInside, std::ranges::count_if(Character_Static::Characters(), isInside));
  }
  EXPECT_GE(mostInside, 3);
  // An attacker is set on somebody, so blows have landed and the warriors don't just stand about.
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
  // The multiplier inside the zone is the yardstick for the checks below.
  const float lent = jump();
  EXPECT_GT(lent, 1);
  room.Hold(Item_Type::CoilSpring);
  EXPECT_GT(jump(), lent) << "wings and spring add up";
  room.Hold(Item_Type::SwordGreat);
  // The sword's own wings add nothing while the lent ones are worn, so the value is exactly the
  // same as with the zone alone.
  EXPECT_EQ(jump(), lent) << "another weapon doesn't take them away";
  // Leaving the zone ends the loan. What remains lies between 1 and the lent value and comes from
  // the sword; with the plain knife it is exactly 1.
  room.Stand({0, 0, 0});
  room.Seconds(0.3);
  EXPECT_GT(jump(), 1) << "the sword has wings of its own";
  EXPECT_LT(jump(), lent);
  room.Hold(Item_Type::KnifeDefault);
  EXPECT_EQ(jump(), 1);
}

}  // namespace
}  // namespace Game
