#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"

// Values at certain times: linear in between, constant before the first and after the last.
template <class T>
struct AnimationTrack {
  std::vector<float> times;
  std::vector<T> values;
  bool steps = false;  // holds each value up to the next time

  T At(float time) const;  // only with values
};

// A movement of a figure: poses over time, by the names of its parts.
class AnimationClip : public Asset {
 public:
  struct Part {
    std::string name;
    AnimationTrack<Vec3> position;  // all of them in the parent's space, empty when not moved
    AnimationTrack<Quat> rotation;
    AnimationTrack<Vec3> scale;
  };

  const std::vector<Part>& Parts() const { return _parts; }
  float Length() const { return _length; }  // seconds, of the last key
  void SetParts(std::vector<Part> parts);

  // Every clip of a .glb file below the content folder, each under its own name. Read once a run;
  // empty when the file cannot be read.
  static std::vector<Shared<AnimationClip>> LoadAll(const std::string& modelPath);

 private:
  std::vector<Part> _parts;
  float _length = 0;
};
