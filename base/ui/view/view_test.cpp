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
  void OnStart() override { Push(); }
  Task<> Push() { view = co_await ParlexViewHelper::PushAsync("hud.template.json"); }
};
REGISTER_TYPE(HudPusher, "Test.HudPusher", Component);

constexpr char kScene[] = R"({"objects": [
  {"name": "Views", "rect": {}, "components": [{"type": "Canvas"}, {"type": "ViewContainer"}]},
  {"name": "Mode", "components": [{"type": "Test.HudPusher"}]}]})";
constexpr char kView[] = R"({"name": "Hud", "rect": {}, "components": [
  {"type": "CanvasGroup"}, {"type": "View"}]})";

TEST(ViewTest, EverySceneGetsItsOwn) {
  TestGame game({.files = {{"a.scene.json", kScene}, {"b.scene.json", kScene},
                           {"hud.template.json", kView}}});
  game.Frames(3);
  Ref<View> first = game.Get<HudPusher>("Mode")->view;
  ASSERT_TRUE(first);
  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  game.Seconds(0.5);
  EXPECT_FALSE(first);
  Ref<View> second = game.Get<HudPusher>("Mode")->view;
  ASSERT_TRUE(second);
  EXPECT_EQ(ViewContainer::Instance()->GetTopView(), second);
  EXPECT_TRUE(second->CanvasGroup()->IsInteractable());
}

TEST(ViewTest, OneBelowComesBackWhenTheTopOneCloses) {
  TestGame game({.files = {{"a.scene.json", kScene}, {"hud.template.json", kView}}});
  game.Seconds(0.3);
  Ref<ViewContainer> container = ViewContainer::Instance();
  auto push = container->PushAsync("hud.template.json");
  auto refused = container->PushAsync("hud.template.json");
  EXPECT_TRUE(refused.IsDone());
  game.Frames(3);
  Ref<View> below = game.Get<HudPusher>("Mode")->view, top = container->GetTopView();
  EXPECT_NE(top, below);
  EXPECT_FALSE(below->CanvasGroup()->IsInteractable());
  top->Close();
  top->Close();
  game.Seconds(0.3);
  EXPECT_FALSE(top);
  EXPECT_TRUE(below->CanvasGroup()->IsInteractable());
  EXPECT_EQ(container->Count(), 1);
}

}  // namespace
}  // namespace Parlex
