#pragma once

#include <string>

#include "engine/core/asset.h"
#include "engine/core/event.h"

namespace Welkor {

// Settings that the maker can change from afar.
struct RemoteConfigData {
  std::string minigameSortOrder;
};

class RemoteConfig {
 public:
  static Shared<RemoteConfigData> CONFIG();  // stand-in: none is ever fetched
  static Event<>& EventLoadConfigComplete();
};

}  // namespace Welkor
