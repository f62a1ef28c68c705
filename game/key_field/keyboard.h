#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/physics/collider.h"
#include "game/key_field/index_texture.h"
#include "game/key_field/key_mesh.h"
#include "game/key_field/key_surface.h"
#include "game/key_field/keyboard_audio.h"
#include "game/key_field/keyboard_chunks.h"
#include "game/key_field/keyboard_layout.h"
#include "game/key_field/press_source.h"

namespace Game {

// A floor of keyboard keys, built when the scene runs: one mesh, every key with a letter and a
// colour from a seed. Keys sink under whoever stands on them and can be painted. Large grids are
// built as several fields below this one.
//
// A key is known by its cell, row x columns + column; on a surface by its pose.
//
// keyboard.cpp lays the keys out, keyboard_bake.cpp makes their mesh and material, key_surface.cpp
// sets them on other meshes, keyboard_press.cpp presses and paints them.
class Keyboard : public MonoCached {
 public:
  enum class LayoutMode { Grid = 0, Surface = 1 };
  static constexpr int MaxKeysPerChunk = 256;
  static constexpr char BAKED_KEYBOARD[] = "Keyboard_Baked";
  // Set while a Keyboard_Manager builds the fields of the scene.
  static bool SUPPRESS_AUTO_BUILD();

  Event<int, const Ref<IKB_Painter>&> OnKeyFreshPress;

  // ---- Building
  bool TryBuildRuntime();  // true when it is built, now or earlier
  bool IsRuntimeBaked() const { return _bakedAtRuntime; }
  static void ReleaseMeshBuildBuffers();

  // ---- Where keys are
  Ref<::BoxCollider> BoxCollider();
  bool IsSurfaceMode() const { return _layoutMode == LayoutMode::Surface; }
  bool IsPaintMode() const;
  const IVec2& FieldSize() const { return _layoutGrid.FieldSize(); }  // columns, rows
  int KeyCount() const { return _keyCount; }
  float PressDepth() const { return _pressDepth; }
  float SurfacePressRadius() const { return _layoutSurface.PressRadius(); }
  bool TryGetKeyWorldPose(int key, Vec3& position, Quat& rotation) const;
  int GetKeyIndexFromWorld(const Vec3& point) const;  // -1 beside the field
  float ApproxWorldCellSize() const;
  static float GetKeyTopLocalHeight();

  // ---- Pressing. A key stays down as long as requests keep coming at least every other frame.
  bool RequestKeyPress(int key, const KeyTouch& touch);  // true when the key was fully up
  void RequestPressAtWorld(const KeyTouch& touch);
  void RequestFadeOnly();  // lets a fading field fade, without moving a key
  float GetKeyPressAmount01(int key) const;
  static void SetPressDurationOverride(float down, float up);
  static void ClearPressDurationOverride();

  // ---- Painting: only in the painting game
  // Only keys that were fully up count as painted.
  bool PaintAtWorldPoint(const KeyTouch& touch, const KeyPaint& paint);  // the one key there
  int RequestPaintAtWorld(const KeyTouch& touch, const KeyPaint& paint);
  bool PaintKeyIndex(int key, const KeyTouch& touch, const KeyPaint& paint);

  void SetAudioSpeed(float speed) { _audio.SetSpeed(speed); }
  void StopKeyAudio() { _audio.Stop(); }

  static void TickAllActive();  // called by the press driver, after everything else in a frame

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  friend class Keyboard_Manager;
  struct SurfacePose {
    Vec3 pos, normal;
  };
  struct KeyVisuals {
    std::vector<char> letters;
    std::vector<Color> colors;
  };

  void BuildLayout();
  void BuildSurfacePoses();
  Vec3 SurfaceCompensatedKeyScale(const Vec3& keyScale) const;
  float EstimateKeyFootprint() const;
  bool UsePaintHighQualityMesh() const;
  void FitCollider();
  void ClearBaked();
  KeyVisuals GenerateKeyVisuals(int seed, int count) const;
  void BuildCombinedMesh(const KeyVisuals& visuals);
  void PlaceKeys();
  void CreateCombinedKeyboard(Shared<Mesh> near, Shared<Mesh> far, const Shared<Material>& source);
  Shared<Material> MakeMaterial(const Shared<Material>& source) const;
  void ApplyRuntimeLodGroup();
  void BuildAsChunks();
  Ref<Keyboard_Chunk_Group> FadeTogether();
  void BuildChunk(const Keyboard_Chunk_Planner::Rect& part, int number, const KeyVisuals& all,
                  const Ref<Keyboard_Chunk_Group>& group);
  void ConfigureAsChunk(const Keyboard& parent, const IVec2& size, KeyVisuals visuals,
                        const Ref<Keyboard_Chunk_Group>& group);

  void MakePressTexture();
  void MakePaintTexture();
  void ApplyPressPropertyBlock();

  bool IsHidden() const;  // built, but switched off
  void FadeFromTouch();
  template <class Call>
  void ForEachCellAround(const KeyTouch& touch, Call&& call) const;
  void RequestPressSurface(const KeyTouch& touch);
  int KeySlotFromKeyIndex(int key) const;
  void RegisterForTick();
  void UnregisterFromTick();
  bool TickPress();
  bool HasWork() const { return !_activePressKeys.empty() || !_activePaintKeys.empty(); }
  void AnimatePressFromTargets();
  void AnimatePaintRevert();

  LayoutMode _layoutMode = LayoutMode::Grid;
  Keyboard_GridLayout _layoutGrid;
  Keyboard_SurfaceLayout _layoutSurface;
  std::vector<Color> _colors{Color::White};
  float _pressDepth = 0.4f;
  int _bakeSeed = 0;
  float _pressUpDuration = 0.4f;  // seconds a key takes to rise

  int _keyCount = 0;
  Vec3 _topLeftLocal{0, 0, 0};  // centre of the first cell
  Vec2 _step{0, 0};
  Ref<::BoxCollider> _collider;
  Ref<MeshRenderer> _baseRenderer;
  Ref<PlatformFade> _platformFade;
  Ref<Keyboard_Chunk_Group> _chunkGroup;
  KeyVisuals _chunkPresets;
  bool _bakedAtRuntime = false;
  std::vector<Vec3> _keyCenterLocal;  // in the order of baking
  std::vector<Quat> _keyRotationLocal;
  std::vector<SurfacePose> _surfacePoses;
  Keyboard_Key_Hash _keyHash;  // of keys on a surface
  Keyboard_Audio _audio;

  struct PressState {
    int64_t requestFrame = INT64_MIN;
    float downSpeed = 0;
    bool isActive = false;
  };
  struct PaintState {
    Rgba8 color;
    float startTime = 0;
    bool isActive = false;
  };
  Keyboard_Index_Texture<uint8_t> _press, _paintPattern, _paintPatternStrength;
  Keyboard_Index_Texture<Rgba8> _paint;
  std::vector<PressState> _pressStates;
  std::vector<int> _activePressKeys;
  std::vector<PaintState> _paintStates;
  std::vector<int> _activePaintKeys;
  bool _registeredForTick = false;
};
ENUM_NAMES_IN_CLASS(Keyboard::LayoutMode, Grid, Surface)

}  // namespace Game
