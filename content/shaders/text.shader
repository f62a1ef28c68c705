{
  "name": "UI/Text",
  "properties": {
    "_MainTex": "white", "_FaceColor": "#FFFFFF",
    "_OutlineColor": "#000000", "_OutlineWidth": 0, "_Softness": 0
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
  o_Color = Clipped(vec4(color.rgb, color.a * face));
}
