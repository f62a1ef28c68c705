/*
 * Gives the time in UTC and makes one whole number of the app's version text, with the A/B variant
 * worked in when there is one.
 */
#include "sdk/services/app_utils.h"

#include <optional>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/number_text.h"
#include "engine/core/utf8.h"
#include "engine/scene/device_info.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

int64_t AppUtils::CurrentTimeMiliseconds() { return Clock::UtcMilliseconds(); }
int64_t AppUtils::CurrentTimeSeconds() { return CurrentTimeMiliseconds() / 1000; }

static std::optional<int> ReadVersion(const std::string& text) {
  std::vector<std::optional<int64_t>> parts;
  for (std::string_view part : Utf8::Split(text, '.'))
    parts.push_back(NumberText::ParseWhole(part));
  // The second part is the number: "1.25" gives 25. A text with more parts has to begin with 1, so
  // "1.25.3" gives 25 and "2.25.3" nothing.
  if (parts.size() < 2 || (parts.size() > 2 && parts[0] != 1) || !parts[1]) return std::nullopt;
  int number = static_cast<int>(*parts[1]);
  int variant = WelkorSdk::AbTestId();
  // A negative id stands for no A/B test.
  return variant < 0 ? number : variant + number * 1000;
}

int AppUtils::GetAppVersion() {
  if (std::optional<int> version = ReadVersion(DeviceInfo::Facts().version)) return *version;
  Log::Error("Version Code format invalid. You murst use format: 1.1, 1.2, 1.3, ...");
  return 1;
}

}  // namespace Welkor
