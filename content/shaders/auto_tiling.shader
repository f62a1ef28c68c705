{
  "name": "AutoTiling",
  "properties": {
    "_Color": "#FFFFFF", "_MainTex": "white", "_MainTex_Tiling": [1, 1, 0, 0],
    "_EmissionColor": "#000000", "_BumpScale": 1, "_TexelsPerUnit": 1, "_AutoTileScale": 1,
    "_EnableShadow": 1, "_EnableEmission": 0, "_Alpha": 1, "_Moves": 0,
    "_ZWrite": 1, "_SrcBlend": 1, "_DstBlend": 0
  },
  "perInstance": ["_Color", "_MainTex_Tiling", "_EmissionColor", "_BumpScale", "_TexelsPerUnit",
                  "_AutoTileScale", "_EnableShadow", "_EnableEmission", "_Alpha"],
  "keywords": ["_AUTOTILING_NO_BUMP"],
  "blend": "material",
  "solid": true
}
=== vertex
out vec3 v_World;
out vec3 v_Normal;
out vec3 v_Place;  // in metres of the pattern
out vec3 v_Side;
out vec4 v_Color;

void main() {
  v_World = WorldPosition();
  v_Normal = WorldNormal();
  v_Color = a_Color;
  // Scenery takes its pattern from the world, so that merged pieces match; what moves (_Moves 1)
  // carries the pattern along, as large as the object is.
  vec3 size = vec3(length(vec3(a_Row0.x, a_Row1.x, a_Row2.x)), length(vec3(a_Row0.y, a_Row1.y, a_Row2.y)),
                   length(vec3(a_Row0.z, a_Row1.z, a_Row2.z)));
  v_Place = _Moves > 0.5 ? a_Position * size : v_World;
  v_Side = _Moves > 0.5 ? a_Normal : v_Normal;
  FindSun(v_World, v_Normal);
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec3 v_Normal;
in vec3 v_Place;
in vec3 v_Side;
in vec4 v_Color;

void main() {
  vec3 side = abs(v_Side);
  vec2 uv = side.y > max(side.x, side.z) ? v_Place.xz : side.x > side.z ? v_Place.zy : v_Place.xy;
  uv = Place(Place(uv * _AutoTileScale * _TexelsPerUnit, _MainTex_Tiling), _MainTex_ST);
  vec4 color = _Color * v_Color * texture(_MainTex, uv);
  vec3 normal = normalize(v_Normal);
#ifndef _AUTOTILING_NO_BUMP
  // Brighter parts of the picture stand out a little.
  float bump = texture(_MainTex, uv + vec2(0.01, 0.015)).g - texture(_MainTex, uv).g;
  color.rgb *= 1.0 - clamp(bump * _BumpScale * 0.6, -0.25, 0.25);
#endif
  float sun = _EnableShadow > 0.5 ? SunReaching() : 1.0;
  vec3 light = Lit(color.rgb, normal, sun) + _EmissionColor.rgb * _EnableEmission;
  o_Color = vec4(Hazed(light, v_World), color.a * _Alpha);
}
