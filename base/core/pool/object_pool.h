#pragma once

#include <algorithm>
#include <functional>
#include <unordered_set>
#include <vector>

#include "engine/scene/scene_object.h"

namespace Parlex {

// Scene objects, or their components, waiting to be used again. The last one returned is the first
// one taken; any that died while waiting are skipped.
template <class T>
class ObjectPool {
 public:
  // Called with each item that is taken or returned. By default they activate and deactivate its
  // object.
  struct Hooks {
    std::function<void(const Ref<T>&)> onGet = [](const Ref<T>& item) {
      ObjectOf(item)->SetActive(true);
    };
    std::function<void(const Ref<T>&)> onRelease = [](const Ref<T>& item) {
      ObjectOf(item)->SetActive(false);
    };
  };

  ObjectPool(std::function<Ref<T>()> create, int mostWaiting, Hooks hooks = {})
      : _create(std::move(create)), _mostWaiting(mostWaiting), _hooks(std::move(hooks)) {}

  // Returns none when the pool is empty and nothing new can be made.
  Ref<T> Get() {
    Ref<T> item;
    while (!item && !_waiting.empty()) {
      item = _waiting.back();
      _waiting.pop_back();
      _waitingIds.erase(item.Id());
      if (!CanBeUsed(item)) item = nullptr;
    }
    if (!item) item = _create();
    if (item) _hooks.onGet(item);
    return item;
  }

  // Ignores an item that is already waiting, and destroys one for which there is no room.
  void Release(const Ref<T>& item) {
    if (!item || _waitingIds.contains(item.Id())) return;
    if (IsFull()) DropDead();
    if (IsFull()) {
      Destroy(ObjectOf(item));
      return;
    }
    _waitingIds.insert(item.Id());
    _hooks.onRelease(item);
    _waiting.push_back(item);
  }

  void Prewarm(int count) {
    std::vector<Ref<T>> taken;
    for (int i = 0; i < count; ++i) taken.push_back(Get());
    for (const Ref<T>& item : taken) Release(item);
  }

  void Clear() {
    _waitingIds.clear();
    for (const Ref<T>& item : std::exchange(_waiting, {}))
      if (item) Destroy(ObjectOf(item));
  }

  int WaitingCount() const { return static_cast<int>(std::ranges::count_if(_waiting, CanBeUsed)); }

 private:
  static Ref<SceneObject> ObjectOf(const Ref<T>& item) {
    if constexpr (std::is_same_v<T, SceneObject>)
      return item;
    else
      return &item->Owner();
  }
  static bool CanBeUsed(const Ref<T>& item) { return item && !ObjectOf(item)->IsDestroyPending(); }

  bool IsFull() const { return static_cast<int>(_waiting.size()) >= _mostWaiting; }
  void DropDead() {
    std::erase_if(_waiting, [this](const Ref<T>& item) {
      if (!CanBeUsed(item)) _waitingIds.erase(item.Id());
      return !CanBeUsed(item);
    });
  }

  std::function<Ref<T>()> _create;
  int _mostWaiting;
  Hooks _hooks;
  std::vector<Ref<T>> _waiting;
  std::unordered_set<uint32_t> _waitingIds;
};

}  // namespace Parlex
