/*
 * Plays scripted input and real SDL events into a TestGame, steps it frame by frame and checks
 * what Input, Application, Devices and Haptics report. Most tests turn on which frame shows an
 * event: an edge lasts one frame, and a move that would hide where a press was made waits for the
 * next. What a script does becomes visible only after a call of Frame, so the order of calls and
 * frames is part of each test. The expected stride values fit frames of 1/60 second.
 */
#include "engine/input/input.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <csignal>

#include "engine/input/devices.h"
#include "engine/input/haptics.h"
#include "engine/input/input_script.h"
#include "engine/render/window.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/test_game.h"

TEST(Input, ATapBetweenTwoFramesShowsBothEnds) {
  TestGame game;
  InputScript::Tap(KeyCode::Space);
  InputScript::Press(KeyCode::W);
  game.Frame();
  EXPECT_TRUE(Input::WentDown(KeyCode::Space));
  EXPECT_TRUE(Input::WentUp(KeyCode::Space));
  EXPECT_FALSE(Input::IsHeld(KeyCode::Space));
  EXPECT_TRUE(Input::IsHeld(KeyCode::W));
  // The edges are gone after one frame, while W stays held without any new event.
  game.Frame();
  EXPECT_FALSE(Input::WentDown(KeyCode::Space));
  EXPECT_FALSE(Input::WentUp(KeyCode::Space));
  EXPECT_FALSE(Input::WentDown(KeyCode::W));
  EXPECT_TRUE(Input::IsHeld(KeyCode::W));
}

TEST(Input, WalkingStartsGentlyButStopsAndTurnsAtOnce) {
  TestGame game;
  auto way = [] { return Vec2(Input::Axis("Horizontal"), Input::Axis("Vertical")); };
  InputScript::Press(KeyCode::D);
  // Ten frames add 0.05 each to the stride. The 20 after them would bring it to 1.5, but it stops
  // at 1.
  game.Frames(10);
  EXPECT_NEAR(Input::Axis("Horizontal"), 0.5f, 1e-4f);
  game.Frames(20);
  EXPECT_EQ(way(), Vec2(1, 0));
  // The stride belongs to all four keys together, so a second key has its full effect from its
  // first frame.
  InputScript::Press(KeyCode::W);
  game.Frame();
  EXPECT_EQ(way(), Vec2(1, 1));
  // All three changes fall into one frame. Walk sees only the new direction, so the stride stays
  // at 1 and the turn is immediate.
  InputScript::Release(KeyCode::D);
  InputScript::Release(KeyCode::W);
  InputScript::Press(KeyCode::A);
  game.Frame();
  EXPECT_EQ(way(), Vec2(-1, 0));
  // Opposite keys give no direction, so the stride fades to 0.95 in this frame. The next one
  // brings it back to 1 and the axis shows no dip.
  InputScript::Press(KeyCode::D);
  game.Frame();
  EXPECT_EQ(way(), Vec2(0, 0)) << "both at once";
  InputScript::Release(KeyCode::A);
  game.Frame();
  EXPECT_EQ(way(), Vec2(1, 0));
  InputScript::Release(KeyCode::D);
  game.Frame();
  EXPECT_EQ(way(), Vec2(0, 0));
  // Half a second is more than the third of a second that the stride needs to fade, so W starts
  // again from 0 and reaches 0.05 in its first frame.
  game.Seconds(0.5);
  InputScript::Press(KeyCode::W);
  game.Frame();
  EXPECT_NEAR(way().y, 0.05f, 1e-4f) << "a new start";
}

TEST(Input, AKeyThatIsReleasedDuringAnAdDoesntSteerAfterIt) {
  TestGame game;
  InputScript::Press(KeyCode::W);
  // Long enough for the full stride, so a W that still counted as pressed after the ad would show
  // clearly on the axis.
  game.Seconds(1);
  FrameLoop::Suspend(SceneObject::Create("Ad"));
  InputScript::Release(KeyCode::W);
  game.Frame();
  FrameLoop::Resume();
  game.Frame();
  EXPECT_EQ(Input::Axis("Vertical"), 0);
}

TEST(Input, AHeldLookKeyTravelsSixInchesASecondAtAnyFrameRate) {
  for (int rate : {30, 144}) {
    TestGame game;
    InputScript::Press(KeyCode::RightArrow);
    float inches = 0;
    // As many frames as fit into one second: 30 steps of 0.2 inches or 144 steps of about 0.042
    // must add up to the same way.
    for (int i = 0; i < rate; ++i) {
      game.Frame(1.0 / rate);
      inches += Input::Axis("HorizontalArrow");
    }
    EXPECT_NEAR(inches, 6, 1e-3f) << rate;
  }
}

TEST(Input, AWheelNotchIsTwoFingersForOneFrame) {
  TestGame game;
  InputScript::MoveMouse({400, 300});
  game.Frame();
  for (float notch : {1.0f, -1.0f}) {
    InputScript::TurnWheel(notch);
    game.Frame();
    auto touches = Input::Touches();
    ASSERT_EQ(touches.size(), 2u);
    for (const Touch& touch : touches) {
      // The pair appears in the middle of a movement. A landing would give a reader a first frame
      // without any change of distance.
      EXPECT_NE(touch.phase, TouchPhase::Began);
      EXPECT_TRUE(touch.isMouse);
    }
    // Position minus movement gives the earlier place, so the distance goes from 200 to 220 for a
    // notch up and from 200 to 180 for a notch down.
    float now = glm::distance(touches[0].position, touches[1].position);
    float before = glm::distance(touches[0].position - touches[0].movement,
                                 touches[1].position - touches[1].movement);
    EXPECT_NEAR(now - before, 20 * notch, 1e-3f);
    game.Frame();
    EXPECT_TRUE(Input::Touches().empty());
  }
}

TEST(Input, TheMouseIsAFingerAndCtrlMirrorsIt) {
  TestGame game;
  InputScript::MoveMouse({100, 100});
  // Ctrl goes down at (100, 100), which becomes the centre. The mouse moves on before the button
  // is pressed, so the mirrored finger lands at (90, 100) and not under the mouse.
  InputScript::Press(KeyCode::LeftControl);
  InputScript::MoveMouse({110, 100});
  InputScript::Press(MouseButton::Left);
  game.Frame();
  ASSERT_EQ(Input::Touches().size(), 2u);
  EXPECT_EQ(Input::Touches()[0].finger, 0);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
  EXPECT_EQ(Input::Touches()[1].position, Vec2(90, 100));
  // The mirror runs the other way: its place is 2 * 100 - 120 = 80, ten pixels to the left of the
  // last one.
  InputScript::MoveMouse({120, 100});
  game.Frame();
  EXPECT_EQ(Input::Touches()[0].movement, Vec2(10, 0));
  EXPECT_EQ(Input::Touches()[1].movement, Vec2(-10, 0));
  InputScript::Release(MouseButton::Left);
  game.Frame();
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
  game.Frame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST(Input, AQuickTouchLandsInOneFrameAndLiftsInTheNext) {
  TestGame game;
  InputScript::TouchDown(5, {10, 20});
  // The touch is over before any frame has seen it. The first frame still shows the landing, the
  // second the end, and the third nothing.
  InputScript::TouchUp(5);
  game.Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
  EXPECT_FALSE(Input::Touches()[0].isMouse);
  game.Frame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
  game.Frame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST(Input, APressCountsWhereItWasMade) {
  TestGame game;
  InputScript::MoveMouse({10, 10});
  InputScript::Press(MouseButton::Left);
  InputScript::Release(MouseButton::Left);
  // The button has both edges in this frame, so this move waits and the first frame keeps the
  // mouse at (10, 10). The second frame takes the move, the new press and the landing, then stops
  // before the finger's own move, which is left for the third.
  InputScript::MoveMouse({500, 10});
  InputScript::Press(MouseButton::Left);
  InputScript::TouchDown(5, {10, 20});
  InputScript::TouchMove(5, {10, 90});
  game.Frame();
  EXPECT_TRUE(Input::WentDown(MouseButton::Left) && Input::WentUp(MouseButton::Left));
  EXPECT_EQ(Input::MousePosition(), Vec2(10, 10));
  game.Frame();
  EXPECT_TRUE(Input::IsHeld(MouseButton::Left));
  EXPECT_EQ(Input::MousePosition(), Vec2(500, 10));
  // The finger landed after the mouse did, so it is the last in the list.
  EXPECT_EQ(Input::Touches().back().position, Vec2(10, 20));
  game.Frame();
  EXPECT_EQ(Input::Touches().back().position, Vec2(10, 90));
}

TEST(Input, AReleaseCountsWhereItWasMade) {
  TestGame game;
  InputScript::Press(MouseButton::Left);
  game.Frame();
  // No button has an edge yet in this frame, so this move goes through. The one after the release
  // has to wait, or the release would seem to happen at 500.
  InputScript::MoveMouse({12, 10});
  InputScript::Release(MouseButton::Left);
  InputScript::MoveMouse({500, 10});
  game.Frame();
  EXPECT_TRUE(Input::WentUp(MouseButton::Left));
  EXPECT_EQ(Input::MousePosition(), Vec2(12, 10));
  game.Frame();
  EXPECT_EQ(Input::MousePosition(), Vec2(500, 10));
}

TEST(Input, AHundredClicksDontDelayTheNext) {
  TestGame game;
  // With the two below, 202 presses are waiting. The first frame runs through 199 of them without
  // a stop, and only the last three may be spread over frames of their own. Four frames are
  // therefore enough to reach the final press.
  for (int i = 0; i < 100; ++i) {
    InputScript::Click({10 + i, 10});
    InputScript::TouchDown(5, {10 + i, 10});
    InputScript::TouchUp(5);
  }
  InputScript::TouchDown(5, {300, 300});
  InputScript::MoveMouse({300, 300});
  InputScript::Press(MouseButton::Left);
  game.Frames(4);
  EXPECT_TRUE(Input::IsHeld(MouseButton::Left));
  EXPECT_EQ(Input::MousePosition(), Vec2(300, 300));
  game.Frame();
  // The finger landed before the mouse button went down, so it stands in front. It has been lying
  // still since the frame after its landing.
  EXPECT_EQ(Input::Touches().front().position, Vec2(300, 300));
  EXPECT_EQ(Input::Touches().front().phase, TouchPhase::Stationary);
}

TEST(Input, LosingTheFocusReleasesEverything) {
  TestGame game;
  InputScript::Press(KeyCode::W);
  InputScript::Press(MouseButton::Left);
  InputScript::TouchDown(7, {10, 20});
  // The second frame takes the finger past Began. Otherwise its cancellation would show one frame
  // later than the release of the keys.
  game.Frames(2);
  Application::SetFocused(false);
  game.Frame();
  EXPECT_FALSE(Input::IsHeld(KeyCode::W));
  EXPECT_TRUE(Input::WentUp(KeyCode::W));
  EXPECT_FALSE(Input::IsHeld(MouseButton::Left));
  // The pressed mouse counts as a finger, too, and must be canceled like the real one.
  for (const Touch& touch : Input::Touches()) EXPECT_EQ(touch.phase, TouchPhase::Canceled);
  game.Frame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST(Input, SignalsQuitTheGame) {
  for (int signal : {SIGTERM, SIGINT, SIGHUP}) {
    TestGame game;
    game.Frame();
    EXPECT_FALSE(Application::IsQuitting());
    // The second signal checks that the handler is still in place after the first; the default
    // action would end the test program.
    for (int i = 0; i < 2; ++i) std::raise(signal);  // as a closed terminal does
    game.Frame();
    EXPECT_TRUE(Application::IsQuitting()) << signal;
  }
}

TEST(Input, ReadsTheWindowsEvents) {
  TestGame game({.screen = ScreenMode::OffScreen, .width = 800, .height = 600});
  game.Frame();
  SDL_Event event = {};
  // SDL_PushEvent copies the event, so the same variable can be filled again right after it.
  // Clearing it in between keeps the fields of one kind from being read as those of another, as
  // SDL_Event is a union.
  auto push = [&](Uint32 type) {
    event.type = type;
    SDL_PushEvent(&event);
  };
  event.key.keysym.scancode = SDL_SCANCODE_W;
  push(SDL_KEYDOWN);
  event = {};
  event.button.button = SDL_BUTTON_RIGHT;
  event.button.x = 10;
  // SDL counts rows from the top and Input from the bottom: row 0 of 600 becomes 599.
  event.button.y = 0;
  push(SDL_MOUSEBUTTONDOWN);
  event = {};
  event.tfinger.fingerId = 77;
  // SDL gives touches as fractions of the window: 0.5 * 800 = 400 across, and (1 - 0.25) * 600 =
  // 450 from the bottom.
  event.tfinger.x = 0.5f;
  event.tfinger.y = 0.25f;
  push(SDL_FINGERDOWN);
  game.Frame();
  EXPECT_TRUE(Input::WentDown(KeyCode::W));
  EXPECT_TRUE(Input::IsHeld(MouseButton::Right));
  EXPECT_EQ(Input::MousePosition(), Vec2(10, 599));
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].position, Vec2(400, 450));

  // The event still carries finger 77 from the landing above, so this lifts the same finger.
  push(SDL_FINGERUP);
  event = {};
  event.key.keysym.scancode = SDL_SCANCODE_AC_BACK;  // a phone's back key
  push(SDL_KEYDOWN);
  event = {};
  event.wheel.preciseY = 2;
  push(SDL_MOUSEWHEEL);
  // The height changes to 300, so the motion to the upper left corner below must give 299 and not
  // 599.
  Window::SetSize(800, 300);
  game.Frame();
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
  EXPECT_TRUE(Input::BackWentDown());
  EXPECT_EQ(Input::Wheel(), 2);
  event = {};
  push(SDL_MOUSEMOTION);
  game.Frame();
  EXPECT_EQ(Input::MousePosition(), Vec2(0, 299)) << "the new window's upper left";

  const std::pair<SDL_Scancode, KeyCode> keys[] = {
      {SDL_SCANCODE_SPACE, KeyCode::Space},    {SDL_SCANCODE_ESCAPE, KeyCode::Escape},
      {SDL_SCANCODE_UP, KeyCode::UpArrow},     {SDL_SCANCODE_DOWN, KeyCode::DownArrow},
      {SDL_SCANCODE_LEFT, KeyCode::LeftArrow}, {SDL_SCANCODE_RIGHT, KeyCode::RightArrow},
  };
  // None of these keys is released in between. Each is a different one, so each still has an edge
  // of its own.
  for (const auto& [code, key] : keys) {
    event.key.keysym.scancode = code;
    push(SDL_KEYDOWN);
    game.Frame();
    EXPECT_TRUE(Input::WentDown(key)) << SDL_GetScancodeName(code);
  }

  event = {};
  auto pushWindow = [&](Uint8 kind) {
    event.window.event = kind;
    push(SDL_WINDOWEVENT);
    game.Frame();
  };
  // Focus and pause are separate: losing the focus doesn't pause, minimizing does, and restoring
  // ends the pause without giving the focus back.
  pushWindow(SDL_WINDOWEVENT_FOCUS_LOST);
  EXPECT_FALSE(Application::IsFocused());
  EXPECT_FALSE(Application::IsPaused());
  pushWindow(SDL_WINDOWEVENT_MINIMIZED);
  EXPECT_TRUE(Application::IsPaused());
  pushWindow(SDL_WINDOWEVENT_RESTORED);
  EXPECT_FALSE(Application::IsPaused());
  EXPECT_FALSE(Application::IsFocused());
  EXPECT_FALSE(Application::IsQuitting());
  pushWindow(SDL_WINDOWEVENT_CLOSE);
  EXPECT_TRUE(Application::IsQuitting());
}

TEST(Input, WhenAGamePadIsUnpluggedTheNextOneRumbles) {
  TestGame game({.screen = ScreenMode::OffScreen});
  SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
  // Each virtual pad gets the address of its own counter as user data, so the test can tell which
  // one was asked to rumble.
  int pulses[2] = {}, numbers[2];
  for (int i = 0; i < 2; ++i) {
    SDL_VirtualJoystickDesc pad = {};
    pad.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
    pad.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
    pad.userdata = &pulses[i];
    // The comma operator counts the call and then returns 0, which means success to SDL.
    pad.Rumble = [](void* count, Uint16, Uint16) { return ++*static_cast<int*>(count), 0; };
    numbers[i] = SDL_JoystickAttachVirtualEx(&pad);
  }
  game.Frame();
  EXPECT_TRUE(Devices::Rumble(1, 100));
  EXPECT_EQ(pulses[0], 1);
  SDL_JoystickDetachVirtual(numbers[0]);
  // The frame lets the game notice that the pad is gone before it is asked to rumble again.
  game.Frame();
  EXPECT_TRUE(Devices::Rumble(1, 100));
  EXPECT_EQ(pulses[1], 1);
  SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

TEST(Haptics, PulsesAreRecordedUnlessSwitchedOff) {
  TestGame game;
  Haptics::Play(HapticKind::Heavy);
  Haptics::Vibrate(200);
  Haptics::SetOn(false);
  // Comes after the switch and must leave no trace, so only the first two pulses are on record, in
  // the order they were played.
  Haptics::Play(HapticKind::Light);
  ASSERT_EQ(Haptics::Played().size(), 2u);
  EXPECT_EQ(Haptics::Played()[0].kind, HapticKind::Heavy);
  EXPECT_EQ(Haptics::Played()[1].milliseconds, 200);
}
