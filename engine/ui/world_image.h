#pragma once

#include <memory>
#include <vector>

#include "engine/text/graphic.h"

class Camera;

// Shows 3D objects inside the interface: just those given to it and what hangs on them, on a
// transparent background. It costs nothing while it is hidden.
class WorldImage : public Graphic {
 public:
  WorldImage();
  ~WorldImage() override;

  void Add(const Ref<SceneObject>& object);  // a destroyed one drops out by itself
  void Remove(const Ref<SceneObject>& object);
  void Follow(const Ref<SceneObject>& object);  // the view stays on it; none: stands still

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnLateUpdate() override;
  void Fill(GraphicMesh& mesh) override;

 private:
  void Refresh();
  IVec2 PixelSize() const;

  struct View;
  std::unique_ptr<View> _view;
  std::vector<Ref<SceneObject>> _objects;
  Ref<SceneObject> _followed;
  // Where the eye stands and what it looks at, in metres from the followed or first object.
  Vec3 _eye{0, 1.2f, 4}, _target{0, 1, 0};
  float _fieldOfView = 40;
  bool _isShowing = false;
  bool _isPlaced = false;
};
