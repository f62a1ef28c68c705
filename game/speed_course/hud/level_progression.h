#pragma once

#include "engine/scene/component.h"

class Image;
class Text;

namespace Game {

// The level and the way to the next one.
class ZTL_Level_Progression : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override;

 private:
  double PointToNextLevel() const;
  void ShowLevel();
  void ShowProgress();
  void OnLevelChanged(const int&) { ShowLevel(); }
  void OnPointsChanged(const double&) { ShowProgress(); }

  Ref<Image> _fillProgression;
  Ref<::Text> _txtLevel, _txtProgress;
};

}  // namespace Game
