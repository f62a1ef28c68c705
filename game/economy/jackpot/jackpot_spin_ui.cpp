/*
 * Runs the jackpot machine: reels that drift and can be flicked while idle, and a spin whose
 * outcome is known before they move. Tick drives the idle reels and the timed states, while tasks
 * carry a spin from Rolling to its end. A loss goes straight to Hold; a win with a result panel
 * passes through ResultPending and ResultShowing first, and Hold leads back to Idle. The win is
 * noted as owed before the reels start, and disabling the machine pays what is still open.
 */
#include "game/economy/jackpot/jackpot_spin_ui.h"

#include "base/core/components/mono_callback.h"
#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/popup/popup.h"
#include "engine/core/clock.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/input/haptics.h"
#include "game/economy/daily/new_day.h"
#include "game/economy/jackpot/data_jackpot.h"
#include "game/economy/jackpot/jackpot_paytable.h"
#include "game/economy/jackpot/jackpot_result.h"
#include "game/economy/jackpot/jackpot_spin_ui_item.h"
#include "game/presentation/localize/factory_localize.h"

namespace Game {

REGISTER_TYPE(Jackpot_Spin_UI, "Game.Jackpot_Spin_UI", Component)
    .Callable("RollButton_OnClick", &Jackpot_Spin_UI::FreeSpinButton_OnClick);
REGISTER_TYPE(Jackpot_Spin_UI_ColumnInput, "Game.Jackpot_Spin_UI_ColumnInput", Component);

using Parlex::Audio::AudioManager;
using Symbol = Jackpot_Spin_Result::Symbol;

static constexpr double ROLL_HOLD_DURATION = 1;
static constexpr double kAfterResult = 1;      // seconds until the controls come back
static constexpr double kBeforeResult = 1.5;   // time to look at the matching symbols
static constexpr float kIdleSpeedUnit = 1000;  // units a second
static constexpr float kScrollSpeedUnit = 3000;

// A factory speed of 1.5 makes 4500 units a second.
static float ScrollSpeed() { return Factory_Jackpot::ScrollSpeed() * kScrollSpeedUnit; }

void Jackpot_Spin_UI::Describe(Fields& fields) {
  fields("_columns", _columns);
  fields("_itemPrefab", _itemPrefab);
  fields("_jackpotResult", _jackpotResult);
  fields("_closeButton", _closeButton);
  fields("_paytableButton", _paytableButton);
  fields("_freeSpinButton", _freeSpinButton);
  fields("_paytable", _paytable);
  fields("_spinButtonShakeDuration", _spinButtonShakeDuration);
  fields("_spinButtonShakeAngle", _spinButtonShakeAngle);
  fields("_freeSpinText", _freeSpinText);
  fields("_toggleOff", _toggleOff);
  fields("_toggleOn", _toggleOn);
  fields("_rollingAudioSource", _rollingAudioSource);
  fields("_rollingItemSfx", _rollingItemSfx);
  fields("_loseSfx", _loseSfx);
  fields("_normalWinSfx", _normalWinSfx);
  fields("_megaWinSfx", _megaWinSfx);
}

// An enabled machine is not enough: its close button must be set and active in the hierarchy too.
bool Jackpot_Spin_UI::IsVisible() {
  Ref<Jackpot_Spin_UI> machine = HasInstance() ? Instance() : nullptr;
  return machine && machine->IsActiveAndEnabled() && machine->_closeButton &&
         machine->_closeButton->Owner().ActiveInHierarchy();
}

void Jackpot_Spin_UI::OnCreate() {
  MonoSingleton::OnCreate();
  // A second machine that isn't the instance stops here, so it builds no reels and listens to no
  // events.
  if (!IsTheInstance()) return;
  SetUpReels();
  if (_freeSpinButton) _freeSpinButton->OnClick.Add(this, &Jackpot_Spin_UI::FreeSpinButton_OnClick);
  New_Day::Begun().Add(this, &Jackpot_Spin_UI::RefreshSpinButton);
  PlayPaytableButtonShake();
}

void Jackpot_Spin_UI::OnEnable() {
  MonoBase::OnEnable();
  if (IsTheInstance()) SetControls(true);
}

void Jackpot_Spin_UI::OnDisable() {
  MonoBase::OnDisable();
  if (_rollingAudioSource) _rollingAudioSource->Stop();
  // Pays a win that was noted in Roll but not yet paid in full by the result panel.
  Jackpot_Result::PayRest();
}

// Restarting the clock here makes the limits in Tick count from the moment a state begins.
void Jackpot_Spin_UI::Enter(State state) {
  _state = state;
  _stateTime = 0;
}

void Jackpot_Spin_UI::Tick() {
  _stateTime += Clock::UnscaledDelta();
  switch (_state) {
    // The tasks of the spin lead out of these two states, so Tick must not touch the reels or the
    // controls meanwhile.
    case State::Rolling:
    case State::ResultPending: return;
    case State::ResultShowing:
      // The clock is held at 0 while the panel is active, so the wait starts when it closes, not
      // when it opens.
      if (_jackpotResult->Owner().ActiveInHierarchy()) _stateTime = 0;
      if (_stateTime < kAfterResult) return;
      SetControls(true);
      return Enter(State::Hold);
    case State::Hold:
      if (_stateTime < ROLL_HOLD_DURATION) return;
      Enter(State::Idle);
      // Going on into Idle lets the reels move in this same frame.
      [[fallthrough]];
    case State::Idle:
      for (Reel& reel : _reels) MoveIdleReel(reel);
  }
}

// ---- The reels

void Jackpot_Spin_UI::SetUpReels() {
  const Vec2& speeds = Factory_Jackpot::IdleScrollSpeedRange();
  for (const Ref<ScrollView>& column : _columns) {
    int index = static_cast<int>(_reels.size());
    // The reference is good only within this pass, since adding the next reel may move the
    // vector's contents.
    Reel& reel = _reels.emplace_back(Reel{.view = column, .list = column->Get<SnapList>()});
    // Neighbouring reels run in opposite directions. A draw of 0.15 gives 150 units a second on
    // the first reel, and the same draw would give -150 on the second.
    reel.direction = index % 2 == 0 ? 1.0f : -1.0f;
    reel.idleVelocity.y =
        Random::Global().Range(speeds.x, speeds.y) * kIdleSpeedUnit * reel.direction;
    reel.list->SetEndless(true);
    reel.list->SetSwipe(false);
    column->Owner().Add<Jackpot_Spin_UI_ColumnInput>()->Initialize(this, index);
    ShuffleSymbols(reel);
  }
}

// Each symbol once, in another order each time.
void Jackpot_Spin_UI::ShuffleSymbols(Reel& reel) {
  // This is a copy, so shuffling it leaves the factory's own order alone.
  Factory_Jackpot::SymbolPool symbols = Factory_Jackpot::Pool();
  std::ranges::shuffle(symbols, Random::Global());
  Ref<Transform> content(reel.view->Content());
  // Only missing panels are created. Later shuffles, one per reel in each spin, reuse the panels
  // and just give them other symbols.
  while (content->ChildCount() < std::ssize(symbols))
    ExtensionsGameObject::Create(_itemPrefab, content)->Owner().SetActive(true);
  for (size_t i = 0; i < symbols.size(); ++i)
    content->Child(static_cast<int>(i)).Get<Jackpot_Spin_UI_Item>()->Initialize(symbols[i]);
}

void Jackpot_Spin_UI::OnColumnBeginDrag(int index) {
  if (IsRolling()) return;
  Reel& reel = _reels[static_cast<size_t>(index)];
  reel.drive = Drive::Finger;
  // Cleared so that the strongest speed is measured for this drag alone.
  reel.flick = Vec2(0);
}

// After a hard flick the reel slows down gradually to its idle speed.
void Jackpot_Spin_UI::OnColumnEndDrag(int index) {
  Reel& reel = _reels[static_cast<size_t>(index)];
  // SpinReel sets the drive to Idle even under a finger, so a release that comes after that must
  // not start coasting.
  if (reel.drive != Drive::Finger) return;
  // Checked once more at the release, because Tick samples the speed only when it moves the idle
  // reels, which it doesn't do during Hold.
  if (glm::length(reel.view->Velocity()) > glm::length(reel.flick))
    reel.flick = reel.view->Velocity();
  float idle = std::abs(reel.idleVelocity.y), top = std::max(ScrollSpeed(), idle);
  // With an idle speed of 200, a top speed of 3000 and a flick of 1600, the share is 1400 / 2800 =
  // 0.5, so the reel coasts for half of the longest time. A flick slower than idle gives 0. Equal
  // speeds are caught first, as they would divide by zero.
  float share = top == idle ? 0 : Clamp01((glm::length(reel.flick) - idle) / (top - idle));
  reel.coastTime = 0;
  reel.coastDuration = Factory_Jackpot::IdleResumeMaxDuration() * share;
  reel.drive = Drive::Coasting;
}

void Jackpot_Spin_UI::MoveIdleReel(Reel& reel) {
  // While a finger holds the reel its velocity is only read, never set; the strongest value is
  // kept for the release.
  if (reel.drive == Drive::Finger) {
    if (glm::length(reel.view->Velocity()) > glm::length(reel.flick))
      reel.flick = reel.view->Velocity();
    return;
  }
  Vec2 velocity = reel.idleVelocity;
  if (reel.drive == Drive::Coasting) {
    reel.coastTime += Clock::UnscaledDelta();
    float share = reel.coastDuration > 0 ? Clamp01(reel.coastTime / reel.coastDuration) : 1;
    // Blends evenly by time: from 1600 to 200, the speed halfway is 900. A duration of 0 counts as
    // finished, so the reel is at its idle speed at once.
    velocity = Lerp(reel.flick, reel.idleVelocity, share);
    if (share == 1) reel.drive = Drive::Idle;
  }
  reel.list->SetVelocity(velocity);
}

// Returns the first panel that shows the symbol, else the first of all.
static int PanelOf(const SnapList& list, const Symbol& symbol) {
  // An empty symbol matches no panel, so it leads to the first one as well.
  std::vector<Ref<RectTransform>> panels = list.Panels();
  auto found = std::ranges::find_if(panels, [&](const Ref<RectTransform>& panel) {
    return symbol && panel->Get<Jackpot_Spin_UI_Item>()->Asset() == symbol;
  });
  return found == panels.end() ? 0 : static_cast<int>(found - panels.begin());
}
static Ref<RectTransform> PanelWith(const SnapList& list, const Symbol& symbol) {
  // PanelOf gives 0 even for a list without panels, and at() then throws.
  return list.Panels().at(static_cast<size_t>(PanelOf(list, symbol)));
}

// ---- A spin

static std::string NameOf(const Symbol& symbol) { return symbol ? symbol->Name() : "None"; }

static void LogPicked(const Jackpot_Spin_Result& result) {
  std::string text = "[Jackpot] Picked items:\n";
  int column = 0;
  for (const Symbol& symbol : result.Items())
    text += "Column " + std::to_string(++column) + " | Item: " + NameOf(symbol) +
            " | Type: " + (symbol ? std::string(EnumText(symbol->RewardType())) : "None") +
            " | Value: " + (symbol ? symbol->RewardDisplayValue() : "None") + "\n";
  Log::Info(text);
}

void Jackpot_Spin_UI::FreeSpinButton_OnClick() {
  // The pool is checked before a spin is consumed, so an empty one costs the player nothing. A
  // press during Hold is accepted too and cuts that pause short.
  if ((_state != State::Idle && _state != State::Hold) || Factory_Jackpot::Pool().empty()) return;
  if (Data_Jackpot::TryConsumeFreeSpin())
    Roll(Jackpot_Spin::Roll(Factory_Jackpot::Pool()));
  else
    RefreshSpinButton();
}

void Jackpot_Spin_UI::Roll(const Jackpot_Spin_Result& result) {
  if (IsRolling()) return;
  // Noted after the check above, so a call during a roll owes nothing, and before anything moves,
  // so closing the machine in mid-spin still pays.
  Jackpot_Result::Owe(result);
  // With fewer reels than symbols nothing can be shown, so the win is paid right away.
  if (_reels.size() < result.Items().size()) return Jackpot_Result::PayRest();
  Enter(State::Rolling);
  SetControls(false);
  if (_paytable) _paytable->Hide();
  LogPicked(result);
  if (_rollingAudioSource) _rollingAudioSource->Play();
  Spin(result);
}

// The result is taken by value because the task goes on after Roll has returned; a reference could
// outlive its object.
Task<> Jackpot_Spin_UI::Spin(Jackpot_Spin_Result result) {
  std::vector<Task<>> reels;
  for (size_t i = 0; i < result.Items().size(); ++i)
    reels.push_back(SpinReel(i, result.Items()[i]));
  // The reels run side by side. Waiting for them one after another still means that FinishRoll
  // comes after the slowest.
  for (Task<>& reel : reels) co_await reel;
  FinishRoll(result);
}

Task<> Jackpot_Spin_UI::SpinReel(size_t index, Symbol symbol) {
  double place = static_cast<double>(index);
  Reel& reel = _reels[index];
  reel.drive = Drive::Idle;
  reel.view->SetEnabled(false);  // stops the reel, even if a finger holds it
  // Both delays grow with the index. With a start delay of 0.2, a roll of 2 and an end delay of
  // 0.3 seconds, the reels stop after 2, 2.5 and 3 seconds.
  co_await WaitSeconds(std::max(0.0f, Factory_Jackpot::StartDelay()) * place, TaskClock::Unscaled);
  reel.view->SetEnabled(true);
  ShuffleSymbols(reel);
  // At least a tenth of a second, even when the factory's duration is 0 or negative.
  double end = Clock::UnscaledTime() + std::max(Factory_Jackpot::RollDuration(), 0.1f);
  while (Clock::UnscaledTime() < end) {
    reel.list->SetVelocity({0, reel.direction * ScrollSpeed()});
    co_await WaitNextFrame();
  }
  co_await WaitSeconds(std::max(0.0f, Factory_Jackpot::EndDelay()) * place, TaskClock::Unscaled);
  StopReel(index, symbol);
}

void Jackpot_Spin_UI::StopReel(size_t index, const Symbol& symbol) {
  SnapList& list = *_reels[index].list;
  int panel = PanelOf(list, symbol);
  // The list is sent straight to the panel that was decided; the punch after it only adds a jolt
  // in the direction of the scroll.
  list.GoToNow(panel);
  constexpr float jolt = 28;
  Tween::PunchLocalPosition(_reels[index].view->Content(), {0, _reels[index].direction * jolt, 0},
                            0.35f, 2, 0.5f)
      .SetUnscaled();
  Log::Info("[Jackpot] Column " + std::to_string(index + 1) + " snap target: " + NameOf(symbol) +
            " | Panel: " + std::to_string(panel));
  // There may be fewer sounds than reels; the remaining reels then stop without one.
  if (index < _rollingItemSfx.size()) AudioManager::Play(_rollingItemSfx[index]);
}

void Jackpot_Spin_UI::FinishRoll(const Jackpot_Spin_Result& result) {
  if (_rollingAudioSource) _rollingAudioSource->Stop();
  // A pair is on the first two reels, as the roll puts it there, so counting from the left finds
  // the matching panels.
  int matches = result.Outcome() == Jackpot_Spin_Outcome::Double ? 2 : result.IsWin() ? 3 : 0;
  for (int i = 0; i < matches; ++i) {
    auto place = static_cast<size_t>(i);
    PanelWith(*_reels[place].list, result.Items()[place])
        ->Get<Jackpot_Spin_UI_Item>()
        ->PlayMatchFx(i);
  }
  Log::Info("[Jackpot] Result: " + std::string(EnumText(result.Outcome())) + " | Reward: " +
            NameOf(result.Reward()) + " | Multiplier: " + std::to_string(result.ValueMultiplier()));
  PlayFeedback(result.Outcome());
  // A win without a result panel takes the other branch. It stays owed until the machine is
  // disabled.
  if (result.Reward() && _jackpotResult) {
    Enter(State::ResultPending);
    ShowResult(result);
  } else {
    Enter(State::Hold);
    SetControls(true);
    // Must follow SetControls, which starts the shake again when spins are left.
    StopSpinButtonShake();  // a lost spin doesn't urge the player to spin again
  }
}

void Jackpot_Spin_UI::PlayFeedback(Jackpot_Spin_Outcome outcome) {
  switch (outcome) {
    case Jackpot_Spin_Outcome::NoReward:
      AudioManager::Play(_loseSfx);
      Haptics::Play(HapticKind::Failure);
      break;
    case Jackpot_Spin_Outcome::Double:
      AudioManager::Play(_normalWinSfx);
      Haptics::Play(HapticKind::Medium);
      break;
    // Triple and Jackpot share this.
    default: AudioManager::Play(_megaWinSfx); Haptics::Play(HapticKind::Heavy);
  }
}

Task<> Jackpot_Spin_UI::ShowResult(Jackpot_Spin_Result result) {
  co_await WaitSeconds(kBeforeResult, TaskClock::Unscaled);
  std::vector<Vec3> starts;
  // The places are read after the wait but still in ResultPending, while Tick leaves the reels
  // alone, so the icons start from the symbols that the player sees.
  for (size_t i = 0; i < result.Items().size(); ++i)
    starts.push_back(PanelWith(*_reels[i].list, result.Items()[i])->Position());
  _jackpotResult->Show(result, starts);
  Enter(State::ResultShowing);
}

// ---- The buttons

// While they are off, the machine can't be closed either: the player should see the win.
void Jackpot_Spin_UI::SetControls(bool areOn) {
  for (const Ref<UI_Button>& button : {_closeButton, _freeSpinButton})
    if (button) button->SetInteractable(areOn);
  if (Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true)) popup->SetLocked(!areOn);
  // Without hits on its graphic a reel can't be dragged during the spin.
  for (const Reel& reel : _reels)
    if (Ref<Graphic> face = reel.view->Get<Graphic>()) face->SetTakesHits(areOn);
  if (_toggleOff) _toggleOff->SetActive(areOn);
  if (_toggleOn) _toggleOn->SetActive(!areOn);
  // Comes last because it reads whether the spin button is interactable, which was set above.
  RefreshSpinButton();
}

void Jackpot_Spin_UI::RefreshSpinButton() {
  int spins = Data_Jackpot::FreeSpinRemaining();
  if (_freeSpinText) _freeSpinText->SetContent(Factory_Localize::Get("SPINS: {0}", {spins}));
  if (!_freeSpinButton) return;
  // While the controls are off, the count is still updated but the button is neither hidden nor
  // shown.
  if (!_freeSpinButton->Interactable()) return StopSpinButtonShake();
  _freeSpinButton->Owner().SetActive(spins > 0);
  if (spins > 0) PlaySpinButtonShake();
}

void Jackpot_Spin_UI::PlaySpinButtonShake() {
  // The button is refreshed on many occasions; without this check each of them would start another
  // endless shake on top of the running one.
  if (_spinButtonAnimation.IsAlive()) return;
  Tween shake = Tween::ShakeLocalRotation(
      _freeSpinButton->GetTransform(), {0, 0, _spinButtonShakeAngle}, _spinButtonShakeDuration, 24);
  _spinButtonAnimation = Sequence::Make(this).Append(shake).AppendInterval(1.2f);
  _spinButtonAnimation.SetLoops(-1);
}

void Jackpot_Spin_UI::StopSpinButtonShake() {
  _spinButtonAnimation.Kill();
  // Killing the shake can leave the button tilted, so it is set back to the identity rotation,
  // with w first.
  if (_freeSpinButton) _freeSpinButton->GetTransform().SetLocalRotation({1, 0, 0, 0});
}

void Jackpot_Spin_UI::PlayPaytableButtonShake() {
  if (!_paytableButton) return;
  Tween shake = Tween::ShakeLocalRotation(_paytableButton->GetTransform(), {0, 0, 12}, 0.5f, 20);
  // The pause comes first, so the button rests for 2.5 seconds before each shake, including the
  // first one after creation.
  Sequence::Make(this).AppendInterval(2.5f).Append(shake).SetLoops(-1);
}

}  // namespace Game
