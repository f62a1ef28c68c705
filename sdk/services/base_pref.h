#pragma once

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/run_static.h"
#include "sdk/services/encrypt_utils.h"

namespace Welkor {

// A record of the services among the preferences, with its key and its text enciphered:
//   class RemotePref : public BasePref<RemotePref> {
//     static constexpr char kPref[] = "remote_pref"; ...
template <class T>
class BasePref {
 public:
  virtual ~BasePref() = default;
  virtual void Describe(Fields& fields) = 0;

  static T& Instance() {
    static RunStatic<std::optional<T>> s_instance;
    if (!*s_instance) Load(s_instance->emplace());
    return **s_instance;
  }

  void Save() {
    Preferences::SetText(PrefName(),
                         EncryptUtils::Encrypt(JsonFields::WriteText(Describing(*this), -1)));
    Preferences::Flush();
  }

 protected:
  virtual void Init() {}  // nothing was stored

 private:
  static std::string PrefName() { return EncryptUtils::Encrypt(T::kPref); }
  static JsonFields::DescribeFunction Describing(BasePref& record) {
    return [&record](Fields& fields) { record.Describe(fields); };
  }

  // An unreadable record counts as none: what it held comes again from the server.
  static void Load(BasePref& record) {
    std::string stored = Preferences::GetText(PrefName());
    if (stored.empty()) return record.Init();
    std::optional<std::string> text = EncryptUtils::Decrypt(stored);
    if (!text ||
        !JsonFields::ReadText(*text, Describing(record), JsonFields::Unknown::Skip).empty())
      Log::Warning(std::string("the stored ") + T::kPref + " is not readable in full");
  }
};

}  // namespace Welkor
