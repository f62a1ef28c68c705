/*
 * Breaks glass panes into triangular splinters and makes them whole again when the player revives.
 * A pane bakes its splinters from a jittered grid, hidden until a trigger or enough collision
 * impulse calls BreakWindow, which shows them and lets them fall. A tile decides whether its pane
 * may break, listens for the break to play a sound and replaces a broken pane with a clone. The
 * bridge listens for revivals and asks its tiles for whole panes.
 */
#include "game/obstacles/breakable_glass.h"

#include "base/ui/extensions/extensions_list.h"
#include "engine/core/random.h"
#include "engine/core/type_registry.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/mesh.h"
#include "game/character/character_extensions.h"

namespace Game {

REGISTER_TYPE(Platform_Breakable, "Game.Platform_Breakable", Component);
REGISTER_TYPE(Platform_Glass, "Game.Platform_Glass", Component);
REGISTER_TYPE(Platform_Glass_Bridge, "Game.Platform_Glass_Bridge", Component);

using Parlex::Audio::AudioManager;

// ---- The pane

void Platform_Breakable::Describe(Fields& fields) {
  fields("partsX", partsX);
  fields("partsY", partsY);
  fields("preCalculate", preCalculate);
  fields("addTorques", addTorques);
  fields("useCollision", useCollision);
  fields("health", health);
  fields("destroyPhysicsTime", destroyPhysicsTime);
  fields("destroySplintersTime", destroySplintersTime);
  fields("breakingSound", breakingSound);
}

void Platform_Breakable::OnStart() {
  // A pane broken before its start already has splinters from BreakWindow; baking again would add
  // a second set.
  if (preCalculate && !isBroken) BakeSplinters();
}

void Platform_Breakable::OnTriggerEnter(const Contact&) {
  if (_isBreakAllowed) BreakWindow();
}

void Platform_Breakable::OnCollisionEnter(const Contact& contact) {
  if (!useCollision || !_isBreakAllowed) return;
  // Impulses add up over several hits: with health 10, hits of 4 and 7 leave 6 and then 0, which
  // breaks the pane. At the default health of 0 the first allowed collision breaks it.
  health = std::max(0.0f, health - contact.impulse);
  if (health == 0) BreakWindow();
}

const std::vector<Ref<SceneObject>>& Platform_Breakable::BreakWindow() {
  AudioManager::Play(breakingSound, GetTransform().Position());
  // The flag is set before OnBreak is raised, so listeners already see a broken pane, and a nested
  // call returns here instead of breaking it twice.
  if (std::exchange(isBroken, true)) return splinters;
  OnBreak.Raise();
  // Baking copies the materials from the pane's own renderer, so it has to happen before that
  // renderer is destroyed below.
  if (!splinterParent) BakeSplinters();
  splinterParent->SetActive(true);
  for (const Ref<SceneObject>& splinter : splinters) Fall(splinter);
  // Only the collider and renderer go. The pane's object stays, since the splinters hang below it
  // and its tile still asks it whether it is broken.
  Destroy(Get<Collider>());
  Destroy(Get<MeshRenderer>());
  return splinters;
}

void Platform_Breakable::Fall(const Ref<SceneObject>& splinter) const {
  Ref<RigidBody> body = splinter->Add<RigidBody>();
  const std::vector<Vec3>& corners = splinter->Get<MeshRenderer>()->GetMesh()->Positions();
  // A splinter's origin is its first corner, so without this it would turn about that corner.
  // Corners (0, 0, 0), (0.3, 0, 0) and (0, 0.3, 0) give a centre of (0.1, 0.1, 0).
  const Vec3 middle = (corners[0] + corners[1] + corners[2]) / 3.0f;
  body->SetCenterOfMass(middle * splinter->GetTransform().WorldScale());
  Random& random = Random::Global();
  if (addTorques)
    body->AddTorque(
        {random.Range(-50.0f, 50.0f), random.Range(-50.0f, 50.0f), random.Range(-50.0f, 50.0f)});
  // Removing just the body leaves the splinter lying where it is; the next line removes the
  // splinter itself.
  if (destroyPhysicsTime > 0) Destroy(body, destroyPhysicsTime);
  if (destroySplintersTime > 0) Destroy(splinter, destroySplintersTime);
}

// A grid whose points are shifted at random, by up to a cell.
std::vector<Vec3> Platform_Breakable::BakeVertices() const {
  std::vector<Vec3> vertices;
  Vec2 cell(1.0f / static_cast<float>(partsX), 1.0f / static_cast<float>(partsY));
  for (int row = 0; row <= partsY; ++row)
    for (int column = 0; column <= partsX; ++column) {
      Vec2 jitter(Random::Global().Range(-1.0f, 1.0f), Random::Global().Range(-1.0f, 1.0f));
      // Subtracting 0.5 centres the unit pane on its origin. With 4 parts, column 2 and a jitter
      // of 0.4, x is 2.4 * 0.25 - 0.5 = 0.1.
      vertices.emplace_back((Vec2(column, row) + jitter) * cell - 0.5f, 0);
    }
  return vertices;
}

void Platform_Breakable::BakeSplinters() {
  splinterParent = SceneObject::Create("Splinters", &GetTransform());
  splinterParent->SetActive(false);
  // The pane is flat. Its scale would squeeze splinters that turn, so only their corners have it.
  const Vec3 scale = GetTransform().LocalScale();
  // Cancels the pane's scale for everything below, while at() puts it into the corners instead. At
  // an x scale of 2 the parent gets 0.5, and a corner at 0.25 moves to 0.5.
  splinterParent->GetTransform().SetLocalScale(1.0f / scale);
  std::vector<Vec3> vertices = BakeVertices();
  int width = partsX + 1;
  auto at = [&](int place) { return vertices[static_cast<size_t>(place)] * scale; };
  for (int row = 0; row < partsY; ++row)
    for (int column = 0; column < partsX; ++column) {
      // Points are stored row by row, partsX + 1 to a row. With 4 parts, row 1 and column 2 give
      // corner 7, and the cell's other points are 8, 12 and 13. Two triangles share the diagonal
      // from 8 to 12, so no gap opens inside the cell; 4 by 4 parts make 32 splinters.
      int corner = column + row * width;
      AddSplinter(at(corner), at(corner + 1), at(corner + width));
      AddSplinter(at(corner + width), at(corner + 1), at(corner + width + 1));
    }
}

void Platform_Breakable::AddSplinter(const Vec3& corner, const Vec3& second, const Vec3& third) {
  Shared<Mesh> mesh = Shared<Mesh>::Make();
  mesh->SetPositions({Vec3(0), second - corner, third - corner});
  mesh->SetNormals(std::vector<Vec3>(3, {0, 0, -1}));
  // The same triangle in both windings, so that it can be seen from either side.
  mesh->SetTriangles({0, 1, 2, 2, 1, 0});
  mesh->RecalculateBounds();
  Ref<SceneObject> splinter =
      SceneObject::Create("Glass Splinter", &splinterParent->GetTransform());
  splinter->GetTransform().SetLocalPosition(corner);
  Ref<MeshRenderer> look = splinter->Add<MeshRenderer>();
  look->SetMesh(mesh);
  look->SetSharedMaterials(Get<MeshRenderer>()->SharedMaterials());
  splinters.push_back(splinter);
}

// ---- The tile

void Platform_Glass::Describe(Fields& fields) {
  fields("_isBreakable", _isBreakable);
  fields("_breakablePrefab", _breakablePrefab);
  fields("_sfxBroken", _sfxBroken);
}

void Platform_Glass::OnStart() {
  Watch(GetInChildren<Platform_Breakable>());
  GenerateBreakable();
}

void Platform_Glass::Watch(const Ref<Platform_Breakable>& pane) {
  // A null pane is stored too, which lets GenerateBreakable see that it has to clone one.
  _currentBreakable = pane;
  if (!pane) return;
  pane->OnBreak.Add(this, &Platform_Glass::OnGlassBreak);
  pane->SetBreakAllowed(_isBreakable);
}

void Platform_Glass::GenerateBreakable() {
  if (!_isBreakable) return;
  if (_currentBreakable && _currentBreakable->IsBroken()) {
    Destroy(Ref<SceneObject>(&_currentBreakable->Owner()));
    // Clearing the reference makes the next step clone a new pane. An unbroken pane skips both
    // steps and is kept.
    _currentBreakable = nullptr;
  }
  if (!_currentBreakable) Watch(Clone(_breakablePrefab, {.parent = &GetTransform()}));
  // As a trigger the pane doesn't carry anyone, and entering it breaks it at once, whatever its
  // health.
  _currentBreakable->Get<Collider>()->SetTrigger(true);
}

void Platform_Glass::OnGlassBreak() {
  if (_sfxBroken.empty()) return;
  AudioManager::Play(ExtensionsList::GetRandom(_sfxBroken), GetTransform().Position());
}

// ---- The bridge

void Platform_Glass_Bridge::Describe(Fields& fields) { fields("_platforms", _platforms); }

void Platform_Glass_Bridge::OnCreate() {
  if (_platforms.empty()) _platforms = Owner().GetAllInChildren<Platform_Glass>();
  Parlex::StaticBus<Event_Character_Revive>::Subscribe(
      this, &Platform_Glass_Bridge::OnRevive<Event_Character_Revive>);
  Parlex::StaticBus<Event_Character_Revive_Checkpoint>::Subscribe(
      this, &Platform_Glass_Bridge::OnRevive<Event_Character_Revive_Checkpoint>);
}

// One body serves both revive events, as it needs nothing from them but their character. Revivals
// of other characters leave the glass as it is.
template <class Event>
void Platform_Glass_Bridge::OnRevive(const Event* event) {
  if (!Character_Extensions::IsPlayer(event->character)) return;
  for (const Ref<Platform_Glass>& platform : _platforms)
    if (platform) platform->GenerateBreakable();
}

}  // namespace Game
