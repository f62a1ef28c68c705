#pragma once

#include <vector>

#include "engine/render/camera.h"
#include "engine/render/draw_list.h"

class CullingGroup;
class DetailGroup;
class Highlight;
class ParticleSystem;
class PostVolume;
class TrailRenderer;

// Everything that can be drawn, and the order in which a frame is drawn.
class RenderWorld {
 public:
  static void Start();

  static void Add(Renderer& renderer);
  static void Remove(Renderer& renderer);
  static void MarkMoved(Renderer& renderer);
  // Whether the picture that was collected last shows this renderer.
  static bool IsInPicture(const Renderer& renderer);

  // Further members, by kind. Each joins once and leaves before it ends.
  struct Members {
    std::vector<Camera*> cameras;                // enabled
    std::vector<Camera*> camerasWithOwnObjects;  // enabled or not
    std::vector<Sun*> suns;                      // enabled, the last one shines
    std::vector<Sky*> skies;
    std::vector<PostVolume*> postVolumes;
    std::vector<BodyRenderer*> bodies;  // their bounds follow their pose
    std::vector<BodyRenderer*> hiding;  // what they carry; mostly none
    std::vector<DetailGroup*> detailGroups;
    std::vector<Highlight*> highlights;
    std::vector<CullingGroup*> cullingGroups;
    std::vector<CanvasPicture*> pictures;
    std::vector<ParticleSystem*> particles;
    std::vector<TrailRenderer*> trails;
    std::vector<MeshBatch> batches;  // of this frame
  };
  static Members& All();
  template <class T>
  static void Join(std::vector<T*>& list, T* member) {
    Leave(list, member);
    list.push_back(member);
  }
  template <class T>
  static void Leave(std::vector<T*>& list, T* member) {
    std::erase(list, member);
  }

  // Puts into the list what the camera shows and the list's view sees. A list for shadows takes
  // only what casts them; in any other, renderers also count as seen.
  static void Collect(DrawList& list, const Camera& camera);
  static void UpdatePlaces();  // of what has moved since

 private:
  static void AdvanceEffects();
  static void DrawFrame();
  static void ReportSeen();
  static void HideByDetail(const View& view);
  static void MarkOwnObjects();
};
