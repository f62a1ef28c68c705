{
  "name": "UI/GreyImage",
  "properties": { "_MainTex": "white", "_Color": "#FFFFFF", "_GreyAmount": 1 },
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

void main() {
  vec4 color = v_Color * ReadPicture(_MainTex, v_Uv);
  float grey = dot(color.rgb, vec3(0.299, 0.587, 0.114));
  o_Color = Clipped(vec4(mix(color.rgb, vec3(grey), _GreyAmount), color.a));
}
