#pragma once

#include "sdk/server/messages.h"
#include "sdk/services/base_pref.h"

namespace Welkor {

// What the game server's client remembers between runs.
class RemotePref : public BasePref<RemotePref> {
 public:
  static constexpr char kPref[] = "remote_pref";

  std::optional<std::string> AccessToken;  // from the last session
  int LaunchCount = 0;
  std::optional<com::welkor::sdk::message::UserInfo> UserInfo;
  int RemoteConfigId = 0;

  void Describe(Fields& fields) override {
    fields("AccessToken", AccessToken);
    fields("LaunchCount", LaunchCount);
    fields("UserInfo", UserInfo);
    fields("RemoteConfigId", RemoteConfigId);
  }
};

}  // namespace Welkor
