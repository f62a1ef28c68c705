// Stands before the code of every shader. Space is x right, y up, z forward, in metres; colours
// are linear light unless said otherwise.
//
// The JSON at a shader's top can have:
//   "name"         how materials' code finds it
//   "properties"   name: default. A number is a float, "#RRGGBB" or "#RRGGBBAA" a colour, a list
//                  a vec4, "white", "black" or "checkered" a texture. Code uses them by name;
//                  a texture _X also gives _X_ST, its scale and offset: Place(uv, _X_ST)
//   "perInstance"  properties that renderers can override and still go out in one call
//                  (together at most five vec4)
//   "keywords"     names that materials switch on; code asks with #ifdef
//   "queue"        2000 opaque, from 2500 on sorted far to near
//   "cull"         "back" (default), "front", "off"
//   "blend"        "off", "alpha", "add", "premultiplied"; or "material": by _SrcBlend, _DstBlend
//   "depthWrite", "depthTest"  true or false
//   "solid"        true: when it blends, inner faces stay hidden; and alpha below 1 in _BaseColor,
//                  _Color or _Alpha makes it blend by itself
//   "outline"      true: a_Normal is the way in which an outline is pushed outward
//   "onlyWith"     a property; the pass is only drawn where it is above 0
//   "passes"       further passes by name, with "cull", "blend", ... of their own. Their code is
//                  the same unless there is "=== vertex NAME"; #ifdef PASS_NAME tells them apart

layout(std140) uniform Frame {
  mat4 f_ViewProjection;
  mat4 f_ToShadow;      // the near part of the shadow map: its left half
  mat4 f_ToFarShadow;
  mat4 f_FromClip;
  vec4 f_Camera;        // position
  vec4 f_SunDirection;  // towards the sun
  vec4 f_SunColor;
  vec4 f_SkyTop;        // what lights from above, from the side, from below
  vec4 f_SkySide;
  vec4 f_SkyBelow;
  vec4 f_Haze;          // colour; w: 1 when on
  vec4 f_HazeRange;     // start, 1 / (end - start)
  vec4 f_Shadow;        // how dark, a near and a far texel in metres, one over the map's height
  vec4 f_Time;          // seconds of game time, unscaled seconds; z: how bright shining things are
};

vec2 Place(vec2 uv, vec4 scaleAndOffset) { return uv * scaleAndOffset.xy + scaleAndOffset.zw; }

// Close to the real curve and much cheaper.
vec3 ToLinear(vec3 seen) { return seen * (seen * (seen * 0.305306011 + 0.682171111) + 0.012522878); }
vec3 ToSeen(vec3 light) {
  vec3 low = light * 12.92;
  vec3 high = 1.055 * pow(max(light, vec3(0.0)), vec3(1.0 / 2.4)) - 0.055;
  return mix(high, low, vec3(lessThan(light, vec3(0.0031308))));
}

#ifdef VERTEX

layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec3 a_Normal;  // in outline passes: outward, as long as corners need it
layout(location = 2) in vec2 a_Uv0;
layout(location = 3) in vec2 a_Uv1;     // "extra" of canvas vertices
layout(location = 4) in vec2 a_Uv2;
layout(location = 5) in vec3 a_Uv3;
layout(location = 7) in vec4 a_Color;   // as the mesh has it; canvas vertices: as seen
layout(location = 8) in vec4 a_Row0;
layout(location = 9) in vec4 a_Row1;
layout(location = 10) in vec4 a_Row2;

#ifdef BODY
layout(location = 6) in float a_Part;
layout(std140) uniform Parts { vec4 p_Rows[192]; };
vec4 ObjectRow(int row) { return p_Rows[int(a_Part + 0.5) * 3 + row]; }
#else
layout(location = 6) in vec2 a_Uv4;
vec4 ObjectRow(int row) { return row == 0 ? a_Row0 : row == 1 ? a_Row1 : a_Row2; }
#endif

out vec2 v_CanvasPlace;

vec3 ToWorld(vec3 local) {
  vec4 point = vec4(local, 1.0);
  return vec3(dot(ObjectRow(0), point), dot(ObjectRow(1), point), dot(ObjectRow(2), point));
}
vec3 DirectionToWorld(vec3 local) {
  return vec3(dot(ObjectRow(0).xyz, local), dot(ObjectRow(1).xyz, local),
              dot(ObjectRow(2).xyz, local));
}
// Correct under uneven scale and in mirrors, too.
vec3 NormalToWorld(vec3 local) {
  vec3 r0 = ObjectRow(0).xyz, r1 = ObjectRow(1).xyz, r2 = ObjectRow(2).xyz;
  vec3 side = cross(r1, r2);
  vec3 normal = vec3(dot(side, local), dot(cross(r2, r0), local), dot(cross(r0, r1), local));
  return normalize(normal) * sign(dot(r0, side));
}
vec3 WorldPosition() { return ToWorld(a_Position); }
vec3 WorldNormal() { return NormalToWorld(a_Normal); }
vec4 ToClip(vec3 world) { return f_ViewProjection * vec4(world, 1.0); }

// Pictures of canvases. On the screen colours stay as seen, in the world they become light.
#ifdef ON_SCREEN
vec4 CanvasColor(vec4 seen) { return seen; }
#else
vec4 CanvasColor(vec4 seen) { return vec4(ToLinear(seen.rgb), seen.a); }
#endif
vec4 CanvasPosition() {
  v_CanvasPlace = a_Position.xy;
  return ToClip(WorldPosition());
}

// For surfaces that the sun lights: allows the fragment shader to call SunReaching().
#ifdef NO_SHADOWS
#define FindSun(world, normal)
#else
out vec3 v_NearShadow;
out vec3 v_FarShadow;
void FindSun(vec3 world, vec3 normal) {
  v_NearShadow = (f_ToShadow * vec4(world + normal * f_Shadow.y * 1.5, 1.0)).xyz;
  v_FarShadow = (f_ToFarShadow * vec4(world + normal * f_Shadow.z * 1.5, 1.0)).xyz;
}
#endif

// Pushes a surface outward by so many metres; for outline passes.
vec3 OutlinePosition(float width) {
  float reach = length(a_Normal);
  vec3 world = WorldPosition();
  return reach > 0.0 ? world + NormalToWorld(a_Normal / reach) * reach * width : world;
}

#else

layout(location = 0) out vec4 o_Color;
uniform mediump sampler2DShadow u_ShadowMap;

// How much of a canvas picture is visible here; the clip rectangle holds its lowest and highest
// coordinates.
uniform vec4 u_Clip;
in vec2 v_CanvasPlace;
vec4 Clipped(vec4 color) {
  if (any(lessThan(v_CanvasPlace, u_Clip.xy)) || any(greaterThan(v_CanvasPlace, u_Clip.zw))) discard;
  return color;
}
// Reads the picture that a canvas or sprite shows.
vec4 ReadPicture(sampler2D picture, vec2 uv) {
  vec4 color = texture(picture, uv);
#ifdef FROM_TARGET
  color.rgb /= max(color.a, 0.001);  // cameras leave colours that carry their alpha
#endif
#if defined(ON_SCREEN) && (defined(FROM_TARGET) || !defined(RAW_COLOR_READS))
  color.rgb = ToSeen(color.rgb);
#endif
  return color;
}

// 1 in the sun, less in its shadow.
#ifdef NO_SHADOWS
float SunReaching() { return 1.0; }
#else
in vec3 v_NearShadow;
in vec3 v_FarShadow;
float SunReaching() {
  vec2 edge = abs(v_NearShadow.xy - 0.5);
  bool near = max(edge.x, edge.y) < 0.49;
  vec3 place = near ? v_NearShadow : v_FarShadow + vec3(1.0, 0.0, 0.0);
  edge = abs(v_FarShadow.xy - 0.5);
  float fade = near ? 1.0 : clamp((0.5 - max(edge.x, edge.y)) * 20.0, 0.0, 1.0);
  place.x *= 0.5;
  place.z = min(place.z, 1.0);
#ifdef SOFT_SHADOWS
  vec2 texel = vec2(0.5, 1.0) * f_Shadow.w;
  float lit = 0.25 * (texture(u_ShadowMap, vec3(place.xy + vec2(-0.6, -0.6) * texel, place.z)) +
                      texture(u_ShadowMap, vec3(place.xy + vec2(0.6, -0.6) * texel, place.z)) +
                      texture(u_ShadowMap, vec3(place.xy + vec2(0.6, 0.6) * texel, place.z)) +
                      texture(u_ShadowMap, vec3(place.xy + vec2(-0.6, 0.6) * texel, place.z)));
#else
  float lit = texture(u_ShadowMap, place);
#endif
  return 1.0 - (1.0 - lit) * fade * f_Shadow.x;
}
#endif

// The soft toy light of the whole game: sun with a rounded edge, sky from all sides.
vec3 Lit(vec3 color, vec3 normal, float sun) {
  float facing = dot(normal, f_SunDirection.xyz);
  float direct = clamp(facing * 0.8 + 0.2, 0.0, 1.0) * sun;
  vec3 around = mix(f_SkySide.rgb, normal.y > 0.0 ? f_SkyTop.rgb : f_SkyBelow.rgb, abs(normal.y));
  return color * (f_SunColor.rgb * direct + around);
}

vec3 Hazed(vec3 color, vec3 world) {
  if (f_Haze.w <= 0.0) return color;
  float far = clamp((distance(world, f_Camera.xyz) - f_HazeRange.x) * f_HazeRange.y, 0.0, 1.0);
  return mix(color, f_Haze.rgb, far * far * (3.0 - 2.0 * far));
}

#endif
