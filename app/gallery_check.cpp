/*
 * Keeps a gallery of widgets in motion so that each can be watched and tried by hand. Most
 * components drive a widget on their own object, which they fetch with Get, and restart it from an
 * event or from OnUpdate. Those that repeat at intervals count a wait down by the frame time.
 * DeviceKeysCheck differs in that it changes the simulated device, to which the layout then has to
 * adapt.
 */
#include <algorithm>

#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "base/ui/utils/halton.h"
#include "base/ui/widgets/camera_fit.h"
#include "base/ui/widgets/slider_sensor.h"
#include "base/ui/widgets/ui_pointer.h"
#include "base/ui/widgets/ui_text_countdown.h"
#include "base/ui/widgets/world_canvas.h"
#include "base/ui/widgets/world_text_animations.h"
#include "engine/core/clock.h"
#include "engine/core/number_text.h"
#include "engine/core/type_registry.h"
#include "engine/input/input.h"
#include "engine/scene/device_info.h"
#include "engine/text/text.h"

// The moving parts of the developers' gallery of widgets.
namespace {

using namespace Parlex;

// Moves its slider back and forth until the player takes hold of it.
class SliderCheck : public Component {
 public:
  void Describe(Fields& fields) override { fields("value", _value); }
  void OnStart() override {
    Ref<USliderSensor> sensor = Get<USliderSensor>();
    // Added before the first PlayTo, so that the text follows the slider from the start.
    sensor->Slider()->valueChanged.Add(this, &SliderCheck::Show);
    sensor->PlayTo(1, 2, USliderSensor::UpdateMode::Notify);
  }
  void OnUpdate() override {
    Ref<USliderSensor> sensor = Get<USliderSensor>();
    // A slider at rest between the ends was left there by the player and stays: at 0.4 nothing
    // happens. Left at exactly 0 or 1, it sets off again towards the other end.
    if (sensor->IsAuto() || (sensor->Value() > 0 && sensor->Value() < 1)) return;
    sensor->PlayTo(sensor->Value() > 0 ? 0.0f : 1.0f, 2, USliderSensor::UpdateMode::Notify);
  }

 private:
  void Show(float value) { _value->SetContent(NumberText::Format(value * 100, "0") + " %"); }
  Ref<Text> _value;
};
REGISTER_TYPE(SliderCheck, "SliderCheck", Component);

// Restarts its countdown whenever it has ended.
class CountdownCheck : public Component {
 public:
  void Describe(Fields& fields) override { fields("seconds", _seconds); }
  void OnStart() override {
    // Begin is both the first start and the answer to the end, which closes the loop.
    Get<UITextTimeCountdown>()->EventTimeUp.Add(this, &CountdownCheck::Begin);
    Begin();
  }

 private:
  void Begin() { Get<UITextTimeCountdown>()->Init(_seconds); }
  float _seconds = 10;
};
REGISTER_TYPE(CountdownCheck, "CountdownCheck", Component);

// Shows in a text what a finger does on its object.
class TouchCheck : public Component {
 public:
  void Describe(Fields& fields) override { fields("text", _text); }
  void OnStart() override {
    Ref<UITouchDetector> detector = Get<UITouchDetector>();
    // Makes one handler per event. Keeping the bare pointer is enough because the texts passed in
    // are literals, which last as long as the program.
    auto note = [this](const char* what) {
      return [this, what](const PointerEvent&) { _text->SetContent(what); };
    };
    detector->eventPointerDown.Add(this, note("down"));
    detector->eventPointerUp.Add(this, note("up"));
    detector->eventPointerClick.Add(this, note("click"));
    detector->eventDrag.Add(this, note("drag"));
    detector->eventEndDrag.Add(this, note("end of drag"));
  }

 private:
  Ref<Text> _text;
};
REGISTER_TYPE(TouchCheck, "TouchCheck", Component);

class ToastCheck : public UIButtonBase {
 protected:
  void Button_OnClick() override { UINotificationText::Push("Hello, this is a toast!"); }
};
REGISTER_TYPE(ToastCheck, "ToastCheck", UIButtonBase);

// Lets a text rise from its place every now and then.
class WorldTextCheck : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("template", _template);
    fields("animations", _animations);
  }
  void OnUpdate() override {
    _wait -= Clock::Delta();
    if (_wait > 0) return;
    // Set anew instead of added to, so a long frame brings one text and not several to catch up.
    // As the wait starts at 0, the first text comes with the first update.
    _wait = 0.7f;
    Ref<UITextWorldCanvas> text = Clone(_template)->Get<UITextWorldCanvas>();
    WorldCanvasUtility::Push(&text->GetTransform());
    // Placed after the push, so that the text ends up at this object whatever the canvas does to
    // its transform.
    text->GetTransform().SetPosition(GetTransform().Position());
    // All animations write into one sequence, bound to the new text and not to this component.
    Sequence sequence = Sequence::Make(text.Get());
    for (Owned<TextWorldCanvasAnimation>& animation : _animations)
      animation->Apply(*text, sequence);
    // Removal is delayed by the text's own life time, so several texts can be seen at once if that
    // exceeds 0.7 seconds.
    Destroy(Ref<SceneObject>(&text->Owner()), text->LiveTime());
  }

 private:
  Ref<SceneObject> _template;
  std::vector<Owned<TextWorldCanvasAnimation>> _animations;
  float _wait = 0;
};
REGISTER_TYPE(WorldTextCheck, "WorldTextCheck", Component);

// Fills a box with evenly spread points, one after another, then starts over.
class ScatterCheck : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("dot", _dot);
    fields("size", _size);
    fields("count", _count);
  }
  void OnUpdate() override {
    _wait -= Clock::Delta();
    if (_wait > 0) return;
    _wait = 0.04f;
    using namespace Utilities::Utils;
    // When the box is full this update only clears it, and the next point comes a second later. At
    // 0.04 seconds per point, 100 points take about 4 seconds.
    if (GetTransform().ChildCount() >= _count) {
      for (const Ref<Transform>& dot : GetTransform().Children())
        Destroy(Ref<SceneObject>(&dot->Owner()));
      // Back to the start of the sequence, so each round repeats the same pattern. The sequence is
      // not tied to this object: a second user would take points out of it.
      UtilsHaltonBox::Reset(0);
      _wait = 1;
      return;
    }
    Ref<SceneObject> dot = Clone(_dot, {.parent = &GetTransform()});
    dot->GetTransform().SetPosition(UtilsHaltonBox::NextPosition(GetTransform().Position(), _size));
  }

 private:
  Ref<SceneObject> _dot;
  Vec3 _size{1, 1, 1};
  int _count = 100;
  float _wait = 0;
};
REGISTER_TYPE(ScatterCheck, "ScatterCheck", Component);

// Fits a box of the world into a rectangle of the interface, at the start and whenever F is
// pressed.
class FitCheck : public Component {
 public:
  void Describe(Fields& fields) override {
    fields("camera", _camera);
    fields("canvas", _canvas);
    fields("target", _target);
    fields("center", _box.center);
    fields("extents", _box.extents);
  }
  void OnUpdate() override {
    if (!_isFitted || Input::WentDown(KeyCode::F)) Fit();
    _isFitted = true;
  }

 private:
  void Fit() {
    // Starts from the same size each time; otherwise pressing F again would show little, as the
    // view would already fit.
    _camera->SetOrthographicSize(8);
    Get<UtilsCameraOrthographicFitRectTransform>()->Fit(*_camera, *_canvas, *_target, _box,
                                                        Vec2(0.5f), 0.8f, Ease::OutBack);
  }
  Ref<Camera> _camera;
  Ref<RectTransform> _canvas, _target;
  Bounds _box;
  bool _isFitted = false;
};
REGISTER_TYPE(FitCheck, "FitCheck", Component);

// R turns the device, N gives its screen a notch. With Control held, the mouse acts as two fingers.
class DeviceKeysCheck : public Component {
 public:
  void OnUpdate() override {
    DeviceFacts& device = DeviceInfo::Change();
    if (Input::WentDown(KeyCode::R)) {
      // Switches between 1 and 3; any other value becomes 3.
      device.orientation = device.orientation == 3 ? 1 : 3;
      WorldCanvasManager::ForceRefresh();
    }
    // Turning also has to pass here, since the notch then lies at another edge and the safe area
    // must be worked out again.
    if (!Input::WentDown(KeyCode::N) && !Input::WentDown(KeyCode::R)) return;
    if (Input::WentDown(KeyCode::N)) _hasNotch = !_hasNotch;
    float width = static_cast<float>(device.screenWidth);
    float height = static_cast<float>(device.screenHeight);
    float notch = _hasNotch ? 0.06f : 0;
    // The notch takes 6 percent off one edge. On a screen of 1000 by 500, orientation 3 gives x =
    // 60 and a width of 940; otherwise the height shrinks to 470 and the origin stays at 0.
    // Without a notch both forms cover the whole screen.
    device.safeArea = device.orientation == 3 ? Rect{width * notch, 0, width * (1 - notch), height}
                                              : Rect{0, 0, width, height * (1 - notch)};
  }

 private:
  bool _hasNotch = false;
};
REGISTER_TYPE(DeviceKeysCheck, "DeviceKeysCheck", Component);

}  // namespace
