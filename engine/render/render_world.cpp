/*
 * Knows everything that can be drawn and decides what each view shows. Renderers are held as
 * entries in one dense list, and each renderer remembers its index there in _place. In a frame,
 * AdvanceEffects moves particles and trails, DrawFrame brings places up to date and has
 * ScenePicture draw, which asks Collect for the contents of a view, and ReportSeen then tells
 * renderers whether they came into sight or left it. Views and frames are numbered, and an entry
 * stores the number at which it was last hidden or shown, so no marks have to be cleared between
 * views.
 */
#include "engine/render/render_world.h"

#include <algorithm>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/render/culling_group.h"
#include "engine/render/detail_group.h"
#include "engine/render/highlight.h"
#include "engine/render/particle_system.h"
#include "engine/render/render_kinds.h"
#include "engine/render/scene_picture.h"
#include "engine/render/trail_renderer.h"
#include "engine/scene/frame_loop.h"

namespace {

// What culling reads for each renderer, close together.
struct Entry {
  Vec3 center, extents;
  Renderer* renderer;
  uint32_t hiddenIn = 0;   // the view whose detail groups leave it out
  uint32_t shownIn = 0;    // the last view that showed it
  // The Id of that camera, or 0 if all cameras may show it.
  uint32_t ownCamera = 0;  // the only one that shows it
  int64_t seenIn = -1;     // frame
  bool wasSeen = false;
};

struct Inhabitants {
  std::vector<Entry> entries;
  // Holds a renderer at most once, which the flag _moved ensures.
  std::vector<Renderer*> moved;
  RenderWorld::Members members;
  // References and not pointers, as a renderer may be destroyed before ReportSeen gets to it.
  std::vector<Ref<Renderer>> gone;  // were seen and are no longer here
  std::vector<Ref<Renderer>> changed;
  std::vector<CanvasPicture*> onScreen;
  std::vector<Ref<SceneObject>> ownObjects;
  uint32_t viewNumber = 0;
  uint32_t meshBounds = 0;  // the Mesh::BoundsVersion that all places are based on
  int64_t frame = 0;
};
RunStatic<Inhabitants> s_world;

// Passes every renderer of the object and of all its descendants to mark.
void MarkBelow(Transform& transform, uint32_t camera,
               const std::function<void(Renderer&, uint32_t)>& mark) {
  for (const auto& component : transform.Owner().Components())
    if (auto* renderer = dynamic_cast<Renderer*>(component.get())) mark(*renderer, camera);
  for (int i = 0; i < transform.ChildCount(); ++i) MarkBelow(transform.Child(i), camera, mark);
}

}  // namespace

RenderWorld::Members& RenderWorld::All() { return s_world->members; }

void RenderWorld::Start() {
  AddRenderKinds();
  FrameLoop::Add(FrameSlot::Effects, &AdvanceEffects);
  FrameLoop::Add(FrameSlot::Draw, &DrawFrame);
  FrameLoop::Add(FrameSlot::AfterDraw, &ReportSeen);
}

void RenderWorld::Add(Renderer& renderer) {
  Inhabitants& world = *s_world;
  renderer._place = static_cast<int>(world.entries.size());
  Entry entry{};
  entry.renderer = &renderer;
  // Frames count from 0, so -1 keeps a new entry from passing for seen.
  entry.seenIn = -1;
  // A renderer that is switched off and on within one frame keeps its state, and no change is
  // reported if it is still in sight.
  entry.wasSeen = renderer._isSeen;
  world.entries.push_back(entry);
  // MarkMoved skips renderers that have the flag set or no place, so both are settled before the
  // call that queues the first computation of the bounds.
  renderer._moved = false;
  MarkMoved(renderer);
}

void RenderWorld::Remove(Renderer& renderer) {
  Inhabitants& world = *s_world;
  if (renderer._place < 0) return;
  auto place = static_cast<size_t>(renderer._place);
  // UpdatePlaces uses _place as an index, so a renderer without one must not stay in this list.
  if (renderer._moved) std::erase(world.moved, &renderer);
  // The last entry fills the hole: of 5 entries, removing number 1 moves number 4 there. If the
  // renderer is itself the last, it gets its own place again for a moment, so its _place may only
  // become -1 afterwards.
  world.entries[place] = world.entries.back();
  world.entries[place].renderer->_place = static_cast<int>(place);
  world.entries.pop_back();
  renderer._place = -1;
  renderer._moved = false;
  if (renderer._isSeen) world.gone.emplace_back(&renderer);
}

void RenderWorld::MarkMoved(Renderer& renderer) {
  if (renderer._moved || renderer._place < 0) return;
  renderer._moved = true;
  s_world->moved.push_back(&renderer);
}

void RenderWorld::UpdatePlaces() {
  Inhabitants& world = *s_world;
  // The bounds of some mesh have changed. It is not known whose, so every place is computed again.
  if (world.meshBounds != Mesh::BoundsVersion())
    for (Entry& entry : world.entries) MarkMoved(*entry.renderer);
  for (Renderer* renderer : world.moved) {
    renderer->_moved = false;
    Entry& entry = world.entries[static_cast<size_t>(renderer->_place)];
    Bounds bounds = renderer->WorldBounds();
    entry.center = bounds.center;
    entry.extents = bounds.extents;
  }
  world.moved.clear();
  world.meshBounds = Mesh::BoundsVersion();  // those just asked for the first time included
}

void RenderWorld::AdvanceEffects() {
  float delta = Clock::Delta();
  // By index: effects may switch others on and off.
  auto& particles = s_world->members.particles;
  for (size_t i = 0; i < particles.size(); ++i)
    Guarded(particles[i], [&] { particles[i]->Advance(delta); });
  auto& trails = s_world->members.trails;
  for (size_t i = 0; i < trails.size(); ++i) trails[i]->Advance();
}

void RenderWorld::HideByDetail(const View& view) {
  Inhabitants& world = *s_world;
  // Makes all earlier hiddenIn and shownIn marks out of date at once.
  ++world.viewNumber;
  for (DetailGroup* group : world.members.detailGroups) {
    int shown = group->LevelFor(view.position, view.fieldOfView);
    const auto& levels = group->Levels();
    // First hides the levels that are not shown, then shows the one that is. A renderer in levels
    // 0 and 1 is hidden through level 0 but ends up visible when level 1 is shown; in the other
    // order it could vanish.
    for (bool show : {false, true})
      for (size_t i = 0; i < levels.size(); ++i) {
        if ((static_cast<int>(i) == shown) != show) continue;
        for (const Ref<Renderer>& renderer : levels[i].renderers)
          if (Renderer* one = renderer.Get(); one && one->_place >= 0)
            world.entries[static_cast<size_t>(one->_place)].hiddenIn = show ? 0 : world.viewNumber;
      }
  }
}

void RenderWorld::MarkOwnObjects() {
  Inhabitants& world = *s_world;
  // The second list matters when the last such camera has gone: its objects still carry the mark
  // and need one more pass.
  if (world.members.camerasWithOwnObjects.empty() && world.ownObjects.empty()) return;
  auto mark = [&](Renderer& renderer, uint32_t camera) {
    if (renderer._place >= 0)
      world.entries[static_cast<size_t>(renderer._place)].ownCamera = camera;
  };
  // Takes back the marks of the last frame before new ones are set, so objects that a camera has
  // given up are visible to all again.
  for (const Ref<SceneObject>& object : world.ownObjects)
    if (object) MarkBelow(object->GetTransform(), 0, mark);
  world.ownObjects.clear();
  for (Camera* camera : world.members.camerasWithOwnObjects)
    for (const Ref<SceneObject>& object : camera->OwnObjects()) {
      if (!object) continue;
      MarkBelow(object->GetTransform(), camera->Id(), mark);
      world.ownObjects.push_back(object);
    }
}

void RenderWorld::Collect(DrawList& list, const Camera& camera) {
  Inhabitants& world = *s_world;
  const View& view = list.GetView();
  const LayerMask layers = camera.Layers();
  bool shadows = list.IsForShadows();
  bool onlyOwn = !camera.OwnObjects().empty();
  bool hasDevice = Window::HasDevice();
  // Shadow lists do not choose levels again but keep the marks of the last view that did, so a
  // hidden level casts no shadow.
  if (!shadows) HideByDetail(view);
  for (size_t i = 0; i < world.entries.size(); ++i) {
    Entry& entry = world.entries[i];
    if (!view.Sees(entry.center, entry.extents) || entry.hiddenIn == world.viewNumber) continue;
    // A camera with own objects shows nothing else, and what belongs to one camera is left out of
    // all others.
    if (onlyOwn ? entry.ownCamera != camera.Id() : entry.ownCamera != 0) continue;
    Renderer& renderer = *entry.renderer;
    if (!layers.Has(renderer.Owner().Layer()) || renderer.IsHidden()) continue;
    // Casting a shadow into the picture does not count as being seen.
    if (shadows) {
      if (renderer.CastsShadow()) renderer.Collect(list);
      continue;
    }
    entry.seenIn = world.frame;
    entry.shownIn = world.viewNumber;
    // Only after the marks above, so that seenChanged also works when there is no device to draw
    // with.
    if (!hasDevice) continue;
    renderer.Collect(list);
    ++Gpu::Counting().visibleRenderers;
  }
  // Batches and canvas pictures belong to no object, so a camera with own objects leaves them out.
  if (!hasDevice || onlyOwn) return;
  for (const MeshBatch& batch : world.members.batches)
    if (layers.Has(batch.layer) && (!shadows || batch.castsShadow)) list.AddBatch(batch);
  if (shadows) return;
  for (CanvasPicture* picture : world.members.pictures) {
    if (picture->_place != CanvasPicture::Place::World || !picture->_shown ||
        !layers.Has(picture->_layer))
      continue;
    if (picture->_changed) picture->ArrayOnDevice();
    // Large enough for any rotation.
    float reach =
        glm::length(picture->_bounds.extents) *
        std::max({glm::length(Vec3(picture->_matrix[0])), glm::length(Vec3(picture->_matrix[1])),
                  glm::length(Vec3(picture->_matrix[2]))});
    // Extents of {3, 4, 0} have the length 5; if the longest axis of the matrix is 2, the picture
    // is tested as a cube reaching 10 to each side.
    Vec3 center(picture->_matrix * Vec4(picture->_bounds.center, 1));
    if (!view.Sees(center, Vec3(reach))) continue;
    list.AddPicture(*picture);
  }
}

// Speaks of the latest view collected that was not for shadows, so it has to be asked before the
// next one begins.
bool RenderWorld::IsInPicture(const Renderer& renderer) {
  const Inhabitants& world = *s_world;
  return renderer._place >= 0 &&
         world.entries[static_cast<size_t>(renderer._place)].shownIn == world.viewNumber;
}

void RenderWorld::DrawFrame() {
  Inhabitants& world = *s_world;
  // Before anything is collected, since ReportSeen compares the seenIn of the entries with this
  // number.
  ++world.frame;
  for (BodyRenderer* body : world.members.bodies) MarkMoved(*body);  // their parts swing
  UpdatePlaces();
  // Its handlers may switch on and off what this frame shows.
  for (size_t i = 0; i < world.members.cullingGroups.size(); ++i)
    Guarded(nullptr, [&] { world.members.cullingGroups[i]->Evaluate(); });
  // Handlers of the culling groups may have added or moved renderers, whose bounds would otherwise
  // be missing or old in this frame.
  UpdatePlaces();
  MarkOwnObjects();

  // Sorting may swap equal elements, so pictures of the same order are told apart by _made and do
  // not change places from frame to frame.
  std::ranges::sort(world.members.pictures, [](const CanvasPicture* a, const CanvasPicture* b) {
    return a->_order != b->_order ? a->_order < b->_order : a->_made < b->_made;
  });
  world.onScreen.clear();
  for (CanvasPicture* picture : world.members.pictures)
    if (picture->_place == CanvasPicture::Place::Screen && picture->_shown)
      world.onScreen.push_back(picture);
  ScenePicture::DrawFrame(world.onScreen);
  // Batches count for one frame and are empty again for the next calls of DrawMeshes.
  world.members.batches.clear();
  Gpu::EndFrameCount();
}

void RenderWorld::ReportSeen() {
  Inhabitants& world = *s_world;
  world.changed.clear();
  // A renderer that was added again has a place and is handled with the entries below. One that
  // was removed twice is listed twice, but its _isSeen is false the second time.
  for (const Ref<Renderer>& renderer : world.gone)
    if (renderer && renderer->_place < 0 && renderer->_isSeen) {
      renderer->_isSeen = false;
      world.changed.push_back(renderer);
    }
  world.gone.clear();
  for (Entry& entry : world.entries) {
    bool seen = entry.seenIn == world.frame;
    if (seen == entry.wasSeen) continue;
    entry.wasSeen = seen;
    entry.renderer->_isSeen = seen;
    world.changed.emplace_back(entry.renderer);
  }
  // Handlers run only now, when every flag is up to date and no loop over the entries is under
  // way, because they may add, remove or destroy renderers. A reference to one destroyed meanwhile
  // gives null and is skipped.
  for (size_t i = 0; i < world.changed.size(); ++i)
    if (Renderer* renderer = world.changed[i].Get())
      Guarded(renderer, [&] { renderer->seenChanged.Raise(renderer->_isSeen); });
}

// Shows the batch in the next picture only; lasting meshes need a call in every frame, made before
// DrawFrame.
void DrawMeshes(const MeshBatch& batch) { RenderWorld::All().batches.push_back(batch); }
