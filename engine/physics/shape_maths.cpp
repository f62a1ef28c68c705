/*
 * Finds nearest points, gaps and ray hits for segments with a radius, boxes and triangles, without
 * any shared state. The nearest-point functions feed the gap functions, whose normal points out of
 * the second shape and whose distance goes below 0 on overlap. The ray functions take the distance
 * as a limit and shorten it on a hit; a miss leaves distance and normal untouched. One distance
 * can therefore be passed through many shapes in turn, and the nearest hit remains.
 */
#include "engine/physics/shape_maths.h"

namespace {

// Signed distance outside the range from -half to half: with half 2, 3 gives 1, -5 gives -3 and 1
// gives 0.
float Excess(float value, float half) {
  return value > half ? value - half : value < -half ? value + half : 0.0f;
}

// Half the slope of the squared distance along the segment, and how fast it grows.
float Slope(const Vec3& a, const Vec3& way, const Vec3& half, float share, float& growth) {
  float slope = 0;
  growth = 0;
  for (int i = 0; i < 3; ++i) {
    float excess = Excess(a[i] + way[i] * share, half[i]);
    // An axis on which the point lies within the box adds nothing to the distance, so neither to
    // its slope nor to the growth.
    if (excess == 0) continue;
    slope += excess * way[i];
    growth += way[i] * way[i];
  }
  return slope;
}

}  // namespace

// The squared distance is convex along the segment and its slope is piecewise linear, so that
// Newton's steps inside a shrinking bracket end after a few rounds.
float NearestShareToBox(const Vec3& a, const Vec3& b, const Vec3& half) {
  Vec3 way = b - a;
  float growth;
  float slope = Slope(a, way, half, 0, growth);
  // On a convex curve that does not fall at the start, the start is nearest. A segment of no
  // length ends here too, with slope 0.
  if (slope >= 0) return 0;
  float endGrowth;
  // Still falling at the end means that the end is nearest. Past this line the minimum lies
  // strictly between.
  if (Slope(a, way, half, 1, endGrowth) <= 0) return 1;
  float low = 0, high = 1, share = 0;
  for (int round = 0; round < 12; ++round) {
    // From (-3, 0, 0) to (3, 0, 0) with half 1, slope -12 and growth 36 give the share 1/3, where
    // x is -1, on the box's face.
    float next = growth > 0 ? share - slope / growth : (low + high) / 2;
    // A step that leaves the bracket, or is NaN, is replaced by halving, so each round still
    // narrows it.
    if (!(next > low && next < high)) next = (low + high) / 2;
    if (std::abs(next - share) < 1e-6f) return next;
    share = next;
    slope = Slope(a, way, half, share, growth);
    if (std::abs(slope) < 1e-7f) return share;
    (slope < 0 ? low : high) = share;
  }
  return share;
}

Vec3 NearestOnSegment(const Vec3& point, const Vec3& a, const Vec3& b) {
  Vec3 way = b - a;
  float squared = glm::dot(way, way);
  // The clamp keeps the result between the ends; a segment of no length would divide by zero and
  // yields a.
  return squared > 0 ? a + way * Clamp01(glm::dot(point - a, way) / squared) : a;
}

// Finds the shares s and t along both segments. It solves for the endless lines first, then clamps
// t and works s out again. Segments of no length get their own branches, as their squared length
// is a divisor; if both are points, both shares stay 0.
void NearestOnSegments(const Vec3& a, const Vec3& b, const Vec3& c, const Vec3& d, Vec3& onFirst,
                       Vec3& onSecond) {
  Vec3 first = b - a, second = d - c, between = a - c;
  float aa = glm::dot(first, first), ee = glm::dot(second, second);
  float f = glm::dot(second, between);
  float s = 0, t = 0;
  if (aa <= 0 && ee > 0) {
    t = Clamp01(f / ee);
  } else if (aa > 0) {
    float g = glm::dot(first, between);
    if (ee <= 0) {
      s = Clamp01(-g / aa);
    } else {
      float mixed = glm::dot(first, second);
      float denominator = aa * ee - mixed * mixed;
      // Nearly parallel lines make the denominator vanish. Then s stays 0 and t is fitted to that
      // point.
      if (denominator > 1e-6f * aa * ee) s = Clamp01((mixed * f - g * ee) / denominator);
      t = (mixed * s + f) / ee;
      // Once t is held at an end, the old s no longer belongs to it, so s becomes the point
      // nearest to that end.
      if (t < 0) {
        t = 0;
        s = Clamp01(-g / aa);
      } else if (t > 1) {
        t = 1;
        s = Clamp01((mixed - g) / aa);
      }
    }
  }
  onFirst = a + first * s;
  onSecond = c + second * t;
}

Gap RoundToRound(const Vec3& a, const Vec3& b, float radius, const Vec3& otherA, const Vec3& otherB,
                 float otherRadius) {
  Vec3 own, other;
  NearestOnSegments(a, b, otherA, otherB, own, other);
  Vec3 way = own - other;
  float length = glm::length(way);
  Gap gap;
  if (length > kTouchingLines) {
    gap.normal = way / length;
  } else {
    // The middle lines cross: the way out is level, from one shape's middle to the other's.
    Vec3 side = (a + b) - (otherA + otherB);
    side.y = 0;
    // If the middles lie above each other as well, any level direction will do, so x is taken.
    gap.normal = SquaredLength(side) > 1e-8f ? Normalized(side) : Vec3(1, 0, 0);
  }
  gap.distance = length - radius - otherRadius;
  gap.point = other + gap.normal * otherRadius;
  gap.onFace = true;
  return gap;
}

// Tests the corners and edges in turn and returns from the first whose region holds the point;
// what remains lies over the face. For corners (0, 0, 0), (2, 0, 0), (0, 2, 0) and the point (1,
// -1, 3), d1 is 2, d3 is -2 and vc is -8, so edge ab answers with (1, 0, 0).
Vec3 NearestOnTriangle(const Vec3& point, const Triangle& triangle) {
  const auto& [a, b, c, normal] = triangle;
  Vec3 ab = b - a, ac = c - a, ap = point - a;
  float d1 = glm::dot(ab, ap), d2 = glm::dot(ac, ap);
  if (d1 <= 0 && d2 <= 0) return a;
  Vec3 bp = point - b;
  float d3 = glm::dot(ab, bp), d4 = glm::dot(ac, bp);
  if (d3 >= 0 && d4 <= d3) return b;
  float vc = d1 * d4 - d3 * d2;
  if (vc <= 0 && d1 >= 0 && d3 <= 0) return a + ab * (d1 / (d1 - d3));
  Vec3 cp = point - c;
  float d5 = glm::dot(ab, cp), d6 = glm::dot(ac, cp);
  if (d6 >= 0 && d5 <= d6) return c;
  float vb = d5 * d2 - d1 * d6;
  if (vb <= 0 && d2 >= 0 && d6 <= 0) return a + ac * (d2 / (d2 - d6));
  float va = d3 * d6 - d5 * d4;
  if (va <= 0 && d4 - d3 >= 0 && d5 - d6 >= 0)
    return b + (c - b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
  // The three values are the weights of the corners, which give the foot of the point on the face.
  float sum = va + vb + vc;
  return a + ab * (vb / sum) + ac * (vc / sum);
}

Gap RoundToTriangle(const Vec3& a, const Vec3& b, float radius, const Triangle& triangle) {
  Gap gap;
  float heightA = glm::dot(a - triangle.a, triangle.normal);
  float heightB = glm::dot(b - triangle.a, triangle.normal);
  float best = std::numeric_limits<float>::infinity();
  Vec3 own{0, 0, 0}, other{0, 0, 0};
  auto consider = [&](const Vec3& onSegment, const Vec3& onTriangle, bool isFace) {
    float squared = SquaredLength(onSegment - onTriangle);
    // A tie keeps the earlier candidate, and with it its onFace.
    if (squared >= best) return;
    best = squared;
    own = onSegment;
    other = onTriangle;
    gap.onFace = isFace;
  };
  // The ends lie on different sides of the plane, so the divisor below cannot be 0.
  if ((heightA < 0) != (heightB < 0)) {
    Vec3 crossing = a + (b - a) * (heightA / (heightA - heightB));
    if (SquaredLength(NearestOnTriangle(crossing, triangle) - crossing) < 1e-10f) {
      // The deeper end must come out along the normal. Heights 0.75 and -0.25 with radius 0.5 give
      // -0.75.
      gap.distance = std::min(heightA, heightB) - radius;
      gap.normal = triangle.normal;
      gap.point = crossing;
      gap.onFace = true;
      return gap;
    }
  }
  auto considerEnd = [&](const Vec3& end, float height) {
    Vec3 nearest = NearestOnTriangle(end, triangle);
    // The end is over the face if its foot on the plane is also its nearest point on the triangle.
    bool isFace = SquaredLength(end - triangle.normal * height - nearest) < 1e-8f;
    consider(end, nearest, isFace);
  };
  considerEnd(a, heightA);
  // For a sphere the one point has already been measured against the whole triangle, edges
  // included.
  if (a != b) {
    considerEnd(b, heightB);
    const Vec3 corners[4] = {triangle.a, triangle.b, triangle.c, triangle.a};
    for (int i = 0; i < 3; ++i) {
      Vec3 onSegment, onEdge;
      NearestOnSegments(a, b, corners[i], corners[i + 1], onSegment, onEdge);
      // An end above the face has been seen already; rounding must not make it an edge.
      if (SquaredLength(onSegment - onEdge) < best - 1e-7f) consider(onSegment, onEdge, false);
    }
  }
  Vec3 way = own - other;
  // Reached from behind, the triangle does not count: the default gap has infinite distance.
  if (glm::dot(way, triangle.normal) < 0) return Gap();
  float length = std::sqrt(best);
  // On an edge or corner the normal points from there to the middle line; on a face, or when
  // touching, it is the triangle's own.
  gap.normal = length > kTouchingLines && !gap.onFace ? way / length : triangle.normal;
  gap.distance = length - radius;
  gap.point = other;
  return gap;
}

// Cuts the ray with the three pairs of faces in the box's own axes. It is inside from the latest
// entry to the earliest exit. From x = -5 along +x with half 1, it enters at 4 and leaves at 6,
// with normal (-1, 0, 0).
bool RayToBox(const Vec3& origin, const Vec3& direction, const BoxCore& box, float& distance,
              Vec3& normal) {
  Vec3 from = box.ToLocal(origin);
  Vec3 way = box.isAligned
                 ? direction
                 : Vec3(glm::dot(box.axes[0], direction), glm::dot(box.axes[1], direction),
                        glm::dot(box.axes[2], direction));
  float enter = -std::numeric_limits<float>::infinity(), leave = -enter;
  int side = 0;
  for (int i = 0; i < 3; ++i) {
    // Parallel to this pair of faces the ray never crosses them, so it has to start between them.
    if (std::abs(way[i]) < 1e-12f) {
      if (std::abs(from[i]) > box.half[i]) return false;
      continue;
    }
    float near = (-box.half[i] - from[i]) / way[i], far = (box.half[i] - from[i]) / way[i];
    if (near > far) std::swap(near, far);
    if (near > enter) {
      enter = near;
      side = i;
    }
    leave = std::min(leave, far);
  }
  // Entry after exit is a miss; a negative entry means a start inside or a box behind.
  if (enter > leave || enter < 0 || enter > distance) return false;
  distance = enter;
  Vec3 local(0);
  local[side] = way[side] > 0 ? -1.0f : 1.0f;
  normal = box.DirectionToWorld(local);
  return true;
}

namespace {

bool RayToSphere(const Vec3& origin, const Vec3& direction, const Vec3& center, float radius,
                 float& distance, Vec3& normal) {
  Vec3 from = origin - center;
  float along = glm::dot(from, direction);
  float beside = SquaredLength(from - direction * along);
  // The ray must approach the centre, and its line must pass within the radius.
  if (along >= 0 || beside > radius * radius) return false;
  float hit = -along - std::sqrt(radius * radius - beside);
  if (hit < 0 || hit > distance) return false;
  distance = hit;
  normal = (from + direction * hit) / radius;
  return true;
}

}  // namespace

bool RayToRound(const Vec3& origin, const Vec3& direction, const Vec3& a, const Vec3& b,
                float radius, float& distance, Vec3& normal) {
  // A start inside counts as a miss for the whole shape; without this the ray could hit an end
  // sphere inside it.
  if (SquaredLength(origin - NearestOnSegment(origin, a, b)) < radius * radius) return false;
  bool found = RayToSphere(origin, direction, a, radius, distance, normal);
  if (a == b) return found;
  // The first hit has shortened the distance, so the second end replaces it just when it is no
  // further.
  found |= RayToSphere(origin, direction, b, radius, distance, normal);
  // The tube between the ends.
  float height = glm::length(b - a);
  Vec3 axis = (b - a) / height;
  Vec3 from = origin - a;
  // Without the part along the axis the tube becomes a circle, and the hit a quadratic equation.
  Vec3 flatFrom = from - axis * glm::dot(from, axis);
  Vec3 flatWay = direction - axis * glm::dot(direction, axis);
  float aa = SquaredLength(flatWay), half = glm::dot(flatFrom, flatWay);
  float cc = SquaredLength(flatFrom) - radius * radius;
  float root = half * half - aa * cc;
  // A ray along the axis, one that passes the tube, or one that starts within its endless
  // extension can meet no more than the ends.
  if (aa < 1e-12f || root < 0 || cc < 0) return found;
  float hit = (-half - std::sqrt(root)) / aa;
  if (hit < 0 || hit > distance) return found;
  float at = glm::dot(from + direction * hit, axis);
  // Beyond the ends the spheres have already answered.
  if (at < 0 || at > height) return found;
  distance = hit;
  normal = (flatFrom + flatWay * hit) / radius;
  return true;
}

bool RayToTriangle(const Vec3& origin, const Vec3& direction, const Triangle& triangle,
                   float& distance) {
  float toward = glm::dot(direction, triangle.normal);
  // Rays that run parallel to the face or come from behind pass through.
  if (toward >= -1e-9f) return false;
  float hit = glm::dot(triangle.a - origin, triangle.normal) / toward;
  if (hit < 0 || hit > distance) return false;
  Vec3 point = origin + direction * hit;
  auto isInside = [&](const Vec3& from, const Vec3& to) {
    // Needs corners that run anticlockwise seen from the front. The small tolerance lets a ray on
    // an edge shared by two triangles hit instead of slipping between them.
    return glm::dot(glm::cross(to - from, point - from), triangle.normal) >= -1e-7f;
  };
  if (!isInside(triangle.a, triangle.b) || !isInside(triangle.b, triangle.c) ||
      !isInside(triangle.c, triangle.a))
    return false;
  distance = hit;
  return true;
}
