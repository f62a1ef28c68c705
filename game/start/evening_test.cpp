/*
 * Plays several minigames in one run and checks that none leaves anything behind that changes the
 * next. The fixture goes home and unlocks a trail and a VIP skin; Enter and GoHomeBySettings then
 * frame a visit. ExpectUsualCamoTower is the probe: it is repeated after other games and must find
 * the same state again.
 */
#include <set>

#include "engine/render/trail_renderer.h"
#include "game/character/skin/factory_character.h"
#include "game/hub/factory_minigame.h"
#include "game/presentation/fx/fx_particles.h"
#include "game/shell/loading/scene_loader_plus.h"
#include "game/speed_course/factory_zoomtile.h"
#include "game/testing/colour_wall.h"

namespace Game {
namespace {

// Plays several games in one run.
struct EveningTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(game.GoHome());
    // Nothing here equips the trail, yet ExpectUsualCamoTower looks for it on the runner, so
    // unlocking has to put it on as well.
    Factory_Zoomtile::AllTrails().front()->Unlock();
    Factory_Character::SkinVIP().front()->Unlock();
  }

  void Enter(Minigame_Type type, std::string_view scene) {
    game.Pick(type);
    // The scene can be active while the loading screen still covers it, so both conditions are
    // awaited.
    ASSERT_TRUE(game.Reaches([&] { return game.IsIn(scene) && !LoadingScreen::IsBusy(); }));
    game.Seconds(1);
  }
  void GoHomeBySettings() {
    ASSERT_TRUE(game.Until([&] {
      // Searches by name, so that one helper serves scenes whose buttons lie at different paths.
      // The tap is repeated until a popup is open.
      for (const Ref<Button>& button : Scenes::FindAll<Button>())
        if (button->Owner().Name() == "Settings") game.Tap(&button->Owner(), 0.5);
      return Parlex::PopupManager::Count() > 0;
    }));
    game.TapInPopup("Home", 0);
    ASSERT_TRUE(game.GoHome());
  }

  // Takes the colour of the first wall and looks at the kinds of figures that bots may have.
  void ExpectUsualCamoTower() {
    // Minigame_Master blocks VIP skins in this tower, so the skin put on here must give way to one
    // that can hold a weapon.
    Factory_Character::SkinVIP().front()->Equip();
    Enter(Minigame_Type::CamoTower, "CamoTower");
    EXPECT_TRUE(Factory_Character::GetEquipped()->IsSkinAllowEquipItem()) << "or he has no weapon";
    game.Seconds(8);  // the camera's flight
    const Transform& wall = game.Find("Walls/Wall 1")->GetTransform();
    Road::Runner()->Teleport(wall.PointToWorld({0, 0.1f, -1.6f}), wall.Rotation());
    EXPECT_TRUE(TakeColour(game, 1));
    EXPECT_TRUE(Road::Runner()->GetInChildren<Fx_Trail>()) << "the player's trail";
    std::set<Character_Skin_Type> kinds;
    // A hundred draws make it practically certain that both kinds turn up, and likely that a kind
    // left allowed by an earlier game would show.
    for (int i = 0; i < 100; ++i) kinds.insert(Factory_Character::GetRandomAllowed()->Type());
    EXPECT_EQ(kinds, (std::set{Character_Skin_Type::Normal, Character_Skin_Type::Oddball}));
    GoHomeBySettings();
  }

  Road game;
};

TEST_F(EveningTest, TheCamouflageTowerIsTheSameAfterEachOtherGame) {
  struct Visit {
    Minigame_Type type;
    const char* scene;
  };
  for (const Visit& visit : {Visit{Minigame_Type::Zoomtile, "World1"},
                             {Minigame_Type::PaintKeyboard, "Paint"},
                             {Minigame_Type::SnakeTower, "SnakeTower"},
                             {Minigame_Type::MonsterTower, "MonsterTower"}}) {
    SCOPED_TRACE(visit.scene);
    Enter(visit.type, visit.scene);
    GoHomeBySettings();
    ExpectUsualCamoTower();
  }

  SCOPED_TRACE("ObstacleCourse");
  Enter(Minigame_Type::EasyObby, "ObstacleCourse");
  Factory_Minigame::BackHome();  // as its result does
  ASSERT_TRUE(game.GoHome());
  ExpectUsualCamoTower();
}

TEST_F(EveningTest, ATrailOfTheCourseIsSeenInOtherGamesToo) {
  const Shared<ZTL_Trail_Asset> trail = Factory_Zoomtile::GetTrail("mint_ribbon");
  trail->Equip();
  Enter(Minigame_Type::CamoTower, "CamoTower");
  auto count = [this] {
    game.Frames(2);
    return Road::Runner()->Owner().GetAllInChildren<TrailRenderer>().size();
  };
  game.Seconds(5);  // until bots come
  Ref<Fx_Trail> ofABot;
  for (const Ref<Fx_Trail>& each : Scenes::FindAll<Fx_Trail>())
    if (each->GetInParents<Character>() != Road::Runner()) ofABot = each;
  ASSERT_TRUE(ofABot);
  // Only the change in the count matters, as the runner may carry other trail renderers.
  const size_t atFirst = count();
  trail->Unequip();
  EXPECT_LT(count(), atFirst);
  trail->Equip();
  EXPECT_EQ(count(), atFirst);
  EXPECT_TRUE(ofABot) << "bots keep their own";
}

}  // namespace
}  // namespace Game
