#pragma once

#include "base/core/components/mono_cached.h"
#include "engine/render/renderer.h"

namespace Game {

// The visible liquid in a can or a tank.
class PKB_Paint_Can : public Component {
 public:
  void SetColor(const Color& color, const Shared<Texture>& pattern);
  void SetFill(float ratio);  // 0 to 1

  void Describe(Fields& fields) override;

 private:
  std::vector<Ref<MeshRenderer>> _liquidRenderers;
  float _minY = 0, _maxY = 1;  // of the surface, in the mesh's own space
};

// Shows how full something is. Changes too small to be seen are skipped.
class PKB_Fill_Display {
 public:
  void Show(const Ref<PKB_Paint_Can>& visual, float ratio);

 private:
  static constexpr float SyncThreshold = 0.005f;
  float _lastSyncedRatio = -1;
};

// The ink that the player carries. It is full at every start.
class PKB_Ink_Can : public MonoCached {
 public:
  float Capacity() const;  // grows with its upgrade
  float CurrentAmount() const { return _current; }
  float MissingAmount() const { return std::max(0.0f, Capacity() - _current); }
  bool HasInk() const { return _current >= 1; }

  float Refill(float amount);  // returns how much of it fitted in
  void Consume(int amount);

  void Describe(Fields& fields) override { fields("_visual", _visual); }
  void OnCreate() override;
  void OnStart() override;

 private:
  void SyncVisual();

  Ref<PKB_Paint_Can> _visual;
  float _current = 0;
  PKB_Fill_Display _display;
};

}  // namespace Game
