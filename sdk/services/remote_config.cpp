#include "sdk/services/remote_config.h"

#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

namespace Welkor {

REGISTER_TYPE(LocalRemoteConfig, "Welkor.LocalRemoteConfig", Asset);

static RunStatic<Event<>> s_loadConfigComplete;
static RunStatic<Shared<LocalRemoteConfig>> s_local;

void RemoteConfigData::Describe(Fields& fields) {
  fields("minigameSortOrder", minigameSortOrder);
  fields("isInternetRequiredEnabled", isInternetRequiredEnabled);
}

Shared<RemoteConfigData> RemoteConfig::CONFIG() {
  if (!*s_local) *s_local = Resources::Load<LocalRemoteConfig>("WelkorSdk/Welkor.RemoteConfig");
  if (!*s_local) return {};
  return Shared<RemoteConfigData>({s_local->Pointer(), &(*s_local)->config});
}

Event<>& RemoteConfig::EventLoadConfigComplete() { return *s_loadConfigComplete; }

}  // namespace Welkor
