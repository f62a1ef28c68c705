#pragma once

#include <functional>

#include "engine/scene/component.h"

class Text;

namespace WelkorCommon {

// Counts seconds down in one or two texts.
class TextCountDown : public Component {
 public:
  void StartCountDown(int from, int to, std::function<void()> actionFinish);

  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  Ref<Text> _textTarget, _richTextTarget;
  std::function<void()> _actionFinish;
  float _time = 0, _to = 0;
  bool _running = false;
};

}  // namespace WelkorCommon
