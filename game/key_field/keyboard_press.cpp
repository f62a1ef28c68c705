/*
 * Touches on a key field become target states for single keys, and one late tick per frame turns
 * those states into the bytes that show press depth and paint. A request marks its key as active
 * and registers the field in a shared list; the driver walks that list, moves the active keys and
 * drops fields that have no work left. A key counts as held only while requests keep coming, so
 * callers have to ask again each frame and need no call to let go.
 */
#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/scene/application.h"
#include "game/key_field/factory_keyboard.h"
#include "game/key_field/keyboard.h"
#include "game/obstacles/platform/platform_fade.h"

namespace Game {
namespace {

// Moves the keys of all fields that have work, after everybody has asked for presses.
class ZTL_Keyboard_Vertex_PressDriver : public Component {
 public:
  void OnLateUpdate() override { Keyboard::TickAllActive(); }
  // Trackers send their requests in late updates, too, so an earlier tick would show those touches
  // a frame late.
  int ExecutionOrder() const override { return UpdateOrder::Last; }
};

struct Active {
  std::vector<Ref<Keyboard>> fields;
  Ref<ZTL_Keyboard_Vertex_PressDriver> driver;
};
RunStatic<Active> s_active;

// Cheap enough for each request, because it returns at once while the driver exists. The object
// survives scene changes, as the list of fields is not tied to one scene.
void EnsurePressDriver() {
  if (s_active->driver) return;
  Ref<SceneObject> object = SceneObject::Create("[ZTL_Keyboard_Vertex_PressDriver]");
  object->SurviveSceneChanges();
  s_active->driver = object->Add<ZTL_Keyboard_Vertex_PressDriver>();
}
const StartHook s_makeDriver(StartMoment::AfterFirstScene, &EnsurePressDriver);

// Takes an entry out of an unordered list.
template <class T>
void SwapOut(std::vector<T>& list, size_t place) {
  // The last entry fills the gap, so the order is lost and the list must not be empty. Loops that
  // run from the back may remove their current index: the entry that moves in has already been
  // visited.
  list[place] = list.back();
  list.pop_back();
}

bool NearlySame(float a, float b) {
  // The tolerance grows with the values but has a floor of about 0.00000095. At 1 the relative
  // part gives 0.000001; near 0 the floor decides.
  float tolerance = std::max(0.000001f * std::max(std::abs(a), std::abs(b)),
                             8 * std::numeric_limits<float>::epsilon());
  return std::abs(a - b) < tolerance;
}

}  // namespace

// ---- Requests

bool Keyboard::IsHidden() const {
  // Without a base renderer a field counts as shown.
  return _baseRenderer && !_baseRenderer->Owner().ActiveInHierarchy();
}

void Keyboard::FadeFromTouch() {
  // A field in a chunk group leaves the fade to the group instead of starting its own.
  if (!_platformFade || !_platformFade->AllowCollisionFade()) return;
  if (_chunkGroup)
    _chunkGroup->NotifyFade();
  else
    _platformFade->TryFade();
}

void Keyboard::RequestFadeOnly() { FadeFromTouch(); }

bool Keyboard::RequestKeyPress(int key, const KeyTouch& touch) {
  if (key < 0 || key >= static_cast<int>(_pressStates.size()) || IsHidden()) return false;
  // A request in a new frame replaces the old speed even if it is slower: 10 and then 5 in one
  // frame keep 10, but 5 in the next frame sets 5.
  PressState& state = _pressStates[static_cast<size_t>(key)];
  // The fastest request of a frame wins.
  if (state.requestFrame != Clock::Frame() || state.downSpeed < touch.downSpeed)
    state.downSpeed = touch.downSpeed;
  // Has to follow the comparison above, which still needs the frame of the previous request.
  state.requestFrame = Clock::Frame();
  bool isFresh = !state.isActive;
  // A key stays active until it is fully up, so stepping on one that is still rising gives no
  // second fade, sound or event.
  if (isFresh) {
    state.isActive = true;
    _activePressKeys.push_back(key);
    FadeFromTouch();
    if (touch.isHeard && Factory_Keyboard::PlayAudioOnPressDown()) _audio.TryPlay();
    OnKeyFreshPress.Raise(key, touch.by);
  }
  RegisterForTick();
  return isFresh;
}

template <class Call>
void Keyboard::ForEachCellAround(const KeyTouch& touch, Call&& call) const {
  if (_keyCount == 0 || IsSurfaceMode()) return;
  const IVec2& size = FieldSize();
  Vec3 local = GetTransform().PointToLocal(touch.place);
  // The lower limit keeps the divisions below finite when a step is zero.
  Vec2 step = glm::max(_step, Vec2(0.0001f));
  // Radius 1 gives reach 0 and width 2, radius 2 gives reach 1 and width 4. Zero or less is
  // treated like 1.
  int reach = std::max(0, touch.radiusCells - 1), width = 2 * std::max(1, touch.radiusCells);
  // Rows grow as local z falls, columns as x grows. With a step of 1, a touch at 3.2 from the left
  // gives RoundToEven(2.7) = 3: columns 3 and 4 at radius 1, 2 to 5 at radius 2.
  int firstRow = ToInt(RoundToEven((_topLeftLocal.z - local.z) / step.y - 0.5f)) - reach;
  int firstColumn = ToInt(RoundToEven((local.x - _topLeftLocal.x) / step.x - 0.5f)) - reach;
  // Clipping to the field means that a touch at the edge reaches fewer keys and one far outside
  // reaches none. Keys are numbered row by row: with 10 columns, row 2 and column 3 is key 23.
  for (int row = std::max(0, firstRow); row < std::min(size.y, firstRow + width); ++row)
    for (int column = std::max(0, firstColumn); column < std::min(size.x, firstColumn + width);
         ++column)
      call(row * size.x + column);
}

void Keyboard::RequestPressAtWorld(const KeyTouch& touch) {
  // In surface mode the loop over cells returns at once, so a touch is handled in one way only.
  if (IsSurfaceMode()) RequestPressSurface(touch);
  ForEachCellAround(touch, [&](int key) { RequestKeyPress(key, touch); });
}

float Keyboard::GetKeyPressAmount01(int key) const {
  return key >= 0 && key < _press.Length() ? static_cast<float>(_press[key]) / 255 : 0;
}

void Keyboard::SetPressDurationOverride(float down, float up) {
  // The time for going up needs its lower limit because the tick divides by it.
  Keyboard_Static::PRESS_DURATION_OVERRIDE() = {true, std::max(0.0f, down), std::max(0.01f, up)};
}
void Keyboard::ClearPressDurationOverride() {
  Keyboard_Static::PRESS_DURATION_OVERRIDE().isOn = false;
}

// ---- Painting

bool Keyboard::PaintAtWorldPoint(const KeyTouch& touch, const KeyPaint& paint) {
  if (!IsPaintMode() || !_paint.IsCreated() || IsSurfaceMode() || IsHidden()) return false;
  int key = GetKeyIndexFromWorld(touch.place);
  // True means that the key was freshly pressed as well as painted; new paint on a key that is
  // still down gives false.
  return key >= 0 && key < _paint.Length() && PaintKeyIndex(key, touch, paint);
}

int Keyboard::RequestPaintAtWorld(const KeyTouch& touch, const KeyPaint& paint) {
  if (!IsPaintMode() || !_paint.IsCreated()) return 0;
  int fresh = 0;
  ForEachCellAround(touch, [&](int key) { fresh += PaintKeyIndex(key, touch, paint); });
  return fresh;
}

bool Keyboard::PaintKeyIndex(int key, const KeyTouch& touch, const KeyPaint& paint) {
  // Pressing comes before the check for sticking paint, so without ink the keys still go down, but
  // none is counted as fresh.
  bool isFresh = paint.presses && RequestKeyPress(key, touch);
  if (!paint.sticks || key < 0 || key >= _paint.Length()) return false;
  Rgba8 color = paint.color;
  color.a = 255;
  PaintState& state = _paintStates[static_cast<size_t>(key)];
  state.color = color;
  // New paint restarts the time, so a key does not fade while it is being painted.
  state.startTime = static_cast<float>(Clock::Time());
  _paint.Set(key, color);
  if (_paintPattern.IsCreated()) {
    // Moved up by one to keep 0 free: pattern 2 is stored as 3, and a result of -1 becomes 0.
    auto pattern =
        static_cast<uint8_t>(Keyboard_Static::Paint().patternOf(color) + 1);  // 0: a plain colour
    _paintPattern.Set(key, pattern);
    _paintPatternStrength.Set(key, pattern ? 255 : 0);
  }
  if (!state.isActive) {
    state.isActive = true;
    _activePaintKeys.push_back(key);
  }
  RegisterForTick();
  return isFresh;
}

// ---- Each frame

void Keyboard::RegisterForTick() {
  // The flag spares a search and keeps the field from being listed, and so ticked, twice a frame.
  if (!_registeredForTick) s_active->fields.push_back(this);
  _registeredForTick = true;
  EnsurePressDriver();
}

void Keyboard::UnregisterFromTick() {
  if (!_registeredForTick) return;
  _registeredForTick = false;
  auto& fields = s_active->fields;
  auto place = std::ranges::find(fields, Ref<Keyboard>(this));
  if (place != fields.end()) SwapOut(fields, static_cast<size_t>(place - fields.begin()));
}

void Keyboard::TickAllActive() {
  auto& fields = s_active->fields;
  for (size_t i = fields.size(); i-- > 0;) {
    Ref<Keyboard> field = fields[i];
    if (field && field->TickPress()) continue;
    // With the flag cleared, the next request can list the field again.
    if (field) field->_registeredForTick = false;
    SwapOut(fields, i);
  }
}

bool Keyboard::TickPress() {
  AnimatePressFromTargets();
  AnimatePaintRevert();
  // Both animations have written their bytes by now, so each map is applied at most once per tick.
  _press.ApplyIfDirty();
  _paint.ApplyIfDirty();
  _paintPattern.ApplyIfDirty();
  _paintPatternStrength.ApplyIfDirty();
  return HasWork();
}

void Keyboard::AnimatePressFromTargets() {
  if (!_press.IsCreated()) return;
  const auto& fixed = Keyboard_Static::PRESS_DURATION_OVERRIDE();
  // The override comes first, then the field's own time if it is above 0.01 s, then 0.4 s.
  float upDuration = fixed.isOn ? fixed.up : _pressUpDuration > 0.01f ? _pressUpDuration : 0.4f;
  for (size_t i = _activePressKeys.size(); i-- > 0;) {
    int key = _activePressKeys[i];
    PressState& state = _pressStates[static_cast<size_t>(key)];
    // A request from the previous frame still holds the key: asked for in frame 100, it is held in
    // 101 and rises from 102.
    bool isHeld = Clock::Frame() - state.requestFrame <= 1;
    // A held key without a speed of its own goes down as fast as keys come up.
    float speed = isHeld && state.downSpeed > 0 ? state.downSpeed : 1 / upDuration;
    float current = static_cast<float>(_press[key]) / 255;
    // At speed 10 a frame of 0.025 s moves a key from 0 to 0.25, which is stored as 63 of 255.
    float next = MoveTowards(current, isHeld ? 1.0f : 0.0f, Clock::Delta() * speed);
    if (!NearlySame(next, current)) {
      int depth = ToInt(next * 255);
      // At least one step further: a slow press in a short frame would be rounded down to nothing.
      if (isHeld) depth = std::max(depth, std::min(255, _press[key] + 1));
      _press.Set(key, static_cast<uint8_t>(depth));
    }
    if (!isHeld && next <= 0) {
      state.isActive = false;
      SwapOut(_activePressKeys, i);
    }
  }
}

void Keyboard::AnimatePaintRevert() {
  if (_activePaintKeys.empty() || !_paint.IsCreated()) return;
  const Keyboard_PaintLook look = Keyboard_Static::Paint();
  const Rgba8 plain = Rgba8::From(look.plain);
  for (size_t i = _activePaintKeys.size(); i-- > 0;) {
    int key = _activePaintKeys[i];
    PaintState& state = _paintStates[static_cast<size_t>(key)];
    float age = static_cast<float>(Clock::Time()) - state.startTime;
    if (age < look.keepTime) continue;
    // With a keepTime of 3 and a fadeTime of 2, an age of 4 gives 0.5: red 200 on a plain 100 is
    // then shown as 150.
    float share = (age - look.keepTime) / look.fadeTime;
    if (share >= 1) {
      _paint.Set(key, plain);
      if (_paintPattern.IsCreated()) {
        _paintPattern.Set(key, 0);
        _paintPatternStrength.Set(key, 0);
      }
      state.isActive = false;
      SwapOut(_activePaintKeys, i);
      continue;
    }
    auto blend = [share](uint8_t from, uint8_t to) {
      return static_cast<uint8_t>(static_cast<float>(from) + static_cast<float>(to - from) * share);
    };
    // Blends from the remembered colour, not from the byte on show, so rounding does not add up
    // over the frames.
    const Rgba8& painted = state.color;
    _paint.Set(key, {blend(painted.r, plain.r), blend(painted.g, plain.g),
                     blend(painted.b, plain.b), blend(painted.a, plain.a)});
    if (_paintPatternStrength.IsCreated() && _paintPatternStrength[key] != 0)
      _paintPatternStrength.Set(key, static_cast<uint8_t>((1 - share) * 255));
  }
}

}  // namespace Game
