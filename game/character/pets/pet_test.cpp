/*
 * Runs pets in a small scene: walking and locking, following a player who is suddenly far above,
 * an exception in one pet's tick, and a change of model. The fixture builds a fresh game for each
 * test, and its Tick drives both the game and the pets.
 */
#include "game/character/pets/pet.h"

#include <gtest/gtest.h>

#include "engine/testing/test_game.h"
#include "game/character/character.h"
#include "game/character/pets/pet_follower.h"
#include "game/character/pets/pet_parts.h"
#include "game/character/pets/pet_updater.h"
#include "game/testing/own_content.h"

namespace Game {
namespace {

// Ground and Roof are 1 metre thick, so their tops lie at 0 and 50, the heights at which the tests
// put the player. Old gives LoadSkin something to remove, and Dog serves as the second pet and as
// a model.
constexpr char kPetScene[] = R"({"objects": [
  {"name": "Cat", "components": [
    {"type": "Game.Pet", "_movement": ".", "_renderer": "."},
    {"type": "Game.Pet_Movement"},
    {"type": "Game.Pet_Renderer", "_renderer": "./Model"}],
   "children": [{"name": "Model", "children": [{"name": "Old"}]}]},
  {"name": "Dog", "components": [{"type": "Game.Pet"}]},
  {"name": "Runner", "position": [0, 0.05, 0], "components": [
    {"type": "Motor"}, {"type": "Game.CharacterKC"},
    {"type": "Game.Character", "_type": "Player"}, {"type": "Game.Player", "_character": "."}]},
  {"name": "Ground", "position": [0, -0.5, 0],
   "components": [{"type": "BoxCollider", "size": [40, 1, 40]}]},
  {"name": "Roof", "position": [0, 49.5, 0],
   "components": [{"type": "BoxCollider", "size": [40, 1, 40]}]}]})";

struct PetTest : testing::Test {
  void Tick(int frames) {
    for (int i = 0; i < frames; ++i) {
      game.Frame();
      // The frame alone doesn't tick the pets. It must come first, since they take their seconds
      // from its clock.
      Pet_Updater::TickUpdate(1.0f / 60);
    }
  }
  TestGame game{OwnContent(
      {{"a.scene.json", kPetScene},
       {"Parlex/ConfigAssets/Game.Factory_Config.json",
        R"({"type": "Game.Factory_Config", "_layerDefault": "Default"})"},
       {"Parlex/ConfigAssets/Game.Factory_Pool.json", R"({"type": "Game.Factory_Pool"})"},
       {"Parlex/ConfigAssets/Game.Factory_CharacterKC.json",
        R"({"type": "Game.Factory_CharacterKC"})"}})};
  // Declared after the game, which must exist before the cat can be looked up in it.
  Ref<Pet> cat = game.Get<Pet>("Cat");
};

TEST_F(PetTest, WalksWhereItIsSentAndStopsThere) {
  cat->Movement()->MoveTo({3, 0, 4});
  // One second at the default 3 metres a second, on a way of 5 metres.
  Tick(60);
  EXPECT_NEAR(glm::length(cat->GetTransform().Position()), 3, 0.1f);
  // The way points to (0.6, 0, 0.8), so a cat that has turned is above 0.5.
  EXPECT_GT(cat->GetTransform().Forward().x, 0.5f);
  cat->Movement()->SetLockMovement(true);
  const Vec3 held = cat->GetTransform().Position();
  Tick(10);
  EXPECT_EQ(cat->GetTransform().Position(), held);
  cat->Movement()->SetLockMovement(false);
  // The 2 metres left need about 40 frames. Arrival sets the exact goal, so the comparison needs
  // no tolerance.
  Tick(60);
  EXPECT_EQ(cat->GetTransform().Position(), Vec3(3, 0, 4));
  EXPECT_FALSE(cat->Movement()->IsMoving());
}

TEST_F(PetTest, StandsUprightBesideAPlayerWhoIsSuddenlyFarAbove) {
  // Added in this test alone, as a follower would send the cat to the player in the others.
  cat->Owner().Add<Pet_Follower>();
  cat->GetTransform().SetPosition({9, 0, 0});
  Tick(30);
  EXPECT_TRUE(cat->Movement()->IsMoving());
  Ref<Character> player = game.Get<Character>("Runner");
  // At 50 metres the player is beyond the follower's 30, so the cat is put beside it once it
  // stands on the roof.
  player->Teleport({0, 50, 0}, {1, 0, 0, 0});
  Tick(60);
  const Transform& place = cat->GetTransform();
  // The follower's place is 0.9 metres to the side and 0.7 behind, about 1.14 in all.
  EXPECT_LT(glm::distance(place.Position(), player->GetTransform().Position()), 2);
  // A cat still heading for its old goal far below would tip over.
  EXPECT_GT(place.Up().y, 0.9f);
}

TEST_F(PetTest, AFailingPetDoesNotStopTheOthers) {
  EXPECT_EQ(Pet_Updater::Count(), 2);
  int beats = 0;
  cat->OnTick.Add(cat.Get(), [](float) { throw std::runtime_error("no fish"); });
  game.Get<Pet>("Dog")->OnTick.Add(game.Get<Pet>("Dog").Get(), [&](float) { ++beats; });
  Tick(2);
  EXPECT_EQ(beats, 2);
  // One warning for each frame: the failing pet stays listed and is tried again.
  EXPECT_EQ(game.CountLines("[Pet_Updater] Pet.Tick() threw: no fish"), 2);
  cat->Owner().SetActive(false);
  EXPECT_EQ(Pet_Updater::Count(), 1);
}

TEST_F(PetTest, ChangesItsModel) {
  cat->Renderer()->LoadSkin(game.Find("Dog"));
  Tick(1);
  Transform& model = *cat->Renderer()->Renderer();
  ASSERT_EQ(model.ChildCount(), 1);
  EXPECT_EQ(model.Child(0).LocalPosition(), Vec3(0, 0, 0));
  cat->Renderer()->LoadSkin(nullptr);
  // Gives the destroyed model a frame to go before the children are counted.
  Tick(1);
  EXPECT_EQ(model.ChildCount(), 0);
}

}  // namespace
}  // namespace Game
