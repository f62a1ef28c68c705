#pragma once

#include "base/core/audio/audio_manager.h"
#include "engine/physics/contact.h"
#include "engine/render/renderer.h"

namespace Game {

// A pane of glass, one unit wide and high, that falls to pieces for good.
class Platform_Breakable : public Component, public IContactReceiver {
 public:
  Event<> OnBreak;

  bool IsBroken() const { return isBroken; }
  bool IsBreakAllowed() const { return _isBreakAllowed; }
  void SetBreakAllowed(bool allowed) { _isBreakAllowed = allowed; }
  const std::vector<Ref<SceneObject>>& BreakWindow();  // its splinters; a second call only clinks

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnTriggerEnter(const Contact&) override;
  void OnCollisionEnter(const Contact& contact) override;  // wears it down

 private:
  std::vector<Vec3> BakeVertices() const;
  void BakeSplinters();
  void AddSplinter(const Vec3& corner, const Vec3& second, const Vec3& third);
  void Fall(const Ref<SceneObject>& splinter) const;

  int partsX = 4, partsY = 4;
  bool preCalculate = true;  // the splinters are made at the start, out of sight
  bool addTorques = true, useCollision = true;
  float health = 0;                                        // the impulses it can take
  float destroyPhysicsTime = 5, destroySplintersTime = 0;  // seconds after the break; 0: never
  Shared<Parlex::Audio::AudioConfig> breakingSound;

  bool isBroken = false, _isBreakAllowed = false;
  Ref<SceneObject> splinterParent;
  std::vector<Ref<SceneObject>> splinters;
};

// A tile of a glass bridge. Solid ones carry; through the others everybody falls.
class Platform_Glass : public Component {
 public:
  void GenerateBreakable();  // a whole pane in place of a broken one

  void Describe(Fields& fields) override;
  void OnStart() override;

 protected:
  virtual void OnGlassBreak();

 private:
  void Watch(const Ref<Platform_Breakable>& pane);

  bool _isBreakable = false;
  Ref<Platform_Breakable> _breakablePrefab;
  std::vector<Shared<Parlex::Audio::AudioConfig>> _sfxBroken;  // one of them is played
  Ref<Platform_Breakable> _currentBreakable;
};

// Two rows of tiles. Whenever the player is back from a fall, all of them are whole.
class Platform_Glass_Bridge : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  template <class Event>
  void OnRevive(const Event* event);

  std::vector<Ref<Platform_Glass>> _platforms;  // all below it when none are authored
};

}  // namespace Game
