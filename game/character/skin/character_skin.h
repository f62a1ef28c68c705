#pragma once

#include <functional>
#include <optional>

#include "base/core/components/mono_cached.h"
#include "engine/animation/animator.h"
#include "engine/physics/rigid_body.h"
#include "engine/render/renderer.h"
#include "engine/tween/tween_handle.h"
#include "game/presentation/fx/effect_type.h"

namespace Game {

class Character;
class Character_Ragdoll;
class Character_Skin_Asset;
class Character_VisibleDetector;
class Fx_Manager;
class Item_Activator;
class Item_Info;
class OutlineController;
class Wing_Asset;

// On the root of every figure. Knows its parts, and shows ice, a colour, a tint or invisibility
// over its looks. The figure's own materials are never changed.
class Character_Skin : public MonoCached {
 public:
  const Shared<Character_Skin_Asset>& SkinAsset() const { return _config; }
  void SetSkinAsset(const Shared<Character_Skin_Asset>& config) { _config = config; }
  const Ref<Game::Character>& Character() const { return _character; }
  void SetCharacter(const Ref<Game::Character>& character) { _character = character; }

  // Its model's parts become objects, so that they can be moved and can hold things. By itself a
  // hidden figure does so only when it is first seen.
  void MakeParts();

  // ---- Its parts; any of them may be missing
  Ref<::Animator> Animator();
  Ref<BodyRenderer> Renderer();  // the main one
  Ref<Character_Ragdoll> Ragdoll();
  Ref<Game::Item_Activator> ItemActivator();
  Ref<Character_VisibleDetector> VisibleDetector();
  Ref<RigidBody> MainBody();  // the limb that a camera follows
  Transform& RagdollCameraFollower();
  const Ref<SceneObject>& GoJetpack() const { return _goJetpack; }
  const Ref<Transform>& LuckyBoxHolder() const { return _luckyBoxHolder; }

  // ---- What it carries
  bool IsSkinAllowEquipItem() const;
  void DoEquipItem(const Shared<Item_Info>& info);
  void SpawnWing(const Shared<Wing_Asset>& wing);
  void ReleaseWing();
  void SetJetpackActive(bool on);
  Event<> OnLockMove, OnUnlockMove;  // raised when a strike begins and ends

  // ---- Falling
  bool IsRagdollActive() const { return _isRagdollActive; }
  void ActiveRagdoll(bool active, float duration = 0);
  void ActiveRagdollWithForce(const Vec3& force, const Vec3& position);

  // ---- Looks
  void SetEffectEnable(Effect_Type type, bool on);
  void SetFreezeEffect(bool on);
  void Stealth(bool show, float duration);
  void SetStealthAlphaImmediate(float alpha);
  float StealthAlpha() const { return _alpha; }
  bool IsStealthed() const { return _alpha < 0.01f; }
  float NearAlpha() const { return _nearAlpha; }  // below 1 while it stands in the camera's way
  void SetColorOverride(const Color& color);
  void ClearColorOverride();
  void SetTintOverlay(const Color& tint, std::optional<Color> emission = {});
  void ClearTintOverlay();
  void SetFocus(bool on);
  // Runs `change` while the original materials are on.
  void SuspendEffects(const std::function<void()>& change);
  void SetHighlightEffectActive(bool on);
  void SetHighlightWidth(float metres);

  void Describe(Fields& fields) override;
  void OnCreate() override { MakeParts(); }
  void OnLateUpdate() override;
  void OnDestroy() override { ReleaseWing(); }

 private:
  const std::vector<Ref<BodyRenderer>>& Bodies();
  Transform& Back();  // where wings and the jetpack hang
  void RefreshLook();
  void ThawMaterials();

  Shared<Character_Skin_Asset> _config;
  Ref<Game::Character> _character;
  Ref<::Animator> _animator;
  Ref<BodyRenderer> _renderer;
  Ref<Character_VisibleDetector> _visibleDetector;
  Ref<Transform> _ragdollCameraFollower;
  Ref<RigidBody> _mainBody;
  Ref<Character_Ragdoll> _ragdoll;
  Ref<Fx_Manager> _fxManager;
  Ref<SceneObject> _goJetpack;
  Ref<Game::Item_Activator> _itemActivator;
  Ref<Transform> _wingHolder, _luckyBoxHolder;
  Ref<OutlineController> _outlineController;

  std::vector<Ref<BodyRenderer>> _bodies;
  Ref<SceneObject> _wing;
  bool _isRagdollActive = false;

  float _alpha = 1, _nearAlpha = 1;
  TweenHandle _stealth;
  bool _isFrozen = false, _isFocused = false;
  std::vector<std::vector<Shared<Material>>> _thawed;  // its own materials while ice is shown
  std::optional<Color> _color, _tint, _emission;
};

}  // namespace Game
