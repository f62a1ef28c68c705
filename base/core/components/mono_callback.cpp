/*
 * Instantiates MonoBase where its hub is a complete type, and registers both types.
 */
#include "base/core/components/mono_callback.h"

#include "engine/core/type_registry.h"

namespace Parlex {

template class BasicMonoBase<MonoRules>;

REGISTER_TYPE(MonoBase, "Parlex.MonoBase", Component);
REGISTER_TYPE(MonoCallback, "Parlex.MonoCallback", MonoBase);

}  // namespace Parlex
