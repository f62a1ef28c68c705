{
  "name": "Key/Field",
  "properties": {
    "_BaseColor": "#FFFFFF", "_Letters": "black", "_LetterColor": "#26315C",
    "_PressTex": "black", "_PressDepth": 0.2, "_Glow": 0.85, "_Gloss": 0.2
  }
}
=== vertex
out vec3 v_World;
out vec3 v_Normal;
out vec2 v_Letter;
out vec2 v_Face;
out vec3 v_Color;
out vec2 v_State;  // how far it is pressed, how high the place is on its key

// One texel per key. Reading it by its whole number keeps it from its neighbours.
float PressOf(float place) {
  int last = textureSize(_PressTex, 0).x - 1;
  return texelFetch(_PressTex, ivec2(int(place * float(last) + 0.5), 0), 0).r;
}

void main() {
  v_State = vec2(PressOf(a_Uv2.x), clamp(a_Position.y * 2.0, 0.0, 1.0));
  v_World = ToWorld(a_Position + a_Uv3 * (v_State.x * _PressDepth));
  v_Normal = WorldNormal();
  v_Letter = a_Uv1;
  v_Face = a_Uv4;
  v_Color = a_Color.rgb * _BaseColor.rgb;
  // A pressed key shines: brighter in its own colour and a little paler.
  vec3 shining = v_Color / max(max(v_Color.r, v_Color.g), max(v_Color.b, 0.01));
  v_Color = mix(v_Color, mix(shining, vec3(1.0), 0.3) * f_Time.z, v_State.x * _Glow);
  FindSun(v_World, v_Normal);
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;
in vec3 v_Normal;
in vec2 v_Letter;
in vec2 v_Face;
in vec3 v_Color;
in vec2 v_State;

void main() {
  vec3 normal = normalize(v_Normal);
  vec3 color = v_Color;
  if (v_Letter.x > 0.0) {  // a top
    vec2 edge = min(v_Face, 1.0 - v_Face);
    color *= mix(0.82, 1.0, smoothstep(0.03, 0.14, min(edge.x, edge.y)));
    color = mix(color, _LetterColor.rgb, texture(_Letters, v_Letter).a);
  } else {
    color *= mix(0.5, 0.8, v_State.y);
  }
  vec3 light = Lit(color, normal, SunReaching());
  light += color * (v_State.x * _Glow * 0.25);
  o_Color = vec4(Hazed(light, v_World), 1.0);
}
