#pragma once

#include "game/towers/snake_tower/snt_snake.h"

namespace Game {

// Goes from node to node of its floor, until it sees somebody.
class SNT_Snake_State_Patrol : public Parlex::IStateMachine {
 public:
  explicit SNT_Snake_State_Patrol(SNT_Snake& snake) : _snake(snake) {}
  void OnStart() override { PickNode(); }
  void OnUpdate() override;

 private:
  void PickNode();
  SNT_Snake& _snake;
};

// Chases the nearest character in sight, and keeps checking which one that is.
class SNT_Snake_State_Chase : public Parlex::IStateMachine {
 public:
  explicit SNT_Snake_State_Chase(SNT_Snake& snake) : _snake(snake) {}
  void OnStart() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  bool Scan();  // false when the target is lost
  SNT_Snake& _snake;
  float _scanInterval = 0.1f, _scanTimer = 0;  // seconds
};

// Goes to where it last saw somebody, and looks around there.
class SNT_Snake_State_ReturnToPatrol : public Parlex::IStateMachine {
 public:
  explicit SNT_Snake_State_ReturnToPatrol(SNT_Snake& snake) : _snake(snake) {}
  void OnStart() override;
  void OnUpdate() override;
  void OnStop() override { _snake.TurnHead(0); }

 private:
  SNT_Snake& _snake;
  bool _movingToLastKnown = false;
  float _waitTimer = 0;
};

// Hurries back to its own floor.
class SNT_Snake_State_ReturnToPit : public Parlex::IStateMachine {
 public:
  explicit SNT_Snake_State_ReturnToPit(SNT_Snake& snake) : _snake(snake) {}
  void OnStart() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  void PickNode();
  SNT_Snake& _snake;
  float _timer = 0;
};

void AddSnakeStates(Parlex::StateMachine<SNT_Snake_State>& machine, SNT_Snake& snake);

}  // namespace Game
