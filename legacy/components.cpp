/*
 * Instantiates the shared component base with this framework's rules and registers two types by
 * name.
 */
#include "legacy/components.h"

#include "engine/core/type_registry.h"

template class Parlex::BasicMonoBase<Yarnkit::MonoRules>;

namespace Yarnkit {

REGISTER_TYPE(MonoBase, "Yarnkit.MonoBase", Component);
REGISTER_TYPE(MonoCallback, "Yarnkit.MonoCallback", MonoBase);

}  // namespace Yarnkit
