#pragma once

#include <vector>

#include "engine/core/task.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "sdk/popups/popup_base.h"

namespace Welkor {

// Asks for stars now and then, until the player gives all of them; that opens the store's page.
class PopupRating : public PopupBase {
 public:
  static void ShowRate();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void OnShown() override { LightStars(0); }
  void OnHidden() override;

 private:
  static constexpr char PrefLastShowKey[] = "pref_rating_last_show";

  void LightStars(size_t count);
  void OnStarClick(size_t star);  // from 1
  Task<> HideLater(CancelToken token);

  std::vector<Ref<Button>> _listBtnStar;
  std::vector<Ref<Image>> _listImgStar;
  Shared<Sprite> _starOn, _starOff;
  float _hideDelayAfterClick = 0.6f;  // seconds
  int _minShowIntervalSeconds = 300;
  std::string _urlGameBase;  // of the store; the game's identifier follows
  CancelToken _hideRoutine;
};

}  // namespace Welkor
