#pragma once

#include <string>

#include "engine/scene/component.h"

class Text;

// Brings the effects of a text to life: <rainbow> lets colours run through the letters. Switched
// off, the text stands still.
class TextAnimation : public Component {
 public:
  void SetText(std::string content);
  Ref<Text> GetText() const;

  void Describe(Fields& fields) override;
  void OnUpdate() override;

 private:
  float _speed = 0.5f;  // rounds of the rainbow a second
  float _time = 0;
  mutable Ref<Text> _text;
};
