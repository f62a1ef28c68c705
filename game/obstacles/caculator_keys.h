#pragma once

#include "base/core/components/mono_singleton.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"

namespace Game {

// A key of the calculator that can be tapped in the world.
class Interactive_Caculator_Key : public Component {
 public:
  void PlayPressAnimation();

  void Describe(Fields& fields) override;
  void OnCreate() override { _defaultLocalPosition = GetTransform().LocalPosition(); }

 private:
  float _pressDepth = 0.03f, _pressDuration = 0.06f;
  Vec3 _defaultLocalPosition{0, 0, 0};
  Sequence _pressTween;
};

class Interactive_Caculator_Number : public Interactive_Caculator_Key {
 public:
  int Number() const { return _number; }
  void SetNumber(int number);
  void Flash();  // shows that the press was accepted
  void ResetVisual();

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void SetSelected(bool isSelected);

  int _number = 0;
  Ref<::Text> _txtNumber;
  Ref<Renderer> _renderer;
  Color _colorNormal{1, 1, 1, 1}, _colorSelected{1, 0, 0, 1};
  Tween _flash;
};

class Interactive_Caculator_Action : public Interactive_Caculator_Key {
 public:
  enum class ActionType { On = 0, Off = 1 };  // enter, delete

  ActionType Type() const { return _actionType; }
  void SetType(ActionType type);

  void Describe(Fields& fields) override;
  void OnStart() override { SetType(_actionType); }

 private:
  ActionType _actionType = ActionType::On;
  Ref<SceneObject> _goOn, _goOff;
};
ENUM_NAMES_IN_CLASS(Interactive_Caculator_Action::ActionType, On, Off)

// Lays out the keys when its scene begins: 1 to 6, then enter, 0 and delete.
class Interactive_Caculator_Board : public Component {
 public:
  enum class CellKind { Number = 0, ActionOn = 1, ActionOff = 2 };
  struct GridCell {
    CellKind Kind = CellKind::Number;
    int Number = 0;
    void Describe(Fields& fields);
  };

  void GenerateGrid();  // anew

  void Describe(Fields& fields) override;
  void OnCreate() override { GenerateGrid(); }

 private:
  std::string FindFault() const;  // empty when the keys can be laid out
  Vec2 KeySize() const;
  Vec2 Step() const;  // from key to key

  Ref<Interactive_Caculator_Number> _numberTemplate;
  Ref<Interactive_Caculator_Action> _actionTemplate;
  IVec2 _gridSize{3, 3};  // columns, rows
  bool _clearExistingChildren = true;
  bool _autoCellSizeFromTemplateBounds = true;  // else the size of a cell counts
  bool _useCellSizeAsMinimumStep = true;
  Vec2 _cellSize{1, 1}, _spacing{0, 0};
  float _templateRotationY = 90;
  std::vector<GridCell> _cells = {
      {CellKind::Number, 1},   {CellKind::Number, 2}, {CellKind::Number, 3},
      {CellKind::Number, 4},   {CellKind::Number, 5}, {CellKind::Number, 6},
      {CellKind::ActionOn, 0}, {CellKind::Number, 0}, {CellKind::ActionOff, 0}};
};
ENUM_NAMES_IN_CLASS(Interactive_Caculator_Board::CellKind, Number, ActionOn, ActionOff)

// Turns taps on the right half of the screen into presses of the keys in the world.
class Interactive_Raycast_Input : public Parlex::MonoSingleton<Interactive_Raycast_Input> {
 public:
  static Event<Ref<Interactive_Caculator_Number>>& EventNumberPressed();
  static Event<Ref<Interactive_Caculator_Action>>& EventActionPressed();

  bool PersistAcrossScenes() const override { return true; }
  void Describe(Fields& fields) override;

 protected:
  void Tick() override;

 private:
  void Tap(const Vec2& point) const;

  Ref<Camera> _camera;  // the main one when none is authored
  bool _useGameConstantLayer = true;
  LayerMask _overrideLayerMask;  // of the keys if they are not on the layer for taps
  float _maxDistance = 100;
  float _ignoreLeftViewportPercent = 0.5f;  // where the player steers
};

}  // namespace Game
