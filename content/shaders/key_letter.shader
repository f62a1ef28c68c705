{
  "name": "Key/Alphabet",
  "properties": { "_Letters": "black", "_LetterColor": "#26315C", "_CharIndex": 0 },
  "perInstance": ["_LetterColor", "_CharIndex"],
  "queue": 2600,
  "blend": "alpha",
  "depthWrite": false
}
=== vertex
out vec2 v_Uv;
out vec3 v_World;

// The letters stand in eight rows of eight, the first at the top left.
void main() {
  vec2 cell = vec2(mod(_CharIndex, 8.0), 7.0 - floor(_CharIndex / 8.0));
  v_Uv = (cell + a_Uv0) / 8.0;
  v_World = WorldPosition();
  gl_Position = ToClip(v_World);
}
=== fragment
in vec2 v_Uv;
in vec3 v_World;

// Large letters would show the texels at their edges. Between four places the edge runs evenly; then
// it becomes as wide as a pixel.
float Ink() {
  vec2 reach = 0.5 / vec2(textureSize(_Letters, 0));
  vec2 other = vec2(reach.x, -reach.y);
  float ink = 0.25 * (texture(_Letters, v_Uv + reach).a + texture(_Letters, v_Uv - reach).a +
                      texture(_Letters, v_Uv + other).a + texture(_Letters, v_Uv - other).a);
  float soft = clamp(fwidth(ink), 0.0001, 0.5);
  return smoothstep(0.5 - soft, 0.5 + soft, ink);
}

void main() {
  o_Color = vec4(Hazed(_LetterColor.rgb, v_World), Ink());
}
