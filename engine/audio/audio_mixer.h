#pragma once

#include <string_view>
#include <vector>

#include "engine/core/asset.h"

class Fields;

// A group of sources that share one volume. Each group has a settings file of the same name.
class AudioMixerGroup : public Asset {
 public:
  void Describe(Fields& fields) override;

  float Level() const { return _level; }
  void SetLevel(float level) { _level = level; }  // also for what is playing

 private:
  float _level = 1;
};

// A set of groups.
class AudioMixer : public Asset {
 public:
  void Describe(Fields& fields) override;

  Shared<AudioMixerGroup> Find(std::string_view exactName) const;  // none when it has none
  void Add(Shared<AudioMixerGroup> group) { _groups.push_back(std::move(group)); }

 private:
  std::vector<Shared<AudioMixerGroup>> _groups;
};
