#pragma once

#include "engine/core/enum_names.h"
#include "engine/text/graphic.h"

class Sprite;

// How the picture meets the rectangle: stretched; with its borders kept; or only a part of it,
// along an axis or around the centre.
enum class ImageType { Simple, Sliced, Filled };
ENUM_NAMES(ImageType, Simple, Sliced, Filled)
enum class FillDirection {
  LeftToRight,
  RightToLeft,
  BottomToTop,
  TopToBottom,
  Clockwise,
  CounterClockwise
};
ENUM_NAMES(FillDirection, LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise,
           CounterClockwise)

// A sprite on a canvas; a plain coloured rectangle without one.
class Image : public Graphic {
 public:
  const Shared<Sprite>& GetSprite() const { return _sprite; }
  void SetSprite(const Shared<Sprite>& sprite);
  ImageType Type() const { return _type; }

  void SetFillAmount(float amount);  // 0 to 1

  void SetKeepsAspect(bool keeps);
  Vec2 NativeSize() const;
  void SetNativeSize();  // gives the rectangle the sprite's own size

  void Describe(Fields& fields) override;
  void Fill(GraphicMesh& mesh) override;

 private:
  Rect DrawnRect() const;
  Shared<Sprite> _sprite;
  ImageType _type = ImageType::Simple;
  float _fillAmount = 1;
  FillDirection _fillDirection = FillDirection::LeftToRight;
  bool _keepsAspect = false;
};
