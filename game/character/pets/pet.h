#pragma once

#include <typeindex>
#include <unordered_map>

#include "base/core/optimize/collision_lookup.h"
#include "engine/render/highlight.h"
#include "engine/render/sprite.h"
#include "game/character/i_character_collidable.h"

namespace Game {

class Pet_Animator;
class Pet_Movement;
class Pet_Renderer;

// A small companion.
class Pet : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  const Shared<Sprite>& Thumbnail() const { return _thumbnail; }
  const Ref<Pet_Renderer>& Renderer() const { return _renderer; }
  const Ref<Pet_Movement>& Movement() const { return _movement; }
  const Ref<Pet_Animator>& Animator() const { return _animator; }

  Event<float> OnTick;  // raised in each frame with its length, for its parts
  void ManualTick() { Tick(); }
  void SetHighlightEffectActive(bool on);

  // A component beside it, looked up once.
  template <class T>
  Ref<T> GetCache() {
    Ref<Component>& cached = _componentCache[typeid(T)];
    if (!cached) cached = Get<T>();
    return cached.As<T>();
  }
  void ClearComponentCache() { _componentCache.clear(); }

  void Validate();  // names and turns the model of a new pet

  void Tick() override;
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  Shared<Sprite> _thumbnail;
  Ref<Collider> _collider;
  Ref<Pet_Renderer> _renderer;
  Ref<Pet_Movement> _movement;
  Ref<Pet_Animator> _animator;
  Ref<Highlight> _highlightEffect;
  std::unordered_map<std::type_index, Ref<Component>> _componentCache;
};

}  // namespace Game
