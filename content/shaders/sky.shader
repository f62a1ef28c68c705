{
  "name": "Sky",
  "properties": { "_Top": "#52A8FA", "_Horizon": "#CCEDFF", "_Ground": "#B8CCE6", "_SunSize": 1 },
  "queue": 2450,
  "cull": "off",
  "depthWrite": false
}
=== vertex
out vec3 v_Direction;

void main() {
  vec2 corner = a_Position.xy * 2.0;
  vec4 near = f_FromClip * vec4(corner, -1.0, 1.0);
  vec4 far = f_FromClip * vec4(corner, 1.0, 1.0);
  v_Direction = far.xyz / far.w - near.xyz / near.w;
  gl_Position = vec4(corner, 1.0, 1.0);
}
=== fragment
in vec3 v_Direction;

void main() {
  vec3 direction = normalize(v_Direction);
  float height = direction.y;
  float up = 1.0 - clamp(height * 1.6, 0.0, 1.0);
  vec3 color = mix(_Top.rgb, _Horizon.rgb, up * up);
  color = mix(color, _Ground.rgb, clamp(-height * 8.0, 0.0, 1.0));
  float sun = max(dot(direction, f_SunDirection.xyz), 0.0);
  sun *= sun, sun *= sun, sun *= sun, sun *= sun, sun *= sun;
  o_Color = vec4(color + f_SunColor.rgb * (sun * 0.12 * _SunSize), 1.0);
}
