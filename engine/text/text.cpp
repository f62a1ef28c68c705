/*
 * Lays out a string and turns it into textured boxes around the pivot of its rectangle. Setters
 * that affect the layout throw it away, and Layout makes a new one when somebody next asks, be it
 * for sizes or for drawing. Fill then places, colours and slants the glyphs of that layout. Texts
 * in the world have no canvas: they join a shared host, which goes through them once a frame when
 * something has changed, and each writes its own picture.
 */
#include "engine/text/text.h"

#include <cmath>

#include "engine/core/fields.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/render/sprite.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"
#include "engine/scene/scene_object.h"
#include "engine/text/graphic_mesh.h"
#include "engine/text/text_layout.h"

REGISTER_TYPE(Text, "Text", Graphic).Callable("SetContent", &Text::SetContent);
REGISTER_TYPE(Label, "Label", Text);
REGISTER_TYPE(WorldText, "WorldText", Text);

namespace {

constexpr float kBoldOffset = 0.06f;  // in the distance field's own measure
constexpr float kDenseBoldOffset = 0.015f;
constexpr float kItalicSlant = 0.2f;

// A bright colour of the rainbow, 0 to 1 is once around.
Color RainbowColor(float place) {
  float hue = Repeat(place, 1) * 6;
  auto channel = [hue](float shift) {
    // Each channel stays between 0.55 and 1. At place 0 red is 1 and the others are 0.55; a third
    // of the way around, green is the one at 1.
    return 0.55f + 0.45f * Clamp01(std::abs(Repeat(hue + shift, 6) - 3) - 1);
  };
  return {channel(0), channel(4), channel(2), 1};
}

}  // namespace

Text::Text() = default;
Text::~Text() = default;

void Text::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields("text", _content);
  fields("font", _font);
  fields("fontSize", _fontSize);
  fields("bold", _bold);
  fields("alignment", _alignment);
  fields("wraps", _wraps);
  fields("shrinks", _shrinks);
}

void Text::MarkLayoutChanged() {
  // Dropped before the host hears of it, as a host that asks for the preferred size must not get
  // the old one.
  _layout.reset();
  MarkChanged();
  if (_host) _host->PreferredSizeChanged(*this);
}

void Text::SetContent(std::string content) {
  if (_content == content) return;
  _content = std::move(content);
  MarkLayoutChanged();
}
void Text::SetFontSize(float size) {
  if (_fontSize == size) return;
  _fontSize = size;
  MarkLayoutChanged();
}
void Text::SetBold(bool bold) {
  if (_bold == bold) return;
  _bold = bold;
  MarkLayoutChanged();
}
void Text::SetAlignment(TextAlignment alignment) {
  if (_alignment == alignment) return;
  _alignment = alignment;
  // The layout knows nothing of the alignment; TextBounds and Fill apply it, so a new mesh is
  // enough.
  MarkChanged();
}
void Text::SetWraps(bool wraps) {
  if (_wraps == wraps) return;
  _wraps = wraps;
  MarkLayoutChanged();
}
void Text::SetShrinks(bool shrinks) {
  if (_shrinks == shrinks) return;
  _shrinks = shrinks;
  MarkLayoutChanged();
}
void Text::SetFont(const Shared<Font>& font) {
  if (_font == font) return;
  _font = font;
  MarkLayoutChanged();
}

const Shared<Font>& Text::GetFont() const { return _font ? _font : Font::Default(); }
const Shared<Material>& Text::GetTextMaterial() const {
  return _material ? _material : GetFont()->GetMaterial();
}

void Text::OnRectChanged() {
  // The rectangle's size matters to the layout only for wrapping and shrinking. Otherwise the text
  // just has to be placed anew.
  if (!_wraps && !_shrinks) return MarkChanged();
  MarkLayoutChanged();
}

void Text::SetEffectTime(float seconds) {
  if (_effectTime == seconds) return;
  _effectTime = seconds;
  // Time changes colours only, so the layout stays, and a text without effects is not drawn again.
  if (Layout().hasEffects) MarkChanged();
}

// Makes the layout on demand and keeps it. The reference holds until the next change that drops
// the layout. Without a rectangle the text neither wraps nor shrinks.
const TextLayout& Text::Layout() const {
  if (!_layout) {
    RectTransform* rect = GetRect();
    TextRequest request{_content,
                        GetFont(),
                        _fontSize,
                        _bold,
                        _wraps && rect,
                        _shrinks && rect,
                        rect ? rect->Size() : Vec2(0)};
    _layout = std::make_unique<TextLayout>(TextLayout::Make(request));
  }
  return *_layout;
}

void Text::Rebuild() {
  _layout.reset();
  Layout();
  MarkChanged();
}

Vec2 Text::PreferredSize() const {
  // The height is divided by the scale: a text shrunk to 0.5 that is 50 high asks for 100.
  const TextLayout& layout = Layout();
  // A shrunk text asks for its full height, or its group would never let it grow again.
  return {std::ceil(layout.unwrappedWidth), layout.size.y / layout.scale};
}

Rect Text::TextBounds() const {
  const TextLayout& layout = Layout();
  RectTransform* rect = GetRect();
  Rect box = rect ? rect->LocalRect() : Rect{0, 0, 0, 0};
  // The alignments are numbered row by row from the top left, so BottomRight, 8, is column 2 in
  // row 2.
  int column = static_cast<int>(_alignment) % 3, row = static_cast<int>(_alignment) / 3;
  // In a box of 100 by 40, a text of 60 by 20 leaves 40 by 20. TopRight moves it by all 40 to the
  // right and all 20 up, Center by half of each. For a text larger than its box the rest is
  // negative, and a centred one sticks out evenly on both sides.
  Vec2 free = box.Size() - layout.size;
  return {box.x + free.x * static_cast<float>(column) / 2,
          box.y + free.y * static_cast<float>(2 - row) / 2, layout.size.x, layout.size.y};
}

void Text::Fill(GraphicMesh& mesh) {
  const TextLayout& layout = Layout();
  if (layout.glyphs.empty()) return;
  const Shared<Material>& material = GetTextMaterial();
  Rect bounds = TextBounds();
  float column = static_cast<float>(static_cast<int>(_alignment) % 3) / 2;
  // Pictures are drawn in white to keep their own colours, but fade with the text.
  uint32_t plain = PackColor(_color), white = PackColor(Color::White.WithAlpha(_color.a));

  for (const TextLayout::Line& line : layout.lines) {
    // Each line is aligned within the bounds of the text: a line of 60 in bounds of 100 starts 20
    // in when centred. Base lines are measured down from the top, while y points up.
    Vec2 start(bounds.x + (bounds.width - line.width) * column,
               bounds.y + bounds.height - line.baseLine);
    for (int i = line.firstGlyph; i < line.firstGlyph + line.glyphCount; ++i) {
      const TextLayout::Glyph& glyph = layout.glyphs[static_cast<size_t>(i)];
      const TextLook& look = layout.looks[glyph.look];
      Vec2 pen = start + glyph.pen;
      if (look.sprite) {
        Vec2 pixels = look.sprite->Size();
        float height = 1.15f * glyph.size;
        // Keeps the proportions of the sprite; one without height becomes a square.
        float width = pixels.y > 0 ? height * pixels.x / pixels.y : height;
        mesh.Use(look.sprite->GetTexture(), nullptr);
        // The middle of the picture lies 0.36 of the size above the base line. At size 40 it is 46
        // high and reaches from 8.6 below the line to 37.4 above it.
        mesh.AddBox({pen.x, pen.y + 0.36f * glyph.size - height / 2, width, height},
                    look.sprite->Coordinates(), white);
        continue;
      }
      uint32_t color = plain;
      // The two alphas are multiplied, so that coloured parts fade along with the rest.
      if (look.hasColor) color = PackColor(look.color.WithAlpha(look.color.a * _color.a));
      // The rainbow wins over a colour tag. It goes around once a second, and each step of
      // glyph.character lags 0.07 of a round behind.
      if (look.effect == TextEffect::Rainbow && _effectTime >= 0)
        color = PackColor(RainbowColor(_effectTime - static_cast<float>(glyph.character) * 0.07f)
                              .WithAlpha(_color.a));
      mesh.Use(glyph.image->page, material);
      const Rect& box = glyph.image->box;
      mesh.AddBox({pen.x + box.x * glyph.size, pen.y + box.y * glyph.size, box.width * glyph.size,
                   box.height * glyph.size},
                  glyph.image->uv, color);
      float boldness = !look.bold ? 0 : glyph.isDense ? kDenseBoldOffset : kBoldOffset;
      // The four corners that AddBox has just written. Boldness is handed on with them as an
      // offset in the distance field, so the boxes stay the same size.
      for (size_t corner = mesh.vertices.size() - 4; corner < mesh.vertices.size(); ++corner) {
        CanvasVertex& vertex = mesh.vertices[corner];
        vertex.extra = {boldness, glyph.size};
        // Slants around the base line: a corner 30 above it moves 6 to the right, one 10 below it
        // moves 2 to the left.
        if (look.italic) vertex.position.x += (vertex.position.y - pen.y) * kItalicSlant;
      }
    }
  }
}

// ---- In the world

class WorldTexts : public GraphicHost {
 public:
  static bool Start() {
    FrameLoop::Add(
        FrameSlot::Layout, [] { Current().Draw(); }, 10);
    return true;
  }
  static WorldTexts& Current() {
    static RunStatic<WorldTexts> texts;
    return *texts;
  }

  // Nothing to do, since texts enter and leave the list by Join and Leave.
  void GraphicsJoinedOrLeft() override {}
  void GraphicChanged() override { _changed = true; }

  void Join(WorldText& text) {
    _texts.push_back(&text);
    _changed = true;
  }
  // Needs no new drawing, as the text hides its own picture.
  void Leave(WorldText& text) { std::erase(_texts, &text); }

 private:
  void Draw() {
    if (!_changed) return;
    // Cleared before the texts draw, so that a change reported meanwhile is kept for the next
    // frame.
    _changed = false;
    for (WorldText* text : _texts) text->Draw();
  }

  // Not owned: a text puts itself in when enabled and takes itself out when disabled.
  std::vector<WorldText*> _texts;
  bool _changed = false;
};

static EngineModule worldTexts(StartOrder::WorldTexts, "world texts", &WorldTexts::Start, nullptr);

// The inherited default of 36 would be metres here.
WorldText::WorldText() { SetFontSize(1); }
WorldText::~WorldText() = default;

void WorldText::OnEnable() {
  Graphic::OnEnable();
  _host = &WorldTexts::Current();
  // Kept while the text is disabled, and made before the text joins, because Draw uses it
  // unchecked.
  if (!_picture) _picture = std::make_unique<CanvasPicture>(CanvasPicture::Place::World);
  _picture->SetShown(true);
  WorldTexts::Current().Join(*this);
}

void WorldText::OnDisable() {
  WorldTexts::Current().Leave(*this);
  if (_picture) _picture->SetShown(false);
  // Comes last, because it clears the host.
  Graphic::OnDisable();
}

void WorldText::Draw() {
  // The vertices are relative to the pivot, so a move costs a new matrix but no new mesh.
  if (_moved) {
    _moved = false;
    _picture->SetMatrix(GetTransform().WorldMatrix());
  }
  if (!_changed) return;
  _changed = false;
  // One mesh serves all world texts in turn, so each has to clear it before filling it.
  static GraphicMesh mesh;
  mesh.Clear();
  Fill(mesh);
  _picture->vertices = mesh.vertices;
  _picture->indices.clear();
  _picture->batches.clear();
  for (const GraphicMesh::Part& part : mesh.parts) {
    CanvasPicture::Batch batch;
    batch.firstIndex = static_cast<int>(_picture->indices.size());
    // Four corners become two triangles: 12 vertices give 18 indices.
    batch.indexCount = part.vertexCount / 4 * 6;
    batch.texture = part.texture;
    batch.material = part.material;
    // Has to come before WriteRectangles, which writes straight into the new room.
    _picture->indices.resize(static_cast<size_t>(batch.firstIndex + batch.indexCount));
    WriteRectangles(_picture->indices.data() + batch.firstIndex,
                    static_cast<uint32_t>(part.firstVertex), static_cast<size_t>(part.vertexCount));
    _picture->batches.push_back(batch);
  }
  static const int kBillboard = ShaderProperty::Id("_Billboard");
  const Shared<Material>& material = GetTextMaterial();
  _picture->SetBillboard(material && material->GetFloat(kBillboard) > 0.5f);
  _picture->SetLayer(Owner().Layer());
  _picture->Changed();
  mesh.Clear();  // gives back its shares of textures and materials
}

// Counts the outermost runs between the two Unicode marks and the letters outside them. One run
// with nothing outside is already enclosed and comes back as it is; two runs side by side get a
// common pair around them.
std::string EncloseRightToLeft(std::string_view text) {
  constexpr char32_t begin = 0x2067, end = 0x2069;
  bool hasRightToLeft = false;
  int depth = 0, runs = 0, lettersOutside = 0;
  for (size_t at = 0; at < text.size();) {
    char32_t letter = Utf8::Next(text, at);
    hasRightToLeft |= Utf8::IsRightToLeft(letter);
    if (letter == begin)
      runs += depth++ == 0;
    else if (letter == end)
      --depth;
    else
      lettersOutside += depth <= 0;
  }
  bool isEnclosed = runs == 1 && lettersOutside == 0;
  if (!hasRightToLeft || isEnclosed) return std::string(text);
  return Utf8::Encode(begin) + std::string(text) + Utf8::Encode(end);
}
