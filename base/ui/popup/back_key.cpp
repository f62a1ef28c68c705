/*
 * Hands a press of the back key to a single taker, the one whose canvas sorts highest. Take and
 * Leave maintain the list, and a hook in the input slot of the frame loop reads it.
 */
#include "base/ui/popup/back_key.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "engine/core/run_static.h"
#include "engine/input/input.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

namespace Parlex {

namespace {

struct Taker {
  Ref<Component> owner;
  std::function<void()> answer;

  int Height() const {
    Ref<Canvas> canvas = owner->GetInParents<Canvas>(true);
    // A canvas that doesn't override sorting is drawn with its root, so the root's order counts.
    if (canvas && !canvas->OverridesSorting()) canvas = canvas->Root();
    return canvas ? canvas->SortingOrder() : 0;
  }
};
RunStatic<std::vector<Taker>> s_takers;  // in the order in which they came

void AskWhoIsInFront() {
  if (!Input::BackWentDown()) return;
  // Must come before the comparison, because Height dereferences the owner.
  std::erase_if(*s_takers, [](const Taker& taker) { return !taker.owner; });
  if (s_takers->empty()) return;
  // max_element keeps the first of equals, so searching backwards lets the latest taker win.
  auto front = std::ranges::max_element(s_takers->rbegin(), s_takers->rend(), {}, &Taker::Height);
  std::function<void()> answer = front->answer;  // the taker may leave while this runs
  answer();
}

constexpr int kAfterDevices = 1;
const StartHook s_hook(StartMoment::BeforeAnything,
                       [] { FrameLoop::Add(FrameSlot::Input, &AskWhoIsInFront, kAfterDevices); });

}  // namespace

void BackKey::Take(Component& owner, std::function<void()> answer) {
  // An owner that takes the key again moves to the end and has one answer.
  Leave(owner);
  s_takers->push_back({&owner, std::move(answer)});
}

void BackKey::Leave(Component& owner) {
  std::erase_if(*s_takers, [&owner](const Taker& taker) { return taker.owner == &owner; });
}

}  // namespace Parlex
