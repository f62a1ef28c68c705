/*
 * Builds a jointed figure out of boxes. The constructor makes a root and adds limbs from the hips
 * outwards, because a limb names its parent by an index that Limb returned earlier. The figure
 * starts with its colliders off and its bodies kinematic, and Switch turns both over together.
 */
#pragma once

#include <vector>

#include "engine/physics/joint.h"
#include "engine/scene/scene_object.h"

// A figure of 12 limbs: a trunk of three, a head, and arms and legs of two each.
struct TestFigure {
  Ref<SceneObject> root;
  std::vector<Ref<RigidBody>> limbs;
  std::vector<Ref<Joint>> joints;

  // Below an object, or at the top of the scene.
  explicit TestFigure(const Vec3& position, Transform* parent = nullptr) {
    root = SceneObject::Create("Figure", parent);
    root->GetTransform().SetPosition(position);
    int hips = Limb(-1, {0, 1, 0}, {0.3f, 0.2f, 0.2f});
    int belly = Limb(hips, {0, 1.2f, 0}, {0.3f, 0.2f, 0.2f});
    int chest = Limb(belly, {0, 1.4f, 0}, {0.35f, 0.25f, 0.2f});
    Limb(chest, {0, 1.7f, 0}, {0.2f, 0.25f, 0.2f});
    for (float side : {-1.0f, 1.0f}) {
      int arm = Limb(chest, {side * 0.35f, 1.4f, 0}, {0.3f, 0.1f, 0.1f});
      Limb(arm, {side * 0.65f, 1.4f, 0}, {0.3f, 0.1f, 0.1f});
      int leg = Limb(hips, {side * 0.12f, 0.7f, 0}, {0.12f, 0.4f, 0.12f});
      Limb(leg, {side * 0.12f, 0.3f, 0}, {0.12f, 0.4f, 0.12f});
    }
  }

  int Limb(int parent, const Vec3& at, const Vec3& size) {
    Transform* above = parent < 0 ? &root->GetTransform() : &limbs[parent]->GetTransform();
    // Places are measured from the root and not from the parent limb: the head at {0, 1.7, 0}
    // stands 1.7 above the root, although its parent is the chest.
    Vec3 place = root->GetTransform().Position() + at;
    Ref<SceneObject> object = SceneObject::Create("Limb", above);
    object->GetTransform().SetPosition(place);
    object->Add<BoxCollider>([&](BoxCollider& box) { box.SetSize(size); });
    object->Get<BoxCollider>()->SetEnabled(false);
    limbs.push_back(object->Add<RigidBody>([](RigidBody& body) {
      body.SetMass(3);
      body.SetKinematic(true);
    }));
    // The hips have no limb above them, so 12 limbs give 11 joints.
    if (parent >= 0) joints.push_back(object->Add<Joint>());
    return static_cast<int>(limbs.size()) - 1;
  }

  void Switch(bool on) {
    for (auto& limb : limbs) {
      limb->Get<Collider>()->SetEnabled(on);
      limb->SetKinematic(!on);
    }
  }
};
