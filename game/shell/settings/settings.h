#pragma once

#include "base/core/components/ui_button_base.h"
#include "base/ui/popup/popup.h"
#include "engine/ui/scroll_view.h"
#include "game/presentation/ui/ui_button.h"

namespace Game {

// One language of the list, written in its own script.
class Settings_Language_Item : public Parlex::UIButtonBase {
 public:
  Event<const std::string&> OnSelected;  // with the code

  const std::string& LanguageCode() const { return _languageCode; }
  void SetLanguage(const std::string& code, const std::string& name, bool isSelected);
  void SetSelected(bool isSelected);

  void Describe(Fields& fields) override;

 protected:
  void Button_OnClick() override;

 private:
  Ref<::Text> _txtLanguage;
  Ref<SceneObject> _goTick;
  std::string _languageCode;
};

// The list of languages over the settings.
class Setttings_Language : public Component {
 public:
  void Show();
  void Hide();

  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void BuildRows();
  void MarkSelected();

  Ref<SceneObject> _root;
  Ref<::Button> _btnClose;
  Ref<ScrollView> _scrollRect;
  Ref<Settings_Language_Item> _itemPrefab;  // a row to copy
  std::vector<Ref<Settings_Language_Item>> _items;
};

// The settings popup. In a minigame it also has the way home.
class Settings : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnCreate() override;

 private:
  void GoHome();
  void ShowCurrentLanguage();

  Ref<::Button> _btnHome, _btnLanguage;
  Ref<::Text> _txtCurrentLanguage;
  Ref<Setttings_Language> _settingsLanguage;
  Ref<RectTransform> _rtBoard, _rectTitle;
  Vec2 _boardSizeDelta{650, 545};  // heights of the board with and without the way home
};

}  // namespace Game
