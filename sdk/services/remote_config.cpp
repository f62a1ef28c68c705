#include "sdk/services/remote_config.h"

#include "engine/core/run_static.h"

namespace Welkor {

static RunStatic<Event<>> s_loadConfigComplete;

Shared<RemoteConfigData> RemoteConfig::CONFIG() { return {}; }
Event<>& RemoteConfig::EventLoadConfigComplete() { return *s_loadConfigComplete; }

}  // namespace Welkor
