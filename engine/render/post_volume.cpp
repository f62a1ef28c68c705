/*
 * Describes the post-processing profiles for loading and saving and keeps track of the volumes
 * that are switched on. OnEnable and OnDisable enter a volume in a list of RenderWorld and take it
 * out again, and Current picks from that list.
 */
#include "engine/render/post_volume.h"

#include "engine/core/type_registry.h"
#include "engine/render/render_world.h"

REGISTER_TYPE(PostProfile, "PostProfile", Asset);
REGISTER_TYPE(PostVolume, "PostVolume", Component);

void Bloom::Describe(Fields& fields) {
  fields("active", active);
  fields("threshold", threshold);
  fields("intensity", intensity);
  fields("radius", radius);
}

void DepthOfField::Describe(Fields& fields) {
  fields("active", active);
  fields("mode", mode);
  fields("focusDistance", focusDistance);
  fields("strength", strength);
}

void PostProfile::Describe(Fields& fields) {
  fields("bloom", bloom);
  fields("depthOfField", depthOfField);
}

Ref<PostVolume> PostVolume::Current() {
  const auto& volumes = RenderWorld::All().postVolumes;
  // The last in the list wins. When it is switched off, the one before it takes over again.
  return volumes.empty() ? nullptr : volumes.back();
}

void PostVolume::Describe(Fields& fields) {
  fields("ownProfile", _ownProfile);
  fields("sharedProfile", _sharedProfile);
}
void PostVolume::OnEnable() { RenderWorld::Join(RenderWorld::All().postVolumes, this); }
void PostVolume::OnDisable() { RenderWorld::Leave(RenderWorld::All().postVolumes, this); }
