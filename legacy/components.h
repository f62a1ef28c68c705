#pragma once

#include "base/core/components/config_asset.h"
#include "base/core/components/mono_cached.h"
#include "base/core/components/mono_callback.h"

// The older view framework. It shares the base library's machinery and has some rules and all
// singletons of its own: popups, views and ticks of the two never meet.
namespace Yarnkit {

class MonoCallback;

struct MonoRules {
  using Hub = MonoCallback;
  static constexpr bool kJoinsAtFirstFrame = false;
};

using MonoBase = Parlex::BasicMonoBase<MonoRules>;  // ticked while it is enabled
using MonoCached = Parlex::MonoCached;

struct SingletonRules {
  static constexpr bool kInstanceCreates = true;
  static constexpr bool kClosesAtQuit = true;
  static std::string NameOfCreated(std::string_view fullName) {  // "Yarnkit.MonoCallback"
    std::string name(fullName);
    for (size_t at; (at = name.find("::")) != std::string::npos;) name.replace(at, 2, ".");
    return name;
  }
};

// Created by the first caller.
template <class T>
class MonoSingleton : public Parlex::MonoSingleton<T, MonoBase, SingletonRules> {
 public:
  bool PersistAcrossScenes() const override { return true; }
};

class MonoCallback : public Parlex::BasicMonoCallback<MonoSingleton<MonoCallback>> {};

// The one object of a plain class.
template <class T>
class Singleton {
 public:
  static T& Instance() {
    if (!*s_instance) *s_instance = std::make_unique<T>();
    return **s_instance;
  }
  static void SetInstance(std::unique_ptr<T> instance) { *s_instance = std::move(instance); }

 private:
  static inline RunStatic<std::unique_ptr<T>> s_instance;
};

struct ConfigAssetRules {
  static constexpr char kFolder[] = "Yarnkit/ConfigAssets/";
};
template <class T>
using ConfigAssetSingleton = Parlex::ConfigAssetSingleton<T, ConfigAssetRules>;

}  // namespace Yarnkit
