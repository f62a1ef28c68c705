{
  "name": "Toon/Lit",
  "properties": {
    "_BaseColor": "#FFFFFF", "_BaseTex": "white", "_EmissionColor": "#000000", "_Alpha": 1,
    "_Tile": 0, "_Gloss": 0.25, "_Painted": 0,
    "_Outline": 0, "_OutlineWidth": 0.05, "_OutlineColor": "#000000", "_OutlineWidthIndependent": 0,
    "_Surface": 0, "_ZWrite": 1, "_AlphaClip": 0, "_SrcBlend": 1, "_DstBlend": 0
  },
  "perInstance": ["_BaseColor", "_EmissionColor", "_Alpha", "_Gloss", "_Tile", "_Painted"],
  "keywords": ["OUTLINE_WIDTH_INDEPENDENT"],
  "blend": "material",
  "solid": true,
  "passes": { "Always": { "cull": "front", "outline": true, "onlyWith": "_Outline", "blend": "off" } }
}
=== vertex
out vec3 v_World;
out vec3 v_Normal;
out vec2 v_Uv;
out vec4 v_Color;
out vec3 v_Halfway;  // between the sun and the viewer

void main() {
  v_World = WorldPosition();
  v_Normal = WorldNormal();
  v_Uv = Place(a_Uv0 + vec2(_Tile, 0.0), _BaseTex_ST);  // _Tile: which picture of a strip
  // Paint covers the model's own colours, but not eyes, which are nearly black.
  float isCovered = _Painted * step(0.2, a_Color.r + a_Color.g + a_Color.b);
  v_Color = vec4(mix(a_Color.rgb, vec3(1.0), isCovered), a_Color.a);
  v_Halfway = normalize(f_SunDirection.xyz + normalize(f_Camera.xyz - v_World));
  FindSun(v_World, v_Normal);
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec3 v_Normal;
in vec2 v_Uv;
in vec4 v_Color;
in vec3 v_Halfway;

void main() {
  vec4 color = _BaseColor * v_Color * texture(_BaseTex, v_Uv);
  vec3 normal = normalize(v_Normal);
  float sun = SunReaching();
  vec3 light = Lit(color.rgb, normal, sun);
  float shine = clamp(dot(normal, v_Halfway), 0.0, 1.0);
  shine *= shine, shine *= shine, shine *= shine, shine *= shine, shine *= shine;
  light += f_SunColor.rgb * (shine * _Gloss * sun) + _EmissionColor.rgb;
  o_Color = vec4(Hazed(light, v_World), color.a * _Alpha);
}
=== vertex Always
out vec3 v_World;

void main() {
  float width = _OutlineWidth;
#ifdef OUTLINE_WIDTH_INDEPENDENT
  width *= distance(WorldPosition(), f_Camera.xyz) * 0.1;  // always as wide as ten metres away
#endif
  v_World = OutlinePosition(width);
  gl_Position = ToClip(v_World);
}
=== fragment Always
in vec3 v_World;

void main() { o_Color = vec4(Hazed(_OutlineColor.rgb, v_World), 1.0); }
