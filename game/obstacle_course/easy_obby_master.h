#pragma once

#include "base/core/data/data_value.h"
#include "engine/core/task.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"

namespace Obby {

// A bar with a text on it.
class UIProgressBar : public Component {
 public:
  void UpdateProgress(const std::string& text, float fill);  // 0 to 1
  void UpdateProgress(float progress, int decimals);         // "Progress: 12.5%"

  void Describe(Fields& fields) override;

 private:
  Ref<Image> _image;
  Ref<::Text> _text;
};

// How far the player has come, and the way past a stage for an ad.
class EasyObby_GUI : public Component {
 public:
  Event<> EventSkip;  // raised when the player has earned the skip

  const Ref<UIProgressBar>& ProgressBar() const { return _progressBar; }

  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnStart() override;
  void OnDisable() override;

 private:
  void OnIndexChanged(const int&) { Refresh(); }
  void Refresh();
  void OnSkipClicked();

  Ref<UIProgressBar> _progressBar;
  Ref<::Button> _btnSkipStage;
  Parlex::DataValue<int>* _checkpoint = nullptr;  // while it is shown
};

// Sets up the course: its rules, then its interface, then the player.
class EasyObby_Master : public Component {
 public:
  const Ref<EasyObby_GUI>& GUI() const { return _gui; }

  void Describe(Fields& fields) override { fields("_viewGUI", _viewGUI); }
  void OnCreate() override;
  void OnStart() override;
  void OnDestroy() override;

 private:
  Task<> Construct();

  std::string _viewGUI;  // a view's template
  Ref<EasyObby_GUI> _gui;
};

}  // namespace Obby
