/*
 * Registers the view types under the names that files use, and reads their fields. It also puts
 * the movements of a view's part on the sequence that the view plays forwards to open and
 * backwards to close.
 */
#include "base/ui/view/view.h"

#include "engine/core/type_registry.h"

namespace Parlex {

REGISTER_TYPE(ViewExtra, "Parlex.UIView.ViewExtra");
REGISTER_TYPE(ViewTransition, "Parlex.UIView.ViewTransition");
REGISTER_TYPE(ViewTransitionEntity, "Parlex.UIView.ViewTransitionEntity", MonoBase);
REGISTER_TYPE(View, "Parlex.UIView.View", MonoCached)
    .Callable("Open", &View::Open)
    .Callable("Close", &View::Close);

void ViewPart::DescribePart(Fields& fields) {
  fields("_duration", _duration);
  fields("_insertTime", _insertTime);
  fields("_transitions", _transitions);
}

void ViewPart::Apply(const Sequence& sequence, bool startsAtZero) {
  for (const Owned<ViewTransition>& transition : _transitions) {
    // A part has to be a Component as well, or this cast throws. An empty slot in the list gives a
    // dead tween, which is skipped.
    Tween tween =
        transition ? transition->GetTween(dynamic_cast<Component&>(*this), _duration) : Tween();
    if (!tween.IsAlive()) continue;
    if (_insertTime > 0 || startsAtZero)
      sequence.Insert(_insertTime, tween);
    else
      sequence.Join(tween);
  }
}

// These three flags belong to BasicView, but its own Describe leaves them out.
void View::Describe(Fields& fields) {
  BasicView::Describe(fields);
  fields("_destroyOnClose", _destroyOnClose);
  fields("_destroyOnHide", _destroyOnHide);
  fields("_setInactiveOnCloseIfNotDestroy", _setInactiveOnCloseIfNotDestroy);
}

}  // namespace Parlex
