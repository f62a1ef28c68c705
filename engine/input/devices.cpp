/*
 * Turns SDL events and end signals into calls to the application and events for the InputPicture.
 * Start installs the signal handlers, starts the SDL subsystems that the screen mode needs and
 * hooks NextFrame into the frame loop; Stop gives back the subsystems and the old handlers. In
 * each frame Poll acts on a pending signal, switches text input and drains SDL's queue through
 * OnEvent, and then the picture moves on by one frame. The state of the devices lies in s_devices;
 * the signal time and the saved handlers lie outside it.
 */
#include "engine/input/devices.h"

#include <SDL.h>

#include <algorithm>
#include <csignal>
#include <map>
#include <utility>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"

namespace {

constexpr int kFirstRealFinger = 2;  // 0 and 1 are the mouse's

struct Attached {
  InputPicture picture;
  bool hasEvents = false;
  bool hasGamePads = false;
  // Set by ReadText and cleared by the next Poll, so it tells whether text was read since the last
  // one.
  bool isTextRead = false;
  std::map<SDL_FingerID, int> fingers;
  SDL_GameController* pad = nullptr;
};
RunStatic<Attached> s_devices;

volatile std::sig_atomic_t s_toldToEndAt = 0;  // in seconds of the machine's clock; 0: not yet
constexpr int kEndSignals[] = {SIGTERM, SIGINT, SIGHUP};
struct sigaction s_before[std::size(kEndSignals)];

// A terminal that closes sends this twice within milliseconds, while the game still saves. Sent
// again after a while, it ends a game that hangs.
void OnEndSignal(int signal) {
  constexpr int kPatience = 5;
  timespec now;
  clock_gettime(CLOCK_MONOTONIC, &now);
  // The 1 added keeps 0 free for "not yet". First told at second 100, this stores 101; a signal at
  // 103 gives 104 - 101 = 3 and is ignored, one at 105 gives 5 and ends the process.
  auto second = static_cast<std::sig_atomic_t>(now.tv_sec + 1);
  if (s_toldToEndAt == 0) s_toldToEndAt = second;
  if (second - s_toldToEndAt < kPatience) return;
  // The default action of these signals ends the process. The raised signal is blocked while its
  // own handler runs, so it strikes when this one returns.
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

// Scancodes name places on the keyboard, not letters, so a key keeps its KeyCode under another
// layout. The ranges rely on both enums counting alike: C is two behind A in each.
KeyCode KeyOf(SDL_Scancode code) {
  auto from = [code](SDL_Scancode first, KeyCode key) {
    return static_cast<KeyCode>(static_cast<int>(key) + code - first);
  };
  if (code >= SDL_SCANCODE_A && code <= SDL_SCANCODE_Z) return from(SDL_SCANCODE_A, KeyCode::A);
  if (code >= SDL_SCANCODE_1 && code <= SDL_SCANCODE_9)
    return from(SDL_SCANCODE_1, KeyCode::Digit1);
  if (code >= SDL_SCANCODE_F1 && code <= SDL_SCANCODE_F12)
    return from(SDL_SCANCODE_F1, KeyCode::F1);
  switch (code) {
    // SDL places 0 after 9, KeyCode places it before 1, so it cannot join the range above.
    case SDL_SCANCODE_0: return KeyCode::Digit0;
    case SDL_SCANCODE_SPACE: return KeyCode::Space;
    case SDL_SCANCODE_RETURN:
    case SDL_SCANCODE_KP_ENTER: return KeyCode::Enter;
    case SDL_SCANCODE_ESCAPE: return KeyCode::Escape;
    case SDL_SCANCODE_TAB: return KeyCode::Tab;
    case SDL_SCANCODE_BACKSPACE: return KeyCode::Backspace;
    case SDL_SCANCODE_DELETE: return KeyCode::Delete;
    case SDL_SCANCODE_INSERT: return KeyCode::Insert;
    case SDL_SCANCODE_HOME: return KeyCode::Home;
    case SDL_SCANCODE_END: return KeyCode::End;
    case SDL_SCANCODE_PAGEUP: return KeyCode::PageUp;
    case SDL_SCANCODE_PAGEDOWN: return KeyCode::PageDown;
    case SDL_SCANCODE_LEFT: return KeyCode::LeftArrow;
    case SDL_SCANCODE_RIGHT: return KeyCode::RightArrow;
    case SDL_SCANCODE_UP: return KeyCode::UpArrow;
    case SDL_SCANCODE_DOWN: return KeyCode::DownArrow;
    case SDL_SCANCODE_LSHIFT: return KeyCode::LeftShift;
    case SDL_SCANCODE_RSHIFT: return KeyCode::RightShift;
    case SDL_SCANCODE_LCTRL: return KeyCode::LeftControl;
    case SDL_SCANCODE_RCTRL: return KeyCode::RightControl;
    case SDL_SCANCODE_LALT: return KeyCode::LeftAlt;
    case SDL_SCANCODE_RALT: return KeyCode::RightAlt;
    case SDL_SCANCODE_MINUS: return KeyCode::Minus;
    case SDL_SCANCODE_EQUALS: return KeyCode::Equals;
    case SDL_SCANCODE_LEFTBRACKET: return KeyCode::LeftBracket;
    case SDL_SCANCODE_RIGHTBRACKET: return KeyCode::RightBracket;
    case SDL_SCANCODE_BACKSLASH: return KeyCode::Backslash;
    case SDL_SCANCODE_SEMICOLON: return KeyCode::Semicolon;
    case SDL_SCANCODE_APOSTROPHE: return KeyCode::Quote;
    case SDL_SCANCODE_GRAVE: return KeyCode::Backquote;
    case SDL_SCANCODE_COMMA: return KeyCode::Comma;
    case SDL_SCANCODE_PERIOD: return KeyCode::Period;
    case SDL_SCANCODE_SLASH: return KeyCode::Slash;
    case SDL_SCANCODE_AC_BACK: return KeyCode::Back;
    default: return KeyCode::None;
  }
}

Vec2 ScreenSize() {
  const DeviceFacts& facts = DeviceInfo::Facts();
  return Vec2(facts.screenWidth, facts.screenHeight);
}

// Window units from the top left become pixels from the bottom left.
Vec2 ToPixels(Uint32 windowId, int x, int y) {
  Vec2 screen = ScreenSize();
  int width = 0, height = 0;
  if (SDL_Window* window = SDL_GetWindowFromID(windowId))
    SDL_GetWindowSize(window, &width, &height);
  Vec2 scale = width > 0 && height > 0 ? screen / Vec2(width, height) : Vec2(1, 1);
  // In a window of 800 x 600 units on a screen of 1600 x 1200 pixels the scale is 2, and (100, 0)
  // becomes (200, 1199).
  return {static_cast<float>(x) * scale.x, screen.y - 1 - static_cast<float>(y) * scale.y};
}

std::optional<MouseButton> ButtonOf(Uint8 button) {
  if (button == SDL_BUTTON_LEFT) return MouseButton::Left;
  if (button == SDL_BUTTON_RIGHT) return MouseButton::Right;
  if (button == SDL_BUTTON_MIDDLE) return MouseButton::Middle;
  return std::nullopt;
}

void OnWindowEvent(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_CLOSE: Application::Quit(); break;
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN: Application::SetPaused(true); break;
    case SDL_WINDOWEVENT_SHOWN:
    case SDL_WINDOWEVENT_RESTORED: Application::SetPaused(false); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: Application::SetFocused(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: Application::SetFocused(false); break;
    default: break;
  }
}

void OnTouch(const SDL_TouchFingerEvent& event, Uint32 type) {
  auto& fingers = s_devices->fingers;
  auto known = fingers.find(event.fingerId);
  if (known == fingers.end()) {
    // A finger whose landing was not seen has no number, so its moves and its lifting are dropped.
    if (type != SDL_FINGERDOWN) return;
    // Takes the lowest free number from 2 on: if 2 and 3 are down and 2 lifts, the next finger to
    // land is 2 again.
    int free = kFirstRealFinger;
    auto isTaken = [&] {
      return std::ranges::any_of(fingers, [&](const auto& entry) { return entry.second == free; });
    };
    while (isTaken()) ++free;
    known = fingers.emplace(event.fingerId, free).first;
  }
  using Kind = InputEvent::Kind;
  Kind kind = type == SDL_FINGERDOWN ? Kind::TouchDown
              : type == SDL_FINGERUP ? Kind::TouchUp
                                     : Kind::TouchMove;
  Vec2 position = Vec2(event.x, 1 - event.y) * ScreenSize();
  s_devices->picture.Push({.kind = kind, .finger = known->second, .position = position});
  // Only after the push, which still needs the number.
  if (type == SDL_FINGERUP) fingers.erase(known);
}

// Keeps the game pad in use; once that is unplugged, the next one takes its place.
void FindPad() {
  SDL_GameController*& pad = s_devices->pad;
  // This is false for null as well, and closing null does nothing, so the function also finds the
  // first pad. A joystick that is no game controller fails to open, and the loop tries the next.
  if (SDL_GameControllerGetAttached(pad)) return;
  SDL_GameControllerClose(pad);
  pad = nullptr;
  for (int i = 0; !pad && i < SDL_NumJoysticks(); ++i) pad = SDL_GameControllerOpen(i);
}

void OnEvent(const SDL_Event& event) {
  using Kind = InputEvent::Kind;
  InputPicture& picture = s_devices->picture;
  switch (event.type) {
    case SDL_QUIT: Application::Quit(); break;
    case SDL_WINDOWEVENT: OnWindowEvent(event.window); break;
    case SDL_APP_DIDENTERBACKGROUND: Application::SetPaused(true); break;
    case SDL_APP_WILLENTERFOREGROUND: Application::SetPaused(false); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
      KeyCode key = KeyOf(event.key.keysym.scancode);
      if (key == KeyCode::None) break;
      Kind kind = event.type == SDL_KEYUP ? Kind::KeyUp
                  : event.key.repeat != 0 ? Kind::KeyRepeat
                                          : Kind::KeyDown;
      picture.Push({.kind = kind, .key = key});
      break;
    }
    case SDL_TEXTINPUT: picture.Push({.kind = Kind::Text, .text = event.text.text}); break;
    case SDL_MOUSEMOTION:
      picture.Push({.kind = Kind::MouseMove,
                    .position = ToPixels(event.motion.windowID, event.motion.x, event.motion.y)});
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (std::optional<MouseButton> button = ButtonOf(event.button.button)) {
        // The move goes first so that the press counts at the place where it happened, even if no
        // motion event came before it.
        picture.Push({.kind = Kind::MouseMove,
                      .position = ToPixels(event.button.windowID, event.button.x, event.button.y)});
        picture.Push({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::MouseDown : Kind::MouseUp,
                      .button = *button});
      }
      break;
    case SDL_MOUSEWHEEL:
      picture.Push({.kind = Kind::Wheel,
                    .amount = event.wheel.preciseY *
                              (event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1.0f : 1.0f)});
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
    case SDL_FINGERMOTION: OnTouch(event.tfinger, event.type); break;
    case SDL_CONTROLLERDEVICEADDED:
    case SDL_CONTROLLERDEVICEREMOVED: FindPad(); break;
    default: break;
  }
}

// While text input is on, an input method takes the keys for itself.
void SwitchTextInput(bool isOn) {
  // Poll calls this again and again, but the rest must run only on a change: the flush below would
  // otherwise throw away typed text.
  if (isOn == (SDL_IsTextInputActive() == SDL_TRUE)) return;
  if (!isOn) return SDL_StopTextInput();
  SDL_StartTextInput();
  // The method only now hands over what it was composing when text input ended. The field that it
  // was for has lost the focus.
  SDL_PumpEvents();
  SDL_FlushEvent(SDL_TEXTINPUT);
}

void OnFocus(bool focused) {
  // Once another window has the focus, the release of a held key may go there, so the picture is
  // told to let go of everything now.
  if (!focused) s_devices->picture.Push({.kind = InputEvent::Kind::ReleaseAll});
}

// While the game is suspended, its time stands still. But keys that are released during an ad must
// not steer after it, so the axes follow the keys at once.
void NextFrame() {
  Devices::Poll();
  s_devices->picture.NextFrame(FrameLoop::IsSuspended() ? 1 : Clock::UnscaledDelta());
}

bool Start() {
  // Cleared before the handlers go in: a signal from an earlier run in this process must not end
  // this one, and a new one must not be lost.
  s_toldToEndAt = 0;
  for (size_t i = 0; i < std::size(kEndSignals); ++i) {
    struct sigaction action = {};
    action.sa_handler = &OnEndSignal;
    sigaction(kEndSignals[i], &action, &s_before[i]);
  }

  ScreenMode screen = Application::Options().screen;
  if (screen != ScreenMode::None) {
    // The hints must be set before SDL starts. The first keeps SDL from putting its own handlers
    // on SIGINT and SIGTERM; the other two keep one touch or click from arriving both as finger
    // and as mouse.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    s_devices->hasEvents = SDL_InitSubSystem(SDL_INIT_EVENTS) == 0;
    if (!s_devices->hasEvents) Log::Warning(std::string("no input devices: ") + SDL_GetError());
  }
  if (screen == ScreenMode::Window)
    s_devices->hasGamePads = SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) == 0;

  Application::FocusedEvent().Add(&OnFocus);
  FrameLoop::Add(FrameSlot::Input, &NextFrame);
  return true;
}

void Stop() {
  if (s_devices->pad) SDL_GameControllerClose(s_devices->pad);
  if (s_devices->hasGamePads) SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
  if (s_devices->hasEvents) SDL_QuitSubSystem(SDL_INIT_EVENTS);
  for (size_t i = 0; i < std::size(kEndSignals); ++i)
    sigaction(kEndSignals[i], &s_before[i], nullptr);
}

const EngineModule s_module(StartOrder::Input, "input", &Start, &Stop);

}  // namespace

InputPicture& Devices::Picture() { return s_devices->picture; }

void Devices::Poll() {
  // The handler only notes the time, since little is allowed inside one; the quitting happens
  // here. It stands before the early return so that a run without SDL events can be ended as well.
  if (s_toldToEndAt != 0) Application::Quit();
  if (!s_devices->hasEvents) return;
  // Text input follows the reads with a delay: a read after this Poll turns it on at the next, and
  // if no read comes between two polls, the second turns it off again.
  SwitchTextInput(std::exchange(s_devices->isTextRead, false));
  SDL_Event event;
  while (SDL_PollEvent(&event)) OnEvent(event);
}

const std::string& Devices::ReadText() {
  s_devices->isTextRead = true;
  return s_devices->picture.text;
}

bool Devices::HaveGamePads() { return s_devices->hasGamePads; }

bool Devices::Rumble(float strength, int milliseconds) {
  if (!s_devices->pad) return false;
  // Full strength is 65535, the largest Uint16; 0.5 gives 32767. Both motors get the same level.
  auto level = static_cast<Uint16>(Clamp01(strength) * 65535);
  return SDL_GameControllerRumble(s_devices->pad, level, level,
                                  static_cast<Uint32>(milliseconds)) == 0;
}
