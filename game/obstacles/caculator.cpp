/*
 * Runs a keypad that poses sums and opens a door for a while after a right answer. Key presses
 * arrive through shared events, are filtered by place in the hierarchy and build up a string of
 * digits, which the On key submits. A right answer turns the keypad off and opens the door, and
 * OnUpdate counts down. The end of the countdown doesn't close the door by itself: the doorway
 * component hears it and calls CloseDoor, at once or when the player has left, which also poses
 * the next sum.
 */
#include "game/obstacles/caculator.h"

#include <charconv>

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "game/character/character.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Interactive_Caculator, "Game.Interactive_Caculator", Component)
    .Callable("OpenDoor", &Interactive_Caculator::OpenDoor)
    .Callable("TurnOffAndClear", &Interactive_Caculator::TurnOffAndClear);
REGISTER_TYPE(Interactive_Caculator_Door, "Game.Interactive_Caculator_Door", MonoCached);

void Interactive_Caculator::Describe(Fields& fields) {
  fields("_buttonRoot", _buttonRoot);
  fields("_maxInputDigits", _maxInputDigits);
  fields("_txtQuestion", _txtQuestion);
  fields("_txtInput", _txtInput);
  fields("_enabledOperations", _enabledOperations);
  // The order must match MathOperation, because the same index picks the entry of _operands in
  // TurnOnAndGenerateQuestion.
  const char* names[] = {"_add", "_subtract", "_multiply", "_divide"};
  for (size_t i = 0; i < 4; ++i) {
    fields(names[i] + std::string("OperandCountRange"), _operands[i].count);
    fields(names[i] + std::string("DigitsRange"), _operands[i].digits);
  }
  fields("_door", _door);
  fields("_txtCloseIn", _txtCloseIn);
  fields("_closeInSeconds", _closeInSeconds);
}

void Interactive_Caculator::OnEnable() {
  // These events carry the keys of other keypads as well, so the handlers first ask Has whether
  // the key is below this one's root.
  Interactive_Raycast_Input::EventNumberPressed().Add(this,
                                                      &Interactive_Caculator::OnNumberPressed);
  Interactive_Raycast_Input::EventActionPressed().Add(this,
                                                      &Interactive_Caculator::OnActionPressed);
}
void Interactive_Caculator::OnDisable() {
  Interactive_Raycast_Input::EventNumberPressed().Remove(this,
                                                         &Interactive_Caculator::OnNumberPressed);
  Interactive_Raycast_Input::EventActionPressed().Remove(this,
                                                         &Interactive_Caculator::OnActionPressed);
}

// ---- Sums

static int DrawCount(const IVec2& range) {
  // Accepts the range in either order and raises it to at least two operands: {5, 1} draws 2 to 5,
  // and {0, 1} gives 2. The upper bound of Range is exclusive, hence the + 1.
  int least = std::max(std::min(range.x, range.y), 2);
  return Random::Global().Range(least, std::max({range.x, range.y, least}) + 1);
}

static int DrawNumber(const IVec2& digits, bool allowsZero) {
  // At most nine digits, so that a number fits an int. A count of 2 draws from 10 to 99; a count
  // of 1 draws from 1 to 9, or from 0 where zero is allowed.
  int least = std::clamp(std::min(digits.x, digits.y), 1, 9);
  int most = std::clamp(std::max(digits.x, digits.y), least, 9);
  int count = Random::Global().Range(least, most + 1);
  int from = static_cast<int>(std::pow(10, count - 1));
  int first = count == 1 && allowsZero ? 0 : from;
  return Random::Global().Range(first, static_cast<int>(std::min(10.0 * from, 2e9)));
}

static std::string Join(const std::vector<int>& numbers, const char* sign) {
  std::string text;
  for (int number : numbers) text += (text.empty() ? "" : sign) + std::to_string(number);
  return text + " = ?";
}

Interactive_Caculator::Question Interactive_Caculator::Ask(MathOperation operation,
                                                           const Operands& operands) {
  auto draw = [&](bool allowsZero) { return DrawNumber(operands.digits, allowsZero); };
  std::vector<int> numbers(static_cast<size_t>(DrawCount(operands.count)));
  if (operation == MathOperation::Subtract) {
    int rest = numbers[0] = draw(false);
    // Each number taken away is at most what is left, so the answer can't go below zero. 57, 23
    // and 30 leave 34 and then 4. The digit range applies to the first number alone.
    for (size_t i = 1; i < numbers.size(); ++i)
      rest -= numbers[i] = Random::Global().Range(0, rest + 1);
    return {Join(numbers, " - "), rest};
  }
  // Zero is kept to additions; in a division it could end up as a divisor.
  for (int& number : numbers) number = draw(operation == MathOperation::Add);
  int64_t sum = 0, product = 1;
  for (int number : numbers) {
    sum += number;
    // Capping after each factor keeps the next multiplication, by a number of at most nine digits,
    // within 64 bits.
    product = std::min<int64_t>(product * number, INT32_MAX);
  }
  if (operation == MathOperation::Add)
    return {Join(numbers, " + "), static_cast<int>(std::min<int64_t>(sum, INT32_MAX))};
  if (operation == MathOperation::Multiply)
    return {Join(numbers, " x "), static_cast<int>(product)};
  // A division is built backwards from its answer: 6, 3 and 2 multiply to 36, which takes the
  // place of the 6, so the text is "36 / 3 / 2 = ?" and the answer 6.
  int quotient = std::exchange(numbers[0], static_cast<int>(product));
  return {Join(numbers, " / "), quotient};
}

void Interactive_Caculator::TurnOnAndGenerateQuestion() {
  std::vector<int> enabled;
  // Each bit stands for the operation of the same number: 3 has bits 0 and 1 set, so it allows Add
  // and Subtract.
  for (int i = 0; i < 4; ++i)
    if (_enabledOperations & (1 << i)) enabled.push_back(i);
  _isActive = true;
  _currentInput.clear();
  _question = {"No operation enabled", 0};
  if (!enabled.empty()) {
    int chosen = ExtensionsList::GetRandom(enabled);
    _question = Ask(static_cast<MathOperation>(chosen), _operands[chosen]);
  }
  RefreshTexts();
}

void Interactive_Caculator::TurnOffAndClear() {
  // Has to come before ClearInput, whose RefreshTexts blanks both texts while the keypad is off.
  _isActive = false;
  _question = {};
  ClearInput();
}

void Interactive_Caculator::RefreshTexts() {
  if (_txtQuestion) _txtQuestion->SetContent(_isActive ? _question.text : "");
  if (_txtInput) _txtInput->SetContent(_isActive ? _currentInput : "");
}

// ---- Keys

void Interactive_Caculator::OnNumberPressed(Ref<Interactive_Caculator_Number> key) {
  if (!Has(*key) || !_isActive || _isDoorOpen || std::ssize(_currentInput) >= _maxInputDigits)
    return;
  _currentInput += std::to_string(key->Number());
  key->Flash();
  key->PlayPressAnimation();
  RefreshTexts();
}

void Interactive_Caculator::OnActionPressed(Ref<Interactive_Caculator_Action> key) {
  if (!Has(*key)) return;
  key->PlayPressAnimation();
  if (key->Type() == Interactive_Caculator_Action::ActionType::On) {
    // While the door is open, this key neither submits nor asks a new sum; CloseDoor does the
    // asking.
    if (_isDoorOpen) return;
    _isActive ? SubmitCurrentInput() : TurnOnAndGenerateQuestion();
  } else if (_isActive && !_currentInput.empty()) {
    _currentInput.pop_back();
    RefreshTexts();
  }
}

void Interactive_Caculator::ClearInput() {
  _currentInput.clear();
  for (const auto& key : ButtonRoot().Owner().GetAllInChildren<Interactive_Caculator_Number>(true))
    key->ResetVisual();
  RefreshTexts();
}

void Interactive_Caculator::SubmitCurrentInput() {
  int answer = 0;
  const char* end = _currentInput.data() + _currentInput.size();
  // Empty input, or a number too large for an int, is ignored: no event is raised and the digits
  // stay.
  if (std::from_chars(_currentInput.data(), end, answer).ec != std::errc()) return;
  // Compared before the clearing below, since TurnOffAndClear resets the stored answer to 0.
  bool isRight = answer == _question.answer;
  isRight ? TurnOffAndClear() : ClearInput();
  (isRight ? EventCorrectAnswer : EventWrongAnswer).Raise();
  if (isRight) OpenDoor();
}

// ---- The door

void Interactive_Caculator::OpenDoor() {
  // A call while the door is open changes nothing, so it doesn't restart the countdown.
  if (std::exchange(_isDoorOpen, true)) return;
  // Negative settings become 0, because a value below 0 means that no countdown runs and its end
  // would not be raised.
  _countdownRemaining = static_cast<float>(std::max(_closeInSeconds, 0));
  if (_door) _door->SetActive(false);
  if (_txtCloseIn) _txtCloseIn->Owner().SetActive(true);
}

void Interactive_Caculator::OnUpdate() {
  if (_countdownRemaining < 0) return;
  _countdownRemaining = std::max(0.0f, _countdownRemaining - Clock::Delta());
  // Rounding up shows 3 at 2.3 seconds left and keeps 0 for the very end.
  if (_txtCloseIn)
    _txtCloseIn->SetContent(
        Factory_Localize::Get("Closing in: {0}s", {ToInt(std::ceil(_countdownRemaining))}));
  if (_countdownRemaining > 0) return;
  // Stops the countdown before the event goes out, so it is raised once per opening, even if the
  // door stays open for a player in the doorway.
  _countdownRemaining = -1;
  EventCountdownEnd.Raise();
}

void Interactive_Caculator::CloseDoor() {
  _isDoorOpen = false;
  _countdownRemaining = -1;
  if (_door) _door->SetActive(true);
  if (_txtCloseIn) _txtCloseIn->Owner().SetActive(false);
  // A door opened through OpenDoor without an answer leaves the current sum active, and that sum
  // is then kept.
  if (!_isActive) TurnOnAndGenerateQuestion();
}

void Interactive_Caculator_Door::Describe(Fields& fields) {
  OptCollisionRegister::Describe(fields);
  fields("_caculator", _caculator);
}

void Interactive_Caculator_Door::OnCreate() {
  OptCollisionRegister::OnCreate();
  if (!_caculator) _caculator = GetInParents<Interactive_Caculator>(true);
  _caculator->EventCountdownEnd.Add(this, &Interactive_Caculator_Door::OnCountdownEnd);
}

void Interactive_Caculator_Door::OnCountdownEnd() {
  // With the player in the doorway the closing is put off until OnTriggerExitFunc, so that the
  // door doesn't shut on them.
  _pendingClose = _isPlayerInside;
  if (!_isPlayerInside) _caculator->CloseDoor();
}

void Interactive_Caculator_Door::OnTriggerEnterFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  _isPlayerInside = true;
  _pendingClose = false;
}

void Interactive_Caculator_Door::OnTriggerExitFunc(Ref<Character> character) {
  if (!character->IsPlayer()) return;
  _isPlayerInside = false;
  // Leaving before the countdown ends closes nothing; the mark is taken back as it is read, so one
  // countdown closes the door once.
  if (std::exchange(_pendingClose, false)) _caculator->CloseDoor();
}

}  // namespace Game
