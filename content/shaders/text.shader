{
  "name": "UI/Text",
  "properties": {
    "_MainTex": "white", "_FaceColor": "#FFFFFF",
    "_OutlineColor": "#000000", "_OutlineWidth": 0, "_Softness": 0,
    "_ShadowColor": "#00000000", "_ShadowOffset": [0.03, -0.05, 0, 0], "_Billboard": 0
  },
  "queue": 3000,
  "cull": "off",
  "blend": "alpha",
  "depthWrite": false
}
=== vertex
out vec2 v_Uv;
out vec4 v_Color;
out float v_Bold;

// The texture holds distances to the letters' edges: 0.5 on the edge, more inside. The first
// extra number of a vertex moves the edge outward, for bold letters.
void main() {
  v_Uv = a_Uv0;
  v_Bold = a_Uv1.x;
  v_Color = CanvasColor(a_Color);
  gl_Position = CanvasPosition();
}
=== fragment
in vec2 v_Uv;
in vec4 v_Color;
in float v_Bold;

// A length of 1 is 0.29 of the font size, and the distance field reaches half as far to either side
// of an edge. The shadow's offset is a share of the font size and stays within that reach.
const float c_FontPixels = 56.0;

void main() {
  float inside = texture(_MainTex, v_Uv).r - 0.5 + v_Bold;
  float soft = max(fwidth(inside) * 0.7, 0.0001) + _Softness;
  float face = smoothstep(-soft, soft, inside);
  vec4 color = _FaceColor * v_Color;
  if (_OutlineWidth > 0.0) {
    float whole = smoothstep(-soft, soft, inside + _OutlineWidth);
    vec4 edge = vec4(_OutlineColor.rgb, _OutlineColor.a * v_Color.a);
    color = mix(edge, color, face);
    face = whole;
  }
  color.a *= face;
  if (_ShadowColor.a > 0.0) {
    vec2 from = v_Uv - _ShadowOffset.xy * c_FontPixels / vec2(textureSize(_MainTex, 0));
    float shade = texture(_MainTex, from).r - 0.5 + v_Bold + _OutlineWidth;
    float below = _ShadowColor.a * v_Color.a * smoothstep(-soft, soft, shade) * (1.0 - color.a);
    float all = color.a + below;
    color = vec4((color.rgb * color.a + _ShadowColor.rgb * below) / max(all, 0.0001), all);
  }
  o_Color = Clipped(color);
}
