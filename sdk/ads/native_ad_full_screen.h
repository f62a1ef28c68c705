#pragma once

#include <functional>
#include <string>

#include "engine/core/task.h"
#include "engine/ui/button.h"

class Image;
class Label;

namespace Welkor {

// Shows an ad in the game's own look over the whole screen. It can be skipped after a countdown.
class WelkorNativeAdFullScreen : public Component {
 public:
  static void Show(const std::string& placement, std::function<void()> onClosed, int countdown);

  void OnCreate() override;

 private:
  void ShowAd(const std::string& placement, int countdown, std::function<void()> onClosed);
  Task<> Countdown(CancelToken token);
  void SetSkippable(bool skippable);
  void OnSkip();

  Ref<Image> _skipBtnImg;
  Ref<Label> _skipBtnText;
  Ref<Button> _skipButton;

  std::function<void()> _onClosed;
  int _countdownSeconds = 3;
  std::string _placement;
  CancelToken _countdownRoutine;
};

// A view beside an ad in the game's own look, which can close that ad.
class NativeAdsView : public Component {
 public:
  static Ref<NativeAdsView> Instance();
  void ShowNativeAd();

  void Describe(Fields& fields) override { fields("btnClose", _btnClose); }
  void OnCreate() override;

 private:
  void Close();

  Ref<Button> _btnClose;
};

}  // namespace Welkor
