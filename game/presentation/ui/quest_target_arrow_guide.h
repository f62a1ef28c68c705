#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "engine/render/line_renderer.h"
#include "game/presentation/ui/bound_call.h"

namespace Game {

// Offsets are in the line's own frame: x to its side, y up from it, z onwards; at the end z goes
// back towards the start.
struct GuideOptions {
  std::optional<Vec3> startOffset = {}, endOffset = {};
  bool useLowestY = false;   // both ends as low as the lower one
  float reachThreshold = 0;  // metres; 0: the guide's own
  float localScale = 0;      // 0: the guide's own
  bool stopOnReach = false;  // else it goes on, and calls onReached in every frame at the end
  BoundCall onReached = {};
  BoundCall onMissing = {};  // called when one end is gone
};

struct GuideRules : Parlex::SingletonRules {
  static std::string NameOfCreated(std::string_view) { return "QuestTargetArrowGuide"; }
};

// The one line of arrows on the ground that leads the player somewhere. A new target takes the
// place of the old.
//   QuestTargetArrowGuide::PointTo(player, gate, {.stopOnReach = true});
class QuestTargetArrowGuide
    : public Parlex::MonoSingleton<QuestTargetArrowGuide, Component, GuideRules> {
 public:
  static void PointTo(const Ref<Transform>& start, const Ref<Transform>& end,
                      const GuideOptions& options = {});
  // A line that stays as it is until the next call.
  static void Show(const Vec3& start, const Vec3& end, const GuideOptions& options = {});
  static void Hide();
  static bool IsGuiding();
  static Ref<QuestTargetArrowGuide> EnsureInstance() { return SafeInstance(); }

  bool PersistAcrossScenes() const override { return true; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  void Begin(const GuideOptions& options);
  void Stop();
  void Draw(const Vec3& start, const Vec3& end, bool updateLength);

  Ref<SceneObject> _root;           // shown while it guides
  Ref<LineRenderer> _lineRenderer;  // its material gets the line's length
  float _defaultReachThreshold = 0.5f, _defaultLocalScale = 1;
  Vec3 _defaultStartOffset{0, 0, 0.5f}, _defaultEndOffset{0, 0, 0};

  Ref<Transform> _start, _end;
  GuideOptions _options;
  bool _isGuiding = false;
};

}  // namespace Game
