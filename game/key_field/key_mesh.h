#pragma once

#include "engine/render/mesh_data.h"
#include "engine/render/renderer.h"
#include "game/key_field/zoomtile_key.h"

namespace Game {

// The body of the single key, read once from its template.
struct Keyboard_Key_Source {
  static constexpr float USUAL_TOP_HEIGHT = 0.1f;

  std::vector<Vec3> positions, normals;
  std::vector<Vec2> coordinates;
  std::vector<uint32_t> triangles;
  Mat4 baseLocalFromKey{1.0f};  // from the body mesh to the key
  Vec3 keyLocalScale{1, 1, 1};
  Shared<Material> material;
  float topHeight = USUAL_TOP_HEIGHT;  // of the key's top above its centre

  // None when the template has no body to read.
  static const Keyboard_Key_Source* Get(bool highQuality);
  // The body among the renderers of a key: not the letter.
  static Ref<MeshRenderer> TryGetBaseRenderer(ZTL_Key& key);

 private:
  static std::optional<Keyboard_Key_Source> TryBuild(bool highQuality);
  void MeasureHeight();
};

// The mesh of a whole field while it is put together. Each corner has, next to place and normal:
// channel 0 the body's own coordinates, 1 the letter in the atlas on top faces, 2 the key's place
// in the press texture, 3 where the key goes when pressed, 4 the place on its face.
struct Keyboard_Mesh_Buffers {
  Mesh::Data arrays;

  void Begin(size_t vertexCount);  // empty, with room for so many
  Shared<Mesh> MakeMesh();         // kept on the graphics device only
};

// Calculations on the faces of a key.
namespace Keyboard_Mesh_Math {

constexpr float TOP_FACE_NORMAL_THRESHOLD = 0.65f;

enum class Face { Top, Right, Forward, Other };
struct Axes {
  Vec3 up = kUp, right = kRight, forward = kForward;
};
Face Classify(const Vec3& p0, const Vec3& p1, const Vec3& p2, const Axes& axes);

// The extent of the faces of each kind.
struct FaceBounds {
  Vec2 min[3], max[3];
};
FaceBounds CalculateFaceBounds(const Keyboard_Key_Source& source, const Mat4& matrix,
                               const Axes& axes);

Vec2 CalculateTopLocalUvRaw(const Vec3& local, const Vec2& uvMin, const Vec2& uvMax,
                            const Vec3& uAxis, const Vec3& vAxis);
// Converts a place on a face into one in the letter's cell of the atlas, inside its margin.
Vec2 CalculateAtlasUv(int letter, const Vec2& rawUv);

std::vector<uint32_t> AllTriangles(const Mesh& mesh);

// A corner of a key, around the key's centre. The axes are those of the key.
struct GridKeyVertex {
  Vec3 position, normal;
  Vec2 uv0, rawUv;
  bool isTopFace;
};
std::vector<GridKeyVertex> BuildGridKeyTemplate(const Keyboard_Key_Source& source,
                                                const Mat4& matrix, const Axes& axes = {});

// The same key as a plain block without a rim, for where it covers only a few pixels.
std::vector<GridKeyVertex> BuildFarKeyTemplate(const std::vector<GridKeyVertex>& key);

struct KeyLook {
  int letter;
  Color color;    // as seen
  float keyNorm;  // place in the press texture, 0 to 1
  Vec3 pressDirection{0, -1, 0};
};
void AppendKeyFromTemplate(const std::vector<GridKeyVertex>& key, const Vec3& translation,
                           const KeyLook& look, Keyboard_Mesh_Buffers& buffers);

}  // namespace Keyboard_Mesh_Math

}  // namespace Game
