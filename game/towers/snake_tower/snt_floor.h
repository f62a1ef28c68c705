#pragma once

#include "base/core/optimize/collision_lookup.h"
#include "game/character/i_character_collidable.h"

namespace Game {

class SNT_Snake;
class SNT_Snake_Detector;

bool IsWithin(const Ref<Collider>& volume, const Ref<Character>& character);

// A thing that reacts when the snake touches it.
class ISNT_Snake_Collidable {
 public:
  virtual ~ISNT_Snake_Collidable() = default;
  virtual void OnCollisionEnterFunc(Ref<SNT_Snake>) {}
  virtual void OnCollisionExitFunc(Ref<SNT_Snake>) {}
  virtual void OnTriggerEnterFunc(Ref<SNT_Snake>) {}
  virtual void OnTriggerExitFunc(Ref<SNT_Snake>) {}
};

// Marks a place on the patrol.
class Neuron_Node : public Component {};

// A floor on which a snake may live.
class SNT_Tower_Floor : public Component {
 public:
  const std::vector<Ref<Neuron_Node>>& Nodes() const { return _nodes; }
  const Ref<SNT_Snake>& Snake() const { return _snake; }
  void SetSnake(const Ref<SNT_Snake>& snake) { _snake = snake; }
  bool HasPit() const { return _hasPit; }            // no snake comes to a floor without one
  bool Sees(const Ref<Character>& character) const;  // by one of its detectors

  // Any node but this one, preferably further away than the distance.
  Ref<Neuron_Node> GetRandomNode(const Ref<Neuron_Node>& exclude = {}) const;
  Ref<Neuron_Node> GetRandomNode(float minDistance, const Vec3& fromPosition,
                                 const Ref<Neuron_Node>& exclude = {}) const;

  void Describe(Fields& fields) override { fields("_nodes", _nodes); }
  void OnCreate() override;

 private:
  std::vector<Ref<Neuron_Node>> _nodes;  // all below it when none are authored
  std::vector<Ref<SNT_Snake_Detector>> _detectors;
  bool _hasPit = false;
  Ref<SNT_Snake> _snake;
};

// A part of a floor; it knows which one it is on.
template <class... Interfaces>
class SNT_FloorPart : public Parlex::OptCollisionRegister<Interfaces...> {
 public:
  using Base = Parlex::OptCollisionRegister<Interfaces...>;

  const Ref<SNT_Tower_Floor>& Floor() const { return _floor; }
  Ref<SNT_Snake> Snake() const { return _floor ? _floor->Snake() : nullptr; }

  void Describe(Fields& fields) override {
    Base::Describe(fields);
    fields("_floor", _floor);
  }
  void OnCreate() override {
    Base::OnCreate();
    if (!_floor) _floor = this->template GetInParents<SNT_Tower_Floor>(true);
  }

 private:
  Ref<SNT_Tower_Floor> _floor;
};

// The whole room above a floor.
class SNT_Tower_Floor_Detector : public SNT_FloorPart<ICharacterCollidable, ISNT_Snake_Collidable> {
 public:
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;
  void OnTriggerEnterFunc(Ref<SNT_Snake>) override {}
  void OnTriggerExitFunc(Ref<SNT_Snake> snake) override;
};

// A place from which the floor's snake sees characters that come near.
class SNT_Snake_Detector : public SNT_FloorPart<ICharacterCollidable> {
 public:
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;
};

// Nobody is seen or bitten in here.
class SNT_SafeZone : public SNT_FloorPart<ICharacterCollidable> {
 public:
  void OnCreate() override;
  void OnDestroy() override;
  void OnCollisionEnterFunc(Ref<Character> character) override { OnTriggerEnterFunc(character); }
  void OnTriggerEnterFunc(Ref<Character> character) override;
  void OnTriggerExitFunc(Ref<Character> character) override;
};

// Where a snake comes out.
class SNT_Snake_Pit : public SNT_FloorPart<> {};

}  // namespace Game
