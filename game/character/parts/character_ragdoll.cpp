/*
 * Switches the limbs of a figure between following its animation and falling under physics. The
 * limbs are gathered once, on first use, and all later calls work on that list. Switching the
 * ragdoll on saves each limb's local pose, and switching it off leads the limbs back there, at
 * once or over a while. Exploding instead cuts the joints and frees the limbs, with no way back.
 */
#include "game/character/parts/character_ragdoll.h"

#include "engine/core/type_registry.h"
#include "engine/render/mesh.h"

namespace Game {

REGISTER_TYPE(Character_Ragdoll, "Game.Character_Ragdoll", Component);

constexpr float kLimbMass = 3, kLimbAngularDrag = 5;

void Character_Ragdoll::Describe(Fields& fields) {
  fields("_animator", _animator);
  fields("_explodeForce", _explodeForce);
  fields("_explodeRadius", _explodeRadius);
}

Ref<::Animator> Character_Ragdoll::Animator() {
  if (!_animator) _animator = GetInChildren<::Animator>(true);
  return _animator;
}

const std::vector<Character_Ragdoll::Part>& Character_Ragdoll::GetParts() {
  EnsureInitialized();
  return _parts;
}

void Character_Ragdoll::EnsureInitialized() {
  // The flag is set before the work, so limbs are looked for only once, and bodies added to the
  // figure later are not taken in.
  if (std::exchange(_isInitialized, true)) return;
  if (!GetInChildren<RigidBody>(true)) MakeLimbs();
  for (const Ref<RigidBody>& body : Owner().GetAllInChildren<RigidBody>(true)) {
    Ref<Collider> collider = body->Get<Collider>();
    if (collider) collider->SetEnabled(false);
    // Kinematic and without collisions, the limbs leave the motion to the animator until the
    // ragdoll starts.
    body->SetKinematic(true);
    _parts.push_back({&body->GetTransform(), body, collider});
  }
}

// Each part gets a box of its visible size and is tied to its parent part.
void Character_Ragdoll::MakeLimbs() {
  Ref<BodyRenderer> figure = GetInChildren<BodyRenderer>(true);
  if (!figure || !figure->GetMesh()) return;
  const Mesh& mesh = *figure->GetMesh();
  figure->MakeParts();
  const std::vector<Ref<Transform>> parts = figure->Parts();
  std::vector<std::optional<Bounds>> bounds(parts.size());
  for (size_t vertex = 0; vertex < mesh.PartOfVertex().size(); ++vertex) {
    size_t part = mesh.PartOfVertex()[vertex];
    // Brings the vertex into the space of its part, so the box lies right in whatever pose the
    // figure is at the moment.
    Vec3 place(mesh.FromRest(static_cast<int>(part)) * Vec4(mesh.Positions()[vertex], 1));
    // The first vertex starts the box, as one started at the origin would reach there needlessly.
    // Parts without vertices stay empty and get no limb.
    if (!bounds[part]) bounds[part] = Bounds{place};
    bounds[part]->Encapsulate(place);
  }
  for (size_t i = 0; i < parts.size(); ++i) {
    if (!parts[i] || !bounds[i]) continue;
    SceneObject& limb = parts[i]->Owner();
    limb.Add<BoxCollider>([&](BoxCollider& box) {
      box.SetCenter(bounds[i]->center);
      // A flat part still gets some thickness: 0.3 by 0 by 0.3 becomes 0.3 by 0.02 by 0.3.
      box.SetSize(glm::max(bounds[i]->Size(), Vec3(0.02f)));
    });
    // Asked from the parent upwards, and only finds bodies that exist by now, so parents have to
    // come before their children in the list.
    bool isTied = limb.GetTransform().Parent()->Owner().GetInParents<RigidBody>(true) != nullptr;
    limb.Add<RigidBody>([](RigidBody& body) {
      body.SetKinematic(true);
      body.SetInterpolated(true);
      body.SetMass(kLimbMass);
      body.SetAngularDrag(kLimbAngularDrag);
    });
    if (isTied) limb.Add<Joint>();
  }
}

// Switching off returns to the pose saved by the last switching on, so that has to come first.
void Character_Ragdoll::SetRagdoll(bool active, float duration, Ease ease) {
  EnsureInitialized();
  // A return still under way would go on pulling at limbs that now fall or begin a new return.
  _poseReturn.Kill();
  if (active)
    for (Part& part : _parts) {
      part.localPosition = part.transform->LocalPosition();
      part.localRotation = part.transform->LocalRotation();
    }
  for (Part& part : _parts) {
    if (part.collider) part.collider->SetEnabled(active);
    part.body->SetKinematic(!active);
    part.velocityBefore.reset();
  }
  if (!active && duration > 0) _poseReturn = Sequence::Make(this);
  for (const Part& part : _parts) {
    if (active) break;
    if (duration <= 0) {
      part.transform->SetLocalPosition(part.localPosition);
      part.transform->SetLocalRotation(part.localRotation);
      continue;
    }
    _poseReturn.Insert(
        0, Tween::LocalMove(part.transform, part.localPosition, duration).SetEase(ease));
    _poseReturn.Insert(
        0, Tween::LocalRotateTo(part.transform, part.localRotation, duration).SetEase(ease));
  }
  if (Animator()) _animator->SetEnabled(!active);
}

void Character_Ragdoll::AddForce(const Vec3& force, const Vec3& position, ForceMode mode) {
  for (const Part& part : GetParts()) part.body->AddForceAt(force, position, mode);
}

void Character_Ragdoll::SetHangs(bool on) {
  for (Part& part : _parts) {
    // A saved velocity marks a limb as hanging, so repeated calls change nothing. Limbs that are
    // kinematic for another reason are left out, or letting go would drop a figure at rest.
    if (on == part.velocityBefore.has_value() || (on && part.body->IsKinematic())) continue;
    if (on) part.velocityBefore = part.body->Velocity();
    part.body->SetKinematic(on);
    if (!on) part.body->SetVelocity(*std::exchange(part.velocityBefore, std::nullopt));
  }
}

void Character_Ragdoll::Explode() {
  EnsureInitialized();
  if (Animator()) _animator->SetEnabled(false);
  for (const Ref<Joint>& joint : Owner().GetAllInChildren<Joint>(true)) DestroyNow(joint);
  const Vec3 center = GetTransform().Position();
  for (const Part& part : _parts) {
    // Directly under the root, a limb no longer moves along with the one it hung on.
    part.transform->SetParent(&GetTransform());
    if (part.collider) part.collider->SetEnabled(true);
    part.body->SetKinematic(false);
    part.body->AddExplosionForce(_explodeForce, center, _explodeRadius);
  }
}

}  // namespace Game
