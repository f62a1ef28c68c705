#pragma once

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "sdk/toolbox/singletons.h"

namespace WelkorCommon {

// A record kept as JSON among the preferences, under the key that its class names:
//   struct Progress : DataBase<Progress> { static constexpr char kPref[] = "progress"; ... };
template <class T>
class DataBase {
 public:
  virtual ~DataBase() = default;
  virtual void Describe(Fields& fields) = 0;

  static T* Instance() { return Held() ? &*Held() : nullptr; }  // none before Init

  static void Init() {
    T& record = Held().emplace();
    std::string stored = Preferences::GetText(Pref());
    if (!stored.empty())
      JsonFields::ReadText(stored, JsonFields::Describing(record), JsonFields::Unknown::Skip);
    record.InitData();
  }
  static void Save() {
    if (T* record = Instance())
      Preferences::SetText(Pref(), JsonFields::WriteText(JsonFields::Describing(*record), -1));
  }

 protected:
  virtual void InitData() {}

 private:
  static std::string Pref() {
    if constexpr (requires { T::kPref; }) return T::kPref;
    Log::Info("Cannot find atrtribute: " + ClassName<T>());
    return "";
  }

  static std::optional<T>& Held() {
    static RunStatic<std::optional<T>> s_instance;
    return *s_instance;
  }
};

}  // namespace WelkorCommon
