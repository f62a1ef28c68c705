{ "name": "Paint/Roller", "properties": { "_MainColor": "#8FE3C8" } }
=== vertex
out vec3 v_World;
out vec3 v_Normal;

void main() {
  v_World = WorldPosition();
  v_Normal = WorldNormal();
  FindSun(v_World, v_Normal);
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec3 v_Normal;

// Wet paint: it shines where it faces the light.
void main() {
  vec3 normal = normalize(v_Normal);
  float sun = SunReaching();
  vec3 toViewer = normalize(f_Camera.xyz - v_World);
  float shine = pow(clamp(dot(normal, normalize(f_SunDirection.xyz + toViewer)), 0.0, 1.0), 40.0);
  vec3 light = Lit(_MainColor.rgb, normal, sun) + f_SunColor.rgb * (shine * 0.5 * sun);
  o_Color = vec4(Hazed(light, v_World), 1.0);
}
