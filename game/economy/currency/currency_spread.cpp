/*
 * Plays the flight of a reward: icons grow, travel along curves to the destination and vanish
 * there, while the amount rises and fades on its own sequence. Construct builds _sequence from the
 * delay, the background's fade-in, the icons and the fade-out, and its completion posts the end
 * event and destroys the object. In the SpreadOut mode the icons burst together from the middle of
 * the screen and then get separate flights; in the other modes they start one after another. Both
 * ways finish through AppendFlight and Land.
 */
#include "game/economy/currency/currency_spread.h"

#include "base/ui/extensions/extensions_list.h"
#include "base/ui/numbers/big_number.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/render/camera.h"
#include "engine/render/window.h"
#include "engine/text/text.h"
#include "game/shell/currency_events.h"

namespace Game {

REGISTER_TYPE(Currency_Spread_Config, "Game.Currency_Spread_Config", Asset);
REGISTER_TYPE(Currency_Spread, "Game.Currency_Spread", MonoCached);

void Currency_Spread_Config::Describe(Fields& fields) {
  fields("_prefab", _prefab);
  fields("_vfxEnd", _vfxEnd);
  fields("_sfxEnd", _sfxEnd);
  fields("_controlStart", _controlStart);
  fields("_controlEnd", _controlEnd);
  fields("_fadeInDuration", _fadeInDuration);
  fields("_fadeOutDuration", _fadeOutDuration);
  fields("_sequenceDelay", _sequenceDelay);
  fields("_sequenceDuration", _sequenceDuration);
  fields("_backDuration", _backDuration);
  fields("_backDistance", _backDistance);
  fields("_scaleDuration", _scaleDuration);
  fields("_scaleEase", _scaleEase);
  fields("_flyDuration", _flyDuration);
  fields("_flyDelay", _flyDelay);
  fields("_flyCurve", _flyCurve);
}

void Currency_Spread::Describe(Fields& fields) {
  fields("_spawnPoints", _spawnPoints);
  fields("_spawnPointRoot", _spawnPointRoot);
  fields("_textCount", _textCount);
  fields("_textGroup", _textGroup);
  fields("_config", _config);
  fields("_spreadOutRadius", _spreadOutRadius);
  fields("_spreadOutBurstDuration", _spreadOutBurstDuration);
}

static Vec3 OnScreen(const Vec3& position) { return {position.x, position.y, 0}; }

// The local z is reset so that the root stays in its parent's plane, whatever depth the position
// had.
static void PlaceRoot(Transform& root, const Vec3& position) {
  root.SetPosition(position);
  Vec3 local = root.LocalPosition();
  root.SetLocalPosition({local.x, local.y, 0});
}

void Currency_Spread::Construct(Vec3 start, const Vec3& destination, double amount,
                                Currency_Spread_Mode mode, bool useBackground, int renderCount,
                                bool startIsWorldPos, float itemScale) {
  Ref<Camera> camera = Camera::Main();
  if (startIsWorldPos && camera) start = OnScreen(camera->WorldToScreen(start));
  _destination = destination;
  _itemScale = std::max(itemScale, 0.01f);
  PlaceRoot(*_spawnPointRoot, start);
  // When fewer icons than points fly, the shuffle decides which points they use.
  ExtensionsList::Shuffle(_spawnPoints);
  int points = static_cast<int>(_spawnPoints.size());
  // With 10 points, a count of 0 gives 10 icons. A count of 15 stays 15, except in the Preset
  // mode, which indexes the points and so cuts it to 10.
  int count = renderCount < 1 ? points : renderCount;
  if (mode == Currency_Spread_Mode::Preset) count = std::min(count, points);

  _sequence = Sequence::Make(this);
  _sequence.AppendInterval(_config->SequenceDelay());
  FadeBackground(useBackground);
  if (mode == Currency_Spread_Mode::SpreadOut) {
    start = Vec3(Vec2(Window::Size()) / 2.0f, 0);
    PlaceRoot(*_spawnPointRoot, start);
    if (count > 0) BurstAndFly(count);
  } else {
    FlyOneByOne(start, mode, count);
  }
  // Has to follow the icon steps, because the fade-out is appended behind what the sequence holds
  // by then.
  FinishAfterFadeOut();
  PlayText(mode == Currency_Spread_Mode::Position ? start - Vec3{0, 100, 0} : start, amount);
}

void Currency_Spread::FadeBackground(bool isUsed) {
  _background = Get<RawImage>();
  if (!_background) return;
  // The alpha is read before the image is made transparent; otherwise the fade-in would end at 0.
  float alpha = _background->Alpha();
  _background->SetColor({0, 0, 0, 0});
  _background->SetEnabled(isUsed);
  _sequence.Insert(0, Tween::Fade(_background, alpha, _config->FadeInDuration()));
}

void Currency_Spread::FinishAfterFadeOut() {
  if (_background) _sequence.Append(Tween::Fade(_background, 0, _config->FadeOutDuration()));
  _sequence.OnComplete([this] {
    Parlex::StaticBus<Event_Currency_Spread_End>::Post();
    Destroy(Ref<SceneObject>(&Owner()));
  });
}

// ---- The icons

// The arc leaves the start towards the destination and arrives from the start's side.
Currency_Spread::Arc Currency_Spread::ArcFrom(const Vec3& start) const {
  Arc arc{_config->ControlStart(), _config->ControlEnd()};
  // With a start at x 100, a destination at 500 and control offsets of 50, the control points lie
  // at x 150 and 450. From the right the signs swap, whatever signs the config has.
  float side = start.x < _destination.x ? 1.0f : -1.0f;
  arc.controlStart.x = side * std::abs(arc.controlStart.x);
  arc.controlEnd.x = -side * std::abs(arc.controlEnd.x);
  return arc;
}

void Currency_Spread::FlyOneByOne(const Vec3& start, Currency_Spread_Mode mode, int count) {
  Arc arc = ArcFrom(start);
  // The last icon starts SequenceDuration after the first: 5 icons over 1 second start 0.25 apart.
  // The max avoids a division by zero for a single icon.
  float step = _config->SequenceDuration() / static_cast<float>(std::max(count - 1, 1));
  for (int i = 0; i < count; ++i) {
    bool isPreset = mode == Currency_Spread_Mode::Preset;
    Vec3 from = isPreset ? _spawnPoints[static_cast<size_t>(i)]->Position() : start;
    // Start times count from the beginning of the sequence, so the first icon doesn't wait for the
    // sequence delay.
    _sequence.Insert(static_cast<float>(i) * step, SpawnItem(from, arc));
  }
}

void Currency_Spread::BurstAndFly(int count) {
  Vec3 centre = _spawnPointRoot->Position();
  // Needs a count above 0, which Construct checks. Eight icons stand 45 degrees apart, and the
  // random first angle turns the whole ring without changing the gaps.
  float between = 360.0f / static_cast<float>(count);
  float first = Random::Global().Range(0.0f, between);
  std::vector<Ref<Transform>> items;
  Sequence appear = Sequence::Make(this), burst = Sequence::Make(this);
  for (int i = 0; i < count; ++i) {
    float angle = glm::radians(first + static_cast<float>(i) * between);
    Ref<Transform> item = CreateItem(centre);
    item->SetLocalScale(Vec3(0));
    appear.Insert(0, Tween::Scale(item, 1, _config->ScaleDuration()).SetEase(_config->ScaleEase()));
    if (_spreadOutRadius > 1e-5f)
      item->SetPosition(centre + Vec3{std::cos(angle), std::sin(angle), 0} * 0.1f);
    Vec3 axis{0, 0, Random::Global().Range(0, 2) ? 1.0f : -1.0f};  // either way round
    burst.Insert(static_cast<float>(i) * 0.1f,
                 Tween::Spiral(item, axis, _spreadOutBurstDuration, 0.75f, 0.03f));
    items.push_back(item);
  }
  _sequence.Append(appear);
  _sequence.Append(burst);
  // The flights are built in a callback because their curves start from where the burst leaves
  // each icon, which is known only then.
  _sequence.AppendCallback([this, items] {
    for (const Ref<Transform>& item : items)
      if (item) PlaySpreadFly(item, item->Position());
  });
  // The flights run in sequences of their own. This wait keeps the main sequence from fading out
  // and destroying the object before they land.
  _sequence.AppendInterval(_config->FlyDuration() + 0.01f);
}

Ref<Transform> Currency_Spread::CreateItem(const Vec3& position) {
  Ref<SceneObject> made = CloneObject(_config->Prefab(), {.parent = _spawnPointRoot.Get()});
  Transform& item = made->GetTransform();
  item.SetPosition(position);
  item.SetLocalScale(item.LocalScale() * _itemScale);
  item.SetLocalEulerAngles({0, 0, static_cast<float>(Random::Global().Range(-30, 30))});
  return &item;
}

Sequence Currency_Spread::SpawnItem(const Vec3& spawnPosition, const Arc& arc) {
  Ref<Transform> item = CreateItem(spawnPosition);
  item->SetLocalScale(Vec3(0));  // until its turn comes
  Sequence sequence = Sequence::Make(this);
  sequence.Append(
      Tween::Scale(item, _itemScale, _config->ScaleDuration()).SetEase(_config->ScaleEase()));
  sequence.AppendInterval(_config->FlyDelay());
  Vec3 low = spawnPosition - Vec3{0, _config->BackDistance(), 0};
  // The second yoyo loop brings the icon back up to the spawn position, from which the flight's
  // first control point is measured.
  sequence.Append(Tween::Move(item, low, _config->BackDuration()).SetLoops(2, TweenLoop::Yoyo));
  AppendFlight(sequence, item, spawnPosition, arc);
  return sequence;
}

void Currency_Spread::PlaySpreadFly(const Ref<Transform>& item, const Vec3& burstPosition) {
  AppendFlight(Sequence::Make(this), item, burstPosition, ArcFrom(burstPosition));
}

void Currency_Spread::AppendFlight(const Sequence& sequence, const Ref<Transform>& item,
                                   const Vec3& start, const Arc& arc) {
  float duration = _config->FlyDuration();
  // The path takes the end point first, then the two control points as absolute positions.
  sequence.Append(
      Tween::Path(item, PathType::CubicBezier,
                  {_destination, start + arc.controlStart, _destination + arc.controlEnd}, duration)
          .SetEase(_config->FlyCurve()));
  // Turns the random tilt from CreateItem back to upright during the flight.
  sequence.Join(Tween::Rotate(item, Vec3(0), duration));
  sequence.AppendCallback([this, item] { Land(item); });
}

void Currency_Spread::Land(const Ref<Transform>& item) {
  if (!item) return;
  item->Owner().SetActive(false);
  if (_config->VfxEnd())
    CloneObject(_config->VfxEnd(), {.parent = &GetTransform()})
        ->GetTransform()
        .SetPosition(item->Position());
  Parlex::Audio::AudioManager::Play(_config->SfxEnd());
}

// ---- The amount

void Currency_Spread::PlayText(const Vec3& position, double amount) {
  if (_textCount) _textCount->SetContent("+" + BigNumber(amount).ToCompactString(2));
  if (!_textGroup) return;
  Transform& text = _textGroup->GetTransform();
  text.SetPosition(position);
  text.SetLocalScale(Vec3(0));
  // Runs 1.8 seconds beside _sequence without extending it: 0.3 to grow, 1 to rise slowly, and 0.5
  // to rise faster while fading.
  _sequenceText = Sequence::Make(this);
  _sequenceText.Append(Tween::Scale(text, 1, 0.3f).SetEase(Ease::Linear));
  _sequenceText.Append(Tween::MoveY(text, position.y + 0.25f, 1).SetEase(Ease::Linear));
  _sequenceText.Append(Tween::MoveY(text, position.y + 2.5f, 0.5f).SetEase(Ease::Linear));
  _sequenceText.Join(Tween::Fade(_textGroup, 0, 0.5f));
}

}  // namespace Game
