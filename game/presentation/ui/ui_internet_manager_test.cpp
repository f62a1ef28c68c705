/*
 * Tests the connection checks against a local HTTP server with the addresses /first and /second.
 * Online is server and game in one, with a small scene whose manager asks that server. Seconds
 * moves the game's clock, while requests are answered in real time, so the tests wait with
 * HasAsked, UntilReal or WaitABit before they move the clock on or look at the result. The last
 * test plays the game's own content instead.
 */
#include "game/presentation/ui/ui_internet_manager.h"

#include <gtest/gtest.h>

#include "base/ui/popup/back_key.h"
#include "engine/core/clock.h"
#include "engine/input/input_script.h"
#include "engine/testing/local_http_server.h"
#include "game/testing/own_content.h"

namespace Game {
namespace {

using Reply = LocalHttpServer::Reply;

// Keeps the test with two silent addresses at about 2 real seconds; the manager's own 5 for each
// address would make it 10.
constexpr double kTimeout = 1;  // of each address

std::string Scene(const LocalHttpServer& server) {
  return R"({"objects": [{"name": "Internet", "components": [
    {"type": "Game.UI_Internet_Manager", "_root": "./Root", "_btnTryAgain": "./Root/Again",
     "_stateWarning": "./Root/Warning", "_stateReconnecting": "./Root/Reconnecting",
     "_checkUrlPrimary": ")" +
         server.Address("/first") + R"(", "_checkUrlFallback": ")" + server.Address("/second") +
         R"(", "_checkTimeout": )" + std::to_string(kTimeout) +
         R"(}], "children": [{"name": "Root", "children": [{"name": "Warning"},
      {"name": "Reconnecting"}, {"name": "Again", "components": [{"type": "Button"}]}]}]}]})";
}

// The server has to be the first base: bases are built in the order in which they are listed, and
// Scene already asks the server for its addresses while TestGame is being built.
struct Online : LocalHttpServer, TestGame {
  Online()
      : TestGame(OwnContent({{"a.scene.json", Scene(*this)},
                             {"b.scene.json", R"({"objects": []})"},
                             {"Parlex/ConfigAssets/Game.Factory_Config.json",
                              R"({"type": "Game.Factory_Config"})"}})) {
    Frame();
  }
  bool IsOn(const char* part) const { return Find(part)->ActiveInHierarchy(); }
  bool IsCovered() const { return IsOn("Internet/Root"); }
  // Targets grows over the whole test, so the number is a total and not the requests since the
  // last call.
  bool HasAsked(size_t requests) {
    return UntilReal([&] { return Targets().size() >= requests; });
  }
  // Leaves time for an answer, though none is expected.
  void WaitABit() {
    Stopwatch watch;
    UntilReal([&] { return watch.Seconds() > 0.2; });
  }
};

TEST(InternetTest, LooksEveryFifteenSecondsAtOneAddressAndThenTheOther) {
  Online game;
  game.Answer("/first", {.status = 500});
  game.Answer("/second", {});
  // 14.9 seconds stay just below the interval of 15, and the 0.2 further down step over it.
  game.Seconds(14.9);
  game.WaitABit();
  EXPECT_TRUE(game.Targets().empty());
  game.Seconds(0.2);
  ASSERT_TRUE(game.HasAsked(2));
  game.WaitABit();
  EXPECT_EQ(game.Targets(), (std::vector<std::string>{"/first", "/second"}));
  EXPECT_FALSE(game.IsCovered());

  // The first address still answers 500, so now both fail. A server that answers with an error
  // counts as no connection.
  game.Answer("/second", {.status = 404});
  game.Seconds(15.1);
  EXPECT_TRUE(game.UntilReal([&] { return game.IsCovered(); }));
}

TEST(InternetTest, TwoSilentAddressesCoverTheGameUntilTryAgainSucceeds) {
  Online game;
  game.Answer("/first", {.never = true});
  game.Answer("/second", {.never = true});
  int closed = 0;
  Ref<Component> popup = SceneObject::Create("Popup")->Add<Component>();
  // The popup takes the back key before the manager does, so the key should reach it only when the
  // manager has left again.
  Parlex::BackKey::Take(*popup, [&closed] { ++closed; });
  Stopwatch watch;
  UI_Internet_Manager::RequestCheck();
  UI_Internet_Manager::RequestCheck();  // one at a time
  ASSERT_TRUE(game.UntilReal([&] { return game.IsCovered(); }));
  // The addresses are asked one after the other, so two time-outs of 1 second add up to about 2.
  EXPECT_GT(watch.Seconds(), 1.9 * kTimeout) << "a time-out may end a moment early";
  EXPECT_EQ(game.Targets().size(), 2u);
  EXPECT_TRUE(game.IsOn("Internet/Root/Warning"));

  game.Answer("/first", {});
  game.Frame();
  const double covered = Clock::Time();
  Clock::SetTimeScale(1);  // as when an ad has come and gone
  // 20 seconds contain one turn of the 15 second timer. The first address would answer by now, so
  // the unchanged count of 2 requests shows that the turn was skipped, and the still clock shows
  // that Tick put the time scale back to 0.
  game.Seconds(20);
  game.WaitABit();
  EXPECT_TRUE(game.IsCovered()) << "only the button uncovers the game";
  EXPECT_NEAR(Clock::Time(), covered, 0.1) << "the game stands still";
  EXPECT_EQ(game.Targets().size(), 2u);

  Ref<Button> again = game.Get<Button>("Internet/Root/Again");
  for (const char* address : {"/first", "/second"}) game.Answer(address, {.status = 500});
  again->clicked.Raise();
  // Both addresses are asked again, which makes 2 + 2 = 4 requests.
  ASSERT_TRUE(game.HasAsked(4));
  game.WaitABit();
  game.Seconds(5.1);
  EXPECT_TRUE(game.IsOn("Internet/Root/Warning")) << "it can be tried again and again";
  EXPECT_TRUE(again->IsInteractable());

  InputScript::Tap(KeyCode::Escape);
  game.Frame();
  EXPECT_EQ(closed, 0) << "the popup is covered";
  game.Answer("/first", {});
  again->clicked.Raise();
  EXPECT_TRUE(game.IsOn("Internet/Root/Reconnecting"));
  EXPECT_FALSE(game.IsOn("Internet/Root/Warning"));
  EXPECT_FALSE(again->IsInteractable());
  // The first address answers this time, so the second is not asked and the total rises by one
  // only.
  ASSERT_TRUE(game.HasAsked(5));
  game.WaitABit();
  // The answer is there already, but the view stays for its 5 seconds: 4.9 are too few, 4.9 + 0.2
  // are enough.
  game.Seconds(4.9);
  EXPECT_TRUE(game.IsCovered());
  game.Seconds(0.2);
  EXPECT_FALSE(game.IsCovered());
  EXPECT_TRUE(again->IsInteractable());
  game.Seconds(1);
  // The clock stood still since covered was read, so the one second played since then is nearly
  // all that may be added.
  EXPECT_GT(Clock::Time(), covered + 0.9) << "the game goes on";
  InputScript::Tap(KeyCode::Escape);
  game.Frame();
  EXPECT_EQ(closed, 1);
}

TEST(InternetTest, AnInterruptedCheckDoesNotCoverTheGame) {
  Online game;
  game.Answer("/first", {.never = true});
  UI_Internet_Manager::RequestCheck();
  ASSERT_TRUE(game.HasAsked(1));
  Ref<SceneObject> manager = game.Find("Internet");
  // Switching the object off cancels the check while its request is still unanswered.
  manager->SetActive(false);
  manager->SetActive(true);
  game.WaitABit();
  EXPECT_FALSE(game.IsCovered());

  // This sends a request only if the cancelled check has cleared _isChecking.
  UI_Internet_Manager::RequestCheck();
  ASSERT_TRUE(game.HasAsked(2));
  EXPECT_EQ(game.Targets().back(), "/first") << "the next check begins, the old one is over";
  Scenes::Load("b.scene.json");
  EXPECT_TRUE(game.UntilReal([] { return !Scenes::IsLoading(); }));
  game.Frames(3);
  UI_Internet_Manager::RequestCheck();  // there is no manager any more
}

TEST(InternetTest, WithoutAConnectionTheGameIsCoveredAndNoRequestIsSent) {
  Online game;
  DeviceInfo::Change().isNetworkReachable = false;
  EXPECT_TRUE(UI_Internet_Manager::IsCheckEnabled()) << "there are no settings";
  UI_Internet_Manager::RequestCheck();
  // No frame and no wait come before this, because the check ends without waiting.
  EXPECT_TRUE(game.IsCovered());
  EXPECT_TRUE(game.Targets().empty());
}

TEST(InternetTest, TheGameIsShippedToBePlayedOffline) {
  DeviceFacts offline;
  offline.isNetworkReachable = false;
  TestGame game({.gameContent = true, .scene = "Home", .device = offline});
  game.Frame();
  ASSERT_TRUE(game.Find("Internet/Root"));
  EXPECT_FALSE(UI_Internet_Manager::IsCheckEnabled());
  UI_Internet_Manager::RequestCheck();
  // Goes past the 15 second timer, so both the request and the timer have had their chance to
  // cover the game.
  game.Seconds(16);
  EXPECT_FALSE(game.Find("Internet/Root")->ActiveSelf());
}

}  // namespace
}  // namespace Game
