#pragma once

#include <string>

#include "base/core/components/config_asset.h"

namespace Parlex::AppStore {

// Where to find the game's page in the store's web catalogue.
class AppStoreSettings : public ConfigAssetSingleton<AppStoreSettings> {
 public:
  std::string Address() const;  // empty while the game is in no store

  void Describe(Fields& fields) override;

 private:
  std::string _address;  // "{0}" stands for the application's identifier
  std::string _applicationId;
};

// Stands in for a store's review service, which this machine does not have.
struct ReviewAnswers {
  bool hasInformation = false;
  bool canShow = false;
};

// Asks the player for a review, or opens the game's page where that is impossible.
class AppStore {
 public:
  static void Init();    // fetches what a review needs
  static void Review();  // cancels the previous call if it still runs
  static void OpenStore();

  static ReviewAnswers& Answers();
};

}  // namespace Parlex::AppStore
