#pragma once

#include "base/core/components/mono_cached.h"
#include "game/character/item/item_asset.h"

namespace Game {

// The trail that a weapon draws.
class Item_Trail : public Component {
 public:
  void Begin();
  void End();
  void Describe(Fields& fields) override;

 private:
  Ref<SceneObject> _trailRenderer;
  bool _enableTrailOnActive = true;
};

// The model of one item on a figure.
class Item : public MonoCached {
 public:
  Event<Ref<Character>, Ref<Character>> OnAttack;  // owner, target

  const Shared<Item_Asset>& Config() const { return _config; }
  Item_Type Type() const { return _config ? _config->Type() : Item_Type::None; }
  const Ref<Item_Trail>& Trail() const { return _trail; }

  void Attack(const Ref<Character>& owner, const Ref<Character>& target);
  void SetActive(bool active);
  void BeginTrail();
  void EndTrail();

  void Describe(Fields& fields) override;
  void OnEnable() override { ShowFx(true); }
  void OnDisable() override { ShowFx(false); }

 private:
  void ShowFx(bool on);

  Shared<Item_Asset> _config;
  Ref<Item_Trail> _trail;
  Ref<SceneObject> _fx;  // shown with the model
};

}  // namespace Game
