/*
 * Switches a layout group on at each enable and off again after the set number of frames, or at
 * once when disabled. Each enable cancels the run before it, so an old wait can't cut the new one
 * short.
 */
#include "base/core/optimize/canvas_layout.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"

namespace Parlex {

REGISTER_TYPE(OptCanvasLayout, "Parlex.OptCanvasLayout", Component);

void OptCanvasLayout::Describe(Fields& fields) {
  fields("_layoutGroup", _layoutGroup);
  fields("_waitForFrameCount", _waitForFrameCount);
}

Ref<::LayoutGroup> OptCanvasLayout::LayoutGroup() {
  // Searched for again on later calls while none is found.
  if (!_layoutGroup) _layoutGroup = GetInChildren<::LayoutGroup>();
  return _layoutGroup;
}

void OptCanvasLayout::OnEnable() {
  _cancelToken.Cancel();
  Run(_cancelToken);
}

void OptCanvasLayout::OnDisable() {
  _cancelToken.Cancel();
  if (_layoutGroup) _layoutGroup->SetEnabled(false);
}

Task<> OptCanvasLayout::Run(CancelToken token) {
  if (!LayoutGroup()) co_return;
  _layoutGroup->SetEnabled(true);
  co_await WaitFrames(_waitForFrameCount, token);
  // The group may have been destroyed during the wait.
  if (_layoutGroup) _layoutGroup->SetEnabled(false);
}

}  // namespace Parlex
