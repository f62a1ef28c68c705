/*
 * Checks the gameplay interface in small scenes built from JSON text, and then a button, signs
 * tied to worlds and the writing of money and time. The interface tests drive popups and posted
 * events and look only at whether the root object is active. The force flag is shared by the
 * class, so the order of steps within a test matters.
 */
#include "game/character/player/gameplay_ui.h"

#include <gtest/gtest.h>

#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/scene/template.h"
#include "engine/ui/image.h"
#include "game/presentation/ui/game_utils.h"
#include "game/presentation/ui/ui_button.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/save/data_zoomtile.h"
#include "game/shell/shell_events.h"
#include "game/testing/own_content.h"
#include "game/testing/road.h"

namespace Game {
namespace {

using Parlex::PopupManager;
using Parlex::StaticBus;

// The same objects serve as Course and as Home, so only the name of the scene can make the results
// differ.
constexpr char kHudScene[] = R"({"objects": [
  {"name": "HUD", "rect": {}, "components": [{"type": "Canvas"}, {"type": "Game.Gameplay_UI", "_root": "./Root"}],
   "children": [{"name": "Root", "rect": {}}]},
  {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}], "children": [
    {"name": "Popups", "rect": {}, "components": [{"type": "Parlex.UIPopup.PopupRootSetter"}]}]}]})";

// One frame runs before the first check, so that the late update has had its chance to hide the
// interface at home.
struct Interface : TestGame {
  explicit Interface(const std::string& scene) : TestGame(Scenes(scene)) { Frame(); }
  // It is static because its result is needed to build the base class, before this object exists.
  static Setup Scenes(const std::string& first) {
    Setup setup = OwnContent({{"Course.scene.json", kHudScene},
                              {"Home.scene.json", kHudScene},
                              {"ask.template.json", R"({"name": "Ask", "rect": {}, "components": [
                                  {"type": "Parlex.UIPopup.Popup"}]})"}});
    setup.scene = first;
    return setup;
  }
  bool IsShown() { return Find("HUD/Root")->ActiveSelf(); }
  Ref<Parlex::Popup> Open() {
    Ref<Parlex::Popup> popup = PopupManager::Create(Template::Load("ask.template.json"));
    // Time must pass here and in Close, as a popup need not open or close within the call.
    Seconds(0.2);
    return popup;
  }
  void Close(const Ref<Parlex::Popup>& popup) {
    popup->Close();
    Seconds(0.2);
  }
};

TEST(GameplayUITest, StaysHiddenUntilTheLastPopupHasClosed) {
  Interface game("Course");
  EXPECT_TRUE(game.IsShown());
  // The unforced round comes first: the flag stays set after the forced one, and the interface
  // would not return.
  for (bool isForced : {false, true}) {
    Gameplay_UI::SetForceHide(isForced);
    Ref<Parlex::Popup> first = game.Open(), second = game.Open();
    EXPECT_FALSE(game.IsShown());
    game.Close(first);
    EXPECT_FALSE(game.IsShown());
    game.Close(second);
    EXPECT_EQ(game.IsShown(), !isForced);
  }
}

TEST(GameplayUITest, StaysHiddenAtHome) {
  Interface game("Home");
  EXPECT_FALSE(game.IsShown());
  // A closing popup normally brings the interface back, but not in the home scene.
  game.Close(game.Open());
  EXPECT_FALSE(game.IsShown());
}

TEST(GameplayUITest, CutScenesHideItAndForcingLastsUntilTheWayHome) {
  Interface game("Course");
  StaticBus<Event_CutScene_Start>::Post();
  EXPECT_FALSE(game.IsShown());
  StaticBus<Event_CutScene_Complete>::Post();
  EXPECT_TRUE(game.IsShown());
  Gameplay_UI::SetForceHide(true);
  StaticBus<Event_CutScene_Complete>::Post();
  EXPECT_FALSE(game.IsShown());
  StaticBus<Event_Home_Return>::Post();
  EXPECT_FALSE(game.IsShown());
  // Going home hides the interface and also clears the flag. Only a new request to show it can
  // prove the second part.
  StaticBus<Event_Gameplay_UI_SetActive>::Post({.isActive = true, .includePlayerGUI = false});
  EXPECT_TRUE(game.IsShown());
}

TEST(UIButtonTest, IsGreyWhenDisabled) {
  Road road;
  ASSERT_TRUE(road.GoHome());
  SceneObject& settings = *road.Find("Interface/Menu/Settings");
  Ref<UI_Button> button = settings.Add<UI_Button>();
  Ref<Image> look = settings.Get<Image>();
  int clicks = 0;
  button->OnClick.Add(nullptr, [&] { ++clicks; });

  // This call leaves the look alone, while SetInteractable also sets the material that greys the
  // picture.
  button->SetInteractableOnly(false);
  EXPECT_FALSE(look->GetMaterial());
  button->SetInteractable(false);
  EXPECT_TRUE(look->GetMaterial());
  road.Tap("Interface/Menu/Settings", 0);
  road.Frames(2);
  EXPECT_EQ(clicks, 0);
  button->SetInteractable(true);
  EXPECT_FALSE(look->GetMaterial());
  road.Tap("Interface/Menu/Settings", 0);
  road.Frames(2);
  EXPECT_EQ(clicks, 1);
}

// The first sign names no world and shows at once. The second belongs to world 2, which requires
// level 10 and starts closed.
TEST(UIActiveByWorldTest, ShowsWhatBelongsToAnOpenWorld) {
  TestGame game(OwnContent(
      {{"a.scene.json", R"({"objects": [{"name": "Signs", "children": [
          {"name": "First", "components": [{"type": "Game.UI_Active_By_World"}]},
          {"name": "Second", "components": [{"type": "Game.UI_Active_By_World", "_worldID": 2}]}]}]})"},
       {"one.json", R"({"type": "Game.ZTL_World_Asset", "_worldID": 1})"},
       {"two.json", R"({"type": "Game.ZTL_World_Asset", "_worldID": 2, "_levelRequired": 10})"},
       {"Parlex/ConfigAssets/Game.Factory_Zoomtile.json",
        R"({"type": "Game.Factory_Zoomtile", "_worlds": ["one.json", "two.json"]})"}}));
  game.Frame();
  EXPECT_TRUE(game.Find("Signs/First")->ActiveSelf());
  Ref<SceneObject> second = game.Find("Signs/Second");
  EXPECT_FALSE(second->ActiveSelf());
  Data_Zoomtile::GetWorldUnlocked(2).SetValue(true);
  // No frame runs in between, so the sign has to react to the changed value itself.
  EXPECT_TRUE(second->ActiveSelf());
}

// The type of the number picks the format: 1234.5f gets two decimals, the integer 1234 gets none.
// Negative amounts and times become zero without a minus sign.
TEST(GameUtilsTest, WritesMoneyAndTime) {
  EXPECT_EQ(GameUtils::FormatMoney(1234.5f), "1,234.50");
  EXPECT_EQ(GameUtils::FormatMoney(-0.01), "0.00");
  EXPECT_EQ(GameUtils::FormatMoney(1234), "1,234");
  EXPECT_EQ(GameUtils::FormatMoney(-5), "0");
  // Fractions are cut off, not rounded: 125.9 counts as 125 seconds, which is 2 minutes and 5
  // seconds.
  EXPECT_EQ(GameUtils::FormatTime(125.9f), "02:05");
  EXPECT_EQ(GameUtils::FormatTime(-3), "00:00");
  // Minutes run on past 59, as there is no field for hours.
  EXPECT_EQ(GameUtils::FormatTime(6000), "100:00");
}

}  // namespace
}  // namespace Game
