#pragma once

#include <functional>

#include "engine/core/curve.h"
#include "engine/core/enum_names.h"
#include "engine/core/random.h"
#include "engine/render/renderer.h"
#include "engine/scene/layers.h"

enum class EmitterShape { Point, Sphere, Cone, Box, Circle, Mesh, Body };
ENUM_NAMES(EmitterShape, Point, Sphere, Cone, Box, Circle, Mesh, Body)

enum class ParticleStop { LetLiveOnesFinish, Clear };

// Many small pictures that fly, turn, grow and fade, in game time.
class ParticleSystem : public Renderer {
 public:
  // Each particle gets a random value between the two ends.
  struct Range {
    float min = 0, max = 0;
    void Describe(Fields& fields);
  };
  struct Burst {
    float time = 0;
    int count = 10;
    void Describe(Fields& fields);
  };
  struct Settings {
    float duration = 5;  // of one run; seconds of emission
    bool looping = true;
    bool playOnActivation = true;
    float speed = 1;  // of the whole effect's time
    int maximumCount = 1000;
    bool worldSpace = true;  // particles stay behind when the object moves

    float rate = 10;       // a second
    float leastSpeed = 0;  // of the object, in metres a second; nothing comes out of a slower one
    std::vector<Burst> bursts;
    EmitterShape shape = EmitterShape::Cone;
    float shapeRadius = 0.3f, shapeAngle = 25;
    Vec3 shapeSize{1, 1, 1};

    Range lifetime{1, 1}, startSpeed{3, 3}, size{0.2f, 0.2f};
    Range rotation{0, 0}, spin{0, 0};                             // degrees, degrees a second
    Color startColor = Color::White, secondColor = Color::White;  // drawn between the two
    Color endColor = Color::White.WithAlpha(0);                   // multiplied in over the life
    Curve sizeOverLife = Curve::Constant(0, 1, 1);
    float gravity = 0;  // times 9.81
    float drag = 0;     // share of the speed lost a second
    float stretch = 0;  // seconds of flight that a particle is drawn long

    bool collides = false;
    LayerMask collidesWith = LayerMask::Everything();
    float bounce = 0.3f;
    bool diesOnHit = false;

    void Describe(Fields& fields);
  };

  ParticleSystem();

  Settings& Change() { return _settings; }
  const Settings& GetSettings() const { return _settings; }

  // These include the systems below this one, unless withChildren is false.
  void Play(bool withChildren = true);
  void Stop(ParticleStop how = ParticleStop::LetLiveOnesFinish, bool withChildren = true);
  void Clear(bool withChildren = true);
  bool IsPlaying() const { return _playing; }  // until the last particle is gone
  bool IsEmitting() const { return _playing && !_stopping; }
  int Count() const { return static_cast<int>(_particles.size()); }

  // Switches off new particles and leaves everything else as it is.
  bool EmissionOn() const { return _emissionOn; }
  void SetEmissionOn(bool on) { _emissionOn = on; }

  // Emits now, playing or not. All other settings hold.
  void Emit(int count);
  void Emit(int count, const Vec3& position, const Quat& rotation);

  // For the shapes Mesh and Body: the renderer whose surface particles start from.
  void SetSurface(Ref<Renderer> surface) { _surface = std::move(surface); }

  // Supplied by engine/physics: the first function finds what a flight between two points hits, the
  // second reports the hit to that object, at most once a frame.
  struct Hit {
    Ref<SceneObject> object;
    Vec3 point{0, 0, 0}, normal{0, 1, 0};
  };
  using FindHit = std::function<bool(const Vec3& from, const Vec3& to, LayerMask layers, Hit& hit)>;
  using TellHit =
      std::function<void(const Ref<SceneObject>& hit, const Ref<SceneObject>& particles)>;
  static void SetPhysics(FindHit find, TellHit tell);

  Bounds LocalBounds() const override;
  Bounds WorldBounds() const override;
  void Describe(Fields& fields) override;
  void OnEnable() override;
  void OnDisable() override;
  void Collect(DrawList& list) override;

  void Advance(float seconds);  // the engine does it once a frame

 private:
  struct Particle {
    Vec3 position, velocity;
    float age, lifetime, size, rotation, spin;
    Color color;
  };
  void EmitAt(int count, const Vec3& position, const Quat& rotation, float scale);
  bool FindSurfacePoint(Vec3& position, Vec3& direction);
  void FindShapePoint(Vec3& position, Vec3& direction);
  void Move(Particle& particle, const Vec3& pull, float seconds);
  float Draw(const Range& range);
  Mat4 Space() const;  // of the particles' positions
  void ForChildren(const std::function<void(ParticleSystem&)>& call);

  Settings _settings;
  std::vector<Particle> _particles;
  Ref<Renderer> _surface;
  float _time = 0, _due = 0;
  Vec3 _lastPlace{0, 0, 0};
  bool _playing = false, _stopping = false, _emissionOn = true;
  std::vector<Ref<SceneObject>> _hitThisFrame;
  Random _random;  // its own, so that effects never change the game's random numbers
};
