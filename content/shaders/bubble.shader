{
  "name": "Bubble",
  "properties": { "_Color": "#8CCBF7", "_RimColor": "#FFFFFF", "_Clear": 0.03 },
  "queue": 3000,
  "blend": "alpha",
  "depthWrite": false
}
=== vertex
out vec3 v_World;
out vec3 v_Normal;

void main() {
  v_World = WorldPosition();
  v_Normal = WorldNormal();
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec3 v_Normal;

// Clear in the middle, bright at the edge, with the sun on it like on a soap bubble.
void main() {
  vec3 normal = normalize(v_Normal);
  vec3 toViewer = normalize(f_Camera.xyz - v_World);
  float edge = 1.0 - clamp(dot(normal, toViewer), 0.0, 1.0);
  float rim = smoothstep(0.25, 0.9, edge);
  float shine = smoothstep(0.984, 0.999, dot(normal, normalize(f_SunDirection.xyz + toViewer)));
  float alpha = max(mix(_Clear, 0.9, rim * rim), shine * 0.75);
  vec3 color = mix(_Color.rgb, _RimColor.rgb, max(smoothstep(0.75, 1.0, edge) * 0.8, shine));
  o_Color = vec4(Hazed(color, v_World), alpha * _Color.a);
}
