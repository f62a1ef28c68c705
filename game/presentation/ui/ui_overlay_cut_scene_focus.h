#pragma once

#include <optional>

#include "base/core/components/mono_singleton.h"
#include "engine/tween/tween.h"

namespace Game {

// Two bars that give the picture the shape of a film for a short scene, without the minigame's
// interface.
class UI_Overlay_CutSceneFocus : public Parlex::MonoSingleton<UI_Overlay_CutSceneFocus> {
 public:
  enum class Preset { Short = 0, Normal = 1, Long = 2 };

  // All in seconds; a missing duration is the overlay's own. Without autoHide it stays until Hide.
  static void Show(std::optional<float> durationShow, float hold, std::optional<float> durationHide,
                   Ease ease = Ease::OutQuad, bool autoHide = true);
  static void ShowPreset(Preset preset, float holdOverride = 0);  // only used above 0
  static void Hide(bool immediate = false, std::optional<float> duration = {},
                   Ease ease = Ease::OutQuad);
  static void HideImmediate() { Hide(true, {}, Ease::Linear); }

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  static Ref<UI_Overlay_CutSceneFocus> FindWithBars();
  static void SetGameplayUI(bool active);
  void AppendMove(const Vec2& top, const Vec2& bottom, float duration, Ease ease);
  void AppendHide(float duration, Ease ease);

  Ref<RectTransform> _rectTop, _rectBottom;  // authored where they are hidden
  float _defaultShowDuration = 0.25f, _defaultHold = 1, _defaultHideDuration = 0.25f;

  Vec2 _topVisiblePos{0, 0}, _topHiddenPos{0, 0}, _bottomVisiblePos{0, 0}, _bottomHiddenPos{0, 0};
  Sequence _sequence;  // from the bars' current places to the end
};
ENUM_NAMES_IN_CLASS(UI_Overlay_CutSceneFocus::Preset, Short, Normal, Long)

}  // namespace Game
