#pragma once

#include <optional>

#include "base/core/data/data_block.h"
#include "base/core/debug/parlex_debug.h"
#include "legacy/components.h"

namespace Yarnkit {

// Whole objects as JSON. On the device they lie in the folder "Yarnkit", beside those of the base
// library; what the project brings is only read.
class YDataHelper {
 public:
  static Parlex::BlockFolder& Folder();

  template <class T>
  static void SaveToDevice(T& data, const std::string& fileName) {
    Folder().Save(fileName, [&data](Fields& fields) { data.Describe(fields); });
  }
  template <class T>
  static std::optional<T> LoadFromDevice(const std::string& fileName) {
    return Loaded<T>([&](const auto& block) { return Folder().Load(fileName, block); });
  }
  template <class T>
  static std::optional<T> LoadFromProject(const std::string& path) {
    return Loaded<T>([&](const auto& block) { return ReadProjectFile(path, block); });
  }
  template <class T>
  static std::optional<T> Load(std::string_view text) {
    return Loaded<T>([&](const auto& block) { return ReadText(text, block); });
  }

  static void DeleteInDevice(const std::string& fileName) { Folder().Delete(fileName); }
  static void DeleteAllInDevice() { Folder().DeleteAll(); }

 private:
  using Describe = Parlex::BlockFolder::Describe;
  static bool ReadProjectFile(const std::string& path, const Describe& block);
  static bool ReadText(std::string_view text, const Describe& block);

  template <class T, class Read>
  static std::optional<T> Loaded(Read read) {
    std::optional<T> data(std::in_place);
    if (!read([&data](Fields& fields) { data->Describe(fields); })) data.reset();
    return data;
  }
};

class YDataBlockHelper {
 public:
  static Event<>& eventDelete();
  static void ClearDeviceData();  // all blocks start anew
};

struct DataBlockRules {
  using Hub = MonoCallback;
  static Parlex::BlockFolder& Folder() { return YDataHelper::Folder(); }
};

// A save block of this framework.
template <class T>
class YDataBlock : public Parlex::DataBlock<T, DataBlockRules> {
 public:
  void Init() override {
    Parlex::DataBlock<T, DataBlockRules>::Init();
    YDataBlockHelper::eventDelete().Add(this, &YDataBlock::OnDelete);
  }

 private:
  void OnDelete() { this->Drop(); }
};

// Messages whose headers get a colour each. Called through YARNKIT_DEBUG, which release builds
// leave out:
//   YARNKIT_DEBUG(LogWarning("Pool", "full"));
#define YARNKIT_DEBUG(...) DEVELOPMENT_ONLY(::Yarnkit::YDebug::__VA_ARGS__)

class YDebug {
 public:
  template <class T = void, class... Args>
  static void Log(const Args&... args) {
    ::Log::Info(Text<T>(args...));
  }
  template <class T = void, class... Args>
  static void LogWarning(const Args&... args) {
    ::Log::Warning(Text<T>(args...));
  }
  template <class T = void, class... Args>
  static void LogError(const Args&... args) {
    ::Log::Error(Text<T>(args...));
  }
  static Color HeaderColor(const std::string& header);  // the same one each time

 private:
  template <class T, class... Args>
  static std::string Text(const Args&... args) {
    if constexpr (std::is_void_v<T>)
      return Line(args...);
    else
      return Line(FieldTypeName<T>(), args...);
  }
  template <class Message>
  static std::string Line(const Message& message) {
    return Parlex::ParlexDebug::GetLog(message);
  }
  template <class Message>
  static std::string Line(const Message& message, const Color& color) {
    return Parlex::ParlexDebug::GetLog(message, color);
  }
  template <class Message>
  requires(!std::is_same_v<Message, Color>) static std::string
      Line(const std::string& header, const Message& message) {
    return Line(header, message, HeaderColor(header));
  }
  template <class Message>
  static std::string Line(const std::string& header, const Message& message, const Color& color) {
    return Parlex::ParlexDebug::GetLog(header, message, color);
  }
};

}  // namespace Yarnkit
