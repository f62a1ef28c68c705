#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"
#include "game/obstacles/caculator_keys.h"

namespace Game {

// A door that opens for a while when the player solves a sum.
class Interactive_Caculator : public Component {
 public:
  enum class MathOperation { Add = 0, Subtract = 1, Multiply = 2, Divide = 3 };
  struct Question {
    std::string text;
    int answer = 0;
  };
  struct Operands {
    IVec2 count{2, 3}, digits{1, 2};  // lowest and highest
  };

  Event<> EventCorrectAnswer, EventWrongAnswer;
  Event<> EventCountdownEnd;  // the door has been open long enough

  bool IsActive() const { return _isActive; }  // shows a sum and takes input
  bool IsDoorOpen() const { return _isDoorOpen; }
  const std::string& CurrentQuestion() const { return _question.text; }
  const std::string& CurrentInput() const { return _currentInput; }
  void OpenDoor();         // for a while
  void CloseDoor();        // and asks the next sum if this one was solved
  void TurnOffAndClear();  // until the next press of enter

  static Question Ask(MathOperation operation, const Operands& operands);

  void Describe(Fields& fields) override;
  void OnCreate() override { TurnOnAndGenerateQuestion(); }
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

 private:
  Transform& ButtonRoot() const { return _buttonRoot ? *_buttonRoot : GetTransform(); }
  bool Has(const Component& key) const { return key.GetTransform().IsBelow(ButtonRoot()); }
  void OnNumberPressed(Ref<Interactive_Caculator_Number> key);
  void OnActionPressed(Ref<Interactive_Caculator_Action> key);
  void TurnOnAndGenerateQuestion();
  void SubmitCurrentInput();
  void ClearInput();
  void RefreshTexts();

  Ref<Transform> _buttonRoot;  // its keys are below; its own object when none is authored
  int _maxInputDigits = 6;
  Ref<::Text> _txtQuestion, _txtInput;
  int _enabledOperations = 3;  // 1 adds, 2 subtracts, 4 multiplies, 8 divides
  Operands _operands[4] = {{}, {}, {{2, 2}, {1, 1}}, {{2, 3}, {1, 1}}};
  Ref<SceneObject> _door;
  Ref<::Text> _txtCloseIn;
  int _closeInSeconds = 180;

  bool _isActive = false, _isDoorOpen = false;
  Question _question;
  std::string _currentInput;
  float _countdownRemaining = -1;  // seconds; below 0: not counting
};
ENUM_NAMES_IN_CLASS(Interactive_Caculator::MathOperation, Add, Subtract, Multiply, Divide)

// The doorway: while the player stands in it the door stays open.
class Interactive_Caculator_Door : public Parlex::OptCollisionRegister<ICharacterCollidable> {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;

 private:
  void OnCountdownEnd();

  Ref<Interactive_Caculator> _caculator;  // the one above it when none is authored
  bool _isPlayerInside = false, _pendingClose = false;
};

}  // namespace Game
