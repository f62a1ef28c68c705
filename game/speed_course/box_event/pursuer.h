#pragma once

#include "base/core/components/mono_cached.h"

namespace Game {

class AI;
class Character;
class ZTL_AI;
class ZTL_BoxEvent_Config;
class ZTL_BoxEvent_Manager;

// A character out of a box that hunts the player. Nothing can hurt it.
class ZTL_BoxEvent_Pursuer : public MonoCached {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void ComeAlive(const Vec3& place, const Shared<ZTL_BoxEvent_Config>& config,
                 const Ref<ZTL_BoxEvent_Manager>& manager);
  bool IsAiReady() const;  // true without an AI, too
  Ref<AI> Brain() const;
  Vec3 Place() const;

  // A short rest after it has appeared.
  void BeginRest() { _restLeft = -1; }
  bool HasRested();  // call in every frame

  // Call in every frame. Keeps this distance, and more from a player who can't be hurt; returns
  // false while it waits for that reason.
  bool RunAfterPlayer(float speedRatio, float distance);

  // Whether it is the player, alive and without a shield.
  static bool IsHunted(const Ref<Character>& character);

  Ref<ZTL_AI> _ai;
  Ref<Game::Character> _character;
  Shared<ZTL_BoxEvent_Config> _config;
  Ref<ZTL_BoxEvent_Manager> _manager;

 private:
  void MatchSpeed(float ratio);
  float _restLeft = -1;  // seconds; below 0: not yet begun
};

}  // namespace Game
