/*
 * Checks the warning banner, the cut-scene bars, the screen tint, the world signs and the
 * blocked-attack sign by running the game and reading what the overlay shows. Most tests clone a
 * template into the home scene, call the static functions of the overlay and step the clock to
 * just before and just after a moment of change. The helper structs turn positions, alpha and text
 * into plain values to compare. The times in each test add up from the call that started the
 * overlay, so changing one step moves all later checks.
 */
#include <gtest/gtest.h>

#include "engine/core/json_fields.h"
#include "engine/scene/template.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "game/character/player/attack_blocked_ui_updater.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/ui/ui_events.h"
#include "game/presentation/ui/ui_notification_warning.h"
#include "game/presentation/ui/ui_overlay_cut_scene_focus.h"
#include "game/presentation/ui/ui_overlay_screen_color.h"
#include "game/presentation/ui/world_sign.h"
#include "game/testing/road.h"

namespace Game {
namespace {

// The game at home with one of its overlays.
struct Overlay : TestGame {
  explicit Overlay(const char* file) : TestGame({.gameContent = true, .scene = "Home"}) {
    Frame();
    root = Clone(Template::Load(file));
    Frame();
  }
  // The path starts below the clone's root, and the child has to exist and have a rect, since both
  // results are used unchecked.
  Vec2 Place(const char* bar) const {
    return root->GetTransform().Find(bar)->GetRect()->AnchoredPosition();
  }
  Ref<SceneObject> root;
};

struct Banner : Overlay {
  Banner() : Overlay("ui/warning.template.json") {}
  float Alpha() const { return root->GetInChildren<CanvasGroup>(true)->Alpha(); }
  std::string Message() const { return root->GetInChildren<Text>(true)->Content(); }
  // Hiding switches off the child named Root, not the clone itself, so the clone stays active and
  // can take the next call.
  bool IsSeen() const { return root->GetTransform().Find("Root")->Owner().ActiveSelf(); }
};

TEST(WorldSignTest, CanBeReadAgainOnceNothingCoversIt) {
  TestGame game({.gameContent = true, .scene = "Home"});
  game.Frame();
  const Transform& eye = Camera::Main()->GetTransform();
  const Ref<SceneObject> sign = Clone(Template::Load("ui/sign.template.json"));
  // At 15 m neither distance limit dims the sign: it is past the near range, which ends at 9.5 m,
  // and short of the far one, which starts at 38 m. With the camera's rotation it shows its
  // readable side, so only the cover can hide it.
  sign->GetTransform().SetPosition(eye.PointToWorld({0, 0, 15}));
  sign->GetTransform().SetRotation(eye.Rotation());
  const Ref<SceneObject> bar = SceneObject::CreateRect("Bar");
  bar->GetTransform().SetPosition({640, 360, 0});
  bar->GetRect()->SetSize({900, 300});
  bar->Add<World_Sign_Cover>();
  game.Frames(2);
  EXPECT_FALSE(sign->GetInChildren<Text>()->IsEnabled());
  // Switching the bar off takes its cover out of the list. The sign then needs 0.8 s to return
  // fully, so one second is enough.
  bar->SetActive(false);
  game.Seconds(1);
  EXPECT_TRUE(sign->GetInChildren<Text>()->IsEnabled());
}

TEST(WarningTest, BlinksForAsLongAsAskedAndSoundsAtTheEnd) {
  Banner game;
  EXPECT_FALSE(UI_Notification_Warning::IsShowing());
  UI_Notification_Warning::Show("Look out!", 2.5f);
  // The second call must be dropped while the first warning runs: further down the text is still
  // the first one, and the banner leaves after the first duration, not after nine seconds.
  UI_Notification_Warning::Show("Me too!", 9);  // the same frame
  EXPECT_TRUE(UI_Notification_Warning::IsShowing());
  // Counted after the call, so that a sound started by showing the banner would already be
  // included and the later difference is the closing sound alone.
  int sounds = Parlex::Audio::AudioManager::ActiveCount();
  game.Frame();
  EXPECT_GT(game.Place("Root/Top").x, 1000) << "it comes from beyond the edge of the canvas";
  EXPECT_LT(game.Place("Root/Bottom").x, -1000);

  int blinks = 0;
  for (int frame = 1; frame < 173; ++frame) {  // until the bars leave
    float before = game.Alpha();
    game.Frame();
    // Counts only falls through 0.6, so a blink counts once however many frames it spends below.
    // Six in 2.5 s make 2.4 a second, below the limit of three.
    if (before >= 0.6f && game.Alpha() < 0.6f) ++blinks;
  }
  EXPECT_EQ(blinks, 6) << "more than three a second can cause seizures";
  EXPECT_EQ(game.Message(), "Look out!");
  EXPECT_EQ(game.Place("Root/Top").x, 0);
  game.Seconds(0.48);
  EXPECT_TRUE(game.IsSeen());
  EXPECT_EQ(Parlex::Audio::AudioManager::ActiveCount(), sounds);
  game.Seconds(0.1);  // 3.4 s in all
  EXPECT_FALSE(game.IsSeen());
  EXPECT_FALSE(UI_Notification_Warning::IsShowing());
  EXPECT_EQ(Parlex::Audio::AudioManager::ActiveCount(), sounds + 1);
}

// The first number stands a little longer than a second because the bars need time to come in.
// From the first change, between 1.2 and 1.3 s, to the last, between 5.2 and 5.3 s, four seconds
// pass for the four steps from 5 to 1 to 0.
TEST(WarningTest, CountsTheSecondsDown) {
  Banner game;
  UI_Notification_Warning::ShowCountdown("Run! {0}", 5);
  game.Seconds(1.2);
  EXPECT_EQ(game.Message(), "Run! 5");
  game.Seconds(0.1);
  EXPECT_EQ(game.Message(), "Run! 4");
  game.Seconds(3.9);
  EXPECT_EQ(game.Message(), "Run! 1");
  game.Seconds(0.1);
  EXPECT_EQ(game.Message(), "Run! 0");
  game.Seconds(0.8);
  EXPECT_FALSE(game.IsSeen());

  // A negative count is shown as 0. The text is read before any frame has passed, so the call
  // itself has to set it, and the banner still leaves by itself after about a second.
  UI_Notification_Warning::ShowCountdown("Run! {0}", -3);
  EXPECT_EQ(game.Message(), "Run! 0");
  game.Seconds(1.05);
  EXPECT_FALSE(game.IsSeen());
}

TEST(WarningTest, GoingHomeEndsItWithoutItsSound) {
  Banner game;
  UI_Notification_Warning::Show("Look out!", 2.5f);
  game.Seconds(1);
  int sounds = Parlex::Audio::AudioManager::ActiveCount();
  // The event has to end the warning within the call, as no frame runs before the next two checks.
  Parlex::StaticBus<Event_Home_Return>::Post();
  EXPECT_FALSE(UI_Notification_Warning::IsShowing());
  EXPECT_FALSE(game.IsSeen());
  game.Seconds(4);
  // Four seconds reach well past the planned end of the warning, so a closing sound that was still
  // pending would have been heard. Other sounds may end meanwhile, hence at most and not equal.
  EXPECT_LE(Parlex::Audio::AudioManager::ActiveCount(), sounds);
  // A warning that was cut short must not block the next one.
  UI_Notification_Warning::Show("Again!", 0.1f);
  game.Seconds(0.5);
  EXPECT_EQ(game.Message(), "Again!");
  EXPECT_EQ(game.Alpha(), 1);  // too short to blink
}

TEST(WarningTest, TheCourseHasItsBanner) {
  Road game("World1");
  game.Seconds(1);
  UI_Notification_Warning::ShowCountdown(Factory_Localize::Get("BOSS_INCOMING"), 5);
  EXPECT_TRUE(UI_Notification_Warning::IsShowing());
  game.Seconds(0.5);
  game.Keep("course_warning");
}

struct Letterbox : Overlay {
  Letterbox() : Overlay("ui/cut_scene.template.json") {
    // The handler writes to this object through its captured pointer, so a Letterbox must stay
    // where it was built. Each event adds a word and a space, which lets a test compare number and
    // order of the events in one string.
    Parlex::StaticBus<Event_Gameplay_UI_SetActive>::Subscribe(
        root.Get(), [this](const Event_Gameplay_UI_SetActive* event) {
          EXPECT_FALSE(event->includePlayerGUI);
          heard += event->isActive ? "shown " : "hidden ";
        });
  }
  // The top bar rests at y = 0 outside the picture and moves down to -130, so -65 gives 0.5 and
  // -130 gives 1. The bottom bar mirrors it with positive values.
  float Share() const { return -Place("Top").y / 130; }  // of the way in
  std::string heard;
};

TEST(CutSceneTest, BarsComeStayAndLeaveWhileTheInterfaceIsAway) {
  Letterbox game;
  // The bars move in for 0.4 s, hold for 0.6 s and move out for 0.2 s, 1.2 s in all. The checks
  // fall at 0.35, 0.4, 1, 1.05, 1.15 and 1.22 s, on both sides of each change. The interface may
  // return only after the bars are gone, so at 1.15 s it is still away.
  UI_Overlay_CutSceneFocus::Show(0.4f, 0.6f, 0.2f, Ease::OutSine);
  EXPECT_EQ(game.heard, "hidden ");
  game.Seconds(0.35);
  EXPECT_LT(game.Share(), 1);
  game.Seconds(0.05);
  EXPECT_EQ(game.Share(), 1);
  EXPECT_EQ(game.Place("Bottom").y, 130);
  game.Seconds(0.6);
  EXPECT_EQ(game.Share(), 1);
  game.Seconds(0.05);
  EXPECT_LT(game.Share(), 1);
  game.Seconds(0.1);
  EXPECT_EQ(game.heard, "hidden ");
  game.Seconds(0.07);
  EXPECT_EQ(game.Share(), 0);
  EXPECT_EQ(game.heard, "hidden shown ");
}

TEST(CutSceneTest, ANewCallGoesOnFromThePresentPlace) {
  Letterbox game;
  UI_Overlay_CutSceneFocus::ShowPreset(UI_Overlay_CutSceneFocus::Preset::Short);
  game.Seconds(0.7);  // 0.125 s to move in, 0.5 s to hold, and half of the way out
  float share = game.Share();
  EXPECT_GT(share, 0);
  EXPECT_LT(share, 1);
  // With false as the last argument the bars stay until they are told to leave, which the five
  // seconds below prove.
  UI_Overlay_CutSceneFocus::Show({}, 0, {}, Ease::Linear, false);
  game.Frame();
  // A restart from outside the picture would put the share below the old one after a single frame.
  EXPECT_GT(game.Share(), share);
  game.Seconds(5);
  EXPECT_EQ(game.Share(), 1);
  // The second call came before the first had finished, so the interface is hidden twice and shown
  // once, at the very end.
  EXPECT_EQ(game.heard, "hidden hidden ");
  UI_Overlay_CutSceneFocus::HideImmediate();
  EXPECT_EQ(game.Share(), 0);
  EXPECT_EQ(game.heard, "hidden hidden shown ");
}

struct TintCase {
  float intensity, alpha;
};
// GoogleTest finds this overload by its argument's type and prints the intensity in its messages
// instead of the raw bytes of the struct.
void PrintTo(const TintCase& given, std::ostream* out) { *out << given.intensity; }
class TintTest : public testing::TestWithParam<TintCase> {};
TEST_P(TintTest, EasesTowardsItsStrength) {
  UI_Overlay_ScreenColor::SetTintStatic(Color::Red, 1);  // there is no overlay yet
  Overlay game("ui/tint.template.json");
  auto color = [&] { return game.root->GetInChildren<Image>()->GetColor(); };
  // The colour's own alpha of 0.1 must have no effect: the expected alpha comes from the intensity
  // alone.
  UI_Overlay_ScreenColor::SetTintStatic(Color::Red.WithAlpha(0.1f), GetParam().intensity);
  game.Seconds(0.1);
  // After 0.1 s the alpha has gone about 55% of the way from zero, so the call made before the
  // overlay existed must not have left it tinted.
  EXPECT_NEAR(color().a, GetParam().alpha * 0.5507f, 1e-3f);
  game.Seconds(3);
  EXPECT_NEAR(color().r, 1, 1e-3f);
  EXPECT_NEAR(color().a, GetParam().alpha, 1e-3f);
  UI_Overlay_ScreenColor::ClearStatic();
  game.Seconds(3);
  EXPECT_NEAR(color().a, 0, 1e-3f);
}
// The intensity is limited to 0 to 1 and then scaled by 0.8: 0.5 gives 0.4, 2 counts as 1 and
// gives 0.8, and -1 counts as 0.
INSTANTIATE_TEST_SUITE_P(Strengths, TintTest,
                         testing::Values(TintCase{0.5f, 0.4f}, TintCase{2, 0.8f}, TintCase{-1, 0}));

TEST(AttackBlockedTest, ShowsFromTheSecondJumpOn) {
  Road game("World1");
  game.Seconds(1);
  Ref<CharacterKC> runner = game.Runner()->GetInChildren<CharacterKC>();
  runner->SetMaxJumpCount(2);
  Ref<SceneObject> sign = SceneObject::CreateRect("Sign");
  // Stands in for the lookup of scene objects by name: "runner" gives the character, any other
  // name the sign's rect. The cast gives both branches of the choice a common pointer type.
  JsonFields::Sources sources{.findObject = [&](const std::string& name, const FieldType&) {
    return name == "runner" ? static_cast<Object*>(runner.Get()) : sign->GetRect();
  }};
  SceneObject::Create("Updater")->Add<AttackBlockedUIUpdater>([&](AttackBlockedUIUpdater& made) {
    // The fields are filled by their serialized names while the component is being added. The
    // result has to be empty, so a renamed field fails here and not later as a sign that never
    // shows.
    EXPECT_TRUE(JsonFields::ReadText(R"({"_characterKC": "runner", "_blockedImage": "sign"})",
                                     JsonFields::Describing(made), JsonFields::Unknown::Report,
                                     sources)
                    .empty());
  });
  game.Frame();
  EXPECT_FALSE(sign->ActiveSelf());
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.2);
  EXPECT_FALSE(sign->ActiveSelf());
  // The second tap comes while the first jump is still under way, so it uses up the second of the
  // two allowed jumps.
  InputScript::Tap(KeyCode::Space);
  game.Seconds(0.1);
  EXPECT_TRUE(sign->ActiveSelf());
  game.Seconds(3);
  EXPECT_FALSE(sign->ActiveSelf());
}

}  // namespace
}  // namespace Game
