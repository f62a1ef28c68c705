/*
 * Runs small games from scene files held in memory and checks how views open, close and stack.
 * Pushes are asynchronous, so each test lets frames or seconds pass before it looks at the result.
 * With the default 0.1 s for opening and closing, a wait of 0.3 s is enough for a transition to
 * end, while shorter waits look into the middle of one. Interactable canvas groups and taps that
 * get through show which view is in charge.
 */
#include <gtest/gtest.h>

#include "base/ui/view/view_container.h"
#include "engine/core/type_registry.h"
#include "engine/testing/test_game.h"

namespace Parlex {
namespace {

// Pushes a view when its scene starts, as every mode does with its HUD.
class HudPusher : public Component {
 public:
  Ref<View> view;
  // The task is not kept. It goes on by itself, and the view stays none until the push is done.
  void OnStart() override { Push(); }
  Task<> Push() { view = co_await ParlexViewHelper::PushAsync("hud.template.json"); }
};
REGISTER_TYPE(HudPusher, "Test.HudPusher", Component);

// Pushes it even earlier.
class EarlyPusher : public HudPusher {
 public:
  // This comes while the scene's objects are still being made. The push waits for the next frame
  // before it adds its view, so the change of scene does not sweep that view away with the old
  // ones.
  void OnCreate() override { Push(); }
  // Keeps the inherited OnStart from pushing a second time.
  void OnStart() override {}
};
REGISTER_TYPE(EarlyPusher, "Test.EarlyPusher", HudPusher);

// Both scenes bring a container, although the first one persists across scenes.
constexpr char kViewScene[] = R"({"objects": [
  {"name": "Views", "rect": {}, "components": [{"type": "Canvas"}, {"type": "ViewContainer"}]},
  {"name": "Mode", "components": [{"type": "Test.HudPusher"}]}]})";
constexpr char kView[] = R"({"name": "Hud", "rect": {}, "components": [
  {"type": "CanvasGroup"}, {"type": "View"}]})";

// The change of scene closes the old HUD, and the new scene's own push has to succeed in the same
// container.
TEST(ViewTest, EachSceneGetsAViewOfItsOwn) {
  TestGame game({.files = {{"a.scene.json", kViewScene},
                           {"b.scene.json", kViewScene},
                           {"hud.template.json", kView}}});
  game.Frames(3);
  Ref<View> first = game.Get<HudPusher>("Mode")->view;
  ASSERT_TRUE(first);
  // The container must switch itself on again when the active scene changes, or the second view
  // would not be active in the hierarchy.
  ViewContainer::Instance()->Owner().SetActive(false);  // as in a cut scene
  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  // Long enough for the old view to close and the new one to open, 0.1 s each.
  game.Seconds(0.5);
  EXPECT_FALSE(first);
  Ref<View> second = game.Get<HudPusher>("Mode")->view;
  ASSERT_TRUE(second);
  EXPECT_EQ(ViewContainer::Instance()->GetTopView(), second);
  EXPECT_TRUE(second->CanvasGroup()->IsInteractable());
  EXPECT_TRUE(second->Owner().ActiveInHierarchy());
}

TEST(ViewTest, AViewThatIsPushedInOnCreateOpens) {
  std::string scene = kViewScene;
  // 9 is the length of "HudPusher", so the type becomes "Test.EarlyPusher".
  scene.replace(scene.find("HudPusher"), 9, "EarlyPusher");
  TestGame game(
      {.files = {{"a.scene.json", scene}, {"b.scene.json", scene}, {"hud.template.json", kView}}});
  // Checks scene a as the first scene of the game, then b as one that was loaded later. The last
  // load only ends the loop.
  for (const char* next : {"b", "a"}) {
    SCOPED_TRACE(Scenes::Active()->Name());
    game.Seconds(0.3);
    Ref<View> view = game.Get<EarlyPusher>("Mode")->view;
    ASSERT_TRUE(view);
    EXPECT_TRUE(view->CanvasGroup()->IsInteractable());
    EXPECT_EQ(ViewContainer::Instance()->Count(), 1);
    auto load = Scenes::Load(next);
    game.UntilReal([&] { return load->IsDone(); });
  }
}

// Also covers the rule that only one push runs at a time.
TEST(ViewTest, TheViewBelowComesBackWhenTheTopOneCloses) {
  TestGame game({.files = {{"a.scene.json", kViewScene}, {"hud.template.json", kView}}});
  game.Seconds(0.3);
  Ref<ViewContainer> container = ViewContainer::Instance();
  CancelToken token;
  // Cancelling ends this push while it waits, and its Transit clears the mark of a running push.
  // The second push therefore starts, and the third finds the mark set and is done at once with no
  // view.
  container->PushAsync("hud.template.json", token);
  token.Cancel();  // the next one may begin at once
  auto push = container->PushAsync("hud.template.json");
  auto refused = container->PushAsync("hud.template.json");
  EXPECT_TRUE(refused.IsDone());
  game.Frames(3);
  Ref<View> below = game.Get<HudPusher>("Mode")->view, top = container->GetTopView();
  EXPECT_NE(top, below);
  EXPECT_FALSE(below->CanvasGroup()->IsInteractable());
  top->Close();
  // The second call is ignored because the view is closing already. Without that, the close would
  // start over.
  top->Close();
  game.Seconds(0.3);
  EXPECT_FALSE(top);
  EXPECT_TRUE(below->CanvasGroup()->IsInteractable());
  EXPECT_EQ(container->Count(), 1);
}

// Closing first completes the sequence and then plays it backwards, so it takes its full 0.1 s
// however short the opening was.
TEST(ViewTest, ACloseDuringTheOpeningStartsFromTheOpenPose) {
  TestGame game({.files = {{"a.scene.json", kViewScene}, {"hud.template.json", kView}}});
  // Enough frames for the push to be through, but too few for the opening to end.
  game.Frames(4);
  Ref<View> view = game.Get<HudPusher>("Mode")->view;
  bool wasOpen = false;
  view->onOpenEnd.Add(nullptr, [&] { wasOpen = true; });
  view->Close();
  // 0.08 s is still within the close; 0.05 s more make 0.13 s, which is past it.
  game.Seconds(0.08);
  EXPECT_TRUE(view);
  game.Seconds(0.05);
  EXPECT_FALSE(view);
  // The close cancels the token that the opening waits on, so the opening never gets to its end
  // event.
  EXPECT_FALSE(wasOpen);
  EXPECT_EQ(ViewContainer::Instance()->Count(), 0);
}

// Destroying a view skips the close events, so the handler on its Ending() has to take it off the
// stack and reveal the one below.
TEST(ViewTest, TheViewBelowADestroyedOneComesBack) {
  TestGame game({.files = {{"a.scene.json", kViewScene}, {"hud.template.json", kView}}});
  game.Frames(3);
  Ref<ViewContainer> container = ViewContainer::Instance();
  Ref<View> below = container->GetTopView();
  container->PushAsync("hud.template.json");
  game.Frames(3);
  game.Seconds(0.2);
  EXPECT_FALSE(below->CanvasGroup()->IsInteractable()) << "its opening ended below another view";
  DestroyNow(Ref<SceneObject>(&container->GetTopView()->Owner()));
  // No frame has run since, so the view below must come back within the destroying call itself.
  EXPECT_TRUE(below->CanvasGroup()->IsInteractable());
  EXPECT_EQ(container->Count(), 1);
}

// A push is begun just before the scene changes. Whether it is still waiting or already has its
// view by then, nothing of it may remain.
TEST(ViewTest, LeavingASceneDuringALoadLeavesNothing) {
  constexpr char kEmpty[] = R"({"objects": [{"name": "Quiet"}]})";
  TestGame game(
      {.files = {
           {"a.scene.json", kViewScene}, {"b.scene.json", kEmpty}, {"hud.template.json", kView}}});
  for (int i = 0; i < 100; ++i) {
    auto load = Scenes::Load("b");
    game.UntilReal([&] { return load->IsDone(); });
    ViewContainer::Instance()->PushAsync("hud.template.json");
    // Even rounds end in the empty scene b with 0 views, odd ones in a with 1.
    load = Scenes::Load(i % 2 == 0 ? "b" : "a");
    game.UntilReal([&] { return load->IsDone(); });
    int expected = i % 2;  // the HUD of the new scene
    game.Seconds(0.3);
    ASSERT_EQ(ViewContainer::Instance()->Count(), expected) << i;
    // Views are cloned as children of the container, so this also finds one that has left the
    // stack but still exists.
    ASSERT_EQ(ViewContainer::Instance()->GetTransform().ChildCount(), expected) << i;
  }
  // The last round, i = 99, ended in scene a, so the HUD's entry on the stack holds the file. The
  // reference here does not keep it alive.
  Ref<SceneObject> file = Template::Borrow("hud.template.json")->Root();
  for (int i = 0; i < 2; ++i) {  // the first one closes the HUD
    auto load = Scenes::Load("b");
    game.UntilReal([&] { return load->IsDone(); });
  }
  EXPECT_FALSE(file) << "nobody needs the view's file any more";
}

// "Show" opens a view that stays in its scene; "Shop" is a button behind it.
constexpr char kStayingView[] = R"({"objects": [
  {"name": "Camera", "components": [{"type": "Camera", "isMain": true}]},
  {"name": "Events", "components": [{"type": "EventSystem"}]},
  {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}], "children": [
    {"name": "Shop", "rect": {"anchoredPosition": [-300, 0]}, "components": [
      {"type": "Image"}, {"type": "Button"}]},
    {"name": "Notice", "active": false, "rect": {"sizeDelta": [9, 9]}, "components": [
      {"type": "CanvasGroup"},
      {"type": "Parlex.UIView.View", "_destroyOnClose": false, "_hideOnBlock": true,
       "_setInactiveOnCloseIfNotDestroy": true, "_extras": [{"type": "ViewExtraBackground"}]}]},
    {"name": "Show", "rect": {"anchoredPosition": [300, 0]}, "components": [
      {"type": "Image"}, {"type": "Button", "clicked": [
        {"target": "../Notice:Parlex.UIView.View", "operation": "Open"}]}]}]}]})";

// The view is opened by a button instead of a container, and is switched off instead of destroyed.
// Taps on "Shop" tell whether its backdrop is in the way.
TEST(ViewTest, AViewThatStaysTakesTapsOnlyWhileItIsShown) {
  TestGame game({.files = {{"a.scene.json", kStayingView}}});
  game.Frame();
  int visits = 0;
  game.Get<Button>("Canvas/Shop")->clicked.Add(nullptr, [&] { ++visits; });
  // Taps the shop and reports whether this very tap arrived. While the view is shown, the tap also
  // closes it.
  auto isShopReached = [&] {
    int before = visits;
    game.Tap("Canvas/Shop");
    return visits > before;
  };
  Ref<View> view = game.Get<View>("Canvas/Notice");
  // The second round opens the same view again, since closing has not destroyed it.
  for (int i = 0; i < 2; ++i) {
    EXPECT_TRUE(isShopReached());
    game.Tap("Canvas/Show");
    EXPECT_FALSE(isShopReached()) << "the tap beside the view closes it";
    EXPECT_TRUE(isShopReached());
  }
  view->Open();
  game.Frame();
  view->Close();
  view->Close();
  game.Seconds(0.3);
  EXPECT_TRUE(isShopReached()) << "closed while it opened";

  view->Open();
  game.Seconds(0.3);
  // With _hideOnBlock the view plays its close as a hide and ends inactive, and Reveal opens it as
  // a show.
  view->Block();
  game.Seconds(0.3);
  EXPECT_TRUE(isShopReached()) << "hidden";
  view->Reveal();
  game.Seconds(0.3);
  EXPECT_FALSE(isShopReached()) << "shown again";
  EXPECT_TRUE(isShopReached());

  // Opening from the end event clears the closing flag. The close that raised the event sees this
  // and stops before it would switch the view off.
  view->onCloseEnd.Add(nullptr, [&] { view->Open(); });
  view->Open();
  view->Close();
  game.Seconds(0.3);
  EXPECT_TRUE(view->Owner().ActiveSelf()) << "opened again as soon as it had closed";
}

}  // namespace
}  // namespace Parlex
