#pragma once

#include <array>
#include <span>

#include "engine/render/canvas_drawing.h"
#include "engine/render/material_prepared.h"
#include "engine/render/mesh_device.h"
#include "engine/render/renderer.h"

// The box around a box that a matrix has moved.
Bounds Moved(const Bounds& bounds, const Mat4& matrix);

// From where a picture is taken.
struct View {
  Mat4 view{1.0f}, projection{1.0f}, viewProjection{1.0f};
  Vec3 position{0, 0, 0}, right = kRight, up = kUp, forward = kForward;
  float fieldOfView = 60;      // 0 when orthographic
  std::array<Vec4, 6> planes;  // a point is inside when all are above 0
  int planeCount = 6;
  const View* inner = nullptr;  // shows its part better: what lies wholly in it is left out here

  void Finish();  // the rest, from view and projection
  bool Sees(const Vec3& center, const Vec3& extents) const {
    for (int i = 0; i < planeCount; ++i) {
      const Vec4& plane = planes[static_cast<size_t>(i)];
      if (plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w +
              std::abs(plane.x) * extents.x + std::abs(plane.y) * extents.y +
              std::abs(plane.z) * extents.z <
          0)
        return false;
    }
    return !inner || !inner->Surrounds(center, extents);
  }
  bool Surrounds(const Vec3& center, const Vec3& extents) const;  // to the sides
};

// Collects what one picture shows, sorts it and sends it to the graphics device in as few calls
// as possible. Lists are kept and filled again, so that a warm frame allocates nothing.
class DrawList {
 public:
  enum class Purpose { Picture, Shadows, Screen };

  // How surfaces look that receive shadows: NoShadows, SoftShadows, or neither for hard ones.
  void Begin(const View& view, Purpose purpose, uint32_t shadowForm = 0);
  const View& GetView() const { return _view; }
  // Letters and pictures in the world are smooth as they are. Where they stand the target's alpha
  // drops, so that a pass over the finished picture can leave them alone.
  void MarkPictures() { _marksPictures = true; }
  bool IsForShadows() const { return _purpose == Purpose::Shadows; }

  // A mesh with one material for each sub-mesh. Its parts may have places of their own.
  void AddMesh(const Renderer& renderer, Mesh& mesh, const Mat4& matrix,
               std::span<const Mat4> parts = {});
  void AddBatch(const MeshBatch& batch);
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
  void AddPicture(CanvasPicture& picture);

  void Sort();
  void SendToDevice();  // instances, bodies and patches, for both of the following
  void DrawOpaque();
  void DrawTransparent();

 private:
  enum : uint8_t { kMirrored = 1, kPrepass = 2, kMergeable = 4 };
  struct Item {
    unsigned array = 0;
    const Mesh* mesh = nullptr;  // none: a patch or a picture
    int subMesh = 0;
    int firstIndex = 0, indexCount = 0;
    bool longIndices = true;
    const CanvasPicture::Batch* batch = nullptr;
    float canvasAlpha = 1;
    Texture* texture = nullptr;
    const Material* material = nullptr;
    uint64_t kin = 0;  // of the material
    Shader::Code::Pass* pass = nullptr;
    Shader::Code::Program* program = nullptr;
    const PropertyBlock* block = nullptr;
    std::array<Vec4, 3> rows;
    int body = -1;
    const Mat4* matrices = nullptr;  // of a MeshBatch
    int matrixCount = 0;
    uint8_t flags = 0;
    uint8_t sourceBlend = 1, targetBlend = 0;
    bool depthWrite = true;
    int firstInstance = 0;
  };
  struct Order {
    uint64_t key;
    uint32_t item;
  };

  struct Look {
    const Material* material;
    const PropertyBlock* block;
    Vec3 center;
    int sortingOrder;
    uint32_t form;
  };
  static Item ItemOf(Mesh& mesh, const Mat4& matrix, bool isOutline = false);
  void Add(const Item& item, const Look& look);
  void Queue(const Item& item, int queue, const Look& look);
  bool IsSmall(const Renderer& renderer) const;
  void AddSubMesh(Item& item, const Mesh::Device::SubMesh& part, bool isSmall, const Mat4& matrix,
                  const Look& look);
  bool IsBehind(const Mesh& mesh, const Mat4& matrix) const;
  int AddBodyRows(std::span<const Mat4> parts);
  static bool IsOnePatch(const Item& a, const Item& b);
  void JoinPatches();
  void AppendInstances(Item& item);
  int InstancesOf(const Item& item) const { return item.matrices ? item.matrixCount : 1; }
  size_t RunLength(const std::vector<Order>& orders, size_t from) const;
  static bool IsSameThing(const Item& a, const Item& b);  // two pieces of one blending mesh
  void Draw(const std::vector<Order>& orders);
  void Apply(const Item& item);
  void Send(const Item& item, int instances);
  void SetFaces(const Shader::Code::Pass& pass, int mirrored);
  void ReadInstancesFrom(int first, int valueSlots);
  void SetUniforms(const Item& item);
  void BindTextures(const Item& item);
  void SetBlend(int source, int target, bool isMarked = false);
  void SetDepth(bool test, bool write);

  View _view;
  Purpose _purpose = Purpose::Picture;
  uint32_t _shadowForm = 0;
  bool _marksPictures = false;
  std::vector<Item> _items;
  std::vector<Order> _opaque, _transparent;
  std::vector<Vec4> _instances;  // eight for each: three rows, five values
  std::vector<Vec4> _bodies;     // 192 for each
  std::vector<CanvasVertex> _patchVertices;
  std::vector<uint32_t> _patchIndices, _joinedIndices;
  int _verticesHeldBack = 0;  // since the device was last told to go on

  GpuObject _instanceBuffer, _bodyBuffer, _patchVertexBuffer, _patchIndexBuffer, _patchArray;

  // What the device was last told in this drawing.
  struct Told {
    unsigned program = 0, array = 0;
    uint32_t material = 0;
    int cull = -1, source = -1, target = -1, marked = -1, depthWrite = -1, depthTest = -1,
        body = -1, mirrored = -1;
    std::array<const Texture*, 16> textures{};
  } _told;
};

// A vertex array for CanvasVertex, reading from these buffers.
GpuObject MakeCanvasArray(const GpuObject& vertices, const GpuObject& indices);
