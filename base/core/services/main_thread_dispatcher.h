#pragma once

#include <functional>

namespace Parlex {

// Runs work from any thread on the main thread, one piece per frame, in order.
class MainThreadDispatcher {
 public:
  static void Enqueue(std::function<void()> action);
};

}  // namespace Parlex
