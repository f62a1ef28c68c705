#pragma once

#include "engine/core/run_static.h"
#include "game/character/character_component.h"
#include "game/speed_course/trails/worn_trail.h"

namespace Game {

struct Event_Character_Trail_Equip;

// Draws a trail behind a character: the player's own, or a random one behind others, which now and
// then change it when they revive. On the speed course the course shows the player's trail.
class Character_Trail : public Character_Component {
 public:
  // Of all trails that are put on from now on. With 0 they keep their own.
  static float TrailTime() { return *s_trailTime; }  // seconds
  static void SetTrailTime(float seconds) { *s_trailTime = seconds; }
  static float TrailWidth() { return *s_trailWidth; }
  static void SetTrailWidth(float width) { *s_trailWidth = width; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 private:
  static inline RunStatic<float> s_trailTime{[] { return 1.5f; }};
  static inline RunStatic<float> s_trailWidth{[] { return 0.4f; }};

  void OnEquip(const Event_Character_Trail_Equip* event);
  void OnAvailable(const bool&) { LoadOwn(); }
  void OnRevive();
  void OnMovedAway() { _worn.Clear(); }
  void LoadOwn();
  void Load(const Shared<ZTL_Trail_Asset>& trail);

  Vec3 _localOffset = WornTrail::kPlace;
  int _reviveChangeMin = 5, _reviveChangeMax = 20;  // revives between two trails
  WornTrail _worn;
  int _revivesLeft = 0;
};

}  // namespace Game

namespace Obby {

// The same for the characters of the obstacle course.
class Character_Trail_Obby : public Game::Character_Trail {};

}  // namespace Obby
