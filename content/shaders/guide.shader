{
  "name": "Guide",
  "properties": { "_Color": "#FFC94D", "_Length": 1, "_Spacing": 1.1 },
  "queue": 3000,
  "cull": "off",
  "blend": "alpha",
  "depthWrite": false
}
=== vertex
out vec3 v_World;
out vec2 v_Uv;

void main() {
  v_World = WorldPosition();
  v_Uv = a_Uv0;
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec2 v_Uv;

float Band(float value, float low, float high, float soft) {
  return smoothstep(low, low + soft, value) * (1.0 - smoothstep(high - soft, high, value));
}

// Arrowheads that run along a line of _Length metres.
void main() {
  float away = abs(v_Uv.y - 0.5) * 2.0;
  float along = v_Uv.x * _Length;
  float place = fract(along / _Spacing + away * 0.36 - f_Time.y * 1.4);
  float pixel = fwidth(along / _Spacing);  // in arrows
  float soft = min(pixel + 0.02, 0.2);
  float arrow = Band(place, 0.25, 0.8, soft);
  float inner = Band(place, 0.33, 0.72, soft);
  // Far away, where arrows can't be told apart, they become an even band.
  float merged = smoothstep(0.15, 0.4, pixel);
  arrow = mix(arrow, 0.45, merged) * (1.0 - smoothstep(0.86, 1.0, away));
  inner = mix(inner, 0.7, merged) * (1.0 - smoothstep(0.7, 0.84, away));
  float ends = clamp(along, 0.0, 1.0) * clamp(_Length - along, 0.0, 1.0);
  // Fades arrows that pass close to the camera, where they would fill the picture.
  float near = smoothstep(2.0, 5.5, distance(v_World, f_Camera.xyz));
  o_Color = vec4(Hazed(mix(vec3(1.0), _Color.rgb, inner), v_World), arrow * ends * near * _Color.a);
}
