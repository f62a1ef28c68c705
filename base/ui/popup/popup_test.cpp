/*
 * Runs popups in a test game with scripted keys and taps, and checks when they open, close and
 * leave the stack. PopupTest supplies the scene and opens popups from a template; the timing tests
 * and the one for other rules start games of their own. A Ref turns empty when its object is
 * destroyed, so a false popup is one that is gone. Opening and closing take 0.1 seconds by
 * default, and the waits are chosen to outlast them.
 */
#include "base/ui/popup/popup.h"

#include <gtest/gtest.h>

#include "base/core/components/mono_cached.h"
#include "base/ui/popup/popup_buttons.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "engine/input/input_script.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"

namespace Parlex {
namespace {

constexpr char kPopupScene[] = R"({"objects": [
  {"name": "Camera", "components": [{"type": "Camera", "isMain": true}]},
  {"name": "Events", "components": [{"type": "EventSystem"}]},
  {"name": "Canvas", "rect": {}, "components": [{"type": "Canvas"}], "children": [
    {"name": "Popups", "rect": {"anchorMin": [0, 0], "anchorMax": [1, 1], "sizeDelta": [0, 0]},
     "components": [{"type": "PopupRootSetter"}]}]}]})";
constexpr char kPopup[] = R"({"name": "Ask", "rect": {}, "components": [
  {"type": "CanvasGroup"},
  {"type": "Popup", "_animations": [{"type": "PopupAnimationFade"}, {"type": "PopupAnimationBackground"}]}]})";

class PopupTest : public testing::Test {
 protected:
  TestGame game{{.files = {{"a.scene.json", kPopupScene},
                           {"b.scene.json", kPopupScene},
                           {"ask.template.json", kPopup},
                           {"bare.template.json", R"({"name": "Bare"})"}}}};
  // Counts the closings of all popups that Open has made.
  int closed = 0;

  Ref<Popup> Open() {
    game.Frame();
    Ref<Popup> popup = PopupManager::Create(Template::Load("ask.template.json"));
    popup->OnCloseEnd.Add(nullptr, [this] { ++closed; });
    return popup;
  }
  void Escape() {
    InputScript::Tap(KeyCode::Escape);
    game.Frame();
  }
};

TEST_F(PopupTest, EscapeClosesOnlyTheTopOne) {
  // Declarators run from left to right, so b opens last and lies on top.
  Ref<Popup> a = Open(), b = Open();
  game.Seconds(0.3);
  int countInside = -1;
  b->OnCloseEnd.Add(nullptr, [&] { countInside = PopupManager::Count(); });
  Escape();
  game.Seconds(0.15);
  EXPECT_FALSE(b);
  // OnDisable takes the popup off the stack before it raises OnCloseEnd, so only a is counted.
  EXPECT_EQ(countInside, 1);
  EXPECT_TRUE(a);
  Escape();
  game.Seconds(0.15);
  EXPECT_FALSE(a);
  EXPECT_EQ(closed, 2);
}

TEST_F(PopupTest, TheBackKeyReachesOnlyWhatIsDrawnOnTop) {
  Ref<Canvas> cover = SceneObject::CreateRect("Cover")->Add<Canvas>();
  cover->SetSortingOrder(5);
  // The default answer does nothing, so the key is swallowed. The popup comes later, but the
  // cover's higher sorting order decides.
  BackKey::Take(*cover);
  Ref<Popup> popup = Open();
  game.Seconds(0.2);
  Escape();
  game.Seconds(0.2);
  EXPECT_TRUE(popup);
  BackKey::Leave(*cover);
  Escape();
  game.Seconds(0.2);
  EXPECT_FALSE(popup);
}

TEST_F(PopupTest, ADeafPopupKeepsTheBackKeyFromThePopupBelow) {
  Ref<Popup> below = Open(), deaf = Open();
  game.Seconds(0.2);
  deaf->SetEnabled(false);
  Escape();
  game.Seconds(0.2);
  EXPECT_EQ(PopupManager::Count(), 2);
  // A third popup now covers the deaf one. The first Escape closes it, and Pop then calls
  // SetEnabled(true) on the deaf one, so the second Escape closes that.
  Open();
  game.Seconds(0.2);
  for (bool isDeafOneOpen : {true, false}) {  // it hears the key as soon as it is on top again
    Escape();
    game.Seconds(0.2);
    EXPECT_EQ(static_cast<bool>(deaf), isDeafOneOpen);
    EXPECT_TRUE(below);
  }
}

TEST_F(PopupTest, ACloseDuringTheOpeningTakesEffectAtItsEnd) {
  Ref<Popup> popup = Open();
  bool wasOpen = false;
  popup->OnOpenEnd.Add(nullptr, [&] { wasOpen = true; });
  game.Frames(3);
  // The request is only remembered. OnOpened raises OnOpenEnd before it begins to close, which is
  // why wasOpen becomes true.
  popup->Close();
  game.Seconds(0.3);
  EXPECT_TRUE(wasOpen);
  EXPECT_FALSE(popup);
  EXPECT_EQ(closed, 1);
}

TEST_F(PopupTest, OnlyAnOpenPopupTakesTaps) {
  // 0.05 falls in the middle of the opening, 0.3 well after it.
  for (double secondsOpen : {0.05, 0.3}) {  // closed while it opens, and later
    Ref<Popup> popup = Open();
    Ref<SceneObject> buy = SceneObject::CreateRect("Buy", &popup->GetTransform());
    buy->Add<Image>();
    int bought = 0;
    buy->Add<Button>()->clicked.Add(nullptr, [&bought] { ++bought; });
    game.Seconds(secondsOpen);
    if (popup->IsOpen()) game.Tap(buy, 0.1);
    const int before = bought;
    // The button was tapped only if the popup was open, so the count is 1 or 0 to match.
    EXPECT_EQ(before, popup->IsOpen());
    // The group stops taking input at once in both rounds, whether the close is remembered or
    // begins. The taps that follow until the popup is gone must not count.
    popup->Close();
    while (popup) game.Tap(buy, 0.02);
    EXPECT_EQ(bought, before);
  }
}

TEST_F(PopupTest, TheBackgroundClosesThePopupAndDisappearsWithIt) {
  Ref<Popup> popup = Open();
  // Arrives before OnPopupOpened has made the backdrop react to clicks, so the popup stays.
  InputScript::Click({10, 10});  // the second half of a double click
  game.Seconds(0.2);
  EXPECT_TRUE(popup);
  EXPECT_TRUE(game.Find("Canvas/Popups/Ask Background"));
  InputScript::Click({10, 10});
  game.Seconds(0.2);
  EXPECT_FALSE(popup);
  // The backdrop is a sibling of the popup, not a child, so it doesn't vanish with it by itself;
  // OnPopupGone removes it.
  EXPECT_FALSE(game.Find("Canvas/Popups/Ask Background"));
}

TEST_F(PopupTest, ASceneChangeClosesEachPopupOnce) {
  Open();
  Open();
  auto load = Scenes::Load("b");
  game.UntilReal([&] { return load->IsDone(); });
  // Nobody called Close here: OnDisable raises OnCloseEnd, and Stage::Gone keeps it to once for
  // each popup.
  EXPECT_EQ(closed, 2);
  EXPECT_EQ(PopupManager::Count(), 0);
  EXPECT_TRUE(Open());
}

TEST_F(PopupTest, APopupBelowTheTopClosesWithoutAnEvent) {
  Ref<Popup> below = Open(), top = Open();
  game.Seconds(0.2);
  int told = 0;
  PopupManager::EventPopupClosed().Add(nullptr, [&](const Ref<Popup>&) { ++told; });
  DestroyNow(Ref<SceneObject>(&below->Owner()));
  // Pop raises its event only for the top popup, while the popup's own OnCloseEnd is raised in
  // either case.
  EXPECT_EQ(told, 0);
  EXPECT_EQ(closed, 1);
  Escape();
  game.Seconds(0.2);
  EXPECT_FALSE(top);
  EXPECT_EQ(told, 1);
}

struct Timing {
  const char* popup;
  float opening, closing;
};
// Without this gtest would print the bytes of the struct, among them a pointer that can change
// from run to run.
void PrintTo(const Timing& given, std::ostream* out) { *out << given.opening; }
class PopupTimingTest : public testing::TestWithParam<Timing> {};
TEST_P(PopupTimingTest, OpensAndClosesInItsTime) {
  const Timing& given = GetParam();
  std::string popupTemplate = std::string(R"({"name": "Ask", "rect": {}, "components": [
      {"type": "CanvasGroup"}, {"type": "Popup", )") +
                              given.popup + "}]}";
  TestGame game({.files = {{"a.scene.json", kPopupScene}, {"ask.template.json", popupTemplate}}});
  game.Frame();
  Ref<Popup> popup = PopupManager::Create(Template::Load("ask.template.json"));
  auto secondsUntil = [&](const std::function<bool()>& condition) {
    // The limit of 1000 steps, 5 seconds of game time, ends the wait for a popup that never gets
    // there; the comparison then fails.
    int steps = 0;
    while (!condition() && ++steps < 1000) game.Frame(0.005);
    return static_cast<float>(steps) * 0.005f;
  };
  // The tolerance is just over two steps of 0.005.
  EXPECT_NEAR(secondsUntil([&] { return popup->IsOpen(); }), given.opening, 0.011f);
  popup->Close();
  EXPECT_NEAR(secondsUntil([&] { return !popup; }), given.closing, 0.011f);
}
INSTANTIATE_TEST_SUITE_P(
    Popups, PopupTimingTest,
    testing::Values(Timing{R"("_openDuration": 0.1)", 0.1f, 0.1f},
                    Timing{R"("_openDuration": 0)", 0, 0},
                    Timing{R"("_openDuration": 0.2, "_closeDuration": 0.05, "_animations": [
                       {"type": "PopupAnimationScale", "_durationRange": [0.5, 1]},
                       {"type": "PopupAnimationFade"}])",
                           0.3f, 0.075f}));

TEST_F(PopupTest, AForcedImmediateCloseRemovesThePopupAtOnce) {
  Ref<Popup> popup = Open();
  // The popup is still opening. No closing is played: DestroyNow leads to OnDisable, which raises
  // OnCloseEnd before the call returns.
  popup->CloseForced(true);
  EXPECT_FALSE(popup);
  EXPECT_EQ(closed, 1);
  game.ExpectError("needs a Popup");
  EXPECT_FALSE(PopupManager::Create(Template::Load("bare.template.json")));
}

TEST_F(PopupTest, TheNoThanksButtonAppearsLaterAndActsOnce) {
  Ref<Popup> popup = Open();
  Ref<SceneObject> refusal = SceneObject::CreateRect("No", &popup->GetTransform());
  refusal->Add<Button>();
  Ref<PopupButtonNoThanks> button = refusal->Add<PopupButtonNoThanks>();
  int refused = 0;
  button->ActionOnClick.Add(nullptr, [&] { ++refused; });
  game.Seconds(0.3);
  // The button starts to grow at 0.1 + 0.5 = 0.6 seconds, so at 0.3 it is still at zero.
  EXPECT_EQ(refusal->GetTransform().LocalScale(), Vec3(0));
  game.Seconds(1);
  EXPECT_EQ(refusal->GetTransform().LocalScale(), Vec3(1));
  // Raising the event directly bypasses SetInteractable(false), so _wasClicked alone has to stop
  // the second click.
  refusal->Get<Button>()->clicked.Raise();
  refusal->Get<Button>()->clicked.Raise();
  game.Seconds(0.3);
  EXPECT_EQ(refused, 1);
  EXPECT_FALSE(popup);
}

// Another library's popups, with every rule turned round.
struct OtherRules {
  static constexpr float kDuration = 0.2f;
  static constexpr float kShortestPause = 0.05f;
  static constexpr bool kStartsAtZero = true;
  static constexpr bool kRemembersClose = false;
  static constexpr bool kKeepsSpeed = true;
};
class OtherPopup : public BasicPopup<MonoCached, OtherRules> {
 public:
  // Closing deactivates the object instead of destroying it, so the same popup can open a second
  // time.
  OtherPopup() { _deactiveOnClosed = _ignoreTimeScale = true; }

 protected:
  void JoinStack() override {}
  void LeaveStack() override {}
};
REGISTER_TYPE(OtherPopup, "Test.OtherPopup", MonoCached);

TEST(PopupRulesTest, EachLibraryHasRulesOfItsOwn) {
  TestGame game({.files = {{"a.scene.json", R"({"objects": [{"name": "Ask", "components": [
      {"type": "Test.OtherPopup", "_closeDuration": 0.4}]}]})"}}});
  Ref<OtherPopup> popup = game.Get<OtherPopup>("Ask");
  // Still opening, and with kRemembersClose false the request is dropped.
  popup->Close();
  game.Seconds(0.3);
  EXPECT_TRUE(popup->IsOpen()) << "a close during the opening is forgotten";
  popup->SetLocked(true);
  popup->Close();
  game.Seconds(0.5);
  EXPECT_TRUE(popup->IsOpen());
  // Passes the lock but still plays the closing, which takes 0.4 seconds.
  popup->CloseForced(false);
  game.Seconds(0.5);
  ASSERT_TRUE(popup);
  EXPECT_FALSE(popup->Owner().ActiveSelf());
  // Closing set the speed to 0.2 / 0.4 = 0.5, and kKeepsSpeed carries it over. The opening of 0.2
  // seconds now takes 0.4: unfinished at 0.3, done by 0.45.
  popup->Owner().SetActive(true);
  game.Seconds(0.3);
  EXPECT_FALSE(popup->IsOpen()) << "it opens as slowly as it closed";
  game.Seconds(0.15);
  EXPECT_TRUE(popup->IsOpen());
}

}  // namespace
}  // namespace Parlex
