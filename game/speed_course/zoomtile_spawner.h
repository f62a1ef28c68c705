#pragma once

#include "base/core/components/mono_singleton.h"

namespace Game {

class Character;

// The area at the start of the course where racers come back.
class ZTL_Spawner : public Parlex::MonoSingleton<ZTL_Spawner> {
 public:
  static void Respawn(const Ref<Character>& character);  // without a spawner the character stays

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override { fields("_size", _size); }

 private:
  Vec3 _size{5, 5, 5};  // half its extent; the height doesn't count
};

}  // namespace Game
