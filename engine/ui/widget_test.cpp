/*
 * Plays small scenes through whole frames and checks what widgets of the interface do with them.
 * The tests build objects on a Stage or load a scene from text, send input through InputScript,
 * let frames pass and read back positions, contents or counts. Reel and List are the shared
 * set-ups for SnapList and ScrollView. Where a result is read without a frame in between, as after
 * GoToNow or LayOutAll, that immediacy is part of the check.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/core/utf8.h"
#include "engine/input/input_script.h"
#include "engine/render/sprite.h"
#include "engine/render/window.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/stage.h"
#include "engine/text/text_layout.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/debug_panel.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/screen_transition.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/snap_list.h"

namespace {

TEST(Canvas, WorldPositionsArePixelsWhateverItsScale) {
  for (IVec2 screen : {IVec2(1280, 720), IVec2(2400, 1080), IVec2(1024, 768)}) {
    Stage stage({.width = screen.x, .height = screen.y}, {1280, 720});
    // It fits whole, however wide or high the screen is.
    float scale = std::min(screen.x / 1280.0f, screen.y / 720.0f);
    // The smaller ratio wins: 2400 by 1080 gives min(1.875, 1.5) = 1.5 and 1024 by 768 gives
    // min(0.8, 1.07) = 0.8.
    EXPECT_NEAR(stage.canvas->ScaleFactor(), scale, 1e-5f);
    Ref<SceneObject> bar = stage.MakeRect("Gems", {1000, 300, 40, 40});
    bar->GetRect()->SetPivot({0.5f, 0.5f});
    // An icon elsewhere in the tree flies to the bar's world position.
    Ref<SceneObject> panel = stage.MakeRect("Panel", {200, 50, 400, 300});
    Ref<SceneObject> icon = stage.MakeRect("Icon", {10, 10, 40, 40}, &panel->GetTransform());
    icon->GetRect()->SetPivot({0.5f, 0.5f});
    icon->GetTransform().SetPosition(bar->GetTransform().Position());
    stage.game.Frame();
    Vec3 place = icon->GetTransform().Position();
    // The pivot went to the middle after the bar was placed and its position stayed, so 1000 is
    // expected and not 1020. At scale 1.5 that is 1500 and 450 pixels.
    EXPECT_NEAR(place.x, 1000 * scale, 1);
    EXPECT_NEAR(place.y, 300 * scale, 1);
    auto local = ScreenToLocalPoint(*icon->GetRect(), Vec2(place));
    EXPECT_NEAR(local->x, 0, 1e-2f);
    // Half the window means half the scale: 2400 by 1080 becomes 1200 by 540 with 0.75, and 1000
    // units land at 750, which is 500 * 1.5.
    Window::SetSize(screen.x / 2, screen.y / 2);
    stage.game.Frames(2);
    EXPECT_NEAR(bar->GetTransform().Position().x, 500 * scale, 1) << "it follows the window";
  }
}

TEST(Canvas, ListsItsKindInTreeOrder) {
  Stage stage;
  Ref<SceneObject> second = SceneObject::CreateRect("Second");
  Ref<Canvas> last = second->Add<Canvas>();
  Ref<Canvas> inner = stage.MakeRect("Inner", {0, 0, 10, 10})->Add<Canvas>();
  std::vector<Ref<Canvas>> all = Canvas::All();
  ASSERT_EQ(all.size(), 3u);
  // Inner was made after Second but hangs below the stage's canvas, so the tree puts it first of
  // the two.
  EXPECT_EQ(all[0], stage.canvas);
  EXPECT_EQ(all[1], inner);
  EXPECT_EQ(all[2], last);
  EXPECT_EQ(inner->Root(), stage.canvas);
}

TEST(Layout, ArrangesOnceAndGrowsWithItsContent) {
  Stage stage;
  Ref<SceneObject> column = stage.MakeRect("Column", {0, 0, 200, 10});
  Ref<LayoutGroup> group = column->Add<LayoutGroup>([](LayoutGroup& made) {
    made.SetSpacing({0, 5});
    made.SetPadding({10, 10, 7, 3});
    made.SetFitsContent(false, true);
    made.SetStretchesChildren(true, false);
  });
  std::vector<Ref<Image>> rows;
  for (int i = 0; i < 4; ++i)
    rows.push_back(stage.MakeImage("Row", {0, 0, 50, 20}, &column->GetTransform()));
  stage.game.Frame();
  // The height fits padding, rows and gaps: 7 + 80 + 15 + 3 = 105. The rows are stretched to the
  // 180 that the side paddings leave.
  EXPECT_EQ(column->GetRect()->Size(), Vec2(200, 7 + 4 * 20 + 3 * 5 + 3));
  EXPECT_EQ(rows[1]->GetRect()->Size(), Vec2(180, 20));
  // Positions give a row's lower edge below the column's top: 7 of padding, 25 for the first row
  // with its gap and 20 for the row itself make -52.
  EXPECT_EQ(rows[1]->GetRect()->AnchoredPosition(), Vec2(10, -7 - 25 - 20));

  rows[0]->Owner().SetActive(false);
  Canvas::LayOutAll();
  // An inactive row takes neither room nor a gap, so 7 + 60 + 10 + 3 = 80 remain and the second
  // row moves up to -27.
  EXPECT_EQ(column->GetRect()->Size().y, 7 + 3 * 20 + 2 * 5 + 3);
  EXPECT_EQ(rows[1]->GetRect()->AnchoredPosition(), Vec2(10, -7 - 20));
  stage.MakeImage("New row", {0, 0, 50, 20}, &column->GetTransform());
  stage.game.Frame();
  EXPECT_EQ(column->GetRect()->Size().y, 7 + 4 * 20 + 3 * 5 + 3);

  // Switched off it leaves everything where it is.
  group->SetEnabled(false);
  rows[0]->Owner().SetActive(true);
  stage.game.Frame();
  // With the first row active again an arrangement would put this one back at -52; staying at -27
  // shows that the disabled group did nothing.
  EXPECT_EQ(rows[1]->GetRect()->AnchoredPosition(), Vec2(10, -7 - 20));
}

TEST(Layout, AFrameWithoutAChangeMovesNothing) {
  Stage stage;
  Ref<SceneObject> grid = stage.MakeRect("Grid", {0, 0, 320, 300});
  grid->Add<LayoutGroup>([](LayoutGroup& made) {
    made.SetDirection(LayoutDirection::Grid);
    made.SetSpacing({10, 10});
  });
  std::vector<Ref<Image>> cells;
  for (int i = 0; i < 5; ++i)
    cells.push_back(stage.MakeImage("Cell", {0, 0, 1, 1}, &grid->GetTransform()));
  stage.game.Frame();
  // The group makes the cells 100 by 100. Three of them and two gaps fill the 320 exactly, so the
  // fourth starts the second row, with its lower edge at -210.
  EXPECT_EQ(cells[3]->GetRect()->AnchoredPosition(), Vec2(0, -110 - 100));
  cells[3]->GetRect()->SetAnchoredPosition({5, 5});  // an animation may move it now
  stage.game.Frames(2);
  EXPECT_EQ(cells[3]->GetRect()->AnchoredPosition(), Vec2(5, 5));
}

TEST(Layout, CoversTheParentWhateverItsShape) {
  Stage stage;
  Ref<SceneObject> parent = stage.MakeRect("Parent", {0, 0, 400, 100});
  Ref<SceneObject> child = stage.MakeRect("Child", {0, 0, 1, 1}, &parent->GetTransform());
  child->Add<AspectFitter>([](AspectFitter& made) { made.SetRatio(2); });
  // Ratio 2 means twice as wide as high. In 400 by 100 the full width gives a height of 200, which
  // covers; in 100 by 300 it would give just 50, so the height decides and the width becomes 600.
  EXPECT_EQ(child->GetRect()->Size(), Vec2(400, 200));
  parent->GetRect()->SetSize({100, 300});
  EXPECT_EQ(child->GetRect()->Size(), Vec2(600, 300));
}

// A window 300 high over panels of 100 that stand 110 apart, so ten panels make a round of 1100.
// The SnapList sits on the same object as the scroll view it moves.
struct Reel {
  explicit Reel(Stage& stage, int count) {
    Ref<SceneObject> window = stage.MakeRect("Reel", {100, 100, 100, 300});
    Ref<SceneObject> content = stage.MakeRect(
        "Content", {0, 0, 100, 110.0f * static_cast<float>(count)}, &window->GetTransform());
    view = window->Add<ScrollView>([&](ScrollView& made) { made.SetContent(content->GetRect()); });
    for (int i = 0; i < count; ++i)
      stage.MakeRect("Panel", {0, 110.0f * static_cast<float>(i), 100, 100},
                     &content->GetTransform());
    list = window->Add<SnapList>();
    list->SetEndless(true);
  }

  // The largest gap in the window, beyond the 10 between panels.
  float Gap() const {
    // Walks up through the panels and remembers how far the window is covered. With the window
    // from 0 to 300 and panels starting at -60, 50, 160 and 270, the holes are 40 to 50, 150 to
    // 160 and 260 to 270, so the result is 10.
    Rect window = view->Viewport()->LocalRect();
    std::vector<std::pair<float, float>> spans;
    for (const auto& panel : list->Panels()) {
      Vec2 low(view->Viewport()->PointToLocal(panel->WorldCorners()[0]));
      spans.emplace_back(low.y, low.y + panel->Size().y);
    }
    // Wrapping moves panels to the other end, so their order in the content says nothing about
    // where they stand.
    std::ranges::sort(spans);
    float covered = window.y, gap = 0;
    for (auto [from, to] : spans) {
      if (to < window.y) continue;
      gap = std::max(gap, std::min(from, window.Max().y) - covered);
      covered = std::max(covered, to);
    }
    return std::max(gap, window.Max().y - covered);
  }

  Ref<ScrollView> view;
  Ref<SnapList> list;
};

TEST(SnapList, AnEndlessReelNeverShowsAnEmptyPlaceAndStopsOnEveryPanel) {
  Stage stage;
  Reel reel(stage, 10);
  float worst = 0;
  for (int frame = 0; frame < 60 * 60; ++frame) {
    // Set again in each frame, since a list left alone slows down and settles.
    reel.list->SetVelocity({0, 3000});
    stage.game.Frame();
    worst = std::max(worst, reel.Gap());
  }
  EXPECT_LE(worst, 10.1f);
  for (int panel = 0; panel < 10; ++panel) {
    reel.list->GoToNow(panel);
    Vec3 middle(reel.list->Panels()[static_cast<size_t>(panel)]->LocalRect().Center(), 0);
    Vec3 place = reel.list->Panels()[static_cast<size_t>(panel)]->PointToWorld(middle);
    // The window spans 100 to 200 across and 100 to 400 upwards, so a panel at rest in its middle
    // has its own middle at 150, 250.
    EXPECT_NEAR(place.x, 150, 0.5f) << panel;
    EXPECT_NEAR(place.y, 250, 0.5f) << panel;
    EXPECT_LE(reel.Gap(), 10.1f) << panel;
  }
}

// A list in a window that is 200 high.
struct List {
  List(Stage& stage, float height) {
    Ref<SceneObject> window = &stage.MakeImage("List", {100, 100, 200, 200})->Owner();
    content = stage.MakeRect("Content", {0, 0, 200, height}, &window->GetTransform())->GetRect();
    view = window->Add<ScrollView>([&](ScrollView& made) { made.SetContent(content); });
    view->SetVerticalPosition(1);
  }
  // Both count from the window's lower edge: a content of 500 at its top has the position -300, so
  // Top is 200; scrolled to its end, Bottom is 0.
  float Top() const { return content->AnchoredPosition().y + content->Size().y; }
  float Bottom() const { return content->AnchoredPosition().y; }

  Ref<RectTransform> content;
  Ref<ScrollView> view;
};

TEST(ScrollView, StaysWithinItsContentHoweverItIsMoved) {
  Stage stage;
  List list(stage, 500);
  EXPECT_EQ(list.Top(), 200);
  EXPECT_EQ(list.view->VerticalPosition(), 1);
  // A negative speed pushes the content down against its top, a positive one up until its lower
  // edge meets the window's. It must stop there with no speed left over.
  for (float speed : {-10000.0f, 10000.0f}) {
    list.view->SetVelocity({0, speed});
    stage.game.Frames(120);
    EXPECT_NEAR(speed < 0 ? list.Top() : list.Bottom(), speed < 0 ? 200 : 0, 1e-3f);
    EXPECT_EQ(list.view->Velocity(), Vec2(0));
  }
  list.view->SetVerticalPosition(1);
  InputScript::MoveMouse({200, 200});
  InputScript::TurnWheel(-1);
  stage.game.Frame();
  const float scrolled = list.Top();
  EXPECT_GT(scrolled, 200) << "the wheel shows what is further down";
  list.view->SetVelocity({0, 1000});
  InputScript::TouchDown(0, {200, 200});
  stage.game.Frames(5);
  EXPECT_EQ(list.Top(), scrolled) << "a finger stops it";
  // A list that fits into its window stays at its top.
  List few(stage, 50);
  EXPECT_EQ(few.Top(), 200);
  few.view->SetVelocity({0, -1000});
  stage.game.Frames(5);
  EXPECT_EQ(few.Top(), 200);
  few.content->SetSize({500, 200});
  few.view->SetVertical(false);
  InputScript::TurnWheel(-1);
  stage.game.Frame();
  EXPECT_LT(few.content->AnchoredPosition().x, 0) << "the wheel also moves a list sideways";
}

TEST(ScrollView, GlidesAsFarAfterAFlickAtAnyFrameRate) {
  std::vector<float> ways;
  for (int rate : {10, 30, 60})
    for (bool endsLate : {false, true}) {  // just after a frame, so that the next one has a rest
      Stage stage;
      List list(stage, 5000);
      // The finger covers the same 100 in 1, 3 or 6 steps. At 10 frames a second without a late
      // end, the whole move and the lift fall into a single frame.
      const int moves = rate / 10;  // in a tenth of a second
      InputScript::TouchDown(0, {200, 150});
      stage.game.Frame(1.0 / rate);
      for (int i = 1; i <= moves; ++i) {
        InputScript::TouchMove(0, {200, 150 + 100 * i / moves});
        if (i < moves || endsLate) stage.game.Frame(1.0 / rate);
      }
      if (endsLate) InputScript::TouchMove(0, {200, 252});
      InputScript::TouchUp(0);
      stage.game.Frames(5 * rate, 1.0 / rate);
      ways.push_back(list.Top() - 200);
      EXPECT_GT(ways.back(), 300) << "the finger's 100 and the glide, at " << rate;
      EXPECT_NEAR(ways.back() / ways.front(), 1, 0.1) << rate << endsLate;
    }
}

TEST(ScrollView, FollowsAFingerThatComesBackBeforeItLifts) {
  Stage stage;
  List list(stage, 5000);
  InputScript::TouchDown(0, {200, 150});
  stage.game.Frame(0.1);
  InputScript::TouchMove(0, {200, 250});
  stage.game.Frame(0.1);
  InputScript::TouchMove(0, {200, 150});
  InputScript::TouchUp(0);
  stage.game.Frames(50, 0.1);
  // The finger ends where it began, and the return comes in the same frame as the lift. A speed
  // kept from the upward move, 100 in a tenth of a second, would carry the content on past 200.
  EXPECT_EQ(list.Top(), 200);
}

TEST(InputField, TakesWhatIsTypedAndShowsItAsItIs) {
  Stage stage;
  Ref<Image> box = stage.MakeImage("Name", {100, 100, 300, 60});
  Ref<Label> label = stage.MakeLabel("", {0, 0, 300, 60}, 30, &box->GetTransform());
  Ref<InputField> field =
      box->Owner().Add<InputField>([&](InputField& made) { made.SetMaxLength(6); });
  Ref<Label> hint = stage.MakeLabel("Your name", {0, 0, 300, 60}, 30, &box->GetTransform());
  field->SetParts(label, hint);
  // Gives what a player would read: the active hint, otherwise the label's letters once its markup
  // is read. Typed tags have to come out as plain letters.
  auto shown = [&] {
    if (hint->Owner().ActiveInHierarchy()) return hint->Content();
    std::u32string letters = ReadMarkup(label->Content(), 30, false).characters;
    std::erase(letters, char32_t(0x200B));  // has no width
    return Utf8::Encode(letters);
  };
  std::string submitted;
  field->submitted.Add(nullptr, [&](std::string text) { submitted = text; });
  InputScript::Type("no");
  stage.game.Frame();
  EXPECT_EQ(field->Content(), "");
  EXPECT_EQ(shown(), "Your name");
  InputScript::Click({150, 130});
  stage.game.Frame();
  InputScript::Type("<b>Åsa");
  stage.game.Frame();
  // Six letters fill the field: the limit counts characters, not bytes, of which Å alone takes two
  // in UTF-8.
  EXPECT_EQ(field->Content(), "<b>Åsa");
  InputScript::Type("x");  // no room
  InputScript::Tap(KeyCode::Backspace);
  stage.game.Frame();
  // The x was refused before Backspace took the a. Had it been let in, Backspace would have
  // removed the x and left all six letters.
  EXPECT_EQ(field->Content(), "<b>Ås");
  EXPECT_EQ(shown(), "<b>Ås|");
  InputScript::Tap(KeyCode::Enter);
  stage.game.Frame();
  EXPECT_EQ(submitted, "<b>Ås");
  EXPECT_FALSE(field->IsFocused());
  EXPECT_EQ(shown(), "<b>Ås");
}

// Otherwise an input method would take the keys that walk.
TEST(InputField, TextInputIsOnOnlyWhileAFieldHasTheFocus) {
  Stage stage({.screen = ScreenMode::OffScreen});
  auto makeField = [&](float x) {
    return stage.MakeImage("Field", {x, 100, 100, 60})->Owner().Add<InputField>();
  };
  auto isOnFor = [&](int frames) {
    int count = 0;
    for (int i = 0; i < frames; ++i) {
      stage.game.Frame();
      count += SDL_IsTextInputActive();
    }
    return count;
  };
  SDL_StartTextInput();  // as SDL does when it opens a window
  EXPECT_EQ(isOnFor(5), 0);

  const Ref<InputField> other = makeField(300);
  // Ways in which a field can lose the focus: two keys, a click elsewhere, being switched off,
  // being destroyed and a suspended loop. Nothing here ends the suspension, so it stands last.
  const std::function<void(InputField&)> endings[] = {
      [](InputField&) { InputScript::Tap(KeyCode::Escape); },
      [](InputField&) { InputScript::Tap(KeyCode::Enter); },
      [](InputField&) { InputScript::Click(Vec2(700, 500)); },
      [](InputField& field) { field.Owner().SetActive(false); },
      [](InputField& field) { Destroy(&field.Owner()); },
      [](InputField&) { FrameLoop::Suspend(SceneObject::Create("Ad")); },
  };
  for (const auto& end : endings) {
    const Ref<InputField> field = makeField(100);
    InputScript::Click({350, 130});
    stage.game.Frames(2);
    InputScript::Click({150, 130});
    EXPECT_EQ(isOnFor(5), 5) << "also while the focus moves";
    field->Focus();
    other->Owner().SetActive(false);
    other->Owner().SetActive(true);
    EXPECT_EQ(isOnFor(5), 5);
    end(*field);
    stage.game.Frames(2);
    EXPECT_EQ(isOnFor(5), 0) << &end - endings;
  }
}

TEST(ScreenTransition, CoversAndTakesEveryTapWhileItShows) {
  Stage stage;
  Ref<Button> button = stage.MakeButton("Play", {100, 100, 200, 100});
  Ref<ScreenTransition> transition = SceneObject::Create("Transition")->Add<ScreenTransition>();
  int clicks = 0;
  button->clicked.Add(nullptr, [&] { ++clicks; });
  auto click = [&] {
    InputScript::Click({150, 150});
    stage.game.Frames(2);
  };
  click();
  EXPECT_EQ(clicks, 1);
  transition->SetProgress(0);
  transition->Play();
  stage.game.Frames(5);
  click();
  EXPECT_EQ(clicks, 1);
  EXPECT_TRUE(stage.game.Until([&] { return transition->Progress() >= 1; }, 1));
  // Once it has covered the screen it keeps taking the taps, until it has been played in the other
  // direction.
  click();
  EXPECT_EQ(clicks, 1);
  transition->SetDirection(TransitionDirection::Uncover);
  transition->SetProgress(0);
  click();
  EXPECT_EQ(clicks, 1);
  transition->Play();
  EXPECT_TRUE(stage.game.Until([&] { return transition->Progress() >= 1; }, 1));
  click();
  EXPECT_EQ(clicks, 2);
}

TEST(DebugPanel, ComesUpOnlyForDevelopers) {
  for (bool developer : {false, true}) {
    Stage stage({.developer = developer});
    EXPECT_EQ(DebugPanel::Initialise(), developer);
    std::string changes;
    DebugPanel::ShownChanged().Add(nullptr,
                                   [&](bool shown) { changes += shown ? "shown " : "hidden "; });
    int pressed = 0;
    DebugPanel::AddButton("Give money", [&] { ++pressed; });
    InputScript::Tap(KeyCode::F1);
    stage.game.Frames(3);
    DebugPanel::Show();
    DebugPanel::Hide();
    // F1 and Show both ask for the panel, yet shown is reported once: a panel that is already up
    // reports nothing.
    EXPECT_EQ(changes, developer ? "shown hidden " : "");
    // A button can be pressed by its name even when the panel was not set up.
    EXPECT_TRUE(DebugPanel::Press("Give money"));
    EXPECT_EQ(pressed, 1);
  }
}

TEST(BadContent, EachMistakeIsLoggedOnceAndTheSceneGoesOn) {
  TestGame game(
      {.files = {{"a.scene.json", R"({"objects": [{"name": "Canvas", "rect": {}, "components": [
           {"type": "Canvas"}], "children": [
           {"name": "Picture", "rect": {}, "components": [
             {"type": "Image", "sprite": "images/none.png", "material": "broken.material.json"}]},
           {"name": "Again", "rect": {}, "components": [
             {"type": "Image", "sprite": "images/none.png", "material": "broken.material.json"}]},
           {"name": "Words", "rect": {}, "components": [
             {"type": "Label", "font": "fonts/none.ttf", "text": "<wobble>Hi</wobble>"}]}]}]})"},
                 {"broken.material.json", R"({"shader": "Broken"})"},
                 {"shaders/broken.shader",
                  "{\"name\": \"Broken\"}\n=== vertex\nvoid main() { nonsense; }\n"
                  "=== fragment\nvoid main() {}\n"}},
       .screen = ScreenMode::OffScreen,
       .expectedErrors = {"none.png", "none.ttf", "roken"}});
  game.Frames(3);
  EXPECT_EQ(game.CountLines("none.png"), 2);  // each object names its own
  EXPECT_EQ(game.CountLines("none.ttf"), 1);
  EXPECT_EQ(game.CountLines("broken.shader:3"), 1);
  EXPECT_EQ(game.Lines().size(), 4u);
  EXPECT_EQ(game.Get<Image>("Canvas/Picture")->GetSprite()->GetTexture(), Texture::Checkered());
  EXPECT_GT(game.Get<Label>("Canvas/Words")->PreferredSize().x, 20);
}

}  // namespace
