#pragma once

#include <gtest/gtest.h>

#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_file_handler.h"
#include "base/ui/popup/popup.h"
#include "base/ui/popup/popup_manager.h"
#include "base/ui/popup/ui_notification_text.h"
#include "engine/core/files.h"
#include "engine/input/input_script.h"
#include "engine/render/camera.h"
#include "engine/scene/template.h"
#include "engine/testing/test_game.h"
#include "engine/text/text.h"
#include "engine/ui/button.h"
#include "game/character/character.h"
#include "game/character/parts/character_ragdoll.h"
#include "game/character/player/game_static.h"
#include "game/character/player/player.h"
#include "game/hub/minigame_selection_item.h"
#include "game/shell/loading/loading_screen.h"
#include "game/shell/save/data_currency.h"
#include "sdk/platform/ad_unit.h"

namespace Game {

// No test meets an ad unless it asks for them with AdUnit::SetHasAds(true).
inline const StartHook s_noAds(StartMoment::BeforeFirstScene,
                               [] { Welkor::AdUnit::SetHasAds(false); });

// The whole game with its own content and a person in front of it.
struct Road : TestGame {
  explicit Road(std::string scene = {}, bool developer = false, uint64_t seed = 1,
                std::string dataFolder = {})
      : TestGame({.gameContent = true,
                  .scene = std::move(scene),
                  .drawsOnlyKept = true,
                  .seed = seed,
                  .developer = developer,
                  .dataFolder = std::move(dataFolder)}) {}

  bool IsIn(std::string_view scene) const {
    return Scenes::Active() && Scenes::Active()->Name() == scene;
  }
  // The same as Until, with time for a loading screen.
  bool Reaches(const std::function<bool()>& condition) { return Until(condition, 30); }
  bool GoHome() {
    return Reaches([&] { return IsIn("Home"); }) && (Seconds(0.5), true);
  }
  // Taps the card of a game at home.
  void Pick(Minigame_Type game) {
    for (const Ref<Minigame_Selection_Item>& card : Scenes::FindAll<Minigame_Selection_Item>())
      if (card->Config() && card->Config()->Type() == game) return Tap(&card->Owner(), 0);
    FAIL() << "there is no card of " << EnumText(game);
  }
  // Taps the first button of this name in the popup in front.
  void TapInPopup(std::string_view name, double seconds = 0.6) {
    const Ref<Parlex::Popup> popup = Parlex::PopupManager::Top();
    ASSERT_TRUE(popup) << "there is no popup with " << name;
    for (const Ref<Button>& button : popup->Owner().GetAllInChildren<Button>())
      if (button->Owner().Name() == name) return Tap(&button->Owner(), seconds);
    FAIL() << popup->Owner().Name() << " has no " << name;
  }
  // As a player may do at any moment.
  static Ref<Parlex::Popup> OpenSettings() {
    return Parlex::PopupManager::Create(Template::Load("ui/settings.template.json"));
  }
  bool GoToCourse() {
    Pick(Minigame_Type::Zoomtile);
    return Reaches([&] { return IsIn("World1") && !LoadingScreen::IsBusy(); });
  }

  // Holds the keys that lead this way on the screen, and no others.
  static void Steer(const Vec3& way, bool jumps) {
    const Transform& view = Camera::Main()->GetTransform();
    const Vec3 ahead = Normalized(ProjectOnPlane(view.Forward(), kUp));
    const float forward = glm::dot(way, ahead), right = glm::dot(way, view.Right());
    for (auto [key, isHeld] :
         {std::pair(KeyCode::W, forward > 0.35f), std::pair(KeyCode::S, forward < -0.35f),
          std::pair(KeyCode::D, right > 0.35f), std::pair(KeyCode::A, right < -0.35f),
          std::pair(KeyCode::Space, jumps)})
      if (isHeld != Input::IsHeld(key))
        isHeld ? InputScript::Press(key) : InputScript::Release(key);
  }

  // Whether the limbs of a character's figure move within a tenth of a second.
  bool MovesLimbs(const Ref<Component>& character) {
    std::vector<std::pair<Transform*, Quat>> limbs;
    for (const auto& part : character->GetInChildren<Character_Ragdoll>()->GetParts())
      limbs.emplace_back(part.transform.Get(), part.transform->LocalRotation());
    Seconds(0.1);
    return std::ranges::any_of(limbs, [](const auto& limb) {
      return std::abs(glm::dot(limb.first->LocalRotation(), limb.second)) < 0.9999f;
    });
  }

  // Clicks where a test ad has its close button, even while that doesn't show yet.
  void ClickAdsClose() {
    const RectTransform& rect = *Find("Test ad/Close")->GetRect();
    InputScript::Click(Vec2(rect.PointToWorld(Vec3(rect.LocalRect().Center(), 0))));
  }

  // Whether a save block's file soon holds this text, long before the regular commit.
  bool IsSaved(const std::string& block, const std::string& text) {
    const std::string path = Parlex::DataFileHandler::GetDevicePath(block);
    return UntilReal(
        [&] { return Files::ReadText(path).value_or("").find(text) != std::string::npos; });
  }

  // Whether music of this name can be heard.
  static bool Hears(std::string_view music) {
    return std::ranges::any_of(
        Scenes::FindAll<Parlex::Audio::AudioScript>(), [music](const auto& player) {
          return player->Config() && player->Config()->Name() == music &&
                 player->AudioSource()->IsPlaying() && player->AudioSource()->Volume() > 0;
        });
  }

  // The short message that shows, or none.
  static std::string Message() {
    Ref<Parlex::UINotificationText> toast = Scenes::FindFirst<Parlex::UINotificationText>();
    return toast ? toast->GetInChildren<Text>()->Content() : "";
  }

  static double Cups() { return Data_Currency::Cup().Value(); }
  static Ref<Character> Runner() { return GameStatic::Player()->Character(); }
  static Vec3 RunnersPlace() { return Runner()->GetTransform().Position(); }
};

}  // namespace Game
