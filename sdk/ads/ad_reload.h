#pragma once

#include "sdk/platform/ad_unit.h"

namespace Welkor {

// Loads an ad again after its loads have failed.
class AdReload : public Object {
 public:
  // Returns the seconds to wait after this many failures in a row; below 0 it gives up.
  using Delay = double (*)(int failures);

  AdReload(AdUnit& ad, Delay delay) : _ad(ad), _delay(delay) {
    ad.loaded.Add(this, &AdReload::OnLoaded);
    ad.loadFailed.Add(this, &AdReload::OnFailed);
  }

 private:
  void OnLoaded() {
    _failures = 0;
    _reload.Stop();
  }
  void OnFailed() {
    _reload.Stop();
    _reload = LoadAfter(_delay(++_failures));
  }
  Task<> LoadAfter(double seconds) {
    if (seconds < 0) co_return;
    co_await WaitSeconds(seconds, TaskClock::Real);
    _ad.Load();
  }

  AdUnit& _ad;
  Delay _delay;
  int _failures = 0;
  Task<> _reload;
};

}  // namespace Welkor
