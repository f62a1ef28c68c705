/*
 * Registers InternetSettings as an asset type under its full name.
 */
#include "base/core/services/internet_settings.h"

#include "engine/core/type_registry.h"

namespace Parlex::Internet {

REGISTER_TYPE(InternetSettings, "Parlex.Internet.InternetSettings", Asset);

}  // namespace Parlex::Internet
