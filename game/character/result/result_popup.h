#pragma once

#include "base/core/components/mono_cached.h"
#include "base/core/components/mono_singleton.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "game/shell/ads/ads_placement.h"

namespace Game {

// A question after a fall or a death. The chosen answer is carried out once the popup has
// closed, whatever has closed it.
class ResultPopup : public Parlex::MonoCached {
 protected:
  void Open();
  void Close();  // without an answer
  void CloseWith(std::function<void()> answer);
  // Stays open if the ad gives no reward.
  void CloseForAd(AdsPlacement placement, std::function<void()> answer);
  bool IsInFront() const;  // neither an ad nor another popup covers it

  virtual void Localize();  // at the start and in each new language
  virtual void OnUnanswered() = 0;

 private:
  void OnCloseEnd();
  std::function<void()> _answer;
  bool _isClosing = false;
  bool _isAdAsked = false;
};

// Lets the player go on for an ad, or give up. The player's controls are hidden meanwhile.
class RevivePopup : public ResultPopup {
 public:
  // Replaces the question, and the message after a revival by ad.
  void SetDescription(const std::string& text, std::string message);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;

 protected:
  void Question(const std::string& key, std::vector<TextArgument> arguments = {});
  void OnUnanswered() override { GiveUp(); }

  static void ReturnToCheckpoint();  // the stored one
  static void GiveUp();              // back to a lower checkpoint
  static void EnableControls(bool on);

  // Each popup has its own names for these in its file.
  Ref<::Text> _txtQuestion;
  std::string _msgRevived;  // said after a revival by ad, unless empty

 private:
  void ReviveForAd();

  Ref<::Button> _btnRevive, _btnGiveUp, _btnClose;
};

// Gives up by itself after some seconds. The time stands still while something covers the popup.
class TimedRevivePopup : public RevivePopup {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnUpdate() override;

 protected:
  int _duration = 10;  // seconds

 private:
  Tween _countdown;
  Ref<::Text> _txtCountdown;
  Ref<Image> _imgCountdown;
  float _delay = 0;
};

// At most one popup of each kind exists, and it ends with its scene.
template <class T, class Base>
class OnlyResultPopup : public Parlex::MonoSingleton<T, Base> {
 public:
  bool PersistAcrossScenes() const final { return false; }
  void OnCreate() override {
    Parlex::MonoSingleton<T, Base>::OnCreate();
    if (this->IsTheInstance()) Base::OnCreate();
  }
};

}  // namespace Game
