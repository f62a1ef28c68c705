#pragma once

#include <optional>
#include <span>

#include "engine/render/draw_calls.h"
#include "engine/render/mesh_device.h"
#include "engine/render/renderer.h"
#include "engine/render/view.h"

// Collects what one picture shows and puts it in order; the calls to the graphics device are those
// of DrawCalls. Lists are kept and filled again, so that a warm frame allocates nothing.
class DrawList {
 public:
  using Purpose = DrawPurpose;

  // How surfaces look that receive shadows: NoShadows, SoftShadows, or neither for hard ones.
  void Begin(const View& view, Purpose purpose, uint32_t shadowForm = 0);
  const View& GetView() const { return _view; }
  // Letters and pictures in the world have smooth edges already. They lower the target's alpha, so
  // that a later pass that smooths the picture leaves them alone.
  void MarkPictures() { _content.marksPictures = true; }
  bool IsForShadows() const { return _content.purpose == Purpose::Shadows; }

  // A mesh with one material for each sub-mesh. Its parts may have places of their own.
  void AddMesh(const Renderer& renderer, Mesh& mesh, const Mat4& matrix,
               std::span<const Mat4> parts = {});
  void AddBatch(const MeshBatch& batch);
  // The first sub-mesh once for each matrix, in view or not.
  void AddCopies(Mesh& mesh, std::span<const Mat4> matrices, const Material* material,
                 bool receivesShadow);
  void AddOutline(Mesh& mesh, const Mat4& matrix, std::span<const Mat4> parts,
                  const Material& material);

  // Triangles made for this picture alone, in world space. To be filled before anything else is
  // added; each index is counted from firstVertex on.
  struct Patch {
    std::span<CanvasVertex> vertices;
    std::span<uint32_t> indices;
    uint32_t firstVertex;
  };
  Patch AddPatch(const Renderer& renderer, const Shared<Material>& material, Texture* texture,
                 const Vec3& center, size_t vertexCount, size_t indexCount);
  // A patch of rectangles: returns the four corners of each, to be filled in turn around it.
  std::span<CanvasVertex> AddRectangles(const Renderer& renderer, const Shared<Material>& material,
                                        Texture* texture, const Vec3& center, size_t count);
  void AddPicture(CanvasPicture& picture);

  void SendToDevice();  // in order, for both of the following
  void DrawOpaque() { _calls.Draw(_content, _content.opaque); }
  void DrawTransparent() { _calls.Draw(_content, _content.transparent); }

 private:
  // How something looks that is added, and where it stands among the others.
  struct Look {
    const Material* material;
    const PropertyBlock* block;
    Vec3 center;
    int sortingOrder = 0;
    uint32_t form = 0;
    std::optional<int> queue = {};  // else the material's
  };
  // How a Look is drawn in this picture: in shadow maps, all with one material.
  struct Surface {
    const Material* material;
    const Material::Prepared* prepared;
    const PropertyBlock* block;
    uint32_t form;
    float opacity;
  };

  void Add(const DrawItem& item, const Look& look);
  std::optional<Surface> SurfaceOf(const Look& look) const;
  void AddPass(const DrawItem& item, const Surface& surface, size_t pass, const Look& look);
  void Order(const DrawItem& item, int queue, const Look& look);

  static DrawItem ItemOf(Mesh& mesh, const Mat4& matrix, bool isOutline = false);
  void AddSubMesh(DrawItem& item, const Mesh::Device::SubMesh& part, bool isSmall,
                  const Mat4& matrix, const Look& look);
  int AddBodyRows(std::span<const Mat4> parts);
  bool IsSmall(const Renderer& renderer) const;
  bool IsBehind(const Mesh& mesh, const Mat4& matrix) const;
  Mat4 FacingTheCamera(const Mat4& matrix, const Vec3& middle) const;
  void JoinPatches();

  View _view;
  uint32_t _shadowForm = 0;
  DrawContent _content;
  std::vector<uint32_t> _joinedIndices;
  std::vector<std::vector<Mat4>> _byForm;  // of the batch that is added
  DrawCalls _calls;
};
