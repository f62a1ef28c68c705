#pragma once

#include <optional>

#include "base/core/data/data_block.h"
#include "base/core/debug/parlex_debug.h"
#include "legacy/components.h"

namespace Yarnkit {

// Stores whole objects as JSON. On the device they are in the folder "Yarnkit", beside those of the
// base library. Files of the project are only read.
class YDataHelper {
 public:
  static Parlex::BlockFolder& Folder();

  template <class T>
  static void SaveToDevice(T& data, const std::string& fileName) {
    SaveFile(fileName, [&data](Fields& fields) { data.Describe(fields); });
  }
  template <class T>
  static std::unique_ptr<T> LoadFromDevice(const std::string& fileName) {
    return Loaded<T>([&](const auto& block) { return Folder().Load(fileName, block); });
  }
  template <class T>
  static std::unique_ptr<T> LoadFromProject(const std::string& path) {
    return Loaded<T>([&](const auto& block) { return ReadProjectFile(path, block); });
  }
  template <class T>
  static std::unique_ptr<T> Load(std::string_view text) {
    return Loaded<T>([&](const auto& block) { return ReadText(text, block); });
  }

  static void DeleteInDevice(const std::string& fileName) { Folder().Delete(fileName); }
  static void DeleteAllInDevice() { Folder().DeleteAll(); }

 private:
  using Describe = Parlex::BlockFolder::Describe;
  static void SaveFile(const std::string& fileName, const Describe& data);
  static bool ReadProjectFile(const std::string& path, const Describe& block);
  static bool ReadText(std::string_view text, const Describe& block);

  template <class T, class Read>
  static std::unique_ptr<T> Loaded(Read read) {
    auto data = std::make_unique<T>();
    if (!read([&data](Fields& fields) { data->Describe(fields); })) data.reset();
    return data;
  }
};

class YDataBlockHelper {
 public:
  static Event<>& eventDelete();
  static void ClearDeviceData();  // all blocks start with their defaults again
};

struct DataBlockRules {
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

class YDebug : public Parlex::LeveledLog<YDebug> {
 public:
  template <class Message>
  static std::string GetLog(const Message& message, const Color& color = Color::White) {
    return Parlex::ParlexDebug::GetLog(message, color);
  }
  template <class Message>
  requires(!std::is_same_v<Message, Color>) static std::string
      GetLog(const std::string& header, const Message& message,
             const std::optional<Color>& headerColor = {}) {
    return Parlex::ParlexDebug::GetLog(header, message,
                                       headerColor ? *headerColor : HeaderColor(header));
  }
  static Color HeaderColor(const std::string& header);  // the same one each time
};

}  // namespace Yarnkit
