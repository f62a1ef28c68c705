/*
 * Does no clipping itself: it reports to Canvas when it is switched on or off and when its
 * rectangle changes.
 */
#include "engine/ui/rect_mask.h"

#include "engine/core/type_registry.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"

REGISTER_TYPE(RectMask, "RectMask");

void RectMask::OnEnable() { Canvas::GroupJoinedOrLeft(*this); }
void RectMask::OnDisable() { Canvas::GroupJoinedOrLeft(*this); }
void RectMask::OnRectChanged() {
  if (Ref<Canvas> canvas = GetInParents<Canvas>(true)) canvas->GroupsChanged();
}
