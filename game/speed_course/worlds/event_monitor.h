#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/core/task.h"
#include "game/speed_course/course_assets.h"

namespace Game {

// Runs the world's timed events, one after another with a rest in between.
class ZTL_Event_Monitor : public Parlex::MonoSingleton<ZTL_Event_Monitor> {
 public:
  using Events = std::vector<Shared<ZTL_Event_Asset>>;
  static Shared<ZTL_Event_Asset> PickRandom(const Events& events);  // by weight
  static void EndCurrentEvent();

  bool PersistAcrossScenes() const override { return false; }
  void OnStart() override;
  void OnDestroy() override;

 private:
  Task<> Run();
};

}  // namespace Game
