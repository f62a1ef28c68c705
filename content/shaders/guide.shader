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

// Arrowheads that run along a line of _Length metres.
void main() {
  float away = abs(v_Uv.y - 0.5) * 2.0;
  float along = v_Uv.x * _Length;
  float place = fract(along / _Spacing + away * 0.36 - f_Time.y * 1.4);
  float soft = fwidth(along / _Spacing) + 0.02;
  float arrow = smoothstep(0.3, 0.3 + soft, place) * smoothstep(0.78, 0.78 - soft, place);
  float edge = smoothstep(1.0, 0.86, away);
  float rim = smoothstep(0.38, 0.38 + soft, place) * smoothstep(0.7, 0.7 - soft, place) *
              smoothstep(0.84, 0.7, away);
  float ends = smoothstep(0.0, 0.8, along) * smoothstep(0.0, 0.8, _Length - along);
  vec3 color = mix(vec3(1.0), _Color.rgb, rim);
  o_Color = vec4(Hazed(color, v_World), arrow * edge * ends * _Color.a);
}
