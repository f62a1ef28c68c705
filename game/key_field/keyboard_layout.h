#pragma once

#include "base/core/data/data_value.h"
#include "engine/render/renderer.h"
#include "game/key_field/index_texture.h"

namespace Game {

enum class Keyboard_Mode { Normal = 0, Paint = 1 };
ENUM_NAMES(Keyboard_Mode, Normal, Paint)

// How painted keys look.
struct Keyboard_PaintLook {
  Color plain = Color::White;             // without paint
  float keepTime = 10, fadeTime = 0.35f;  // seconds until they are plain again
  Shared<Texture> patterns;               // side by side; none: plain colours only
  Vec2 patternGrid{1, 1};                 // columns, rows
  int (*patternOf)(const Rgba8& color) = [](const Rgba8&) { return -1; };  // its cell; -1: none
};

// What all key fields share. The letters stand in an atlas of 8 x 8 cells, rows from the top.
class Keyboard_Static {
 public:
  static constexpr int ALPHABET_ATLAS_COLUMNS = 8;
  static constexpr int ALPHABET_ATLAS_ROWS = 8;
  static constexpr float ALPHABET_ATLAS_UV_PADDING = 0.04f;

  static Parlex::DataValue<Keyboard_Mode>& MODE();

  // While on, all keys go down and come up in these times, in seconds.
  struct PressDurations {
    bool isOn = false;
    float down = 0, up = 0.01f;
  };
  static PressDurations& PRESS_DURATION_OVERRIDE();

  // The look of paint. Set by the painting game.
  static inline Keyboard_PaintLook (*Paint)() = [] { return Keyboard_PaintLook(); };
};

// Keys in columns and rows. Column 0 is at -x, row 0 at +z.
class Keyboard_GridLayout {
 public:
  Keyboard_GridLayout() = default;
  Keyboard_GridLayout(const IVec2& fieldSize, const Vec2& spacing,
                      bool multiplySpacingByPrefabScale, bool reverseSpawn)
      : _fieldSize(fieldSize),
        _spacing(spacing),
        _multiplySpacingByPrefabScale(multiplySpacingByPrefabScale),
        _reverseSpawn(reverseSpawn) {}

  const IVec2& FieldSize() const { return _fieldSize; }  // columns, rows
  const Vec2& Spacing() const { return _spacing; }
  bool MultiplySpacingByPrefabScale() const { return _multiplySpacingByPrefabScale; }
  bool ReverseSpawn() const { return _reverseSpawn; }  // the last key is baked first

  void Describe(Fields& fields);

 private:
  IVec2 _fieldSize{10, 10};
  Vec2 _spacing{0.45f, 0.45f};
  bool _multiplySpacingByPrefabScale = true;
  bool _reverseSpawn = true;
};

// Keys scattered over the surface of a mesh.
class Keyboard_SurfaceLayout {
 public:
  const Ref<MeshRenderer>& Surface() const { return _surface; }
  const Vec2& Area() const { return _area; }
  float UpThreshold() const { return _upThreshold; }
  int KeyCount() const { return _keyCount; }
  float KeyScale() const { return _keyScale; }
  float SpacingScale() const { return _spacingScale; }
  float TiltStrength() const { return _tiltStrength; }
  float EmbedScale() const { return _embedScale; }
  float PressRadius() const { return _pressRadius; }

  void Describe(Fields& fields);

 private:
  Ref<MeshRenderer> _surface;
  Vec2 _area{1000, 1000};      // width and length of the part that has keys, in metres
  float _upThreshold = 0.15f;  // least y of a triangle's normal
  int _keyCount = 1500;        // at most
  float _keyScale = 1;
  float _spacingScale = 1.15f;  // in widths of a key: 1 is side by side
  float _tiltStrength = 1;      // 0 keeps keys level, 1 lays them on the slope
  float _embedScale = 0.5f;     // how deep they sit, in widths of a key
  float _pressRadius = 0.5f;
};

}  // namespace Game
