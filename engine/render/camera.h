#pragma once

#include <vector>

#include "engine/core/enum_names.h"
#include "engine/render/ray.h"
#include "engine/render/texture.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

enum class ClearMode { Sky, Color, DepthOnly };
ENUM_NAMES(ClearMode, Sky, Color, DepthOnly)

// Looks along its object's forward direction. Cameras draw in their order, later ones over the
// finished picture of earlier ones.
class Camera : public Component {
 public:
  ~Camera() override;
  static Ref<Camera> Main();              // the first enabled one marked so, may be none
  static std::vector<Ref<Camera>> All();  // enabled ones, in drawing order

  void SetMain(bool main) { _main = main; }
  bool IsOrthographic() const { return _orthographic; }
  void SetOrthographic(bool orthographic) { _orthographic = orthographic; }
  float FieldOfView() const { return _fieldOfView; }  // from bottom to top, in degrees
  void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
  float OrthographicSize() const { return _orthographicSize; }  // half the height, in metres
  void SetOrthographicSize(float size) { _orthographicSize = size; }
  float Near() const { return _near; }
  void SetNear(float distance) { _near = distance; }
  float Far() const { return _far; }
  void SetFar(float distance) { _far = distance; }
  int Order() const { return _order; }
  void SetOrder(int order) { _order = order; }
  LayerMask Layers() const { return _layers; }

  ClearMode Clear() const { return _clear; }
  void SetClear(ClearMode mode) { _clear = mode; }
  const Color& Background() const { return _background; }
  void SetBackground(const Color& color) { _background = color; }

  bool PostProcessing() const { return _postProcessing; }
  void SetPostProcessing(bool on) { _postProcessing = on; }
  void SetDepthTexture(bool on) { _depthTexture = on; }  // changes nothing: there always is one
  int RendererIndex() const { return _rendererIndex; }   // 0 plain, 1 with highlights
  void SetRendererIndex(int index) { _rendererIndex = index; }

  const Shared<RenderTarget>& Target() const { return _target; }  // none: the screen
  void SetTarget(Shared<RenderTarget> target) { _target = std::move(target); }
  // Shows only these objects and what is below them, and no other camera shows them.
  void SetOwnObjects(std::vector<Ref<SceneObject>> objects);
  const std::vector<Ref<SceneObject>>& OwnObjects() const { return _ownObjects; }

  // Pixels and viewport shares (0 to 1) count from the lower left; z is the distance along the
  // looking direction, below 0 behind the camera.
  Vec3 WorldToScreen(const Vec3& point) const;
  Vec3 WorldToViewport(const Vec3& point) const;
  Vec3 ScreenToWorld(const Vec3& point) const;
  Vec3 ViewportToWorld(const Vec3& point) const;
  Ray ScreenToRay(const Vec2& point) const;
  Ray ViewportToRay(const Vec2& point) const;
  IVec2 PixelSize() const;
  float Aspect() const;

  Mat4 ViewMatrix() const;
  Mat4 ProjectionMatrix() const { return ProjectionFor(Aspect()); }
  Mat4 ProjectionFor(float aspect) const;

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool _main = false;
  bool _orthographic = false;
  float _fieldOfView = 60, _orthographicSize = 5;
  float _near = 0.1f, _far = 500;
  int _order = 0;
  LayerMask _layers = LayerMask::Everything();
  ClearMode _clear = ClearMode::Sky;
  Color _background{0.55f, 0.82f, 1, 1};
  bool _postProcessing = true, _depthTexture = true;
  int _rendererIndex = 1;
  Shared<RenderTarget> _target;
  std::vector<Ref<SceneObject>> _ownObjects;
};

// The one light. It shines along its object's forward direction.
class Sun : public Component {
 public:
  static Ref<Sun> Current();  // the enabled one that came last, may be none

  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color) { _color = color; }
  float Intensity() const { return _intensity; }
  float ShadowStrength() const { return _shadowStrength; }  // 0 none, 1 no sun at all

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Color _color{1, 0.96f, 0.88f, 1};
  float _intensity = 1;
  float _shadowStrength = 0.65f;
};

// The colours around everything: the sky, the light that comes from it, and the haze in which
// far things vanish.
class Sky : public Component {
 public:
  static Ref<Sky> Current();  // the enabled one that came last, may be none

  const Color& Top() const { return _top; }
  const Color& Horizon() const { return _horizon; }
  const Color& Ground() const { return _ground; }  // below the horizon
  float Ambient() const { return _ambient; }       // how strongly these colours light things

  bool Haze() const { return _haze; }
  const Color& HazeColor() const { return _hazeColor; }
  float HazeStart() const { return _hazeStart; }  // metres from the camera
  float HazeEnd() const { return _hazeEnd; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Color _top{0.32f, 0.66f, 0.98f, 1};
  Color _horizon{0.80f, 0.93f, 1, 1};
  Color _ground{0.80f, 0.90f, 0.97f, 1};
  float _ambient = 1;
  bool _haze = true;
  Color _hazeColor{0.80f, 0.93f, 1, 1};
  float _hazeStart = 60, _hazeEnd = 220;
};
