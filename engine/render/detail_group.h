#pragma once

#include <vector>

#include "engine/render/renderer.h"

// Shows one of several levels of an object, by how high it stands in the picture:
//   height = size x detail bias / (2 x distance x tan(field of view / 2))
// The first level whose threshold the height reaches is drawn; below the last one, nothing.
class DetailGroup : public Component {
 public:
  struct Level {
    float threshold = 0.1f;  // share of the picture's height
    std::vector<Ref<Renderer>> renderers;
    void Describe(Fields& fields);
  };

  const std::vector<Level>& Levels() const { return _levels; }
  void SetLevels(std::vector<Level> levels);
  float Size() const { return _size; }  // in metres
  void SetSize(float size) { _size = size; }
  void RecalculateBounds();  // centre and size, from the renderers as they stand

  int LevelFor(const Vec3& viewer, float fieldOfView) const;  // -1: nothing is drawn

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  std::vector<Level> _levels;
  float _size = 1;
  Vec3 _center{0, 0, 0};  // in its own space
};
