#pragma once

#include <optional>

#include "base/core/optimize/collision_lookup.h"
#include "base/core/pool/pool_prefab.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween_handle.h"
#include "game/character/i_character_collidable.h"
#include "game/character/item/item.h"

namespace Game {

// An explosive, thrown in an arc to where its target will be; there it stays on the ground. It goes
// off when somebody alive touches it, or after a last warning when its time is up.
class Item_Throw_Parabola : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  const Ref<Game::Item>& Item();

  void Launch(const Ref<Character>& owner, const Ref<Character>& target);  // the target may be none
  void Explode(const Ref<Character>& hit);
  void Expire() { Explode(nullptr); }
  bool TryExplode(const Ref<Character>& character);

  void OnTriggerEnterFunc(Ref<Character> character) override { OnCollisionEnterFunc(character); }
  void OnCollisionEnterFunc(Ref<Character> character) override;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDestroy() override { StopAll(); }

 private:
  void SetHeldState();
  void SetTouchable(bool isFelt, bool isSolid);
  void Land();
  Vec3 GetDestination(const Ref<Character>& target, const Vec3& start);
  Vec3 GetFacingDirection(const Vec3& start, const Vec3& destination) const;
  void StartWarningBlink();
  void StopAll();

  Ref<Game::Item> _item;
  float _throwSpeed = 15;
  float _jumpPower = 1;  // how high the arc is
  float _targetYOffset = 0.5f, _predictionForwardBias = 0.25f;
  float _minFlightTime = 0.1f;
  // Added when it is thrown: in a hand it would count as a limb of the holder.
  Ref<RigidBody> _rigidbody;
  float _lifeTime = 4, _warningTime = 1;  // the warning is the last part of its life
  Shared<Parlex::PoolPrefabConfig> _fxExplode;
  Shared<Parlex::Audio::AudioConfig> _sfxExplode;

  Ref<Character> _owner;
  bool _isLaunched = false, _isExploded = false;
  TweenHandle _moveTween, _warning, _life;
  std::vector<TweenHandle> _blinks;
};

}  // namespace Game
