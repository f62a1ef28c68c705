#pragma once

#include "engine/render/renderer.h"

// An outline around everything below its object, in pictures of cameras that show highlights.
class Highlight : public Component {
 public:
  bool IsHighlighted() const { return _highlighted; }
  void SetHighlighted(bool on) { _highlighted = on; }
  float Width() const { return _width; }  // in metres
  void SetWidth(float width) { _width = width; }
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color) { _color = color; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  bool _highlighted = false;
  float _width = 0.05f;
  Color _color = Color::Black;
};
