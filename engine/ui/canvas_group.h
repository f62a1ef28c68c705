#pragma once

#include "engine/scene/component.h"

// Fades everything below it together, and switches its buttons and its hits.
class CanvasGroup : public Component {
 public:
  float Alpha() const { return _alpha; }  // doesn't affect hits
  void SetAlpha(float alpha);
  bool IsInteractable() const { return _interactable; }
  void SetInteractable(bool interactable) { _interactable = interactable; }
  bool TakesHits() const { return _takesHits; }
  void SetTakesHits(bool takes) { _takesHits = takes; }
  bool IgnoresParents() const { return _ignoresParents; }

  // With all groups above.
  static float AlphaOf(const Transform& transform);
  static bool IsInteractable(const Transform& transform);
  static bool TakesHits(const Transform& transform);

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Changed();

  bool _isOn = false;
  float _alpha = 1;
  bool _interactable = true;
  bool _takesHits = true;
  bool _ignoresParents = false;
};
