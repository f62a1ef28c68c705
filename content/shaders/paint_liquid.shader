{
  "name": "Paint/Liquid",
  "properties": {
    "_BaseColor": "#8FE3C8", "_BaseTex": "white", "_UseTexture": 0, "_FillAmount": 0.5
  },
  "cull": "off"
}
=== vertex
out vec3 v_World;
out vec3 v_Normal;
out vec2 v_Uv;
out float v_Height;  // in the mesh's own space

void main() {
  v_World = WorldPosition();
  v_Normal = WorldNormal();
  v_Uv = a_Uv0;
  v_Height = a_Position.y;
  FindSun(v_World, v_Normal);
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec3 v_Normal;
in vec2 v_Uv;
in float v_Height;

// The back wall, seen through the open top, stands in for the surface of the paint.
void main() {
  if (v_Height > _FillAmount) discard;
  vec4 pattern = texture(_BaseTex, v_Uv);
  vec3 color = mix(_BaseColor.rgb, pattern.rgb, pattern.a * _UseTexture);
  vec3 light = gl_FrontFacing ? Lit(color, normalize(v_Normal), SunReaching())
                              : Lit(mix(color, vec3(1.0), 0.25), vec3(0.0, 1.0, 0.0), SunReaching());
  o_Color = vec4(Hazed(light, v_World), 1.0);
}
