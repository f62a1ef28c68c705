#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/scene/rect_transform.h"

class Canvas;

namespace Game {

// The canvas over everything, which outlives the scenes.
class UIGlobalCanvas : public Parlex::MonoSingleton<UIGlobalCanvas> {
 public:
  static Ref<::Canvas> Canvas();  // none without it
  static Ref<RectTransform> CanvasRectTrans();

  bool PersistAcrossScenes() const override { return true; }
  void Describe(Fields& fields) override { fields("_canvas", _canvas); }

 private:
  Ref<::Canvas> _canvas;
};

}  // namespace Game
