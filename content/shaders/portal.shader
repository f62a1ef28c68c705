{
  "name": "Portal",
  "properties": { "_Color": "#8CCBF7", "_CoreColor": "#FFFFFF" },
  "queue": 2999,
  "cull": "off",
  "blend": "alpha",
  "depthWrite": true
}
=== vertex
out vec3 v_World;
out vec2 v_Uv;

void main() {
  v_World = WorldPosition();
  v_Uv = a_Uv0 * 2.0 - 1.0;
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec2 v_Uv;

// Arms that turn slowly into a bright middle.
void main() {
  float reach = length(v_Uv);
  if (reach > 1.0) discard;
  float turn = atan(v_Uv.y, v_Uv.x) + 2.6 * log(reach + 0.12);
  float arms = 0.5 + 0.5 * sin(turn * 4.0 + f_Time.x * 2.2);
  float light = (1.0 - smoothstep(0.0, 0.62, reach)) + 0.45 * smoothstep(0.35, 0.9, arms) * (1.0 - reach);
  vec3 color = mix(_Color.rgb, _CoreColor.rgb, clamp(light, 0.0, 1.0));
  o_Color = vec4(Hazed(color, v_World), mix(0.96, 0.7, reach) * _Color.a);
}
