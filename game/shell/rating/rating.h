#pragma once

#include "base/core/data/data_block.h"
#include "engine/ui/button.h"

namespace Game {

// Whether the player was asked for stars.
class Data_Rating : public Parlex::DataBlock<Data_Rating> {
 public:
  static Parlex::DataValue<bool>& RatingDone() { return *Instance()._ratingDone; }
  static Parlex::DataValue<bool>& RatingInThisSession() { return *Instance()._ratingInThisSession; }
  static Parlex::DataValue<int>& RatingCount() { return *Instance()._ratingCount; }

  void Describe(Fields& fields) override;
  void Init() override;

 private:
  Parlex::DataCell<bool> _ratingDone, _ratingInThisSession;  // the second is reset in each run
  Parlex::DataCell<int> _ratingCount;
};

// Asks once the tutorial is over. After a yes it never asks again, after a no not before the next
// run.
class RatingHelper {
 public:
  static bool CanShow();
  static void Show();
};

class Rating : public Component {
 public:
  void Close();

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void RateGood();
  void RateBad() { CloseAnswered(); }
  void CloseAnswered();

  Ref<::Button> _btnRateGood, _btnRateBad;
};

}  // namespace Game
