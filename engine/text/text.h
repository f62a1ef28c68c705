#pragma once

#include <string>
#include <string_view>

#include "engine/core/enum_names.h"
#include "engine/text/font.h"
#include "engine/text/graphic.h"

class CanvasPicture;
struct TextLayout;

enum class TextAlignment {
  TopLeft,
  Top,
  TopRight,
  Left,
  Center,
  Right,
  BottomLeft,
  Bottom,
  BottomRight
};
ENUM_NAMES(TextAlignment, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom,
           BottomRight)

// The base of every text, on a canvas or in the world. Markup: <color=#RRGGBB>, <size=40>, <b>,
// <i> and <style="name">; a tag that is never closed runs to the end, an unknown one shows as
// typed.
class Text : public Graphic {
 public:
  Text();
  ~Text() override;

  const std::string& Content() const { return _content; }  // exactly as set
  void SetContent(std::string content);

  float FontSize() const { return _fontSize; }
  void SetFontSize(float size);
  void SetBold(bool bold);
  void SetAlignment(TextAlignment alignment);
  void SetWraps(bool wraps);      // else it runs out of its rectangle freely
  void SetShrinks(bool shrinks);  // down to half its size, to fit its rectangle

  const Shared<Font>& GetFont() const;  // the default font when none is set
  void SetFont(const Shared<Font>& font);
  // The look: face, outline, shadow. The glyphs are always those of the text's own font.
  const Shared<Material>& GetTextMaterial() const;  // its own, else the font's

  void Rebuild();              // lays it out now, so that the sizes below are those of this frame
  Vec2 PreferredSize() const;  // the width without wrapping, the height as it is wrapped now
  Rect TextBounds() const;     // what it covers, around the pivot

  void Describe(Fields& fields) override;
  void OnRectChanged() override;
  void Fill(GraphicMesh& mesh) override;

  const TextLayout& Layout() const;
  // The moment that its effects show, in seconds. Below 0 they are not shown at all.
  void SetEffectTime(float seconds);

 private:
  void MarkLayoutChanged();

  std::string _content;
  Shared<Font> _font;
  float _fontSize = 36;
  bool _bold = false;
  TextAlignment _alignment = TextAlignment::Center;
  bool _wraps = true;
  bool _shrinks = false;
  float _effectTime = -1;
  mutable std::unique_ptr<TextLayout> _layout;  // none: out of date
};

// A text on a canvas.
class Label : public Text {
 public:
  Label() { _takesHits = false; }
};

// A text among the things of the 3D world; its size is in metres and it needs no canvas.
class WorldText : public Text {
 public:
  WorldText();
  ~WorldText() override;
  bool IsOnCanvas() const override { return false; }
  void OnEnable() override;
  void OnDisable() override;

 private:
  friend class WorldTexts;
  void Draw();
  std::unique_ptr<CanvasPicture> _picture;
};

// Encloses a text with right-to-left letters as one run that is read from the right; others stay
// as they are. Doing it twice changes nothing. Joining and ordering happen when it is drawn.
std::string EncloseRightToLeft(std::string_view text);
