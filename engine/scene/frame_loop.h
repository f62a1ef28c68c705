#pragma once

#include <functional>
#include <span>

#include "engine/core/enum_names.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

class SceneObject;

// The places of a frame in their order. Modules add their work to a slot when they start; the
// hooks of components and the waits of tasks run at the slots marked with a star.
enum class FrameSlot {
  // 1. input and what other threads handed over*
  Input,
  PointerEvents,  // OnInput* comes right after
  // 2. every physics step that is due
  StepBegin,   // back to the simulated pose
  StepTweens,  // OnFixedUpdate* ran just before
  Movers,
  Motors,
  Bodies,
  Contacts,  // waits for a step* go on right after
  // a scene switch* comes here
  // 3. OnStart*
  Poses,  // of what physics steps move, between the last two
  Navigation,
  // tasks that wait for the time before OnUpdate*
  // 4. OnUpdate*
  ColliderPointer,
  HttpAnswers,
  // waiting tasks*
  Tweens,
  Animators,
  // 5. OnLateUpdate*
  LateTweens,
  // tasks that wait for the time after OnLateUpdate*
  CameraRig,
  // waits for the frame's end*
  // 6. drawing
  Effects,  // particles and trails
  BeforeCanvases,
  Layout,
  Draw,
  AfterDraw,
  // 7. destruction*, then what has changed is saved
  Count
};
ENUM_NAMES(FrameSlot, Input, PointerEvents, StepBegin, StepTweens, Movers, Motors, Bodies, Contacts,
           Poses, Navigation, ColliderPointer, HttpAnswers, Tweens, Animators, LateTweens,
           CameraRig, Effects, BeforeCanvases, Layout, Draw, AfterDraw)

// The phases of a frame.
class FrameLoop {
 public:
  // Within a slot the lowest order runs first; equal ones run in the order they were added.
  static void Add(FrameSlot slot, std::function<void()> work, int order = 0);

  // Advances the clock by this many seconds of real time and runs one frame. While the application
  // is paused it only reads what the window system says.
  static void RunFrame(double seconds);

  // While a full-screen overlay covers the game only real time, the network and the overlay's
  // own tree go on.
  static void Suspend(const Ref<SceneObject>& overlay);
  static void Resume();
  static Event<>& Resumed();
  static bool IsSuspended();
  static const Ref<SceneObject>& Overlay();  // the tree that goes on, none while not suspended

  // What each part of a frame costs, in the order of a frame and smoothed over many. Only measured
  // while somebody keeps asking, at least once a second.
  struct PartTime {
    std::string_view name;
    float milliseconds;
  };
  static std::span<const PartTime> PartTimes();
};
