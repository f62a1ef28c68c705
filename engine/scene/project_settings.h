#pragma once

#include <string>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/fields.h"

// content/project.json: what the whole game shares.
class ProjectSettings : public Asset {
 public:
  std::string version;              // of the game
  std::vector<std::string> scenes;  // files below the content folder; the place is the build index
  std::vector<std::string> layers;  // at most 32
  std::vector<std::string> tags;
  std::vector<std::vector<std::string>> ignoringLayers;  // pairs that never touch

  void Describe(Fields& fields) override;

  static const ProjectSettings& Get();
};
