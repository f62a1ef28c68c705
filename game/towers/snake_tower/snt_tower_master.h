#pragma once

#include "base/core/audio/audio_manager.h"
#include "base/core/data/data_value.h"
#include "base/ui/view/view.h"
#include "engine/core/task.h"
#include "game/presentation/ui/announcement.h"
#include "game/shell/shell_events.h"
#include "game/towers/snake_tower/snt_snake.h"
#include "game/towers/tower_events.h"

namespace Game {

enum class SNT_Tower_State { WaitToSpawnSnake = 0, SnakeActive = 1 };
ENUM_NAMES(SNT_Tower_State, WaitToSpawnSnake, SnakeActive)

// The tower's interface; hidden while a box is opened.
class SNT_Tower_GUI : public Component {
 public:
  static inline bool (*IsBoxOpen)() = [] { return false; };  // set by Minigame_Master

  const Ref<Game::Announcement>& Announcement() const { return _announcement; }
  Ref<Parlex::View> View();
  void SetShown(bool on) { _isShown = on; }

  void Describe(Fields& fields) override;
  void OnLateUpdate() override { _root->SetActive(_isShown && !IsBoxOpen()); }

 private:
  Ref<SceneObject> _root;
  Ref<Game::Announcement> _announcement;
  Ref<Parlex::View> _view;
  bool _isShown = true;
};

// Lets the snake come and go, in turns, from the end of the opening flight on.
class SNT_Tower_Master : public Component {
 public:
  float TimeLeft() const;  // seconds until the snake comes or goes
  SNT_Tower_State State() const { return _state.Value(); }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void OnCutSceneComplete(const Event_CutScene_Complete*);
  void OnAdsBreakAsked(bool& isOK);
  Task<> Run();
  void CountDown();
  const char* CountdownKey() const;
  void Announce();
  void OnSnakeAppear(const Event_SNT_Snake_Appear*);
  void OnSnakeLeave(const Event_SNT_Snake_Leave*);
  Task<> PlayHorrorInReach();  // as soon as the snake can reach the player

  std::string _viewGUI;  // a view's template
  Shared<Parlex::Audio::AudioConfig> _bgmHorror;

  Ref<SNT_Snake> _snake;
  Ref<SNT_Tower_GUI> _GUI;
  Task<> _loop, _music;
  float _elapsedTime = 0;  // in this state
  bool _isCutSceneShow = false;
  Parlex::DataValue<SNT_Tower_State> _state{SNT_Tower_State::WaitToSpawnSnake};
};

}  // namespace Game
