/*
 * Makes items appear at a place and fly to the destination that is enabled for the same config.
 * Spawn looks up the destination and starts a flight, whose task creates the items over time; an
 * item builds its sequence from the config's steps, reports its arrival and destroys itself. Once
 * no item is left, the flight reports its end. The destination counts announced against arrived
 * items, so whatever is destroyed early has to take its share back, or the count would never
 * close.
 */
#include "legacy/collect.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/extensions/extensions_list.h"
#include "base/ui/extensions/extensions_rect_transform.h"
#include "engine/core/clock.h"
#include "engine/core/type_registry.h"

namespace Yarnkit {

REGISTER_TYPE(YCollectConfig, "Yarnkit.YCollectConfig", Asset);
REGISTER_TYPE(YCollectDestination, "Yarnkit.YCollectDestination", MonoCached);
REGISTER_TYPE(YCollectItem, "Yarnkit.YCollectItem", MonoCached);
REGISTER_TYPE(YCollectStep, "Yarnkit.YCollectStep");
REGISTER_TYPE(YCollectStepInterval, "Yarnkit.YCollectStepInterval", YCollectStep);
REGISTER_TYPE(YCollectStepAction, "Yarnkit.YCollectStepAction", YCollectStep);
REGISTER_TYPE(YCollectStepActionScale, "Yarnkit.YCollectStepActionScale", YCollectStep);
REGISTER_TYPE(YCollectStepActionMove, "Yarnkit.YCollectStepActionMove", YCollectStep);
REGISTER_TYPE(YCollectStepActionMoveStraight, "Yarnkit.YCollectStepActionMoveStraight",
              YCollectStep);
REGISTER_TYPE(YCollectStepActionMovePath, "Yarnkit.YCollectStepActionMovePath", YCollectStep);

// ---- How many, and from where

void YCollectConfig::Describe(Fields& fields) {
  fields("_spawnPrefab", _spawnPrefab);
  fields("_spawnDuration", _spawnDuration);
  fields("_spawnSamplePositions", _spawnSamplePositions);
  fields("_spawnCountInput", _spawnCountInput);
  fields("_spawnCountOutput", _spawnCountOutput);
  fields("_steps", _steps);
}

// Reads the count from a table and interpolates between its entries; the inputs must ascend. With
// inputs 1, 10, 100 and outputs 1, 5, 20, a count of 55 lies halfway between 10 and 100 and gives
// 12.5, rounded to the even 12. Counts above 100 give 20.
int YCollectConfig::GetSpawnCount(int inputCount) const {
  const std::vector<int>&input = _spawnCountInput, &output = _spawnCountOutput;
  if (inputCount < 1 || input.empty() || output.empty()) return 0;
  auto reached = std::ranges::find_if(input, [&](int amount) { return amount >= inputCount; });
  int i = static_cast<int>(reached == input.end() ? output.size() - 1 : reached - input.begin());
  int from = ExtensionsList::GetClamp(input, i - 1), to = ExtensionsList::GetClamp(input, i);
  int least = ExtensionsList::GetClamp(output, i - 1), most = ExtensionsList::GetClamp(output, i);
  // Holds for amounts up to the first input, where both indexes are clamped to 0, and keeps the
  // division below from a zero width.
  if (from >= to) return most;
  float share = Clamp01(static_cast<float>(inputCount - from) / static_cast<float>(to - from));
  return static_cast<int>(
      RoundToEven(Lerp(static_cast<float>(least), static_cast<float>(most), share)));
}

Vec3 YCollectConfig::SpawnPosition(int item) const {
  if (_spawnSamplePositions.empty()) return {0, 0, 0};
  // Items beyond the last sample position start again at the first.
  return ExtensionsList::GetLoop(_spawnSamplePositions, item);
}

// ---- Where they go

using Destinations = std::map<const YCollectConfig*, std::vector<Ref<YCollectDestination>>>;
static RunStatic<Destinations> s_destinations;  // the latest one last

// The destination enabled last wins. When it is disabled, the one before it takes over again.
Ref<YCollectDestination> YCollectDestinationHelper::Get(const Shared<YCollectConfig>& config) {
  auto found = s_destinations->find(config.Get());
  return found == s_destinations->end() || found->second.empty() ? Ref<YCollectDestination>()
                                                                 : found->second.back();
}

void YCollectDestination::Describe(Fields& fields) {
  fields("_target", _target);
  fields("_config", _config);
}

// Enabling and disabling use the config as the key, so it must stay the same in between.
void YCollectDestination::OnEnable() { (*s_destinations)[_config.Get()].push_back(this); }
void YCollectDestination::OnDisable() { std::erase((*s_destinations)[_config.Get()], this); }

Vec3 YCollectDestination::Position() const {
  return (_target ? *_target : GetTransform()).Position();
}

// A listener that fails must not keep the items on the screen.
template <class... Args>
void YCollectDestination::Raise(Event<Args...>& event, std::type_identity_t<Args>... args) {
  try {
    event.Raise(args...);
  } catch (const std::exception& error) {
    Log::Error(error.what(), this);
  }
}

void YCollectDestination::ReturnBegin(int valueCount, int spawnCount) {
  // Added and not assigned, since flights to the same destination may overlap: 3 items and then 2
  // more make 5 expected.
  _returnExpect += spawnCount;
  Raise(eventReturnBegin, valueCount);
}

void YCollectDestination::Return() {
  float share = 1;
  // The share grows up to 1 with the last item: the second of 5 gives 0.4. Both counters are back
  // at zero before the listeners run, so a flight started by a listener counts from the beginning.
  if (++_returnCount == _returnExpect)
    _returnCount = _returnExpect = 0;
  else
    share = static_cast<float>(_returnCount) / static_cast<float>(_returnExpect);
  Raise(eventReturn, share);
}

void YCollectDestination::ReturnEnd() { Raise(eventReturnEnd); }

void YCollectDestination::TakeBack(int spawnCount) {
  _returnExpect -= spawnCount;
  // If 2 of 5 have arrived and the other 3 are taken back, the round is over. Without the reset,
  // the next flight's shares would include the old arrivals.
  if (_returnCount == _returnExpect) _returnCount = _returnExpect = 0;
}

// ---- One flight of many items

namespace {

// The parent of the flying items. It ends when the last one has arrived.
class YCollect : public MonoCached {
 public:
  // The items are announced before the flight starts, so that no arrival can come ahead of its
  // expectation.
  void Construct(const Shared<YCollectConfig>& config, const Ref<YCollectDestination>& destination,
                 int count, std::function<void()> onComplete) {
    int items = config->GetSpawnCount(count);
    _destination = destination;
    _missing = items;
    destination->ReturnBegin(count, items);
    _flight = Fly(config, destination, items, std::move(onComplete));
  }
  void OnDestroy() override {
    // Covers only the items not made yet; those already flying take themselves back when they are
    // destroyed.
    if (_destination) _destination->TakeBack(_missing);
  }

 private:
  Task<> Fly(Shared<YCollectConfig> config, Ref<YCollectDestination> destination, int items,
             std::function<void()> onComplete) {
    // The first item appears at once and the last at the end of the duration: 5 items in 1 second
    // are 0.25 apart. A single item needs no pause, and the division by zero is avoided.
    const double pause = items > 1 ? static_cast<double>(config->SpawnDuration()) / (items - 1) : 0;
    // Waits are measured from this moment and not from the item before, so late frames don't add
    // up.
    const double begun = Clock::Time();
    for (int i = 0; i < items; ++i) {
      // Several appear in one frame if the pause is shorter than a frame.
      const double wait = begun + pause * i - Clock::Time();
      if (wait > 0) co_await WaitSeconds(wait);
      Ref<SceneObject> item = ExtensionsGameObject::Create(config->SpawnPrefab(), &GetTransform());
      // The place must be set before Construct, because the steps read it as the item's slot.
      item->GetTransform().SetLocalPosition(config->SpawnPosition(i));
      item->Get<YCollectItem>()->Construct(*config, destination);
      --_missing;
    }
    // Waits before it looks, so a flight with no items also ends a frame later and not within
    // Spawn.
    do co_await WaitNextFrame();
    while (!GetTransform().Children().empty());
    Destroy(Ref<SceneObject>(&Owner()));
    // The destination may have gone during the flight; the caller's callback runs even then.
    if (destination) destination->ReturnEnd();
    if (onComplete) onComplete();
  }

  Ref<YCollectDestination> _destination;
  int _missing = 0;  // announced, but not made yet
  Task<> _flight;
};

}  // namespace

void YCollectHelper::Spawn(const Shared<YCollectConfig>& config, int count,
                           const Vec3& spawnPosition, std::function<void()> onComplete) {
  Ref<YCollectDestination> destination = YCollectDestinationHelper::Get(config);
  if (!destination) {
    // With nowhere to fly to, the caller is told at once that it is over, so it doesn't wait
    // forever.
    if (onComplete) onComplete();
    return;
  }
  Ref<SceneObject> flight =
      SceneObject::CreateRect(config->Name(), destination->GetTransform().Parent());
  // As the last sibling, the flight is drawn over the rest of its parent's children.
  flight->GetTransform().SetAsLastSibling();
  flight->GetTransform().SetPosition(spawnPosition);
  flight->Add<YCollect>()->Construct(config, destination, count, std::move(onComplete));
}

void YCollectItem::Construct(const YCollectConfig& config,
                             const Ref<YCollectDestination>& destination) {
  _destination = destination;
  if (!_destination) return Destroy(Ref<SceneObject>(&Owner()));
  _sequence.Kill();
  _sequence = Sequence::Make(this);
  for (const Owned<YCollectStep>& step : config.Steps())
    if (step) step->Apply(*this, _sequence);
  _sequence.OnComplete([this] {
    // Emptying the reference first keeps OnDestroy from taking back an item that has arrived.
    if (Ref<YCollectDestination> reached = std::exchange(_destination, {})) reached->Return();
    Destroy(Ref<SceneObject>(&Owner()));
  });
}

void YCollectItem::OnDestroy() {
  _sequence.Kill();
  // Still set only if the item was destroyed on its way.
  if (_destination) _destination->TakeBack(1);
}

// ---- What an item does

void YCollectStepActionScale::Describe(Fields& fields) {
  YCollectStepAction::Describe(fields);
  fields("_value", _value);
}
Tween YCollectStepActionScale::GetTween(YCollectItem& item) {
  return Tween::Scale(item.GetTransform(), _value, Duration());
}

void YCollectStepActionMove::Describe(Fields& fields) {
  YCollectStepAction::Describe(fields);
  fields("_journey", _journey);
  fields("_startAtCenter", _startAtCenter);
  fields("_startOffset", _startOffset);
}

// Gives both ends as they are when the sequence is built. A return uses world positions, since the
// destination has another parent; a spawn uses local ones, from the flight's center or an offset
// to the item's slot.
YCollectStepActionMove::Way YCollectStepActionMove::WayOf(YCollectItem& item) const {
  Transform& place = item.GetTransform();
  if (_journey == Journey::Return) return {place.Position(), item.Destination()->Position()};
  Vec3 slot = place.LocalPosition();
  const RectTransform* rect = item.GetRect();
  const bool hasWidth = rect && rect->Size().x > 0;
  // Scales the authored offset to the item: by its rect if that has a width, otherwise by its
  // world scale.
  float unit = hasWidth ? ExtensionsRectTransform::GetUnitPerPixel(*rect) : place.WorldScale().x;
  return {_startAtCenter ? Vec3(0) : slot + _startOffset * unit, slot};
}

Tween YCollectStepActionMove::GetTween(YCollectItem& item) {
  Way way = WayOf(item);
  if (_journey == Journey::Return) return Tween::Move(item.GetTransform(), way.end, Duration());
  return Tween::LocalMove(item.GetTransform(), way.end, Duration()).From(way.start);
}

void YCollectStepActionMovePath::Describe(Fields& fields) {
  YCollectStepActionMove::Describe(fields);
  fields("_pathType", _pathType);
  fields("_points", _points);
}

Tween YCollectStepActionMovePath::GetTween(YCollectItem& item) {
  Way way = WayOf(item);
  std::vector<Vec3> path;
  // A point is a share of the way on each axis: from (0, 0, 0) to (10, 20, 0), the point (0.5, 1,
  // 0) becomes (5, 20, 0).
  for (const Vec3& point : _points) path.push_back(way.start + (way.end - way.start) * point);
  // A cubic curve takes its end first, then exactly two control points; with another number of
  // points there is no tween. Other paths run from the start through the points to the end.
  if (_pathType == PathType::CubicBezier) {
    if (path.size() != 2) return {};
    path.insert(path.begin(), way.end);
  } else {
    path.insert(path.begin(), way.start);
    path.push_back(way.end);
  }
  return Tween::Path(item.GetTransform(), _pathType, std::move(path), Duration(),
                     {.local = _journey == Journey::Spawn});
}

}  // namespace Yarnkit
