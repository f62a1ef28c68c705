/*
 * Turns the state of the mouse and the fingers into enter, exit, down, up, click, drag and scroll
 * calls on scene objects. RunPointers does this in the frame loop's PointerEvents slot. For a
 * pointer in use, Move first finds what lies under it, and PressDown, Drag and Release then work
 * from that hit. What a pointer is doing is kept in s_state between frames, under its number. An
 * event goes to the nearest object, from the hit graphic upwards, that handles its kind.
 */
#include "engine/ui/event_system.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/scene/application.h"
#include "engine/scene/device_info.h"
#include "engine/scene/frame_loop.h"
#include "engine/ui/canvas_content.h"
#include "engine/ui/debug_panel.h"

REGISTER_TYPE(EventSystem, "EventSystem");

namespace {

using Target = Ref<SceneObject>;

struct Pointer {
  PointerEvent event;
  bool isDown = false;
  bool isOverUi = false;  // when this frame's events were raised
  bool isGone = false;    // a finger that was lifted; forgotten in the next frame
  // The graphic that was hit itself, not the handler found above it.
  Target pressedGraphic;
  Vec2 pressedPoint{0, 0};  // on that graphic
  Target entered;
  Target clickTarget;  // gets a click if the pointer stays on it
  Target dragTarget;   // gets a drag if one begins
};

struct State {
  // In the order they were enabled. The front one is current, and when it is disabled the next one
  // takes over.
  std::vector<EventSystem*> systems;
  std::map<int, Pointer> pointers;
};
RunStatic<State> s_state;

template <class Kind>
std::vector<Ref<Kind>> HandlersOn(const SceneObject& object) {
  std::vector<Ref<Kind>> handlers = object.GetAll<Kind>();
  // The interfaces are not components themselves, so each handler is cast across to Component to
  // ask whether it is active. Disabled ones drop out, and FindHandler then goes on to the parents.
  std::erase_if(handlers, [](const Ref<Kind>& handler) {
    auto* component = dynamic_cast<Component*>(handler.Get());
    return !component || !component->IsActiveAndEnabled();
  });
  return handlers;
}

// The nearest object from here upwards that handles this kind of event.
template <class... Kinds>
Target FindHandler(const Target& from) {
  if (!from) return {};
  // One of the kinds is enough. UpdateHover asks for enter or exit, so an object that handles just
  // one of them is still found.
  for (Transform* at = &from->GetTransform(); at; at = at->Parent())
    if ((!HandlersOn<Kinds>(at->Owner()).empty() || ...)) return &at->Owner();
  return {};
}

// What a handler throws is logged, and the others still get the event.
template <class Kind, class Call>
void Send(const Target& target, Call call) {
  if (!target || !target->ActiveInHierarchy()) return;
  // The list is complete before the first call, so each entry is tested again right before its own
  // turn, after earlier handlers have run.
  for (const Ref<Kind>& handler : HandlersOn<Kind>(*target)) {
    if (!handler) continue;
    Guarded(dynamic_cast<Component*>(handler.Get()), [&] { call(*handler); });
  }
}

// Compares handlers, not graphics: going from a button's label to its icon finds the same button
// and sends nothing. The new target is stored before the calls, and the old one gets its exit
// before the new one gets its enter.
void UpdateHover(Pointer& pointer, bool isPresent) {
  Target next;
  if (isPresent) next = FindHandler<IPointerEnter, IPointerExit>(pointer.event.hit);
  if (next == pointer.entered) return;
  Target left = pointer.entered;
  pointer.entered = next;
  Send<IPointerExit>(left, [&](IPointerExit& handler) { handler.OnPointerExit(pointer.event); });
  Send<IPointerEnter>(next, [&](IPointerEnter& handler) { handler.OnPointerEnter(pointer.event); });
}

// A graphic without filters takes the event, because all_of is true for an empty list.
bool Takes(const Graphic& graphic, const PointerEvent& event) {
  return std::ranges::all_of(graphic.Owner().GetAll<IPointerFilter>(),
                             [&](const auto& filter) { return filter->Takes(event); });
}

// A button shrinks under the pointer that presses it. So until the pointer has moved far enough for
// a drag, it is where the point that it pressed is now.
Vec2 PlaceOnUi(const Pointer& pointer) {
  const PointerEvent& event = pointer.event;
  const Target& graphic = pointer.pressedGraphic;
  if (!pointer.isDown || event.isDragging || !graphic ||
      glm::distance(event.position, event.pressPosition) > EventSystem::DragThreshold())
    return event.position;
  // The reverse of what PressDown stored. With a button 42 wide to each side, pressed 40 from its
  // centre and then scaled to 0.9, the edge is at 37.8 but the pressed point at 36, so it still
  // hits. Without a camera, world coordinates serve as screen coordinates.
  const Vec3 place = graphic->GetTransform().PointToWorld(Vec3(pointer.pressedPoint, 0));
  const Ref<Canvas> canvas = graphic->GetInParents<Canvas>();
  const Camera* camera = canvas ? canvas->PointerCamera() : nullptr;
  return Vec2(camera ? camera->WorldToScreen(place) : place);
}

void Move(Pointer& pointer, const Vec2& position) {
  PointerEvent& event = pointer.event;
  // Needs the old position, so it comes before the assignment. A second Move to the same place
  // gives a delta of zero.
  event.delta = position - event.position;
  event.position = position;
  std::vector<Ref<Graphic>> hits = EventSystem::HitsAt(PlaceOnUi(pointer));
  // Counts hits before the filters are asked, so a graphic that refuses the event still makes the
  // pointer count as over the UI.
  pointer.isOverUi = !hits.empty();
  const auto top = std::ranges::find_if(hits, [&](const auto& hit) { return Takes(*hit, event); });
  event.hit = top == hits.end() ? Target() : Target(&(*top)->Owner());
  UpdateHover(pointer, true);
}

// Relies on the hit of the Move just before it. Click and drag targets are looked up separately,
// so a button inside a list can get the click while the list gets the drag.
void PressDown(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  pointer.isDown = true;
  event.pressPosition = event.position;
  event.isDragging = false;
  event.dragged = nullptr;
  pointer.pressedGraphic = event.hit;
  if (event.hit)
    pointer.pressedPoint =
        PointerToLocalPoint(*event.hit->GetRect(), event.position).value_or(Vec2(0));
  event.pressed = FindHandler<IPointerDown>(event.hit);
  // An object that handles only the up is still remembered as pressed, so that SendUp reaches it.
  if (!event.pressed) event.pressed = FindHandler<IPointerUp>(event.hit);
  pointer.clickTarget = FindHandler<IPointerClick>(event.hit);
  pointer.dragTarget = FindHandler<IPointerDrag>(event.hit);
  // Comes last, so that a handler that calls Cancel finds the whole press recorded.
  Send<IPointerDown>(event.pressed, [&](IPointerDown& handler) { handler.OnPointerDown(event); });
}

// Clears the pressed object afterwards, so the Release that follows a drag does not send a second
// up.
void SendUp(Pointer& pointer) {
  Target pressed = pointer.event.pressed;
  Send<IPointerUp>(pressed, [&](IPointerUp& handler) { handler.OnPointerUp(pointer.event); });
  pointer.event.pressed = nullptr;
}

void Drag(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  if (!pointer.dragTarget || event.delta == Vec2(0)) return;
  if (!event.isDragging) {
    bool atOnce = false;
    Send<IPointerDrag>(pointer.dragTarget,
                       [&](IPointerDrag& handler) { atOnce |= handler.DragsAtOnce(); });
    // The straight distance from the press, not the length of the path. A drag needs more than the
    // threshold unless a handler drags at once.
    float way = glm::length(event.position - event.pressPosition);
    if (!atOnce && way <= EventSystem::DragThreshold()) return;
    event.isDragging = true;
    event.dragged = pointer.dragTarget;
    // From here on the press can no longer become a click. If another object was pressed, it gets
    // its up now; the drag target itself keeps its press until the release.
    pointer.clickTarget = nullptr;
    if (event.pressed != pointer.dragTarget) SendUp(pointer);
    Send<IPointerDrag>(event.dragged, [&](IPointerDrag& handler) { handler.OnBeginDrag(event); });
  }
  // Also runs in the frame where the drag begins, right after OnBeginDrag. If that handler
  // cancelled the pointer, dragged is null and nothing is sent.
  Send<IPointerDrag>(event.dragged, [&](IPointerDrag& handler) { handler.OnDrag(event); });
}

void Release(Pointer& pointer, bool canClick) {
  PointerEvent& event = pointer.event;
  // Cleared before any handler runs, so a Cancel from within one does nothing. The order is up,
  // click, end of drag.
  pointer.isDown = false;
  SendUp(pointer);
  Target clicked = pointer.clickTarget;
  // The pointer must still be over something that leads to the same click handler; sliding off the
  // button before letting go gives no click.
  if (canClick && clicked && FindHandler<IPointerClick>(event.hit) == clicked)
    Send<IPointerClick>(clicked, [&](IPointerClick& handler) { handler.OnPointerClick(event); });
  if (event.isDragging) {
    Target dragged = event.dragged;
    event.isDragging = false;
    Send<IPointerDrag>(dragged, [&](IPointerDrag& handler) { handler.OnEndDrag(event); });
  }
  event.dragged = nullptr;
  pointer.clickTarget = pointer.dragTarget = nullptr;
}

void RunMouse() {
  Pointer& mouse = s_state->pointers[PointerEvent::kMouse];
  bool isTaken = DebugPanel::HasPointer();
  bool wentDown = Input::WentDown(MouseButton::Left), wentUp = Input::WentUp(MouseButton::Left);
  // The panel keeps the mouse from the game only while nothing is pressed. A press that began in
  // the game is followed to its end, even across the panel.
  if (isTaken && !mouse.isDown) {
    mouse.event.hit = nullptr;
    mouse.isOverUi = true;
    UpdateHover(mouse, false);
    return;
  }
  Move(mouse, Input::MousePosition());
  if (mouse.isDown) Drag(mouse);
  // An old press ends before a new one starts. Clearing wentUp keeps the same up from also ending
  // the new press.
  if (mouse.isDown && wentUp) {
    Release(mouse, true);
    wentUp = false;
  }
  if (wentDown && !mouse.isDown) {
    PressDown(mouse);
    if (wentUp || !Input::IsHeld(MouseButton::Left)) {  // a click shorter than a frame
      // Looks again at what is under the mouse, since the down handler may have changed the UI.
      Move(mouse, mouse.event.position);
      Release(mouse, true);
    }
  }
  if (float wheel = Input::Wheel(); wheel != 0)
    Send<IPointerScroll>(FindHandler<IPointerScroll>(mouse.event.hit),
                         [&](IPointerScroll& handler) {
                           handler.OnScroll(mouse.event, {0, wheel});
                         });
}

void RunFinger(const Touch& touch) {
  auto [place, isNew] = s_state->pointers.try_emplace(touch.finger);
  Pointer& pointer = place->second;
  bool lands = touch.phase == TouchPhase::Began;
  if (lands && pointer.isDown) Release(pointer, true);  // lifted and back within a frame
  if (isNew || lands) {
    pointer.event.id = touch.finger;
    // Makes the delta of the coming Move zero. A finger lifted at x 100 that lands at 500 would
    // otherwise report a jump of 400.
    pointer.event.position = touch.position;
  }
  Move(pointer, touch.position);
  if (lands) PressDown(pointer);
  if (pointer.isDown) Drag(pointer);
  if (touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled) return;
  if (pointer.isDown) Release(pointer, touch.phase == TouchPhase::Ended);
  UpdateHover(pointer, false);
  // The entry stays until the next RunPointers, so IsPointerOver can still answer for this finger
  // during the rest of the frame.
  pointer.isGone = true;
}

// Releases everything that is pressed. A finger that stays down does not count as a new press
// later.
void LetGoOfAll() {
  // The map is emptied before the handlers run. A finger still down later comes back as a new
  // entry without a press, because it is not in its Began phase.
  for (auto& [id, pointer] : std::exchange(s_state->pointers, {})) {
    if (pointer.isDown) Release(pointer, false);
    UpdateHover(pointer, false);
  }
}

void RunPointers() {
  std::erase_if(s_state->pointers, [](const auto& entry) { return entry.second.isGone; });
  if (!EventSystem::Current()) return LetGoOfAll();
  RunMouse();
  for (const Touch& touch : Input::Touches())
    if (!touch.isMouse) RunFinger(touch);
}

bool StartPointers() {
  FrameLoop::Add(FrameSlot::PointerEvents, &RunPointers);
  return true;
}
EngineModule s_pointerEvents(StartOrder::PointerEvents, "pointer events", &StartPointers, nullptr);

}  // namespace

void EventSystem::OnEnable() { s_state->systems.push_back(this); }
void EventSystem::OnDisable() { std::erase(s_state->systems, this); }

Ref<EventSystem> EventSystem::Current() {
  return s_state->systems.empty() ? nullptr : s_state->systems.front();
}

std::vector<Ref<Graphic>> EventSystem::HitsAt(const Vec2& screenPoint) {
  std::vector<Ref<Graphic>> hits;
  if (!Current()) return hits;
  // Hits are tested against rectangles, so the layout has to be up to date first.
  Canvas::LayOutAll();
  for (Canvas* canvas : CanvasPass::FromTop()) {
    CanvasContent* content = CanvasPass::ContentOf(*canvas);
    if (!content || !canvas->TakesPointer() || !canvas->GetRect()) continue;
    // While the loop is suspended with an overlay, canvases outside that overlay take no hits.
    if (FrameLoop::IsSuspended() && FrameLoop::Overlay() &&
        !canvas->GetTransform().IsBelow(FrameLoop::Overlay()->GetTransform()))
      continue;
    std::optional<Vec2> point = screenPoint;
    if (content->IsInWorld()) {
      Ref<Camera> camera = Camera::Main();
      if (!camera) continue;
      point = ScreenToLocalPoint(*canvas->GetRect(), screenPoint, camera.Get());
    }
    if (!point) continue;
    std::vector<Graphic*> graphics;
    content->FindHits(*point, graphics);
    hits.insert(hits.end(), graphics.begin(), graphics.end());
  }
  return hits;
}

bool EventSystem::IsPointerOver(int pointer) {
  if (!Current()) return false;
  // RunPointers leaves touches that stand for the mouse to RunMouse, so their state is found under
  // the mouse's number.
  for (const Touch& touch : Input::Touches())
    if (touch.finger == pointer && touch.isMouse) pointer = PointerEvent::kMouse;
  auto found = s_state->pointers.find(pointer);
  return found != s_state->pointers.end() && found->second.isOverUi;
}

// A sixteenth of an inch, but at least 10 pixels: 96 dots per inch would give 6 and so yields 10,
// while 320 yields 20.
float EventSystem::DragThreshold() { return std::max(10.0f, DeviceInfo::Facts().dotsPerInch / 16); }

// The entry stays in the map, so hovering goes on, but nothing is pressed until the next down. A
// running drag gets its end.
void EventSystem::Cancel(int pointer) {
  auto found = s_state->pointers.find(pointer);
  if (found != s_state->pointers.end() && found->second.isDown) Release(found->second, false);
}
