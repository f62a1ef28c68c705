/*
 * Runs the settings popup, its list of languages and the rows of that list. Settings fits the
 * board to the scene and opens the list, which holds a row for each available locale. A pressed
 * row raises its code, which goes to Factory_Localize. Locales::SelectedChanged then refreshes the
 * name on the board and the marks on the rows, so a row does not mark itself when pressed.
 */
#include "game/shell/settings/settings.h"

#include "base/ui/extensions/extensions_game_object.h"
#include "base/ui/popup/back_key.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scenes.h"
#include "engine/text/locales.h"
#include "engine/text/text.h"
#include "game/presentation/config/factory_config.h"
#include "game/presentation/localize/factory_localize.h"
#include "game/presentation/localize/factory_localize_font.h"
#include "game/presentation/localize/game_constants.h"
#include "game/presentation/ui/ui_events.h"
#include "game/shell/loading/scene_change.h"

namespace Game {

REGISTER_TYPE(Settings, "Game.Settings", Component);
REGISTER_TYPE(Setttings_Language, "Game.Setttings_Language", Component);
REGISTER_TYPE(Settings_Language_Item, "Game.Settings_Language_Item", Parlex::UIButtonBase);

void Settings::Describe(Fields& fields) {
  fields("_btnHome", _btnHome);
  fields("_btnLanguage", _btnLanguage);
  fields("_txtCurrentLanguage", _txtCurrentLanguage);
  fields("_settingsLanguage", _settingsLanguage);
  fields("_rtBoard", _rtBoard);
  fields("_rectTitle", _rectTitle);
  fields("_boardSizeDelta", _boardSizeDelta);
}

void Settings::OnCreate() {
  // Without an active scene this counts as not being at home; upper and lower case make no
  // difference.
  bool isHome = Scenes::Active() &&
                Utf8::ToLower(Scenes::Active()->Name()) == Utf8::ToLower(GameConstants::SCENE_HOME);
  if (_btnHome) {
    _btnHome->Owner().SetActive(!isHome);
    _btnHome->clicked.Add(this, &Settings::GoHome);
  }
  if (_btnLanguage && _settingsLanguage)
    _btnLanguage->clicked.Add(_settingsLanguage, &Setttings_Language::Show);
  // Keeps the width and takes the height from the pair: by default 650 with the home button, 545
  // without it.
  if (_rtBoard)
    _rtBoard->SetSize({_rtBoard->Size().x, isHome ? _boardSizeDelta.y : _boardSizeDelta.x});
  // Shifts the title from where it stands, so this must happen only once for each popup.
  if (_rectTitle && isHome)
    _rectTitle->SetAnchoredPosition(_rectTitle->AnchoredPosition() + Vec2(0, 6));
  if (Ref<Transform> close = GetTransform().Find("Close"))
    close->SetAsLastSibling();  // can be pressed over the languages, too
  // Needed once by hand, since the event tells only of later changes.
  ShowCurrentLanguage();
  Locales::SelectedChanged().Add(this, &Settings::ShowCurrentLanguage);
}

void Settings::ShowCurrentLanguage() {
  if (_txtCurrentLanguage)
    _txtCurrentLanguage->SetContent(
        Factory_Localize::GetNativeName(Factory_Localize::CurrentLocaleCode()));
}

void Settings::GoHome() {
  Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true);
  // Added before Close, so that the end of closing cannot be missed. The handler captures nothing
  // and so does not depend on this component still being there.
  popup->OnCloseEnd.Add([] {
    if (IsSceneChanging()) return;  // the player is on the way elsewhere
    Parlex::StaticBus<Event_Home_Return>::Post();
    SceneLoaderPlus::Load(GameConstants::SCENE_HOME);
  });
  popup->Close();
}

// ---- The languages

void Setttings_Language::Describe(Fields& fields) {
  fields("_root", _root);
  fields("_btnClose", _btnClose);
  fields("_scrollRect", _scrollRect);
  fields("_itemPrefab", _itemPrefab);
}

void Setttings_Language::OnCreate() {
  if (_btnClose) _btnClose->clicked.Add(this, &Setttings_Language::Hide);
  BuildRows();
  Locales::SelectedChanged().Add(this, &Setttings_Language::MarkSelected);
}

// Marks the rows again although BuildRows did so, because SetSelected cannot change the look of a
// row that has no button yet.
void Setttings_Language::Show() {
  if (_root) _root->SetActive(true);
  MarkSelected();  // the buttons are there by now
  // While the list is open, the back key closes it and not the popup below.
  Parlex::BackKey::Take(*this, [this] { Hide(); });
}
void Setttings_Language::Hide() {
  // Needed on every way out, the close button included, or the key would still be taken by a
  // hidden list.
  Parlex::BackKey::Leave(*this);
  if (_root) _root->SetActive(false);
}

void Setttings_Language::BuildRows() {
  if (!_itemPrefab || !_scrollRect || !_scrollRect->Content()) return;
  for (const Locale& locale : Locales::Available()) {
    Ref<Settings_Language_Item> row =
        ExtensionsGameObject::Create(_itemPrefab, Ref<Transform>(_scrollRect->Content()));
    // The copy is switched on explicitly, so it shows even if the template is inactive.
    row->Owner().SetActive(true);
    row->SetLanguage(locale.code, Factory_Localize::GetNativeName(locale.code),
                     locale.code == Factory_Localize::CurrentLocaleCode());
    row->OnSelected.Add(&Factory_Localize::SetLocaleAndSave);
    _items.push_back(row);
  }
  // Hidden after the copying, or the template would stand in the list as an extra row.
  _itemPrefab->Owner().SetActive(false);
}

void Setttings_Language::MarkSelected() {
  for (const Ref<Settings_Language_Item>& row : _items)
    row->SetSelected(row->LanguageCode() == Factory_Localize::CurrentLocaleCode());
}

void Settings_Language_Item::Describe(Fields& fields) {
  UIButtonBase::Describe(fields);
  fields("_txtLanguage", _txtLanguage);
  fields("_goTick", _goTick);
}

void Settings_Language_Item::SetLanguage(const std::string& code, const std::string& name,
                                         bool isSelected) {
  _languageCode = code;
  if (_txtLanguage) {
    // Takes the font of the row's own language, not of the current one, because the name is
    // written in that language's script.
    _txtLanguage->SetFont(Factory_Localize_Font::GetFont(code));
    _txtLanguage->SetContent(name);
  }
  SetSelected(isSelected);
}

void Settings_Language_Item::SetSelected(bool isSelected) {
  if (_goTick) _goTick->SetActive(isSelected);
  // The selected row gets no material of its own and the others turn gray; without a button the
  // look stays as it is.
  if (Ref<Graphic> look = Button() ? Button()->TargetGraphic() : nullptr)
    look->SetMaterial(isSelected ? nullptr : Factory_Config::MaterialGrayScale());
}

void Settings_Language_Item::Button_OnClick() {
  UIButtonBase::Button_OnClick();
  // Only reports the choice; the list decides what to do with it.
  OnSelected.Raise(_languageCode);
}

}  // namespace Game
