#include "sdk/ads/native_ad_container.h"

#include "engine/core/type_registry.h"

namespace Welkor {

REGISTER_TYPE(WelkorNativeAdContainer, "Welkor.WelkorNativeAdContainer", Component);

}  // namespace Welkor
