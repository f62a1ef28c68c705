/*
 * Simulates particles on the CPU and draws each one as a rectangle. Play and Stop mostly set
 * flags; Advance then does the work of a frame: it ages and moves the live particles, removes the
 * dead, emits new ones by rate and bursts, and last reports what was hit. Emission goes through
 * EmitAt, which takes a start from a surface or from a simple shape. Positions and velocities are
 * kept in the space that Space() describes, so code that needs world coordinates converts them
 * first. Collect writes the rectangles for the current view.
 */
#include "engine/render/particle_system.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/draw_list.h"
#include "engine/render/render_world.h"

REGISTER_TYPE(ParticleSystem, "ParticleSystem", Renderer);

namespace {

// Shared by all systems. Either function may be empty, so both are tested before they are called.
struct Physics {
  ParticleSystem::FindHit find;
  ParticleSystem::TellHit tell;
};
RunStatic<Physics> s_physics;
RunStatic<uint64_t> s_count;  // so that no two systems get the same random numbers

}  // namespace

ParticleSystem::ParticleSystem() : _random(++*s_count) {}

void ParticleSystem::SetPhysics(FindHit find, TellHit tell) {
  *s_physics = {std::move(find), std::move(tell)};
}

void ParticleSystem::Range::Describe(Fields& fields) {
  fields("min", min);
  fields("max", max);
}

void ParticleSystem::Burst::Describe(Fields& fields) {
  fields("time", time);
  fields("count", count);
}

void ParticleSystem::Settings::Describe(Fields& fields) {
  fields("duration", duration);
  fields("looping", looping);
  fields("playOnActivation", playOnActivation);
  fields("speed", speed);
  fields("maximumCount", maximumCount);
  fields("worldSpace", worldSpace);
  fields("rate", rate);
  fields("leastSpeed", leastSpeed);
  fields("bursts", bursts);
  fields("shape", shape);
  fields("shapeRadius", shapeRadius);
  fields("shapeAngle", shapeAngle);
  fields("shapeSize", shapeSize);
  fields("lifetime", lifetime);
  fields("startSpeed", startSpeed);
  fields("size", size);
  fields("rotation", rotation);
  fields("spin", spin);
  fields("startColor", startColor);
  fields("secondColor", secondColor);
  fields("endColor", endColor);
  fields("sizeOverLife", sizeOverLife);
  fields("gravity", gravity);
  fields("drag", drag);
  fields("stretch", stretch);
  fields("collides", collides);
  fields("collidesWith", collidesWith);
  fields("bounce", bounce);
  fields("diesOnHit", diesOnHit);
}

// Calls the settings' Describe directly, so that they become fields of the component itself and
// not of a nested object.
void ParticleSystem::Describe(Fields& fields) {
  Renderer::Describe(fields);
  _settings.Describe(fields);
  fields("surface", _surface);
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  RenderWorld::Join(RenderWorld::All().particles, this);
  // Without the children, since each system below decides by its own playOnActivation when it is
  // enabled.
  if (_settings.playOnActivation) Play(false);
}

void ParticleSystem::OnDisable() {
  Renderer::OnDisable();
  RenderWorld::Leave(RenderWorld::All().particles, this);
  Stop(ParticleStop::Clear, false);
}

// The list covers the systems below and this one too, which is skipped. The callers pass false on,
// or systems further down would be reached several times.
void ParticleSystem::ForChildren(const std::function<void(ParticleSystem&)>& call) {
  for (const Ref<ParticleSystem>& system : Owner().GetAllInChildren<ParticleSystem>(true))
    if (system && system.Get() != this) call(*system);
}

void ParticleSystem::Play(bool withChildren) {
  // A system that is already emitting goes on undisturbed. One that is idle or finishing starts
  // its clock again, and its live particles stay.
  if (!_playing || _stopping) _time = _due = 0;
  _playing = true;
  _stopping = false;
  if (withChildren) ForChildren([](ParticleSystem& system) { system.Play(false); });
}

void ParticleSystem::Stop(ParticleStop how, bool withChildren) {
  // Advance clears both flags once the last particle is gone. A system that isn't playing gets no
  // mark, so particles from a direct Emit simply live out their time.
  if (_playing) _stopping = true;
  if (how == ParticleStop::Clear) {
    _particles.clear();
    _playing = _stopping = false;
  }
  if (withChildren) ForChildren([how](ParticleSystem& system) { system.Stop(how, false); });
}

// Leaves the flags and the clock alone, so a playing system goes on emitting.
void ParticleSystem::Clear(bool withChildren) {
  _particles.clear();
  if (withChildren) ForChildren([](ParticleSystem& system) { system.Clear(false); });
}

// Draws a random number, not a picture.
float ParticleSystem::Draw(const Range& range) { return _random.Range(range.min, range.max); }

Mat4 ParticleSystem::Space() const {
  return _settings.worldSpace ? Mat4(1.0f) : GetTransform().WorldMatrix();
}

// A particle has one size, so the three scales are averaged: 1, 2 and 3 give 2.
void ParticleSystem::Emit(int count) {
  const Transform& transform = GetTransform();
  Vec3 scale = transform.WorldScale();
  EmitAt(count, transform.Position(), transform.Rotation(), (scale.x + scale.y + scale.z) / 3);
}

void ParticleSystem::Emit(int count, const Vec3& position, const Quat& rotation) {
  Vec3 scale = GetTransform().WorldScale();
  EmitAt(count, position, rotation, (scale.x + scale.y + scale.z) / 3);
}

// Gives a world position and direction, or returns false when the shape needs no surface or the
// surface has no usable mesh. EmitAt then turns to FindShapePoint.
bool ParticleSystem::FindSurfacePoint(Vec3& position, Vec3& direction) {
  if (_settings.shape != EmitterShape::Mesh && _settings.shape != EmitterShape::Body) return false;
  Renderer* surface = _surface.Get();
  auto* plain = dynamic_cast<MeshRenderer*>(surface);
  auto* body = dynamic_cast<BodyRenderer*>(surface);
  Shared<Mesh> mesh = plain ? plain->GetMesh() : body ? body->GetMesh() : nullptr;
  if (!mesh || !mesh->IsReadable() || mesh->SubMeshCount() == 0) return false;
  // The sub-mesh is picked first and then a triangle in it, whatever their sizes, so finely
  // divided areas give off more particles.
  const auto& triangles = mesh->Triangles(_random.Range(0, mesh->SubMeshCount()));
  if (triangles.size() < 3) return false;
  auto first = static_cast<size_t>(_random.Range(0, static_cast<int>(triangles.size() / 3))) * 3;
  float a = _random.Value(), b = _random.Value();
  // Two random numbers cover a parallelogram. Points in its far half are folded back into the
  // triangle: 0.8 and 0.6 become 0.2 and 0.4.
  if (a + b > 1) a = 1 - a, b = 1 - b;
  const auto& points = mesh->Positions();
  Vec3 p0 = points[triangles[first]], p1 = points[triangles[first + 1]],
       p2 = points[triangles[first + 2]];
  Vec3 local = p0 + (p1 - p0) * a + (p2 - p0) * b, normal = glm::cross(p1 - p0, p2 - p0);
  Mat4 place = surface->GetTransform().WorldMatrix();
  // The surface of a body moves with its parts. The part of the triangle's first corner places the
  // whole point; if there is no such part, the renderer's own matrix stays.
  if (body && !mesh->PartOfVertex().empty()) {
    auto part = static_cast<size_t>(mesh->PartOfVertex()[triangles[first]]);
    if (part < body->Parts().size() && body->Parts()[part])
      place = body->Parts()[part]->WorldMatrix() * mesh->FromRest(static_cast<int>(part));
  }
  position = Vec3(place * Vec4(local, 1));
  // The 0 keeps the matrix from adding its translation to a direction.
  direction = Normalized(Vec3(place * Vec4(normal, 0)));
  return true;
}

// Around the emitter, before it is moved, turned and scaled.
void ParticleSystem::FindShapePoint(Vec3& position, Vec3& direction) {
  // These hold for shapes that don't set them: Box particles fly forward, and Mesh and Body
  // without a surface start at the centre.
  position = {0, 0, 0};
  direction = kForward;
  switch (_settings.shape) {
    case EmitterShape::Point: direction = _random.OnUnitSphere(); break;
    case EmitterShape::Sphere:
      direction = _random.OnUnitSphere();
      // The distance is random, not the volume, so particles are denser towards the middle.
      position = direction * _settings.shapeRadius * _random.Value();
      break;
    case EmitterShape::Cone: {
      Vec2 spot = _random.InsideUnitCircle();
      position = Vec3(spot * _settings.shapeRadius, 0);
      // The further from the middle, the more the direction leans outward: with a shapeAngle of
      // 25, a spot halfway out leans 12.5 degrees. The limit of 89 keeps the flight forward.
      float angle =
          glm::length(spot) * std::clamp(_settings.shapeAngle, 0.0f, 89.0f) * kDegreesToRadians;
      direction = Vec3(Normalized(spot) * std::sin(angle), std::cos(angle));
      break;
    }
    case EmitterShape::Box:
      position =
          Vec3(_random.Range(-0.5f, 0.5f), _random.Range(-0.5f, 0.5f), _random.Range(-0.5f, 0.5f)) *
          _settings.shapeSize;
      break;
    case EmitterShape::Circle: {
      float angle = _random.Range(0.0f, 2 * kPi);
      direction = {std::cos(angle), std::sin(angle), 0};
      // On the rim, flying straight away from the centre.
      position = direction * _settings.shapeRadius;
      break;
    }
    case EmitterShape::Mesh:
    case EmitterShape::Body: break;  // without a surface
  }
}

void ParticleSystem::EmitAt(int count, const Vec3& position, const Quat& rotation, float scale) {
  if (scale == 0) return;  // nothing of it could be seen
  Mat4 toSpace = glm::inverse(Space());
  // What exceeds maximumCount is dropped and not made up for later: with 990 of 1000 alive, a
  // count of 30 adds 10.
  for (int i = 0; i < count && Count() < _settings.maximumCount; ++i) {
    Vec3 place, direction;
    // A surface point is already in world space, so position, rotation and scale apply to the
    // simple shapes alone.
    if (!FindSurfacePoint(place, direction)) {
      FindShapePoint(place, direction);
      place = position + rotation * (place * scale);
      direction = rotation * direction;
    }
    Particle particle;
    particle.position = Vec3(toSpace * Vec4(place, 1));
    particle.velocity = Vec3(toSpace * Vec4(direction * Draw(_settings.startSpeed) * scale, 0));
    particle.age = 0;
    // Collect divides by the lifetime, so it must not be zero.
    particle.lifetime = std::max(0.001f, Draw(_settings.lifetime));
    // The scale is applied here because Collect converts the centre with Space() but not the size.
    particle.size = Draw(_settings.size) * scale;
    particle.rotation = Draw(_settings.rotation);
    particle.spin = Draw(_settings.spin);
    // One random number for the whole colour keeps it on the line between the two.
    particle.color = Lerp(_settings.startColor, _settings.secondColor, _random.Value());
    _particles.push_back(particle);
  }
  BoundsChanged();
}

void ParticleSystem::Move(Particle& particle, const Vec3& pull, float seconds) {
  particle.velocity += pull * seconds;
  // Held at zero so that a long step stops the particle instead of turning it back: with a drag of
  // 2, 0.1 seconds leave 0.8 of the speed and 0.6 seconds leave none.
  particle.velocity *= std::max(0.0f, 1 - _settings.drag * seconds);
  particle.rotation += particle.spin * seconds;
  Vec3 next = particle.position + particle.velocity * seconds;
  if (_settings.collides && s_physics->find) {
    Mat4 toWorld = Space();
    Hit hit;
    // Tests the whole way of this step in world space, so a fast particle doesn't skip over
    // something thin.
    if (s_physics->find(Vec3(toWorld * Vec4(particle.position, 1)), Vec3(toWorld * Vec4(next, 1)),
                        _settings.collidesWith, hit)) {
      Mat4 toSpace = glm::inverse(toWorld);
      // A little off the surface, so that the next step doesn't start on it.
      next = Vec3(toSpace * Vec4(hit.point + hit.normal * 0.01f, 1));
      Vec3 velocity(toWorld * Vec4(particle.velocity, 0));
      // Takes away the speed into the surface and gives back the bounce's share. With a bounce of
      // 0.3, 4 into the surface becomes 1.2 away from it; sideways speed stays.
      velocity -= hit.normal * glm::dot(velocity, hit.normal) * (1 + _settings.bounce);
      particle.velocity = Vec3(toSpace * Vec4(velocity, 0));
      // Advance removes it in the same frame, right after the moves.
      if (_settings.diesOnHit) particle.age = particle.lifetime;
      if (hit.object && std::ranges::find(_hitThisFrame, hit.object) == _hitThisFrame.end())
        _hitThisFrame.push_back(hit.object);
    }
  }
  particle.position = next;
}

void ParticleSystem::Advance(float seconds) {
  const Vec3 place = GetTransform().Position();
  // The place is stored before any return, so the way covers one call even while the effect's
  // speed is 0. It is compared using unscaled seconds: a leastSpeed of 2 needs 0.04 metres in 0.02
  // seconds.
  const float way = glm::distance(place, std::exchange(_lastPlace, place));
  const bool isFastEnough = way >= _settings.leastSpeed * seconds;
  seconds *= _settings.speed;
  if (seconds <= 0) return;
  Vec3 pull(0, -9.81f * _settings.gravity, 0);
  // Particles in the object's space need the pull in that space too, or gravity would tilt with
  // the object.
  if (!_settings.worldSpace) pull = GetTransform().DirectionToLocal(pull);
  for (Particle& particle : _particles) {
    particle.age += seconds;
    if (particle.age < particle.lifetime) Move(particle, pull, seconds);
  }
  // Before emission, so that the dead make room under maximumCount.
  std::erase_if(_particles,
                [](const Particle& particle) { return particle.age >= particle.lifetime; });

  if (IsEmitting()) {
    float before = _time;
    // The clock runs on while emission is off or the object too slow, so bursts that fall into
    // that time are skipped.
    _time += seconds;
    if (_emissionOn && isFastEnough) {
      // A single run emits only up to its end: at 4.95 of 5 seconds, a step of 0.1 counts as 0.05.
      float share = _settings.looping
                        ? seconds
                        : std::min(seconds, std::max(0.0f, _settings.duration - before));
      _due += _settings.rate * share;
      // The fraction waits for later frames. At 0.16 a frame, the seventh reaches 1.12: one
      // particle comes out and 0.12 remains.
      int count = static_cast<int>(_due);
      _due -= static_cast<float>(count);
      // The start counts and the end doesn't, so a burst at 0 comes with the first step, and one
      // on the border of two steps comes once.
      auto isDue = [&](float time) { return time >= before && time < _time; };
      for (const Burst& burst : _settings.bursts)
        if (isDue(burst.time) ||
            (_settings.looping && isDue(burst.time + _settings.duration)))  // the next round's
          count += burst.count;
      if (count > 0) Emit(count);
    }
    // A loop keeps what it ran over: 5.05 of 5 seconds goes on at 0.05. Bursts in that stretch
    // were already counted above as the next round's.
    if (_time >= _settings.duration) {
      if (_settings.looping)
        _time = std::fmod(_time, std::max(0.001f, _settings.duration));
      else
        _stopping = true;
    }
  }
  if (_stopping && _particles.empty()) _playing = _stopping = false;
  BoundsChanged();

  // Reported last, because handlers may do anything to this system.
  std::vector<Ref<SceneObject>> hits;
  // The swap empties the member for the next frame and leaves the loop a list that handlers can't
  // change.
  hits.swap(_hitThisFrame);
  Ref<SceneObject> own = &Owner();
  for (const Ref<SceneObject>& hit : hits)
    if (hit && s_physics->tell) s_physics->tell(hit, own);
}

Bounds ParticleSystem::LocalBounds() const {
  Bounds bounds = WorldBounds();
  bounds.center = GetTransform().PointToLocal(bounds.center);
  return bounds;
}

Bounds ParticleSystem::WorldBounds() const {
  if (_particles.empty()) return {GetTransform().Position(), {0, 0, 0}};
  Mat4 space = Space();
  float largest = 0;
  // Starts at the first particle, not at the origin, which would stretch the box for effects far
  // away.
  Bounds bounds{Vec3(space * Vec4(_particles[0].position, 1)), {0, 0, 0}};
  for (const Particle& particle : _particles) {
    bounds.Encapsulate(Vec3(space * Vec4(particle.position, 1)));
    largest = std::max(largest, particle.size + glm::length(particle.velocity) * _settings.stretch);
  }
  // The whole size is added, not half, because a turned square's corner lies about 0.71 of its
  // size from the centre.
  bounds.extents += Vec3(largest);
  return bounds;
}

void ParticleSystem::Collect(DrawList& list) {
  if (_particles.empty() || list.IsForShadows()) return;
  const View& view = list.GetView();
  Mat4 space = Space();
  Shared<Material> material = SharedMaterial();
  // Room is made for one rectangle per particle, so the loop must write four corners for each.
  auto corner = list.AddRectangles(*this, material, material ? nullptr : Texture::Dot().Get(),
                                   WorldBounds().center, _particles.size())
                    .begin();
  for (const Particle& particle : _particles) {
    float share = particle.age / particle.lifetime;
    float half = particle.size * 0.5f *
                 (_settings.sizeOverLife.keys.empty() ? 1 : _settings.sizeOverLife.Evaluate(share));
    Vec3 center(space * Vec4(particle.position, 1));
    float angle = particle.rotation * kDegreesToRadians;
    // Turns the view's own axes, so the picture faces the camera at any angle. At 90 degrees,
    // right becomes the view's up.
    Vec3 right = (view.right * std::cos(angle) + view.up * std::sin(angle)) * half;
    Vec3 up = (view.up * std::cos(angle) - view.right * std::sin(angle)) * half;
    // A stretched particle ignores its rotation and lies along its flight, its width across the
    // line of sight. At 10 metres a second, a stretch of 0.1 makes it 1 metre longer, half at each
    // end.
    if (_settings.stretch > 0) {
      Vec3 flight(space * Vec4(particle.velocity, 0));
      Vec3 side = Normalized(glm::cross(flight, view.position - center));
      right = side * half;
      up = Normalized(flight) * (half + glm::length(flight) * _settings.stretch * 0.5f);
    }
    // White until the end colour takes over, which mostly means fading out.
    uint32_t color = PackColor(particle.color * Lerp(Color::White, _settings.endColor, share));
    *corner++ = {center - right - up, {0, 0}, color};
    *corner++ = {center - right + up, {0, 1}, color};
    *corner++ = {center + right + up, {1, 1}, color};
    *corner++ = {center + right - up, {1, 0}, color};
  }
}
