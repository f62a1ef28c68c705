#include "game/shell/settings/settings.h"

#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scenes.h"
#include "engine/ui/button.h"
#include "game/presentation/localize/game_constants.h"
#include "game/shell/events/shell_events.h"
#include "game/shell/loading/scene_loader_plus.h"

namespace Game {

REGISTER_TYPE(Settings, "Game.Settings", Component);

void Settings::Describe(Fields& fields) {
  fields("_btnHome", _btnHome);
  fields("_rtBoard", _rtBoard);
  fields("_rectTitle", _rectTitle);
  fields("_boardSizeDelta", _boardSizeDelta);
}

// stand-in: the choice of languages
void Settings::OnCreate() {
  bool isHome = Scenes::Active() && Utf8::ToLower(Scenes::Active()->Name()) ==
                                        Utf8::ToLower(GameConstants::SCENE_HOME);
  if (_btnHome) {
    _btnHome->Owner().SetActive(!isHome);
    _btnHome->clicked.Add(this, &Settings::GoHome);
  }
  if (_rtBoard)
    _rtBoard->SetSize({_rtBoard->Size().x, isHome ? _boardSizeDelta.y : _boardSizeDelta.x});
  if (_rectTitle && isHome)
    _rectTitle->SetAnchoredPosition(_rectTitle->AnchoredPosition() + Vec2(0, 6));
}

void Settings::GoHome() {
  Ref<Parlex::Popup> popup = GetInParents<Parlex::Popup>(true);
  popup->OnCloseEnd.Add([] {
    Parlex::StaticBus<Event_Home_Return>::Post();
    SceneLoaderPlus::Load(GameConstants::SCENE_HOME);
  });
  popup->Close();
}

}  // namespace Game
