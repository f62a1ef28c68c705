#pragma once

#include "engine/ui/raw_image.h"
#include "engine/ui/scroll_view.h"

namespace Parlex {

// A scroll view that starts at its top and raises events for its drags.
class UIScrollRectExtends : public ScrollView {
 public:
  Event<const PointerEvent&> EventBeginDrag, EventDrag, EventEndDrag;

  void Restore();  // back to the top

  void OnEnable() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
};

// Lets a texture run across its image.
class UIRawImageScroller : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  Ref<RawImage> _image;
  float _x = 0, _y = 0;  // in texture widths and heights a second
};

}  // namespace Parlex
