#pragma once

#include <optional>

#include "engine/core/maths.h"
#include "engine/scene/component.h"

struct CameraLens {
  float fieldOfView = 60;  // degrees, vertical
  float nearClip = 0.1f;
  float farClip = 500;
  void Describe(Fields& fields);
};

struct CameraPose {
  Vec3 position{0, 0, 0};
  Quat rotation{1, 0, 0, 0};
  CameraLens lens;
};

// A place to look from: by itself the fixed one where its object stands. Among all that are
// enabled the one enabled last owns the main camera; when it goes, the one before returns.
class CameraView : public Component {
 public:
  float FieldOfView() const { return _lens.fieldOfView; }
  void SetFieldOfView(float degrees) { _lens.fieldOfView = degrees; }
  float FarClip() const { return _lens.farClip; }
  void SetFarClip(float distance) { _lens.farClip = distance; }

  // Where this view puts the camera; none leaves the camera where it is. Called once a frame
  // while it is enabled, after every OnLateUpdate.
  virtual std::optional<CameraPose> Place(float delta);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  CameraLens _lens;
};
