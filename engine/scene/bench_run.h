#pragma once

#include "engine/core/clock.h"
#include "engine/scene/application.h"

// The engine as benchmarks need it: without a scene of the game, its time turned by hand.
struct BenchRun {
  explicit BenchRun(ScreenMode screen = ScreenMode::None) {
    StartOptions options;
    options.contentFolder = "/nowhere";
    options.screen = screen;
    Clock::Current().handTurnedRealTime = 0;
    Application::Start(options);
  }
  ~BenchRun() { Application::Stop(); }
  BenchRun(const BenchRun&) = delete;
  BenchRun& operator=(const BenchRun&) = delete;
};
