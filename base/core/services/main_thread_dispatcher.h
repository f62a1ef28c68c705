#pragma once

#include <functional>

namespace Parlex {

// Runs what any thread hands over on the main thread, one piece a frame, in order.
class MainThreadDispatcher {
 public:
  static void Enqueue(std::function<void()> action);
};

}  // namespace Parlex
