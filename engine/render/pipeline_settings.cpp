/*
 * Keeps the quality levels and the one in use. ReadQuality fills a QualityFile from quality.json,
 * turns each of its entries into a PipelineSettings and keeps the result in s_quality, which all
 * functions of Quality read. The names stay in file.levels and the settings in a second list, with
 * the same index for both. Callers get the shared settings themselves and not copies, so what they
 * change in them holds for everyone who uses that level.
 */
#include "engine/render/pipeline_settings.h"

#include <algorithm>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"

REGISTER_TYPE(PipelineSettings, "PipelineSettings", Asset);

namespace {

// The defaults hold for fields that an entry of the file leaves out. They differ from those of
// PipelineSettings: soft shadows are off here.
struct LevelEntry {
  std::string name;
  // If false, the level has a name only, and Quality::Current falls back to the default settings.
  bool hasSettings = true;
  float renderScale = 1, shadowDistance = 50;
  bool softShadows = false, hdr = false, depthTexture = false;
  int multisampling = 1;

  void Describe(Fields& fields) {
    fields("name", name);
    fields("hasSettings", hasSettings);
    fields("renderScale", renderScale);
    fields("shadowDistance", shadowDistance);
    fields("softShadows", softShadows);
    fields("hdr", hdr);
    fields("depthTexture", depthTexture);
    fields("multisampling", multisampling);
  }
};

struct QualityFile {
  // Used as it stands if there is no quality.json, with level 2, "Balanced", in use. The values
  // are given by position, so new fields of LevelEntry belong at its end or have to be added here
  // too.
  std::vector<LevelEntry> levels{{"Low", true, 1, 30, false, false, false, 1},
                                 {"Medium", true, 1, 50, false, false, false, 1},
                                 {"Balanced", true, 1, 50, true, false, false, 4},
                                 {"High", true, 1, 50, true, false, true, 4}};
  int level = 2;
  void Describe(Fields& fields) {
    fields("levels", levels);
    fields("level", level);
  }
};

struct QualityLevels {
  QualityFile file;
  // Has exactly one element for each entry of file.levels; LevelName relies on that when it checks
  // against LevelCount.
  std::vector<Shared<PipelineSettings>> settings;  // of each level, may be none
  Shared<PipelineSettings> standard;
  int level = 0;
  float detailBias = 1;
};

Shared<PipelineSettings> MakeSettings(const LevelEntry& entry) {
  auto settings = Shared<PipelineSettings>::Make();
  settings->SetName(entry.name);
  settings->renderScale = entry.renderScale;
  settings->shadowDistance = entry.shadowDistance;
  settings->softShadows = entry.softShadows;
  settings->hdr = entry.hdr;
  settings->depthTexture = entry.depthTexture;
  settings->multisampling = entry.multisampling;
  return settings;
}

QualityLevels ReadQuality() {
  QualityLevels state;
  // A missing file is no error, and problems in a file are only reported: the fields they concern
  // do not stop the rest.
  if (auto text = Files::ReadText(Files::ContentPath("quality.json")))
    for (const auto& problem : JsonFields::ReadText(*text, JsonFields::Describing(state.file),
                                                    JsonFields::Unknown::Report))
      Log::Error("quality.json: " + problem.field + " " + problem.message);
  for (const LevelEntry& entry : state.file.levels)
    state.settings.push_back(entry.hasSettings ? MakeSettings(entry) : nullptr);
  // Only the name is given, so this has the defaults of LevelEntry: scale 1, shadows up to 50 m,
  // no multisampling.
  state.standard = MakeSettings({.name = "Default"});
  // With 4 levels, a 7 becomes 3 and a -1 becomes 0. The inner max keeps the upper limit at 0 when
  // there are no levels, as clamp needs a range that is not reversed.
  state.level =
      std::clamp(state.file.level, 0, std::max(0, static_cast<int>(state.settings.size()) - 1));
  return state;
}
RunStatic<QualityLevels> s_quality{&ReadQuality};

}  // namespace

void PipelineSettings::Describe(Fields& fields) {
  fields("renderScale", renderScale);
  fields("shadowDistance", shadowDistance);
  fields("softShadows", softShadows);
  fields("hdr", hdr);
  fields("depthTexture", depthTexture);
  fields("multisampling", multisampling);
}

int Quality::LevelCount() { return static_cast<int>(s_quality->settings.size()); }

std::string Quality::LevelName(int level) {
  return level >= 0 && level < LevelCount()
             ? s_quality->file.levels[static_cast<size_t>(level)].name
             : "";
}

int Quality::Level() { return s_quality->level; }
void Quality::SetLevel(int level) {
  // A level that is not there is ignored and the old one stays in use.
  if (level >= 0 && level < LevelCount()) s_quality->level = level;
}

Shared<PipelineSettings> Quality::LevelSettings(int level) {
  return level >= 0 && level < LevelCount() ? s_quality->settings[static_cast<size_t>(level)]
                                            : nullptr;
}
Shared<PipelineSettings> Quality::DefaultSettings() { return s_quality->standard; }
Shared<PipelineSettings> Quality::Current() {
  // Null for a level without settings and also when there are no levels at all.
  Shared<PipelineSettings> own = LevelSettings(Level());
  return own ? own : DefaultSettings();
}

float Quality::DetailBias() { return s_quality->detailBias; }
// A negative bias counts as 0.
void Quality::SetDetailBias(float bias) { s_quality->detailBias = std::max(0.0f, bias); }
