/*
 * Registers the templates and helpers for navigation links and moves the ends of a link to places
 * where a character can stand. Both kinds of link share SnapToGround, a ray cast downwards.
 * Nav_AstarPath_Link tries the current navigation mesh first and uses the ray only if that gives
 * no point. An end for which nothing is found stays where it is.
 */
#include "game/npc/factory_navigation.h"

#include "engine/core/type_registry.h"
#include "engine/navigation/navigation_mesh.h"
#include "engine/physics/physics.h"

namespace Game {

REGISTER_TYPE(Factory_Navigation, "Game.Factory_Navigation", Asset);
REGISTER_TYPE(Nav_AstarPath_Link, "Game.Nav_AstarPath_Link", Component)
    .Callable("Snap", &Nav_LinkEnds::ContextMenuSnap);
REGISTER_TYPE(Nav_TraversalLink, "Game.Nav_TraversalLink", Component)
    .Callable("Snap", &Nav_LinkEnds::ContextMenuSnap);

constexpr float kAbove = 2;  // the ground is looked for from so far above, in metres

void Factory_Navigation::Describe(Fields& fields) {
  fields("_astarLinkNode", _astarLinkNode);
  fields("_navTraversalLink", _navTraversalLink);
}

void Nav_LinkEnds::Describe(Fields& fields) {
  fields("_groundLayer", _groundLayer);
  fields("_maxSnapDistance", _maxSnapDistance);
}

void Nav_LinkEnds::SnapToGround(const Ref<Transform>& end, LayerMask mask, float maxDistance) {
  if (!end) return;
  // Starting above the end also finds ground that the end has sunk into by less than 2 m. The
  // distance counts from the raised start, so 100 reaches 98 m below the end.
  auto ground = Physics::Raycast(end->Position() + kAbove * kUp, -kUp, maxDistance, mask);
  if (ground) end->SetPosition(ground->point);
}

void Nav_AstarPath_Link::Describe(Fields& fields) {
  Nav_LinkEnds::Describe(fields);
  fields("_nodeLink", _nodeLink);
  fields("_end", _end);
}

Ref<NavigationLink> Nav_AstarPath_Link::GetNodeLink() const {
  return _nodeLink ? _nodeLink : Get<NavigationLink>();
}

void Nav_AstarPath_Link::SnapBothToGround(LayerMask mask, float maxDistance) {
  Ref<NavigationLink> link = GetNodeLink();
  // The near end is the object that carries the link, which may be another one than this; without
  // a link it is this object.
  SnapTransformToGraphOrGround(link ? &link->GetTransform() : &GetTransform(), mask, maxDistance);
  SnapTransformToGraphOrGround(_end, mask, maxDistance);
}

void Nav_AstarPath_Link::SnapTransformToGraphOrGround(const Ref<Transform>& end, LayerMask mask,
                                                      float maxDistance) {
  if (!end) return;
  Ref<NavigationMesh> mesh = NavigationMesh::Current();
  // A missing mesh and a mesh with no point within maxDistance are treated alike.
  if (auto nearest = mesh ? mesh->Nearest(end->Position(), maxDistance) : std::nullopt)
    end->SetPosition(*nearest);
  else
    SnapToGround(end, mask, maxDistance);
}

void Nav_TraversalLink::Describe(Fields& fields) {
  Nav_LinkEnds::Describe(fields);
  fields("_navMeshLink", _navMeshLink);
  fields("_start", _start);
  fields("_end", _end);
}

Ref<NavigationLink> Nav_TraversalLink::GetNavMeshLink() const {
  return _navMeshLink ? _navMeshLink : Get<NavigationLink>();
}

void Nav_TraversalLink::SnapBothToGround() {
  // An end that is neither authored nor found as a child is skipped by SnapToGround.
  SnapToGround(GetStart(), GroundLayer(), MaxSnapDistance());
  SnapToGround(GetEnd(), GroundLayer(), MaxSnapDistance());
}

}  // namespace Game
