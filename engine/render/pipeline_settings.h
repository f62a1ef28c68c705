#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"

// How much the device spends on the 3D picture. Changes act from the next frame on.
class PipelineSettings : public Asset {
 public:
  float renderScale = 1;      // of the 3D picture; canvases keep their sharpness
  float shadowDistance = 50;  // 0: no shadows
  bool softShadows = true;
  bool hdr = false;
  bool depthTexture = false;
  int multisampling = 1;  // samples a pixel, 1: off

  void Describe(Fields& fields) override;
};

// The quality levels of content/quality.json, "Low" to "High", and the one in use.
class Quality {
 public:
  static int LevelCount();
  static std::string LevelName(int level);  // empty for a level that is not there
  static int Level();
  static void SetLevel(int level);

  static Shared<PipelineSettings> LevelSettings(int level);  // may be none
  static Shared<PipelineSettings> DefaultSettings();         // of the project
  static Shared<PipelineSettings> Current();                 // the level's, else the project's

  // Above 1 detail groups keep their better levels for longer.
  static float DetailBias();
  static void SetDetailBias(float bias);
};
