#pragma once

#include "engine/core/asset.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"

namespace Parlex {

struct ConfigAssetRules {
  static constexpr char kFolder[] = "Parlex/ConfigAssets/";
};

// The one settings file of its class: content/Parlex/ConfigAssets/<full class name>.json,
// loaded at its first use. Look-up tables are built in OnInitialize.
template <class T, class Rules = ConfigAssetRules>
class ConfigAssetSingleton : public Asset {
 public:
  // Returns none while the file is missing or damaged. That is logged once, and every call looks
  // for the file again.
  static Shared<T> Instance() {
    State& state = *s_state;
    if (state.instance) return state.instance;
    std::string path = Rules::kFolder + FieldTypeName<T>();
    state.instance = Resources::Load<T>(path);
    if (state.instance) {
      static_cast<ConfigAssetSingleton&>(*state.instance).OnInitialize();
    } else if (!state.isMissingSaid && !Resources::Exists(path)) {
      state.isMissingSaid = true;
      Log::Error("the settings file " + path + ".json is missing");
    }
    return state.instance;
  }

  static void Release() {
    if (Shared<T> instance = Instance()) static_cast<ConfigAssetSingleton&>(*instance).OnRelease();
    s_state->instance = nullptr;
    Resources::DropUnused();
  }

 protected:
  // For accessors: returns an object with defaults while the file is missing.
  static const T& Loaded() {
    if (Shared<T> instance = Instance()) return *instance;
    Shared<T>& defaults = s_state->defaults;
    if (!defaults) defaults = Shared<T>::Make();
    return *defaults;
  }

  virtual void OnInitialize() {}
  virtual void OnRelease() {}

 private:
  struct State {
    Shared<T> instance;
    Shared<T> defaults;
    bool isMissingSaid = false;
  };
  static inline RunStatic<State> s_state;
};

template <class T>
using SerializedConfigAssetSingleton = ConfigAssetSingleton<T>;

}  // namespace Parlex
