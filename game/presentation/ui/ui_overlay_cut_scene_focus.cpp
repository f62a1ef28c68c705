/*
 * Slides a top and a bottom bar into the picture and out again, and switches the gameplay
 * interface off and on around that. OnCreate works out the visible places, and Show and Hide move
 * the bars between these and the hidden ones. Each call kills the running sequence and moves on
 * from where the bars are, so calls may interrupt one another. The interface comes back after the
 * move out or with an immediate Hide, so a Show without autoHide needs a Hide later.
 */
#include "game/presentation/ui/ui_overlay_cut_scene_focus.h"

#include "engine/core/log.h"
#include "engine/core/type_registry.h"
#include "game/presentation/ui/ui_events.h"

namespace Game {

REGISTER_TYPE(UI_Overlay_CutSceneFocus, "Game.UI_Overlay_CutSceneFocus", Parlex::MonoBase);

void UI_Overlay_CutSceneFocus::Describe(Fields& fields) {
  fields("_rectTop", _rectTop);
  fields("_rectBottom", _rectBottom);
  fields("_defaultShowDuration", _defaultShowDuration);
  fields("_defaultHold", _defaultHold);
  fields("_defaultHideDuration", _defaultHideDuration);
}

void UI_Overlay_CutSceneFocus::OnCreate() {
  MonoSingleton::OnCreate();
  if (!IsTheInstance() || !_rectTop || !_rectBottom) return;
  _topHiddenPos = _rectTop->AnchoredPosition();
  // Each bar moves inwards by its own height: a top bar 100 high that is hidden at y 100 shows at
  // y 0. The heights are read only here, so a later change of size is not followed.
  _topVisiblePos = _topHiddenPos - Vec2(0, _rectTop->Size().y);
  _bottomHiddenPos = _rectBottom->AnchoredPosition();
  _bottomVisiblePos = _bottomHiddenPos + Vec2(0, _rectBottom->Size().y);
}

Ref<UI_Overlay_CutSceneFocus> UI_Overlay_CutSceneFocus::FindWithBars() {
  Ref<UI_Overlay_CutSceneFocus> overlay = HasInstance() ? Instance() : nullptr;
  return overlay && overlay->_rectTop && overlay->_rectBottom ? overlay : nullptr;
}

void UI_Overlay_CutSceneFocus::Show(std::optional<float> durationShow, float hold,
                                    std::optional<float> durationHide, Ease ease, bool autoHide) {
  Ref<UI_Overlay_CutSceneFocus> overlay = FindWithBars();
  if (!overlay) return;
  // The killed sequence may have held the callback that brings the interface back; the new one
  // gets its own from AppendHide.
  overlay->_sequence.Kill();
  SetGameplayUI(false);
  overlay->_sequence = Sequence::Make(overlay.Get());
  overlay->AppendMove(overlay->_topVisiblePos, overlay->_bottomVisiblePos,
                      durationShow.value_or(overlay->_defaultShowDuration), ease);
  if (!autoHide) return;
  overlay->_sequence.AppendInterval(hold);
  overlay->AppendHide(durationHide.value_or(overlay->_defaultHideDuration), ease);
}

void UI_Overlay_CutSceneFocus::ShowPreset(Preset preset, float holdOverride) {
  Ref<UI_Overlay_CutSceneFocus> overlay = FindWithBars();
  if (!overlay) return;
  float pace = 1, hold = overlay->_defaultHold;
  // Short and Long hold for 0.5 and 2 seconds whatever _defaultHold says; only the moves scale
  // with the authored durations. With 0.25 for a move, Short takes 0.125 + 0.5 + 0.125 seconds and
  // Long 0.5 + 2 + 0.5.
  if (preset == Preset::Short) pace = hold = 0.5f;
  if (preset == Preset::Long) pace = hold = 2;
  Show(pace * overlay->_defaultShowDuration, holdOverride > 0 ? holdOverride : hold,
       pace * overlay->_defaultHideDuration);
}

void UI_Overlay_CutSceneFocus::Hide(bool immediate, std::optional<float> duration, Ease ease) {
  Ref<UI_Overlay_CutSceneFocus> overlay = FindWithBars();
  if (!overlay) return;
  // Has to come first, or the old sequence would go on moving the bars after they are put in
  // place.
  overlay->_sequence.Kill();
  if (immediate) {
    overlay->_rectTop->SetAnchoredPosition(overlay->_topHiddenPos);
    overlay->_rectBottom->SetAnchoredPosition(overlay->_bottomHiddenPos);
    SetGameplayUI(true);
    return;
  }
  overlay->_sequence = Sequence::Make(overlay.Get());
  overlay->AppendHide(duration.value_or(overlay->_defaultHideDuration), ease);
}

// Append starts the top bar after the steps before it, and Join lets the bottom bar move at the
// same time.
void UI_Overlay_CutSceneFocus::AppendMove(const Vec2& top, const Vec2& bottom, float duration,
                                          Ease ease) {
  _sequence.Append(Tween::AnchoredMove(_rectTop, top, duration).SetEase(ease))
      .Join(Tween::AnchoredMove(_rectBottom, bottom, duration).SetEase(ease));
}

void UI_Overlay_CutSceneFocus::AppendHide(float duration, Ease ease) {
  AppendMove(_topHiddenPos, _bottomHiddenPos, duration, ease);
  _sequence.AppendCallback([] { SetGameplayUI(true); });
}

// Show calls this before it adds the first move, so an exception let through here would leave the
// bars where they are.
void UI_Overlay_CutSceneFocus::SetGameplayUI(bool active) {
  try {
    Parlex::StaticBus<Event_Gameplay_UI_SetActive>::Post(
        {.isActive = active, .includePlayerGUI = false});
  } catch (const std::exception& error) {
    // The bars move whatever the interface does.
    Log::Warning(std::string("the interface could not be switched: ") + error.what());
  }
}

}  // namespace Game
