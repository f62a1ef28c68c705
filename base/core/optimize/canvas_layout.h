#pragma once

#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "engine/ui/layout_group.h"

namespace Parlex {

// Lets a layout group arrange its children for some frames after every enable, then switches it
// off.
class OptCanvasLayout : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

  Ref<::LayoutGroup> LayoutGroup();

 private:
  Task<> Run(CancelToken token);

  Ref<::LayoutGroup> _layoutGroup;  // the first on its object or below when none is set
  int _waitForFrameCount = 1;
  CancelToken _cancelToken;
};

}  // namespace Parlex
