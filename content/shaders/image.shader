{
  "name": "UI/Image",
  "properties": { "_MainTex": "white", "_Color": "#FFFFFF" },
  "queue": 3000,
  "cull": "off",
  "blend": "alpha",
  "depthWrite": false
}
=== vertex
out vec2 v_Uv;
out vec4 v_Color;

void main() {
  v_Uv = Place(a_Uv0, _MainTex_ST);
  v_Color = CanvasColor(a_Color) * _Color;
  gl_Position = CanvasPosition();
}
=== fragment
in vec2 v_Uv;
in vec4 v_Color;

void main() { o_Color = Clipped(v_Color * ReadPicture(_MainTex, v_Uv)); }
