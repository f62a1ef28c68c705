/*
 * Holds the values for a network check, and apart from them a switch. The static getters go
 * through Loaded() at each call, and Describe ties each field to its name in the settings file.
 */
#pragma once

#include <string>

#include "base/core/components/config_asset.h"
#include "engine/scene/scene_object.h"

namespace Parlex::Internet {

// How to find out whether the network can be reached.
class InternetSettings : public ConfigAssetSingleton<InternetSettings> {
 public:
  static std::string Url() { return Loaded()._url; }
  static int RequestTimeout() { return Loaded()._requestTimeout; }
  static float CheckInterval() { return Loaded()._checkInterval; }
  static Ref<SceneObject> Popup() { return Loaded()._popup; }

  void Describe(Fields& fields) override {
    fields("_url", _url);
    fields("_requestTimeout", _requestTimeout);
    fields("_checkInterval", _checkInterval);
    fields("_popup", _popup);
  }

 private:
  // These starting values are what the getters return when the settings file is missing.
  std::string _url;
  int _requestTimeout = 5;   // seconds
  float _checkInterval = 3;  // seconds
  Ref<SceneObject> _popup;
};

class Internet {
 public:
  static bool IsEnabled() { return *s_isEnabled; }
  static void SetEnabled(bool enabled) { *s_isEnabled = enabled; }

 private:
  // Lives outside the settings asset, so Describe does not cover it.
  static inline RunStatic<bool> s_isEnabled;
};

}  // namespace Parlex::Internet
