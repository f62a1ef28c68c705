{
  "name": "Sprite",
  "properties": {
    "_MainTex": "white", "_Color": "#FFFFFF",
    "_ZWrite": 0, "_SrcBlend": 5, "_DstBlend": 10
  },
  "queue": 3000,
  "cull": "off",
  "blend": "material"
}
=== vertex
out vec3 v_World;
out vec2 v_Uv;
out vec4 v_Color;

void main() {
  v_World = WorldPosition();
  v_Uv = Place(a_Uv0, _MainTex_ST);
  v_Color = vec4(ToLinear(a_Color.rgb), a_Color.a) * _Color;
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec2 v_Uv;
in vec4 v_Color;

void main() {
  vec4 color = v_Color * ReadPicture(_MainTex, v_Uv);
  if (color.a < max(0.004, _ZWrite * 0.5)) discard;
  o_Color = vec4(Hazed(color.rgb, v_World), color.a);
}
