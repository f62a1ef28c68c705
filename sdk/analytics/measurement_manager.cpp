/*
 * Brings the spellings of an ad network's name to one label by a lookup in a fixed table that
 * ignores case.
 */
#include "sdk/analytics/measurement_manager.h"

#include <map>

#include "engine/core/utf8.h"

namespace Welkor {

std::string MeasurementManager::MapNetworkName(const std::string& networkName) {
  // The keys must be in lower case, because the name is lowered before the lookup: "Ad Bridge" is
  // found as "ad bridge" and gives "bridge". A name that is not listed comes back lowered.
  static const std::map<std::string_view, std::string_view> kLabels = {
      {"mediation", "mediation"},
      {"ad mediation", "mediation"},
      {"mediation_network", "mediation"},
      {"bridge", "bridge"},
      {"ad bridge", "bridge"},
      {"bridge_network", "bridge"},
      {"bridge bidding", "bridge"},
      {"third", "third_network"},
      {"third network", "third_network"},
      {"third_network", "third_network"},
      {"house", "house"},
      {"house ads", "house"},
      {"cross promotion", "cross_promotion"},
      {"cross_promotion", "cross_promotion"},
      {"direct", "direct"},
      {"direct sold", "direct"},
      {"test", "test"},
  };
  if (networkName.empty()) return "mediation";
  std::string name = Utf8::ToLower(networkName);
  auto found = kLabels.find(name);
  return found == kLabels.end() ? name : std::string(found->second);
}

}  // namespace Welkor
