#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/components/mono_cached.h"
#include "base/ui/popup/popup_core.h"

namespace Parlex {

// On the root of every popup template. It opens as soon as it exists; Close plays it backwards and
// destroys it. If Close is called while it opens, it closes as soon as the opening has ended.
class Popup : public BasicPopup<MonoCached, PopupRules> {
 public:
  void Describe(Fields& fields) override;

 protected:
  void JoinStack() override;
  void LeaveStack() override;
  void PlaySound(bool isOpening) override;

 private:
  Shared<Audio::AudioConfig> _sfxOpen, _sfxClose;
};

}  // namespace Parlex
