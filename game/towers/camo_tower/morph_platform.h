#pragma once

#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "game/npc/morph_color.h"
#include "game/shell/loading/mesh_scene_combiner.h"
#include "game/towers/tower_events.h"

namespace Game {

// Carries characters of its own colour; all others fall through. To the player it looks solid or
// like a frame.
class MorphPlatform : public Tag_SkipMeshSceneCombiner {
 public:
  MorphColor Color() const { return _morphColor; }
  const Ref<::Collider>& Collider() const { return _collider; }

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void OnPlayersColor(const Event_Character_Morph_SwitchColor* event);
  void Show(bool isWalkable);

  Ref<::Collider> _collider;  // that of its object unless authored
  Ref<MeshRenderer> _walkablePlatformVisual, _wireFramePlatformVisual;
  MorphColor _morphColor = MorphColor::None;
};

// A wall of one colour: whoever morphs in front of it takes on that colour.
class MorphTriggerZone : public Component {
 public:
  MorphColor Color() const { return _morphColor; }
  ::Color MeshColor() const;

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  Ref<::Collider> _collider;
  Ref<MeshRenderer> _meshRenderer;
  MorphColor _morphColor = MorphColor::None;
};

// Marks a place where somebody morphs. Without effect.
class MorphWaypoint : public Component {};

}  // namespace Game
