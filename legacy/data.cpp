/*
 * Writes and reads whole objects as JSON, has loaded blocks drop their contents when the device
 * data is cleared, and picks header colours for log messages. Saving and loading on the device
 * share one folder object, and a failed save ends in the log without reaching the caller.
 */
#include "legacy/data.h"

#include "engine/core/files.h"
#include "engine/core/json_fields.h"

namespace Yarnkit {

// ---- Files

static constexpr size_t kLargestFile = 4 << 20;  // bytes; longer texts can't be parsed

Parlex::BlockFolder& YDataHelper::Folder() {
  static RunStatic<Parlex::BlockFolder> folder{
      [] { return Parlex::BlockFolder("Yarnkit", kLargestFile); }};
  return *folder;
}

void YDataHelper::SaveFile(const std::string& fileName, const Describe& data) {
  const std::string text = JsonFields::WriteText(data);
  // Checked before writing, so a text that is too long leaves an earlier file as it was.
  if (text.size() > kLargestFile)
    return Log::Error("Save failed: " + fileName + " would be larger than 4 MB");
  FileResult written = Files::Write(Folder().PathOf(fileName), text);
  if (!written) Log::Error("Save failed: " + written.error);
}

bool YDataHelper::ReadText(std::string_view text, const Describe& block) {
  // An empty result means no error. Keys that the object doesn't describe are skipped and don't
  // fail the load.
  return JsonFields::ReadText(text, block, JsonFields::Unknown::Skip).empty();
}

bool YDataHelper::ReadProjectFile(const std::string& path, const Describe& block) {
  std::optional<std::string> text = Files::ReadText(Files::ContentPath(path));
  return text && ReadText(*text, block);
}

Event<>& YDataBlockHelper::eventDelete() {
  static RunStatic<Event<>> event;
  return *event;
}

void YDataBlockHelper::ClearDeviceData() {
  eventDelete().Raise();
  YDataHelper::DeleteAllInDevice();
}

// ---- Messages

// Goes around the colour circle in steps that are easy to tell apart.
Color YDebug::HeaderColor(const std::string& header) {
  constexpr float kFirstHue = 0.5f, kStep = 0.075f;
  static RunStatic<std::map<std::string, Color>> colors;
  auto [found, isNew] = colors->try_emplace(header);
  if (isNew) {
    // The first header gets 0.5, which is cyan, and the second 0.575. Past 1 the hue turns back:
    // the eighth would be at 1.025 and gets 0.975.
    float hue = PingPong(kFirstHue + kStep * static_cast<float>(colors->size() - 1), 1);
    auto channel = [hue](float shift) {
      return Clamp01(std::abs(Repeat(hue + shift, 1) * 6 - 3) - 1);
    };
    found->second = {channel(0), channel(2 / 3.0f), channel(1 / 3.0f), 1};
  }
  return found->second;
}

}  // namespace Yarnkit
