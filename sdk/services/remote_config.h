#pragma once

#include <string>

#include "engine/core/asset.h"
#include "engine/core/event.h"
#include "engine/core/fields.h"

namespace Welkor {

// Settings that the maker can change from afar.
struct RemoteConfigData {
  std::string minigameSortOrder;
  bool isInternetRequiredEnabled = true;  // without a connection the game does not go on

  void Describe(Fields& fields);
};

// What the game is shipped with: content/WelkorSdk/Welkor.RemoteConfig.json.
class LocalRemoteConfig : public Asset {
 public:
  RemoteConfigData config;

  void Describe(Fields& fields) override { fields("config", config); }
};

class RemoteConfig {
 public:
  static Shared<RemoteConfigData> CONFIG();  // stand-in: the shipped ones, none is ever fetched
  static Event<>& EventLoadConfigComplete();
};

}  // namespace Welkor
