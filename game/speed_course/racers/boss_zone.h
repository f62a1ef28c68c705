#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_cached.h"
#include "engine/physics/contact.h"

namespace Game {

class AI;
class Character;
class Character_Skin;
class ZTL_AI;
class ZTL_Character;

// The box that a boss guards. Reports to the boss which characters enter and leave.
class ZTL_AI_Boss_Zone : public MonoCached, public IContactReceiver {
 public:
  Event<Ref<ZTL_Character>> EventCharacterEnter, EventCharacterExit;

  const Ref<BoxCollider>& BoxZone() const { return _boxZone; }
  const Vec3& CenterWorld() const { return _centerWorld; }
  float HorizontalRadius() const { return _horizontalRadius; }
  bool IsCharacterInside(const Ref<ZTL_Character>& racer) const;
  bool IsInsideHorizontalFast(const Vec3& position) const;  // ignores the height
  void RebuildCache();                                      // after its box has changed

  // Characters of the box event pass through unnoticed.
  static bool IsBoxEventActor(const Ref<Character>& character);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnDisable() override { _charactersInside.clear(); }
  void OnTriggerEnter(const Contact& contact) override;
  void OnTriggerExit(const Contact& contact) override;

 private:
  static Ref<ZTL_Character> RacerOf(const Contact& contact);

  Ref<BoxCollider> _boxZone;
  Ref<ZTL_AI> _AI;
  Shared<Parlex::Audio::AudioConfig> _bgm;  // while the player is inside

  Vec3 _centerWorld{0, 0, 0};
  float _horizontalRadius = 0;
  float _minX = 0, _maxX = 0, _minZ = 0, _maxZ = 0;
  std::vector<Ref<ZTL_Character>> _charactersInside;
};

// Outlines a boss, with any skin.
class ZTL_Boss_Highlight : public Parlex::MonoCachedHub<AI> {
 public:
  void OnCreate() override;

 private:
  void OnSkinLoaded(Ref<Character_Skin> skin);
};

// Marks a boss that singles out the player.
class ZTL_Boss_State_VIP : public Component {};

}  // namespace Game
