#pragma once

#include <vector>

#include "engine/ui/scroll_view.h"

// Brings a scroll view on the same object to rest on one of its panels, the children of the
// content: when GoTo is called, and after a drag if swipes are on.
class SnapList : public Component {
 public:
  std::vector<Ref<RectTransform>> Panels() const;
  int CenteredPanel() const;  // the nearest one to the window's middle, -1 without panels

  void GoTo(int panel);     // glides there
  void GoToNow(int panel);  // stands there when this returns

  const Vec2& Velocity() const;
  void SetVelocity(const Vec2& velocity);

  void SetEndless(bool endless);                    // panels that leave come back at the other end
  void SetSwipe(bool swipes) { _swipes = swipes; }  // a flick settles on the next panel

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnLateUpdate() override;
  // Runs after the scroll view has moved.
  int ExecutionOrder() const override { return UpdateOrder::AfterUsual; }

 private:
  Ref<ScrollView> View() const;
  Vec2 FromMiddle(const RectTransform& panel) const;
  int Axis(const std::vector<Ref<RectTransform>>& panels) const;  // along which they stand
  void Shift(const std::vector<Ref<RectTransform>>& panels, float way);
  void Wrap(const std::vector<Ref<RectTransform>>& panels);

  bool _endless = false;
  bool _swipes = true;
  float _snapSpeed = 10;
  int _target = -1;  // where it glides to
  bool _wasDragged = false;
  float _around = 0;  // the length of all panels, once they were measured
  size_t _panelCount = 0;
  mutable Ref<ScrollView> _view;
};
