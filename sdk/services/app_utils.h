#pragma once

#include <cstdint>

namespace Welkor {

class AppUtils {
 public:
  static int64_t CurrentTimeMiliseconds();  // UTC, since 1970
  static int64_t CurrentTimeSeconds();

  // 25 for version "1.25". In an A/B test the variant's number follows: 25003 for variant 3. 1 for
  // a bad version text.
  static int GetAppVersion();
};

}  // namespace Welkor
