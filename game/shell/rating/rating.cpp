/*
 * Decides whether to ask for a rating, opens the popup and records the answer. Both buttons end in
 * CloseAnswered, which silences the question for this run; RateGood also sets the lasting flag
 * that CanShow reads.
 */
#include "game/shell/rating/rating.h"

#include "base/core/services/app_store.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "engine/core/type_registry.h"
#include "game/presentation/config/factory_prefab.h"
#include "game/shell/save/data_zoomtile.h"

namespace Game {

REGISTER_TYPE(Rating, "Game.Rating", Component);

// ---- What was answered

void Data_Rating::Describe(Fields& fields) {
  fields("_ratingDone", _ratingDone);
  fields("_ratingInThisSession", _ratingInThisSession);
  fields("_ratingCount", _ratingCount);
}

void Data_Rating::Init() {
  DataBlock::Init();
  EnsureCell(_ratingDone, false);
  EnsureCell(_ratingCount, 0);
  // The cell is described like the others, so a saved value may have been read into it. Emptying
  // it first makes EnsureCell start again from false.
  _ratingInThisSession = {};
  EnsureCell(_ratingInThisSession, false);
}

// ---- The question

bool RatingHelper::CanShow() {
  return !Data_Rating::RatingDone().Value() && !Data_Rating::RatingInThisSession().Value() &&
         Data_Zoomtile::IsTutorialCompleted().Value();
}

void RatingHelper::Show() {
  if (CanShow()) Parlex::PopupManager::Create(Factory_Prefab::RatingPopup());
}

void Rating::Describe(Fields& fields) {
  fields("_btnRateGood", _btnRateGood);
  fields("_btnRateBad", _btnRateBad);
}

void Rating::OnStart() {
  if (_btnRateGood) _btnRateGood->clicked.Add(this, &Rating::RateGood);
  if (_btnRateBad) _btnRateBad->clicked.Add(this, &Rating::RateBad);
  Parlex::AppStore::AppStore::Init();
}

void Rating::RateGood() {
  Parlex::AppStore::AppStore::Review();
  Data_Rating::RatingDone().SetValue(true);
  CloseAnswered();
}

void Rating::CloseAnswered() {
  Data_Rating::RatingInThisSession().SetValue(true);
  Close();
}

void Rating::Close() {
  // Closing alone records nothing, so the question may come again in the same run. The popup is
  // the one this component sits in.
  if (Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true)) popup->Close();
}

}  // namespace Game
