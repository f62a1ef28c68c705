{
  "name": "Unlit",
  "properties": {
    "_BaseColor": "#FFFFFF", "_BaseTex": "white", "_Alpha": 1,
    "_ZWrite": 1, "_SrcBlend": 1, "_DstBlend": 0
  },
  "perInstance": ["_BaseColor", "_Alpha"],
  "blend": "material",
  "solid": true
}
=== vertex
out vec3 v_World;
out vec2 v_Uv;
out vec4 v_Color;

void main() {
  v_World = WorldPosition();
  v_Uv = Place(a_Uv0, _BaseTex_ST);
  v_Color = a_Color;
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec2 v_Uv;
in vec4 v_Color;

void main() {
  vec4 color = _BaseColor * v_Color * texture(_BaseTex, v_Uv);
  o_Color = vec4(Hazed(color.rgb, v_World), color.a * _Alpha);
}
