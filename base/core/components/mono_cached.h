#pragma once

#include <typeindex>
#include <unordered_map>
#include <unordered_set>

#include "base/core/components/mono_base.h"

namespace Parlex {

// A component that no hub ticks; its owner has to.
class MonoCached : public PlacedComponent {
 public:
  virtual void Tick() {}
  virtual void LateTick() {}
  virtual void FixedTick() {}
};

// Caches one component per class from its object and its children, until that component is
// destroyed.
class MonoCachedFast : public MonoCached {
 public:
  template <class T>
  Ref<T> GetCached(bool includeInactive = true, bool retryIfMissing = true) {
    auto found = _componentCache.find(typeid(T));
    if (found != _componentCache.end()) {
      if (found->second) return found->second.template As<T>();
      _componentCache.erase(found);
    }
    if (!retryIfMissing && _missingCache.contains(typeid(T))) return {};
    Ref<T> component = Get<T>();
    if (!component) component = GetInChildren<T>(includeInactive);
    if (component) {
      _componentCache[typeid(T)] = component;
      _missingCache.erase(typeid(T));
    } else {
      _missingCache.insert(typeid(T));
    }
    return component;
  }
  template <class T>
  void ClearCached() {
    _componentCache.erase(typeid(T));
    _missingCache.erase(typeid(T));
  }
  void ClearAllCached() {
    _componentCache.clear();
    _missingCache.clear();
  }

 private:
  std::unordered_map<std::type_index, Ref<Component>> _componentCache;
  std::unordered_set<std::type_index> _missingCache;
};

// Looks every class up once on its own object, misses included, until the cache is cleared.
template <class Base>
class CachedOnce : public Base {
 public:
  template <class T>
  Ref<T> GetCached() {
    return GetCachedInterface<T>();
  }
  template <class T>
  Ref<T> GetCachedInterface() {
    const auto& all = Resolve<T>();
    return all.empty() ? Ref<T>() : all.front().template As<T>();
  }
  template <class T>
  std::vector<Ref<T>> GetCachedInterfaces() {
    std::vector<Ref<T>> found;
    for (const Ref<Component>& component : Resolve<T>())
      found.push_back(component.template As<T>());
    return found;
  }
  void ClearComponentCache() { _cache.clear(); }

 private:
  template <class T>
  const std::vector<Ref<Component>>& Resolve() {
    auto [entry, isNew] = _cache.try_emplace(typeid(T));
    if (isNew)
      for (const auto& component : this->Owner().Components())
        if (dynamic_cast<T*>(component.get())) entry->second.push_back(component.get());
    return entry->second;
  }
  std::unordered_map<std::type_index, std::vector<Ref<Component>>> _cache;
};
using MonoCachedOpt = CachedOnce<MonoCached>;
using MonoBaseOpt = CachedOnce<MonoBase>;

// Knows the component T that it belongs to, in its children or parents.
template <class T>
class MonoCachedHub : public MonoCached {
 public:
  Ref<T> Hub() {
    if (!_hub) _hub = GetInChildren<T>();
    if (!_hub) _hub = GetInParents<T>();
    return _hub;
  }

 private:
  Ref<T> _hub;
};

}  // namespace Parlex

namespace Game {
using MonoCached = Parlex::MonoCached;
}
