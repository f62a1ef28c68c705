#include "game/presentation/ui/ui_global_canvas.h"

#include "engine/core/type_registry.h"
#include "engine/ui/canvas.h"

namespace Game {

REGISTER_TYPE(UIGlobalCanvas, "Game.UIGlobalCanvas", Parlex::MonoBase);

Ref<::Canvas> UIGlobalCanvas::Canvas() { return HasInstance() ? Instance()->_canvas : nullptr; }

Ref<RectTransform> UIGlobalCanvas::CanvasRectTrans() {
  Ref<::Canvas> canvas = Canvas();
  return canvas ? canvas->GetRect() : nullptr;
}

}  // namespace Game
