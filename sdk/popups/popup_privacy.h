#pragma once

#include "engine/ui/button.h"
#include "sdk/popups/popup_base.h"

namespace Welkor {

// Would ask for consent to the privacy rules at the first start. This game needs no such question,
// so it lets everybody through.
class PopupPrivacy : public PopupBase {
 public:
  bool CheckNeedShow() const { return false; }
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
