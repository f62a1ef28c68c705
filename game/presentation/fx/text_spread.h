#pragma once

#include "base/core/pool/pool_prefab.h"
#include "engine/tween/tween_handle.h"

class Text;

namespace Game {

// A short text that drifts up from a place, shrinks and goes back to its pool.
class Text_Spread : public MonoCached {
 public:
  void Show(const std::string& message, const Vec3& position);
  void ShowLocal(const std::string& message, const Vec3& position);  // in its parent's space
  // Moves along beside somebody on the screen, so that it covers nothing ahead.
  void ShowBeside(const std::string& message, Transform& somebody);

  void Describe(Fields& fields) override;
  void OnDisable() override;

 private:
  void Begin(const std::string& message, const Vec3& position, bool isLocal);
  void Shrink();
  Task<> ReturnWhenFrameEnds();
  void Return();

  Ref<::Text> _txtDamage;
  Shared<Parlex::PoolPrefabConfig> _config;
  float _moveDuration = 1, _scaleDuration = 0.2f;  // seconds
  float _moveSpeed = 1;
  float _angleRange = 45;  // degrees, of the cone around straight up
  TweenHandle _moveTween, _scaleTween;
  Task<> _return;
};

}  // namespace Game
