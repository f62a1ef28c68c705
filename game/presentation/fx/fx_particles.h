#pragma once

#include "engine/render/particle_system.h"
#include "engine/render/trail_renderer.h"
#include "game/presentation/fx/effect_type.h"

namespace Game {

// Gives all trails below it one width and lifetime.
class Fx_Trail : public Component {
 public:
  void SetTime(float seconds);  // 0 and less change nothing, here and below
  void SetWidth(float widthMultiplier);

  void Describe(Fields& fields) override;
  void OnAuthored() override;
  void OnStart() override { Apply(); }

 private:
  void Apply();

  std::vector<Ref<TrailRenderer>> _trailRenderers;  // all below it when none is authored
  float _widthMultiplier = 1;
  Curve _widthCurve = Curve::Constant(0, 1, 1);
};

// Starts and ends all particles below it together. They never start by themselves.
class Fx_ToggleEmit : public Component {
 public:
  void Play();
  void Stop();

  void OnCreate() override;

 private:
  std::vector<Ref<ParticleSystem>> _particles;
};

// What a character with a status effect looks like.
class Fx_Manager : public Component {
 public:
  void SetEffectActive(Effect_Type type, bool active);

  void Describe(Fields& fields) override;

 private:
  Ref<ParticleSystem> _fxBurning, _fxPoison;
};

// Binds particles to the surface of the model they belong to. For effect authors.
class Fx_Mesh : public Component {
 public:
  void Load();  // finds the particles below and the surfaces above
  void Bake();  // lets the particles start from the surface that is there

  void Describe(Fields& fields) override;
  void OnAuthored() override;

 private:
  std::vector<Ref<ParticleSystem>> _particles;
  std::vector<Ref<MeshRenderer>> _meshRenderers;
  std::vector<Ref<BodyRenderer>> _skinnedMeshRenderers;
  bool _includeInactive = true;
};

// Scrolls the texture on a surface.
class UVscroll : public Component {
 public:
  void Describe(Fields& fields) override;
  void OnStart() override { rend = Get<Renderer>(); }
  void OnUpdate() override;

 private:
  int materialId = 0;
  float scrollSpeedX = 0.5f, scrollSpeedY = 0.5f;  // texture lengths a second
  Ref<Renderer> rend;
};

}  // namespace Game
