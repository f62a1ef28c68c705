#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/render/particle_system.h"

namespace Game {

class Character;

// Remembers the character that has made an effect. Characters hit by its particles find it through
// ScriptByObject.
class Fx_Owner : public Component {
 public:
  const Ref<Character>& Onwer() const { return _onwer; }
  void SetOwner(const Ref<Character>& owner) { _onwer = owner; }

  void OnCreate() override;
  // A pooled effect may belong to another character next time.
  void OnDisable() override { _onwer = nullptr; }
  void OnDestroy() override;

 private:
  Ref<Character> _onwer;
};

// The effect of a swing: one part for each hit in a row.
class Fx_Combo : public MonoCached {
 public:
  void SetOwner(const Ref<Character>& owner);
  void ShowCombo(int combo);  // shows the first parts and hides the others
  void SetAllActive(bool active);

  void Describe(Fields& fields) override;

 private:
  std::vector<Ref<Fx_Owner>> _subFxOwners;
  std::vector<Ref<ParticleSystem>> _combo;
  bool _forceAll = false;  // every swing shows all parts
};

}  // namespace Game
