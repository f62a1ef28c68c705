#pragma once

#include "base/core/components/config_asset.h"
#include "engine/navigation/navigation_link.h"
#include "engine/scene/layers.h"
#include "engine/scene/scene_object.h"

namespace Game {

// Templates of links, for building levels.
class Factory_Navigation : public Parlex::ConfigAssetSingleton<Factory_Navigation> {
 public:
  static const Ref<SceneObject>& AstarLinkNode() { return Loaded()._astarLinkNode; }
  static const Ref<SceneObject>& NavTraversalLink() { return Loaded()._navTraversalLink; }

  void Describe(Fields& fields) override;

 private:
  friend class Parlex::ConfigAssetSingleton<Factory_Navigation>;
  Ref<SceneObject> _astarLinkNode, _navTraversalLink;
};

// Puts both ends of a link where somebody can stand. Whoever builds a level calls it.
class Nav_LinkEnds : public Component {
 public:
  LayerMask GroundLayer() const { return _groundLayer; }
  float MaxSnapDistance() const { return _maxSnapDistance; }
  virtual void SnapBothToGround() = 0;
  void ContextMenuSnap() { SnapBothToGround(); }

  void Describe(Fields& fields) override;

 protected:
  static void SnapToGround(const Ref<Transform>& end, LayerMask mask, float maxDistance);

 private:
  LayerMask _groundLayer{1u << 0 | 1u << 9 | 1u << 10 | 1u << 28 | 1u << 29};
  float _maxSnapDistance = 100;
};

// Onto the navigation mesh where there is one, else onto the ground below.
class Nav_AstarPath_Link : public Nav_LinkEnds {
 public:
  Ref<NavigationLink> GetNodeLink() const;
  const Ref<Transform>& GetEnd() const { return _end; }
  void SnapBothToGround() override { SnapBothToGround(GroundLayer(), MaxSnapDistance()); }
  void SnapBothToGround(LayerMask mask, float maxDistance);
  void SnapTransformToGraphOrGround(const Ref<Transform>& end, LayerMask mask, float maxDistance);

  void Describe(Fields& fields) override;

 private:
  Ref<NavigationLink> _nodeLink;  // else that of its own object
  Ref<Transform> _end;
};

// Onto the ground below. Its ends are the children "Start" and "End" unless others are authored.
class Nav_TraversalLink : public Nav_LinkEnds {
 public:
  Ref<NavigationLink> GetNavMeshLink() const;
  Ref<Transform> GetStart() const { return _start ? _start : GetTransform().Find("Start"); }
  Ref<Transform> GetEnd() const { return _end ? _end : GetTransform().Find("End"); }
  void SnapBothToGround() override;

  void Describe(Fields& fields) override;

 private:
  Ref<NavigationLink> _navMeshLink;
  Ref<Transform> _start, _end;
};

}  // namespace Game
