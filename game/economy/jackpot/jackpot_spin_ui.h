#pragma once

#include <array>

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_singleton.h"
#include "engine/tween/tween.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/snap_list.h"
#include "game/economy/jackpot/jackpot_spin.h"
#include "game/presentation/ui/ui_button.h"

namespace Game {

class Jackpot_Paytable;
class Jackpot_Result;
class Jackpot_Spin_UI_Item;

// The jackpot machine. Its reels turn slowly, and a finger can flick each of them. A free spin
// makes all of them race and stop one after the other on what was drawn; a win goes to the result
// panel.
class Jackpot_Spin_UI : public Parlex::MonoSingleton<Jackpot_Spin_UI> {
 public:
  static bool IsVisible();

  bool IsRolling() const { return _state == State::Rolling; }
  void FreeSpinButton_OnClick();
  void Roll(const Jackpot_Spin_Result& result);  // its symbols must be in Factory_Jackpot::Pool
  void OnColumnBeginDrag(int index);
  void OnColumnEndDrag(int index);

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 protected:
  void Tick() override;

 private:
  enum class State { Idle, Rolling, ResultPending, ResultShowing, Hold };
  enum class Drive { Idle, Finger, Coasting };  // what moves a reel of an idle machine
  struct Reel {
    Ref<ScrollView> view;
    Ref<SnapList> list;
    float direction = 1;
    Vec2 idleVelocity{0, 0};
    Drive drive = Drive::Idle;
    Vec2 flick{0, 0};  // the fastest that the finger has moved it
    float coastTime = 0, coastDuration = 0;
  };

  void SetUpReels();
  void ShuffleSymbols(Reel& reel);
  void MoveIdleReel(Reel& reel);

  Task<> Spin(Jackpot_Spin_Result result);
  Task<> SpinReel(size_t index, Jackpot_Spin_Result::Symbol symbol);
  void StopReel(size_t index, const Jackpot_Spin_Result::Symbol& symbol);
  void FinishRoll(const Jackpot_Spin_Result& result);
  void PlayFeedback(Jackpot_Spin_Outcome outcome);
  Task<> ShowResult(Jackpot_Spin_Result result);

  void Enter(State state);
  void SetControls(bool areOn);
  void RefreshSpinButton();
  void PlaySpinButtonShake();
  void StopSpinButtonShake();
  void PlayPaytableButtonShake();

  std::vector<Ref<ScrollView>> _columns;
  Ref<Jackpot_Spin_UI_Item> _itemPrefab;
  Ref<Jackpot_Result> _jackpotResult;
  Ref<UI_Button> _closeButton, _freeSpinButton;
  Ref<::Button> _paytableButton;
  Ref<Jackpot_Paytable> _paytable;
  float _spinButtonShakeDuration = 0.8f, _spinButtonShakeAngle = 10;
  Ref<::Text> _freeSpinText;
  Ref<SceneObject> _toggleOff, _toggleOn;  // shown while it rests, and while it spins
  Ref<AudioSource> _rollingAudioSource;    // a loop
  std::vector<Shared<Parlex::Audio::AudioConfig>> _rollingItemSfx;  // one per reel, when it stops
  Shared<Parlex::Audio::AudioConfig> _loseSfx, _normalWinSfx, _megaWinSfx;

  State _state = State::Idle;
  double _stateTime = 0;  // seconds in this state
  std::vector<Reel> _reels;
  Sequence _spinButtonAnimation;
};

// Reports to the machine when a finger drags a reel.
class Jackpot_Spin_UI_ColumnInput : public Component, public IPointerDrag {
 public:
  void Initialize(const Ref<Jackpot_Spin_UI>& owner, int index) {
    _owner = owner;
    _index = index;
  }
  void OnBeginDrag(const PointerEvent&) override { _owner->OnColumnBeginDrag(_index); }
  void OnDrag(const PointerEvent&) override {}
  void OnEndDrag(const PointerEvent&) override { _owner->OnColumnEndDrag(_index); }

 private:
  Ref<Jackpot_Spin_UI> _owner;
  int _index = 0;
};

}  // namespace Game
