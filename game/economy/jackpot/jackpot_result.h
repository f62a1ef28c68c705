#pragma once

#include "engine/render/particle_system.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/image.h"
#include "game/economy/jackpot/jackpot_spin.h"
#include "game/presentation/ui/ui_button.h"
#include "game/speed_course/hud/level_progression.h"

namespace Game {

// A picture that flies across the canvas. It is removed when the task that holds it ends.
class FlyingIcon {
 public:
  // Without a prefab the size counts; 0 means the picture's own.
  FlyingIcon(const Shared<Sprite>& sprite, float size, const Vec3& start, Transform& parent,
             const Ref<Image>& prefab = {});
  ~FlyingIcon() { Destroy(_object); }
  RectTransform& Rect() const { return *_object->GetRect(); }

 private:
  Ref<SceneObject> _object;
};

// Icons pour from the reels to a counter, each with its share of the win.
class Jackpot_Result_Currency : public Component {
 public:
  void Init(const Jackpot_Spin_Result& result, const std::vector<Vec3>& starts);

  void Describe(Fields& fields) override;
  void OnDisable() override { _cancelToken.Cancel(); }

 protected:
  Jackpot_Result_Currency(float iconSize, float iconInterval)
      : _iconSize(iconSize), _iconInterval(iconInterval) {}

  Ref<SceneObject> _bar;       // with the counter; shown when the icons set off
  Ref<Transform> _target;      // where they land
  Ref<Transform> _iconParent;  // its own object when not set
  Ref<Image> _iconPrefab;      // a plain picture when not set

 private:
  Task<> Pour(Jackpot_Spin_Result result, std::vector<Vec3> starts, CancelToken token);
  Task<> Fly(Jackpot_Spin_Result::Symbol reward, Vec3 start, float delay, CancelToken token);

  float _iconSize;              // 0: the picture's own
  int _iconsPerItem = 10;       // from each reel
  float _fallDuration = 1.25f;  // before they set off
  float _iconInterval;
  float _flyDuration = 0.7f, _hideDelay = 0.5f;
  Ref<SceneObject> _bigWinFx;  // for three of a kind
  CancelToken _cancelToken;
};

class Jackpot_Result_Trophy : public Jackpot_Result_Currency {
 public:
  Jackpot_Result_Trophy() : Jackpot_Result_Currency(90, 0.1f) {}
  void Describe(Fields& fields) override;
};

// Makes its level bar itself. The icons fly there unless there is another target.
class Jackpot_Result_Speed : public Jackpot_Result_Currency {
 public:
  Jackpot_Result_Speed() : Jackpot_Result_Currency(0, 0.08f) {}
  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override { Destroy(_bar); }

 private:
  Ref<ZTL_Level_Progression> _speedBarPrefab;
  Ref<Transform> _speedBarParent;
  std::vector<Ref<ParticleSystem>> _fallFx;
  float _fallFxSpeed = 2;  // of the effects' time
};

// A thing that was won, with a button to put it on or to fetch it.
class Jackpot_Result_Outfit : public Component {
 public:
  void Init(const Jackpot_Spin_Result& result);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDisable() override;

 private:
  struct Counter {
    Ref<SceneObject> bar;
    Ref<Transform> target;
    Shared<Sprite> icon;  // none: the reward's picture
  };

  bool KeepsEquipped() const;
  bool IsClaimed() const;  // given when the button is pressed, not before
  const Counter& CounterOf(Jackpot_Reward_Type type) const;
  void PlayEntrance();
  void Act();
  void Equip();
  Task<> Claim(CancelToken token);
  Task<> Fly(Counter counter, double share, float delay, CancelToken token);

  Ref<Image> _image;
  Ref<::Text> _txtQuantity, _txtName, _txtAction;
  Ref<UI_Button> _btnAction;
  Ref<SceneObject> _fxRoot;  // for the rarest
  Counter _cups, _speed, _boosts;

  Vec2 _textStartOffset{0, 300};
  float _textDropDuration = 0.75f;
  Vec2 _startAnchoredPosition{0, 105};
  float _jumpHeight = 35, _riseDuration = 0.25f, _fallDuration = 0.22f;
  float _startScale = 0, _peakScale = 1.08f;
  float _boostFlyInterval = 0.25f;
  int _forcedCurrencyFlyCount = 5;
  float _forcedCurrencyFlyIconSize = 90;

  Vec2 _imageRest{0, 0}, _nameRest{0, 0};
  Sequence _entrance;
  Jackpot_Spin_Result::Symbol _reward;
  int _rewardCount = 1;
  CancelToken _cancelToken;
};

// Pays a won spin and shows it in the fitting way. It stays active until everything is paid.
class Jackpot_Result : public Component {
 public:
  // A win is stored as owed from the spin on, so nothing is lost if the machine is closed early.
  static void Owe(const Jackpot_Spin_Result& result);
  static void Pay(double times);  // a part: half of the cups, or two of the boosts
  static void PayRest();          // with a message, if there is any

  // Pays only what Owe has noted before. The starts are the places of the symbols, one per reel.
  void Show(const Jackpot_Spin_Result& result, const std::vector<Vec3>& starts);
  void Hide();

  void Describe(Fields& fields) override;

 private:
  void ShowOnly(const Ref<Component>& panel);
  Task<> HideLater(CancelToken token);

  Ref<Jackpot_Result_Trophy> _resultCup;
  Ref<Jackpot_Result_Speed> _resultSpeed;
  Ref<Jackpot_Result_Outfit> _resultOutfit;
  float _autoHideDelay = 8;
  CancelToken _cancelToken;
};

}  // namespace Game
