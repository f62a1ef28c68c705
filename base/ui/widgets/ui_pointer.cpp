#include "base/ui/widgets/ui_pointer.h"

#include "engine/core/type_registry.h"

namespace Parlex::Utilities::UI {

REGISTER_TYPE(UIPointerClick, "Parlex.Utilities.UI.UIPointerClick", MonoBase);
REGISTER_TYPE(UIPointerDrag, "Parlex.Utilities.UI.UIPointerDrag", Component);

}  // namespace Parlex::Utilities::UI
