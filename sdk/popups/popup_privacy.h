#pragma once

#include "engine/ui/button.h"
#include "sdk/popups/popup_base.h"

namespace Welkor {

// Can ask for consent to the privacy rules at the first start. This game doesn't need that, so the
// popup never shows.
class PopupPrivacy : public PopupBase {
 public:
  bool CheckNeedShow() const { return false; }
  using PopupBase::Show;
  void Show(std::function<void()> actionContinue);

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void OpenPrivacy();
  void Continue();

  Ref<Button> _btnContinue, _btnOpenPrivacy;
  std::string _studioPage, _publisherPage;  // web addresses
  std::function<void()> _actionContinue;
};

}  // namespace Welkor
