/*
 * Makes the builtin meshes from formulas and hands them out by name. The shape functions fill a
 * Builder with vertices and triangles, and Finish turns them into a mesh; sphere, capsule,
 * cylinder and cone go through Turn, which spins a profile around the y axis. The first call of
 * AllBuiltin makes the whole table and keeps it, and Builtin searches that list. Triangles run
 * clockwise as seen from outside, and new shapes have to keep to that.
 */
#include <algorithm>

#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/render/mesh.h"

namespace {

RunStatic<std::vector<Shared<Mesh>>> s_builtin;
RunStatic<Shared<Mesh>> s_meshStandIn;

// Gathers one mesh: Add returns the index that Triangle and Quad expect. Finish moves the lists
// out, so a builder is good for one mesh.
struct Builder {
  std::vector<Vec3> positions, normals;
  std::vector<Vec2> coordinates;
  std::vector<uint32_t> triangles;

  uint32_t Add(const Vec3& position, const Vec3& normal, const Vec2& uv) {
    positions.push_back(position);
    normals.push_back(Normalized(normal));
    coordinates.push_back(uv);
    return static_cast<uint32_t>(positions.size() - 1);
  }
  void Triangle(uint32_t a, uint32_t b, uint32_t c) {
    triangles.insert(triangles.end(), {a, b, c});
  }
  // Lower left, upper left, upper right, lower right as seen from outside.
  void Quad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
    Triangle(a, b, c);
    Triangle(a, c, d);
  }
  Shared<Mesh> Finish() {
    auto mesh = Shared<Mesh>::Make();
    mesh->SetPositions(std::move(positions));
    mesh->SetNormals(std::move(normals));
    mesh->SetCoordinates(0, std::move(coordinates));
    mesh->SetTriangles(std::move(triangles));
    mesh->RecalculateBounds();
    return mesh;
  }
};

struct Side {
  Vec3 normal, right, up;  // as seen from outside
};
// The order counts: MakeQuad takes entry 0, which faces -z, MakePlane takes entry 4, which faces
// up, and StandIn colours sides by their number.
const Side kSides[] = {{{0, 0, -1}, {1, 0, 0}, {0, 1, 0}}, {{0, 0, 1}, {-1, 0, 0}, {0, 1, 0}},
                       {{1, 0, 0}, {0, 0, 1}, {0, 1, 0}},  {{-1, 0, 0}, {0, 0, -1}, {0, 1, 0}},
                       {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},  {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}}};

Shared<Mesh> MakeBox() {
  Builder builder;
  // Sides share no corners, so that their normals stay apart and the edges look sharp. That gives
  // 6 x 4 = 24 vertices, the number StandIn needs for its colours.
  for (const Side& side : kSides) {
    uint32_t corners[4];
    const Vec2 places[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i)
      corners[i] = builder.Add(
          side.normal * 0.5f + side.right * (places[i].x - 0.5f) + side.up * (places[i].y - 0.5f),
          side.normal, places[i]);
    builder.Quad(corners[0], corners[1], corners[2], corners[3]);
  }
  return builder.Finish();
}

Shared<Mesh> MakeSheet(const Side& side) {
  Builder builder;
  uint32_t corners[4];
  const Vec2 places[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  for (int i = 0; i < 4; ++i)
    corners[i] = builder.Add(side.right * (places[i].x - 0.5f) + side.up * (places[i].y - 0.5f),
                             side.normal, places[i]);
  builder.Quad(corners[0], corners[1], corners[2], corners[3]);
  return builder.Finish();
}

// Turns a line around the y axis, from below to above.
struct ProfilePoint {
  float radius, height, normalOut, normalUp;
};
// Makes a ring of vertices for each profile point and joins neighbouring rings. A ring has steps +
// 1 vertices, because the first and the last share a place but need u 0 and u 1. The first and
// last heights must differ, or the division for v is by zero.
Shared<Mesh> Turn(const std::vector<ProfilePoint>& profile, int steps) {
  Builder builder;
  for (const ProfilePoint& point : profile)
    for (int i = 0; i <= steps; ++i) {
      float share = static_cast<float>(i) / static_cast<float>(steps);
      float angle = share * 2 * kPi;
      Vec3 out(std::sin(angle), 0, -std::cos(angle));  // goes right as seen from outside
      float up = (point.height - profile.front().height) /
                 (profile.back().height - profile.front().height);
      builder.Add(out * point.radius + kUp * point.height,
                  out * point.normalOut + kUp * point.normalUp, {share, up});
    }
  auto row = static_cast<uint32_t>(steps + 1);
  for (uint32_t ring = 0; ring + 1 < profile.size(); ++ring) {
    const ProfilePoint &low = profile[ring], &high = profile[ring + 1];
    // Two points in one place with different normals make a sharp edge, and a band between them
    // would have no area.
    if (low.radius == high.radius && low.height == high.height) continue;  // an edge
    for (uint32_t i = 0; i < row - 1; ++i) {
      uint32_t a = ring * row + i, b = a + row;
      // At a tip all vertices of a ring coincide, so one triangle of the pair would be empty and
      // is left out. With 24 steps, ring 1 and i 2 give a = 27 and b = 52.
      if (high.radius > 0) builder.Triangle(a, b, b + 1);
      if (low.radius > 0) builder.Triangle(a, b + 1, a + 1);
    }
  }
  return builder.Finish();
}

void AddArc(std::vector<ProfilePoint>& profile, float radius, float middle, float fromDegrees,
            float toDegrees, int steps) {
  for (int i = 0; i <= steps; ++i) {
    float angle = (fromDegrees +
                   (toDegrees - fromDegrees) * static_cast<float>(i) / static_cast<float>(steps)) *
                  kDegreesToRadians;
    // Rounding leaves the cosine of 90 degrees slightly off 0, but Turn tells a tip by its radius,
    // which has to be exactly 0 there.
    float out = std::abs(std::cos(angle)) < 1e-5f ? 0 : std::cos(angle);
    profile.push_back({out * radius, middle + std::sin(angle) * radius, out, std::sin(angle)});
  }
}

Shared<Mesh> MakeSphere() {
  std::vector<ProfilePoint> profile;
  AddArc(profile, 0.5f, 0, -90, 90, 14);
  return Turn(profile, 24);
}
Shared<Mesh> MakeCapsule() {
  std::vector<ProfilePoint> profile;
  // The half circles sit around -0.5 and 0.5, so the capsule is 2 high. Turn makes the straight
  // wall by joining the last point of the lower arc to the first of the upper one.
  AddArc(profile, 0.5f, -0.5f, -90, 0, 6);
  AddArc(profile, 0.5f, 0.5f, 0, 90, 6);
  return Turn(profile, 20);
}
Shared<Mesh> MakeCylinder() {
  return Turn({{0, -0.5f, 0, -1},
               {0.5f, -0.5f, 0, -1},
               {0.5f, -0.5f, 1, 0},
               {0.5f, 0.5f, 1, 0},
               {0.5f, 0.5f, 0, 1},
               {0, 0.5f, 0, 1}},
              24);
}
Shared<Mesh> MakeCone() {
  // The side runs 0.5 inwards over a height of 1, so its normal leans up half as much as it points
  // out: (1, 0.5) is square to (-0.5, 1).
  return Turn({{0, -0.5f, 0, -1}, {0.5f, -0.5f, 0, -1}, {0.5f, -0.5f, 1, 0.5f}, {0, 0.5f, 1, 0.5f}},
              24);
}
Shared<Mesh> MakeRing() {
  Builder builder;
  constexpr int kAround = 28, kThick = 10;
  for (int i = 0; i <= kAround; ++i)
    for (int k = 0; k <= kThick; ++k) {
      float around = static_cast<float>(i) / kAround, thick = static_cast<float>(k) / kThick;
      float angle = around * 2 * kPi, turn = thick * 2 * kPi;
      Vec3 out(std::sin(angle), 0, -std::cos(angle));
      Vec3 normal = out * std::cos(turn) + kUp * std::sin(turn);
      // The tube's middle lies 0.4 from the axis and its radius is 0.1, so the ring reaches from
      // 0.3 to 0.5.
      builder.Add(out * 0.4f + normal * 0.1f, normal, {around, thick});
    }
  for (uint32_t i = 0; i < kAround; ++i)
    for (uint32_t k = 0; k < kThick; ++k) {
      uint32_t a = i * (kThick + 1) + k;
      builder.Quad(a, a + 1, a + kThick + 2, a + kThick + 1);
    }
  return builder.Finish();
}

// The cap of a key: 1 x 1 at its foot, half as high, open below, its upper edges soft. It has
// few triangles, because fields show hundreds of them.
Shared<Mesh> MakeKeycap() {
  constexpr float kFoot = 0.5f, kShoulder = 0.44f, kTop = 0.36f, kHeight = 0.5f, kBevel = 0.07f;
  constexpr float kRound = 0.12f;
  Builder builder;
  // Each ring has eight corners, two at each edge, anticlockwise as seen from above.
  struct Ring {
    float half, round, height, normalUp;
  };
  const Ring rings[] = {{kFoot, kRound, 0, 0.1f},
                        {kShoulder, kRound, kHeight - kBevel, 0.25f},
                        {kTop, kRound, kHeight, 1}};
  for (const Ring& ring : rings)
    for (int i = 0; i < 8; ++i) {
      float inner = ring.half - ring.round;
      const Vec2 places[] = {{-inner, -ring.half}, {inner, -ring.half}, {ring.half, -inner},
                             {ring.half, inner},   {inner, ring.half},  {-inner, ring.half},
                             {-ring.half, inner},  {-ring.half, -inner}};
      const Vec2 outs[] = {{-0.25f, -1}, {0.25f, -1}, {1, -0.25f}, {1, 0.25f},
                           {0.25f, 1},   {-0.25f, 1}, {-1, 0.25f}, {-1, -0.25f}};
      Vec2 out = ring.normalUp == 1 ? Vec2(0, 0) : outs[i];
      builder.Add({places[i].x, ring.height, places[i].y}, {out.x, ring.normalUp, out.y},
                  places[i] + Vec2(0.5f, 0.5f));
    }
  for (uint32_t ring = 0; ring < 2; ++ring)
    for (uint32_t i = 0; i < 8; ++i) {
      uint32_t a = ring * 8 + i, b = ring * 8 + (i + 1) % 8;
      builder.Quad(a, a + 8, b + 8, b);
    }
  // A fan from vertex 16 closes the top with six triangles. The ring runs anticlockwise, so the
  // later vertex comes first to turn the triangle clockwise.
  for (uint32_t i = 1; i < 7; ++i) builder.Triangle(16, 16 + i + 1, 16 + i);
  return builder.Finish();
}

Shared<Mesh> MakeSoftBox() { return Mesh::MakeRoundedBox({1, 1, 1}, 0.08f, 2); }
Shared<Mesh> MakePlane() { return MakeSheet(kSides[4]); }
Shared<Mesh> MakeQuad() { return MakeSheet(kSides[0]); }

constexpr std::pair<const char*, Shared<Mesh> (*)()> kBuiltin[] = {
    {"rounded_box", &MakeSoftBox}, {"box", &MakeBox},           {"sphere", &MakeSphere},
    {"capsule", &MakeCapsule},     {"cylinder", &MakeCylinder}, {"cone", &MakeCone},
    {"ring", &MakeRing},           {"keycap", &MakeKeycap},     {"plane", &MakePlane},
    {"quad", &MakeQuad},
};

}  // namespace

Shared<Mesh> Mesh::MakeRoundedBox(const Vec3& size, float radius, int segments) {
  Vec3 half = glm::abs(size) * 0.5f;
  radius = std::clamp(radius, 0.0f, std::min({half.x, half.y, half.z}));
  // A radius of 0 gives a plain box with two grid lines each way.
  segments = radius > 0 ? std::clamp(segments, 1, 16) : 0;
  Vec3 inner = half - Vec3(radius);
  // Where the lines of a side's grid run: close together in the rounded edges.
  auto linesAlong = [&](float innerHalf) {
    std::vector<float> lines;
    for (int i = 0; i <= segments; ++i) {
      float share = segments ? 1 - static_cast<float>(i) / static_cast<float>(segments) : 0;
      // Steps by equal angles instead of equal distances: for a half size of 0.5, radius 0.08 and
      // 2 segments the lines are at -0.5, -0.453, -0.42 and their mirror images.
      lines.push_back(-innerHalf - radius * std::tan(share * kPi / 4));
    }
    for (size_t i = lines.size(); i-- > 0;) lines.push_back(-lines[i]);
    return lines;
  };
  Builder builder;
  for (const Side& side : kSides) {
    std::vector<float> across = linesAlong(glm::dot(inner, glm::abs(side.right)));
    std::vector<float> upward = linesAlong(glm::dot(inner, glm::abs(side.up)));
    auto begin = static_cast<uint32_t>(builder.positions.size());
    for (float y : upward)
      for (float x : across) {
        Vec3 place =
            side.normal * glm::dot(half, glm::abs(side.normal)) + side.right * x + side.up * y;
        Vec3 core = glm::clamp(place, -inner, inner);
        // The core is the nearest point of the inner box, and the surface lies radius away from
        // it. Without rounding, place and core are the same, which gives no direction, so the
        // side's normal is taken.
        Vec3 normal = segments ? Normalized(place - core) : side.normal;
        builder.Add(core + normal * radius, normal,
                    {x / (-across.front() * 2) + 0.5f, y / (-upward.front() * 2) + 0.5f});
      }
    auto row = static_cast<uint32_t>(across.size());
    for (uint32_t y = 0; y + 1 < upward.size(); ++y)
      for (uint32_t x = 0; x + 1 < row; ++x) {
        // When the radius takes up the whole half size, the two middle lines meet and quads
        // between them would be empty.
        if (across[x] == across[x + 1] || upward[y] == upward[y + 1]) continue;
        uint32_t a = begin + y * row + x;
        builder.Quad(a, a + row, a + row + 1, a + 1);
      }
  }
  return builder.Finish();
}

Shared<Mesh> Mesh::StandIn() {
  if (!*s_meshStandIn) {
    *s_meshStandIn = MakeBox();
    (*s_meshStandIn)->SetName("missing");
    std::vector<Color> colors;
    // Four corners in a row belong to one side: corner 5 is on side 1 and turns pink, corner 8 is
    // on side 2 and stays dark.
    for (int corner = 0; corner < 24; ++corner)
      colors.push_back(corner / 4 % 2 ? Color{1, 0.05f, 0.6f, 1} : Color{0.05f, 0.02f, 0.05f, 1});
    (*s_meshStandIn)->SetColors(std::move(colors));
  }
  return *s_meshStandIn;
}

const std::vector<Shared<Mesh>>& Mesh::AllBuiltin() {
  // Asking for one mesh makes all ten, once.
  if (s_builtin->empty())
    for (const auto& [name, make] : kBuiltin) {
      s_builtin->push_back(make());
      Resources::SetOrigin(*s_builtin->back(), std::string("builtin/") + name, name);
    }
  return *s_builtin;
}

Shared<Mesh> Mesh::Builtin(std::string_view name) {
  for (const Shared<Mesh>& mesh : AllBuiltin())
    if (mesh->Name() == name) return mesh;
  return nullptr;
}
