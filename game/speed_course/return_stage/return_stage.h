#pragma once

#include <unordered_map>

#include "engine/physics/contact.h"
#include "engine/scene/component.h"

class Text;

namespace Game {

// The end of the course: everybody goes back to the start, and the player is paid cups.
class ZTL_Return_Stage : public Component, public IContactReceiver {
 public:
  double RewardValue() const;

  void Describe(Fields& fields) override;
  void OnStart() override;
  void OnTriggerEnter(const Contact& contact) override;

 private:
  void OnMultiplierChanged(const int&) { ShowReward(); }
  void ShowReward();

  Ref<::Text> _txtReward;
  std::string _entrophyValueStr = "1";                      // "10K"
  std::unordered_map<uint32_t, int64_t> _lastRespawnFrame;  // by character
};

}  // namespace Game
