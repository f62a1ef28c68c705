/*
 * Carries a popup from Show to its destruction. Show stores the values, switches the object on and
 * calls PopupShowBegin, where the derived class can already read them with GetData; then the body
 * grows and PopupShowComplete follows. Close shrinks the body and destroys the whole object. Both
 * use the same tween, so each kills the other's animation before it starts its own.
 */
#pragma once

#include <any>
#include <map>
#include <stdexcept>

#include "engine/tween/tween.h"
#include "sdk/toolbox/singletons.h"

namespace WelkorCommon {

struct PopupAdvancedConfig {
  bool animScaleWhenShow = true;
  bool animScaleWhenClose = true;
  float timeAnimScaleShow = 0.3f;   // seconds
  float timeAnimScaleClose = 0.2f;  // seconds

  void Describe(Fields& fields) {
    fields("animScaleWhenShow", animScaleWhenShow);
    fields("animScaleWhenClose", animScaleWhenClose);
    fields("timeAnimScaleShow", timeAnimScaleShow);
    fields("timeAnimScaleClose", timeAnimScaleClose);
  }
};

// A popup that exists only once. Show passes named values to it.
template <class T>
class BasePopup : public SingletonPrefab<T> {
 public:
  using Data = std::vector<std::pair<std::string, std::any>>;

  virtual void Show(const Data& data = {}) {
    _dataDic.clear();
    for (const auto& [key, value] : data) {
      // A literal arrives in std::any as const char*. It is stored as std::string, so that GetData
      // finds one type for all texts.
      auto literal = std::any_cast<const char*>(&value);
      if (!_dataDic.try_emplace(key, literal ? std::string(*literal) : value).second)
        throw std::invalid_argument("the popup is given " + key + " twice");
    }
    if (_body) _body->SetActive(true);
    this->Owner().SetActive(true);
    // Has to be cleared before PopupShowBegin, since a Close called in there sets it again. Show
    // then returns and leaves the shrinking tween alone.
    _closing = false;
    // A shrinking tween left from an earlier Close would otherwise go on and destroy the popup
    // that is being shown.
    _tween.Kill();
    PopupShowBegin();
    if (_closing) return;
    if (RectTransform* rect = this->GetRect()) {
      // Offsets of zero put the popup's edges exactly on its anchors.
      rect->SetOffsetMin({0, 0});
      rect->SetOffsetMax({0, 0});
    }
    // Without a body or an animation PopupShowComplete runs before Show returns.
    if (!_body || !_advancedConfig.animScaleWhenShow) return PopupShowComplete();
    _tween = Tween::Scale(_body->GetTransform(), 1, _advancedConfig.timeAnimScaleShow)
                 .From(Vec3(0))
                 .OnComplete([this] { PopupShowComplete(); });
  }

  virtual void Close() {
    _closing = true;
    _tween.Kill();
    Ref<SceneObject> popup = &this->Owner();
    if (!_body || !_advancedConfig.animScaleWhenClose) return Destroy(popup);
    _tween = Tween::Scale(_body->GetTransform(), 0, _advancedConfig.timeAnimScaleClose)
                 .From(Vec3(1))
                 .OnComplete([popup] { Destroy(popup); });
  }

  // A missing key gives the fallback, but the type has to match exactly: a value passed as the int
  // 5 and read as float throws std::bad_any_cast.
  template <class V>
  V GetData(const std::string& key, V otherwise) const {
    auto found = _dataDic.find(key);
    return found == _dataDic.end() ? otherwise : std::any_cast<V>(found->second);
  }
  // Without this overload a literal as fallback would make V a const char*, which does not match
  // the stored std::string.
  std::string GetData(const std::string& key, const char* otherwise) const {
    return GetData<std::string>(key, otherwise);
  }

  void Describe(Fields& fields) override {
    fields("advancedConfig", _advancedConfig);
    fields("body", _body);
  }

 protected:
  virtual void PopupShowBegin() = 0;  // may close it again: then it is not shown
  virtual void PopupShowComplete() = 0;

 private:
  PopupAdvancedConfig _advancedConfig;
  Ref<SceneObject> _body;  // grows and shrinks
  bool _closing = false;
  std::map<std::string, std::any> _dataDic;
  Tween _tween;  // of the body
};

}  // namespace WelkorCommon
