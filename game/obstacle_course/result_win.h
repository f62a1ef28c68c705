/*
 * Declares the popups that end a course or offer a checkpoint, along with the config assets that
 * hold their templates. Callers use the static show methods on the assets and pass callbacks; they
 * don't handle the popups directly. Each popup component keeps its callbacks until its popup
 * starts or finishes closing.
 */
#pragma once

#include <functional>

#include "base/core/audio/audio_manager.h"
#include "base/core/components/config_asset.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Parlex {
class Popup;
}

namespace Obby {

// The popup at the end of a course: go home or, however else it closes, run it again.
class ResultWin : public Parlex::MonoSingleton<ResultWin> {
 public:
  void Construct(std::function<void()> onContinue, std::function<void()> onHome);
  static void Close();

  bool PersistAcrossScenes() const override { return false; }
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnContinueClicked();
  void OnHomeClicked();
  void OnCloseStart();
  void GoHome();
  Ref<Parlex::Popup> Popup();

  Ref<::Button> _btnContinue, _btnHome;
  Ref<Image> _imgCharacter;
  Shared<Parlex::Audio::AudioConfig> _sfxAppear;
  // Either may be empty; both are tested before they are called.
  std::function<void()> _onContinue, _onHome;
  // Set by the home button before closing, so that the close isn't taken for a wish to continue.
  bool _goesHome = false;
};

class ResultSos : public Parlex::ConfigAssetSingleton<ResultSos> {
 public:
  static void ShowWin(std::function<void()> onContinue, std::function<void()> onHome);

  void Describe(Fields& fields) override { fields("_resultWin", _resultWin); }

 private:
  friend class Parlex::ConfigAssetSingleton<ResultSos>;
  Ref<SceneObject> _resultWin;  // a popup's template
};

// Offers the next checkpoint for an ad.
class Checkpoint_Skip_Popup : public Component {
 public:
  void Construct(std::function<void(bool isSkip)> onSkip) { _onSkip = std::move(onSkip); }

  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  void OnSkipClicked();
  void OnCloseStart();

  Ref<::Button> _btnSkip, _btnNoThank;
  Ref<Parlex::Popup> _popup;
  std::function<void(bool)> _onSkip;
  // Stays false until an ad's reward is earned, so closing the popup early counts as a refusal.
  bool _isSkip = false;
};

class Factory_Prefab_Obby : public Parlex::ConfigAssetSingleton<Factory_Prefab_Obby> {
 public:
  static void ShowCheckpointSkip(std::function<void(bool isSkip)> onSkip);

  void Describe(Fields& fields) override { fields("_checkpointSkipPopup", _checkpointSkipPopup); }

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Prefab_Obby>;
  Ref<SceneObject> _checkpointSkipPopup;
};

}  // namespace Obby
