#pragma once

#include <memory>
#include <optional>

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

class NavigationData;

// Where characters can walk in this scene. It is worked out in the background once everything in
// the scene has started, from the solid static colliders on its layers and from the links. One
// for each scene.
class NavigationMesh : public Component {
 public:
  NavigationMesh();
  ~NavigationMesh() override;
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnDestroy() override;

  static Ref<NavigationMesh> Current();  // none when the scene has none

  bool IsReady() const { return _data != nullptr; }
  Event<> ready;  // after each bake
  void Bake();    // again, after the ground has changed; the old one serves until it is done

  // The nearest walkable point within a radius.
  std::optional<Vec3> Nearest(const Vec3& point, float radius) const;

 private:
  friend class NavigationWorld;
  struct Job;
  void Frame();
  void Begin();

  LayerMask _layers{1u << 0 | 1u << 9 | 1u << 10 | 1u << 28 | 1u << 29};
  float _radius = 0.3f;
  float _height = 1.7f;
  float _slopeLimit = 60;  // degrees
  float _stepHeight = 0.3f;
  float _cellSize = 0.15f;

  bool _wantsBake = false;
  std::unique_ptr<Job> _job;
  std::shared_ptr<NavigationData> _data;
};
