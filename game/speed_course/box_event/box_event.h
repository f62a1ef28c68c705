#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/core/task.h"
#include "game/character/character_events.h"
#include "game/speed_course/course_events.h"

namespace Game {

class ZTL_BoxEvent_BoxObj;
class ZTL_BoxEvent_Boss;
class ZTL_BoxEvent_Chaser;

// The settings of the chase that begins with the opening of a box. Ranges are in seconds.
class ZTL_BoxEvent_Config : public Asset {
 public:
  const Vec2& RespawnDelay() const { return _respawnDelay; }  // of the boxes
  const Vec2& ChaserDuration() const { return _chaserDuration; }
  float ChaserKnockbackForce() const { return _chaserKnockbackForce; }
  const Vec2& BossDuration() const { return _bossDuration; }
  double ChaserTrophyRewardCoefficient() const { return _chaserTrophyRewardCoefficient; }
  double TrophyRewardMinValue() const { return _trophyRewardMinValue; }
  float ChaserSpeedRatio() const { return _chaserSpeedRatio; }  // of the player's speed
  float BossSpeedRatio() const { return _bossSpeedRatio; }
  const Vec2& IdleAfterSpawn() const { return _idleAfterSpawn; }

  double RewardFor(double baseCups) const;  // whole cups

  static Shared<ZTL_BoxEvent_Config> Unset();  // where none is authored

  void Describe(Fields& fields) override;

 private:
  Vec2 _respawnDelay{30, 45}, _chaserDuration{5, 7};
  float _chaserKnockbackForce = 15;
  Vec2 _bossDuration{15, 30};
  double _chaserTrophyRewardCoefficient = 2, _trophyRewardMinValue = 1;
  float _chaserSpeedRatio = 0.8f, _bossSpeedRatio = 0.8f;
  Vec2 _idleAfterSpawn{0.5f, 1.5f};
};

// The boxes of a course. One can be opened at a time; when the chase out of it is over they come
// back, at once if the player has died or reached the end of the course.
class ZTL_BoxEvent_Manager : public MonoCached {
 public:
  const Shared<ZTL_BoxEvent_Config>& Config() const { return _config; }
  static Shared<ZTL_BoxEvent_Config> ConfigOf(const Ref<ZTL_BoxEvent_Manager>& manager);

  void OnPlayerEnterBox(const Ref<ZTL_BoxEvent_BoxObj>& box);
  void OnPlayerExitBox(const Ref<ZTL_BoxEvent_BoxObj>& box);
  void OnBoxOpened(const Ref<ZTL_BoxEvent_BoxObj>& opened);  // as soon as its lid moves

  void RegisterChaser(const Ref<ZTL_BoxEvent_Chaser>& chaser) { _activeChaser = chaser; }
  void UnregisterChaser(const ZTL_BoxEvent_Chaser* chaser);
  void RegisterBoss(const Ref<ZTL_BoxEvent_Boss>& boss) { _activeBoss = boss; }
  void UnregisterBoss(const ZTL_BoxEvent_Boss* boss);
  void OnEventEnded();

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  // Otherwise the timed event's screen would still show the chase.
  void OnDestroy() override { ForgetChase(); }

 private:
  void ForgetChase();
  void EndActiveEventNow();
  void ShowAllBoxes();
  Task<> ReturnBoxes();
  void OnFinish(const Event_ZTL_ReturnBackWithReward* event);
  void OnDead(const Event_Character_Dead* event);

  Shared<ZTL_BoxEvent_Config> _config;
  std::vector<Ref<ZTL_BoxEvent_BoxObj>> _boxes;
  Task<> _return;
  Ref<ZTL_BoxEvent_BoxObj> _activeProximityBox;  // the player stands at it
  Ref<ZTL_BoxEvent_Chaser> _activeChaser;
  Ref<ZTL_BoxEvent_Boss> _activeBoss;
};

}  // namespace Game
