/*
 * Holds small components that steer the trails, particles and surfaces of a model. They collect
 * the renderers or particle systems around them, or take the authored ones, and pass on their
 * settings when asked. The lists are gathered once and not kept up to date, so most loops skip
 * entries that have since gone. Only the texture scroller works on its own in each update.
 */
#include "game/presentation/fx/fx_particles.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/type_registry.h"

namespace Game {

REGISTER_TYPE(Fx_Trail, "Game.Fx_Trail", Component);
REGISTER_TYPE(Fx_ToggleEmit, "Game.Fx_ToggleEmit", Component);
REGISTER_TYPE(Fx_Manager, "Game.Fx_Manager", Component);
REGISTER_TYPE(Fx_Mesh, "Game.Fx_Mesh", Component);
REGISTER_TYPE(UVscroll, "Game.UVscroll", Component);

// ---- Trails

void Fx_Trail::Describe(Fields& fields) {
  fields("_trailRenderers", _trailRenderers);
  fields("_widthMultiplier", _widthMultiplier);
  fields("_widthCurve", _widthCurve);
}

void Fx_Trail::OnAuthored() {
  // An authored list wins; inactive trails are included in the search.
  if (_trailRenderers.empty()) _trailRenderers = Owner().GetAllInChildren<TrailRenderer>(true);
}

void Fx_Trail::SetTime(float seconds) {
  if (seconds <= 0) return;
  for (const Ref<TrailRenderer>& trail : _trailRenderers)
    if (trail) trail->SetLifetime(seconds);
}

void Fx_Trail::SetWidth(float widthMultiplier) {
  if (widthMultiplier <= 0) return;
  // Remembered as well as applied, so a call made before OnStart isn't undone when that applies
  // the width again.
  _widthMultiplier = widthMultiplier;
  Apply();
}

void Fx_Trail::Apply() {
  for (const Ref<TrailRenderer>& trail : _trailRenderers) {
    if (!trail) continue;
    trail->SetWidthMultiplier(_widthMultiplier);
    trail->SetWidthCurve(_widthCurve);
  }
}

// ---- Groups of particles

void Fx_ToggleEmit::OnCreate() {
  _particles = Owner().GetAllInChildren<ParticleSystem>(true);
  for (const Ref<ParticleSystem>& system : _particles) system->Change().playOnActivation = false;
}

void Fx_ToggleEmit::Play() {
  for (const Ref<ParticleSystem>& system : _particles) {
    if (!system) continue;
    // Clearing first makes a repeated Play start from an empty system instead of adding to the
    // particles still in flight.
    system->Stop(ParticleStop::Clear);
    system->Play();
  }
}

void Fx_ToggleEmit::Stop() {
  for (const Ref<ParticleSystem>& system : _particles)
    if (system) system->Stop(ParticleStop::Clear);
}

void Fx_Manager::Describe(Fields& fields) {
  fields("_fxBurning", _fxBurning);
  fields("_fxPoison", _fxPoison);
}

void Fx_Manager::SetEffectActive(Effect_Type type, bool active) {
  Ref<ParticleSystem> system;
  if (type == Effect_Type::Burning) system = _fxBurning;
  if (type == Effect_Type::Poison) system = _fxPoison;
  // Freeze and None have no particles here and end at this point, as does an effect that was not
  // authored.
  if (!system) return;
  if (active)
    system->Play();
  else
    system->Stop();
}

// ---- Surfaces

void Fx_Mesh::Describe(Fields& fields) {
  fields("_particles", _particles);
  fields("_meshRenderers", _meshRenderers);
  fields("_skinnedMeshRenderers", _skinnedMeshRenderers);
  fields("_includeInactive", _includeInactive);
}

void Fx_Mesh::OnAuthored() {
  // Authored particles also keep the authored surfaces, since Load replaces the three lists
  // together.
  if (_particles.empty()) Load();
}

void Fx_Mesh::Load() {
  _particles = Owner().GetAllInChildren<ParticleSystem>(_includeInactive);
  _meshRenderers = Owner().GetAllInParents<MeshRenderer>(_includeInactive);
  _skinnedMeshRenderers = Owner().GetAllInParents<BodyRenderer>(_includeInactive);
}

void Fx_Mesh::Bake() {
  Load();
  // Finds the first renderer that has no particle system on itself or above it, so that particles
  // don't start from the surface of another effect.
  auto first = [](const auto& renderers) {
    auto found = std::ranges::find_if(renderers, [](const auto& renderer) {
      return renderer && !renderer->template GetInParents<ParticleSystem>(true);
    });
    return found == renderers.end() ? Ref<Renderer>() : Ref<Renderer>(*found);
  };
  Ref<Renderer> plain = first(_meshRenderers), body = first(_skinnedMeshRenderers);
  // From here on at least one surface exists, which the choice in the loop relies on.
  if (!plain && !body) return;
  for (const Ref<ParticleSystem>& system : _particles) {
    // A reference into the system's settings, so assigning to it below changes the system itself.
    EmitterShape& shape = system->Change().shape;
    if (shape != EmitterShape::Mesh && shape != EmitterShape::Body) continue;
    if (shape == EmitterShape::Mesh ? !plain : !body)
      shape = plain ? EmitterShape::Mesh : EmitterShape::Body;
    // The shape now names a surface that exists. A system set to Body under a model with just a
    // plain mesh has been switched to Mesh.
    system->SetSurface(shape == EmitterShape::Mesh ? plain : body);
  }
}

void UVscroll::Describe(Fields& fields) {
  fields("materialId", materialId);
  fields("scrollSpeedX", scrollSpeedX);
  fields("scrollSpeedY", scrollSpeedY);
}

void UVscroll::OnUpdate() {
  static const int kPicture = ShaderProperty::Id("_MainTex");
  Shared<Material> material = rend ? rend->OwnMaterial(materialId) : nullptr;
  if (!material) return;
  // Whole lengths of the texture are left out, because large numbers would make the flow jerk.
  auto flown = [](float speed) {
    // Computed in double, as the time grows, and narrowed only once the whole lengths are gone. At
    // 0.5 lengths a second, 3.5 seconds give 1.75 and so an offset of 0.75.
    return static_cast<float>(std::fmod(Clock::Time() * static_cast<double>(speed), 1.0));
  };
  material->SetTextureOffset(kPicture, {flown(scrollSpeedX), flown(scrollSpeedY)});
}

}  // namespace Game
