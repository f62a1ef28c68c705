/*
 * Carries an explosive from the hand through its flight to its end. Launch frees it from the hand,
 * works out where the target will be and starts a jump tween together with timers for the warning
 * and for the end of its life. When the tween completes, Land hands the object over to physics.
 * Touches and the life timer both end in Explode, which works once, stops everything still running
 * and destroys the object. _isLaunched keeps touches in the hand from setting it off, and
 * _isExploded keeps later callbacks from acting.
 */
#include "game/character/item/item_throw_parabola.h"

#include "engine/core/type_registry.h"
#include "game/character/attack/character_attack.h"
#include "game/character/character.h"
#include "game/presentation/config/factory_audio.h"

namespace Game {

REGISTER_TYPE(Item_Throw_Parabola, "Game.Item_Throw_Parabola", MonoCached);

using Parlex::Audio::AudioManager;

namespace {

// Lower bound for the speed as a divisor, so a speed of zero or less gives a long flight and no
// division by zero.
constexpr float kSlowest = 0.01f;
// Counts single fades, there or back. An even number lets the blinking end on the renderer's own
// colour.
constexpr int kBlinks = 8;

// The direction along the ground; none if the way leads straight up or down.
std::optional<Vec3> Heading(Vec3 way) {
  way.y = 0;
  return SquaredLength(way) > 1e-4f ? std::optional(Normalized(way)) : std::nullopt;
}

}  // namespace

void Item_Throw_Parabola::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_item", _item);
  fields("_throwSpeed", _throwSpeed);
  fields("_jumpPower", _jumpPower);
  fields("_targetYOffset", _targetYOffset);
  fields("_predictionForwardBias", _predictionForwardBias);
  fields("_minFlightTime", _minFlightTime);
  fields("_rigidbody", _rigidbody);
  fields("_lifeTime", _lifeTime);
  fields("_warningTime", _warningTime);
  fields("_fxExplode", _fxExplode);
  fields("_sfxExplode", _sfxExplode);
}

// Looked up on first use and then kept; while nothing is found, each call searches again.
const Ref<Item>& Item_Throw_Parabola::Item() {
  if (!_item) _item = Get<Game::Item>();
  return _item;
}

// ---- In a hand

void Item_Throw_Parabola::OnCreate() {
  OptCollisionRegister::OnCreate();
  SetHeldState();
}
// Enabling it again after the throw must not put it back into its held state.
void Item_Throw_Parabola::OnEnable() {
  OptCollisionRegister::OnEnable();
  if (!_isLaunched) SetHeldState();
}

void Item_Throw_Parabola::SetHeldState() {
  _isExploded = _isLaunched = false;
  SetTouchable(false, false);
  if (!_rigidbody) return;
  _rigidbody->SetKinematic(true);
  _rigidbody->SetGravity(false);
}

// Triggers follow the first flag, solid colliders the second: both off in a hand, only triggers on
// in flight, both on after landing.
void Item_Throw_Parabola::SetTouchable(bool isFelt, bool isSolid) {
  for (const Ref<Collider>& collider : _colliders)
    if (collider) collider->SetEnabled(collider->IsTrigger() ? isFelt : isSolid);
}

// ---- Thrown

void Item_Throw_Parabola::Launch(const Ref<Character>& owner, const Ref<Character>& target) {
  // Timers of an earlier launch would otherwise still run and set it off too soon.
  StopAll();
  _owner = owner;
  _isExploded = false;
  _isLaunched = true;

  Transform& place = GetTransform();
  place.SetParent(nullptr);
  if (!_rigidbody) _rigidbody = Get<RigidBody>();
  if (!_rigidbody)
    _rigidbody = Owner().Add<RigidBody>([](RigidBody& body) { body.SetKinematic(true); });
  _rigidbody->SetKinematic(true);
  _rigidbody->SetGravity(false);
  SetTouchable(true, false);  // it starts inside its thrower and would push him away

  const Vec3 start = place.Position(), destination = GetDestination(target, start);
  place.SetForward(GetFacingDirection(start, destination));
  // At speed 15, a way of 30 takes 2 seconds. A way of 0.75 would take 0.05 and is raised to the
  // minimum of 0.1.
  float flight =
      std::max(_minFlightTime, glm::distance(destination, start) / std::max(_throwSpeed, kSlowest));
  _moveTween =
      TweenHandle(Tween::Jump(place, destination, _jumpPower, 1, flight).SetEase(Ease::InOutSine))
          .OnComplete([this] { Land(); });

  // With a life of 4 and a warning of 1 the blinking starts after 3 seconds. A warning as long as
  // the life or longer is left out.
  if (_warningTime > 0 && _lifeTime > _warningTime)
    _warning = TweenHandle::Delay(this, _lifeTime - _warningTime, [this] { StartWarningBlink(); });
  // Counts from the throw and not from the landing, so a short life can end in the air.
  _life = TweenHandle::Delay(this, _lifeTime, [this] { Expire(); });
}

// Until here the tween moved the body, which had to be kinematic; now it can fall, roll and be
// pushed.
void Item_Throw_Parabola::Land() {
  if (_isExploded || !_rigidbody) return;
  SetTouchable(true, true);
  _rigidbody->SetKinematic(false);
  _rigidbody->SetGravity(true);
  _rigidbody->SetInterpolated(true);
}

// Where the target will be when the explosive arrives; without a target, as far ahead as it flies.
Vec3 Item_Throw_Parabola::GetDestination(const Ref<Character>& target, const Vec3& start) {
  if (!target) {
    const Transform& thrower = _owner ? _owner->GetTransform() : GetTransform();
    Shared<Item_Info_Weapon> weapon =
        Item() && Item()->Config() ? Item()->Config()->WeaponInfo() : nullptr;
    float distance = std::max(weapon ? weapon->Range : 0, 0.1f);
    return start + Heading(thrower.Forward()).value_or(kForward) * distance + kUp * _targetYOffset;
  }
  Vec3 aim = target->GetTransform().Position() + kUp * _targetYOffset;
  Vec3 velocity = target->Motor() ? target->Motor()->BaseVelocity() : Vec3(0);
  // Only the movement along the ground is led, so a jumping target doesn't draw the aim up or
  // down.
  velocity.y = 0;
  float time = glm::distance(aim, start) / std::max(_throwSpeed, kSlowest);
  // With 15 to go at speed 15 the lead is 1 second, so a target running at 4 is met 4 further on.
  // The inner max keeps the upper bound from falling below the lower one, which clamp requires.
  aim += velocity * std::clamp(time, 0.05f, std::max(_lifeTime, 0.05f));
  // Grows with the target's speed: at 4 and a bias of 0.25 it adds 1 in the direction the target
  // faces, and nothing for one that stands.
  return aim + Heading(target->GetTransform().Forward()).value_or(Vec3(0)) *
                   (glm::length(velocity) * _predictionForwardBias);
}

// A destination straight above or below gives no heading, so the thrower's own is used, and the
// world's forward as a last resort.
Vec3 Item_Throw_Parabola::GetFacingDirection(const Vec3& start, const Vec3& destination) const {
  if (std::optional<Vec3> way = Heading(destination - start)) return *way;
  return _owner ? Heading(_owner->GetTransform().Forward()).value_or(kForward) : kForward;
}

// ---- The end of its life

// Returns the colour that can blink on a material, if possible the one that glows.
static int BlinkingColor(const Shared<Material>& look) {
  for (const char* name : {"_EmissionColor", "_Color"})
    if (look && look->Has(name)) return ShaderProperty::Id(name);
  return ShaderProperty::Id("_BaseColor");
}

void Item_Throw_Parabola::StartWarningBlink() {
  if (_isExploded) return;
  for (const Ref<Renderer>& renderer : Owner().GetAllInChildren<Renderer>(true)) {
    const Shared<Material> look = renderer->SharedMaterial();
    const int property = BlinkingColor(look);
    // A property block overrides the material, so its colour is the one on screen and is looked
    // for first.
    const Color own = renderer->Block().Find(property) ? renderer->Block().GetColor(property)
                      : look && look->Has(property)    ? look->GetColor(property)
                                                       : Color::White;
    // Reads the block afresh and changes one colour, which leaves the renderer's other overrides
    // as they are.
    auto show = [renderer, property](const Color& color) {
      PropertyBlock values = renderer->Block();
      values.SetColor(property, color);
      renderer->SetBlock(values);
    };
    _blinks.push_back(TweenHandle::Value(
        renderer.Get(), own, Color::Red, _warningTime / kBlinks, show,
        {.ease = Ease::OutQuad, .cycles = kBlinks, .cycleMode = TweenLoop::Yoyo}));
  }
}

void Item_Throw_Parabola::StopAll() {
  _moveTween.Stop();
  _warning.Stop();
  _life.Stop();
  for (const TweenHandle& blink : _blinks) blink.Stop();
  _blinks.clear();
}

// Tells whether this call set it off. The thrower and characters that aren't alive have no effect
// on it.
bool Item_Throw_Parabola::TryExplode(const Ref<Character>& character) {
  if (_isExploded || !character || character == _owner ||
      character->State() != Character_State::Alive)
    return false;
  Explode(character);
  return true;
}

void Item_Throw_Parabola::OnCollisionEnterFunc(Ref<Character> character) {
  if (!_isLaunched || !Item() || !Item()->Config()) return;
  if (TryExplode(character) && Item()->Type() == Item_Type::ThrowBanana)
    AudioManager::Play(Factory_Audio::SfxSlipeAndFall(), character->GetTransform().Position());
}

// A touch and the end of its life may come close together; only the first counts. Without a hit
// character the effect and sound still play, but nobody is struck.
void Item_Throw_Parabola::Explode(const Ref<Character>& hit) {
  if (std::exchange(_isExploded, true)) return;
  StopAll();
  if (_rigidbody && !_rigidbody->IsKinematic()) _rigidbody->SetVelocity({0, 0, 0});
  const Vec3 place = GetTransform().Position();
  if (Ref<Parlex::PoolPrefabItem> effect =
          _fxExplode ? Parlex::PoolPrefabGlobal::Get(_fxExplode) : nullptr)
    effect->GetTransform().SetPosition(place);
  if (_sfxExplode) AudioManager::Play(_sfxExplode, place);
  // The hit goes through the thrower's attack, so it has no effect once the thrower is gone.
  if (hit && _owner && _owner->Attack()) _owner->Attack()->OnHit(hit);
  Destroy(Ref<SceneObject>(&Owner()));
}

}  // namespace Game
