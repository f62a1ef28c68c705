#include "engine/audio/audio_source.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/tween/tween.h"

// A small room to see that everything works together: Space plays a click and fades the sky to the
// next colour.
class EngineCheck : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("camera", _camera);
    fields("colors", _colors);
    fields("seconds", _seconds);
  }

  void OnUpdate() override {
    if (!Input::WentDown(KeyCode::Space) || _colors.empty()) return;
    if (Ref<AudioSource> click = Get<AudioSource>()) click->Play();
    _next = (_next + 1) % _colors.size();
    Tween::KillAllOf(*_camera);
    Tween::Property(_camera, &Camera::Background, &Camera::SetBackground, _colors[_next], _seconds);
  }

 private:
  Ref<Camera> _camera;
  std::vector<Color> _colors;
  float _seconds = 0.5f;
  size_t _next = 0;
};
REGISTER_TYPE(EngineCheck, "EngineCheck", Component);
