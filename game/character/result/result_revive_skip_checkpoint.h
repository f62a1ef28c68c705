#pragma once

#include "game/character/result/result_popup.h"

namespace Game {

// Offers a dead player the next checkpoint instead of the last.
class Result_Revive_SkipCheckpoint
    : public OnlyResultPopup<Result_Revive_SkipCheckpoint, ResultPopup> {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 protected:
  void Localize() override;
  void OnUnanswered() override;

 private:
  Ref<::Button> _btnSkipCheckpoint, _btnRevive;
};

class Result_Revive_SkipCheckpoint_Helper {
 public:
  static bool IsAvaialble();
  static void TryShow();  // or revives at once
};

}  // namespace Game
