#pragma once

#include "base/core/pool/pool_prefab.h"

namespace Parlex {

// Runs the release hooks of returned objects, one after another. An object takes a frame at least.
class PoolReleaseScheduler {
 public:
  static constexpr int kItemsPerFrame = 16;
  static constexpr int kTaskPerFrame = 32;  // hooks in a row; then it waits for the frame's end

  static void Enqueue(const Ref<PoolPrefabItem>& item);
  static bool IsEnqueued(const Ref<PoolPrefabItem>& item);  // waiting, or its hooks are running
  static int PendingCount();
  static void Clear();  // returns all that wait at once, without their hooks

  static Task<> FlushAsync(int itemsPerFrame = 128);
  static Task<> TaskRelease(Ref<PoolPrefabItem> item);
};

}  // namespace Parlex
