{
  "name": "Key/Field",
  "properties": {
    "_BaseColor": "#FFFFFF", "_Letters": "black", "_LetterColor": "#26315C",
    "_PressTex": "black", "_PressDepth": 0.2, "_Glow": 1,
    "_PaintTex": "black", "_PaintPatternTex": "black", "_PaintPatternStrengthTex": "black",
    "_InkPatternAtlas": "black", "_InkPatternAtlasGrid": [1, 1, 0, 0],
    "_Alpha": 1, "_SrcBlend": 1, "_DstBlend": 0
  },
  "keywords": ["_KEYBOARD_PAINT"],
  "blend": "material",
  "solid": true
}
=== vertex
out vec3 v_World;
out vec3 v_Normal;
out vec2 v_Letter;
out vec2 v_Face;
out vec3 v_Color;
out vec2 v_State;  // how far it is pressed, how high the place is on its key
#ifdef _KEYBOARD_PAINT
flat out vec4 v_Paint;    // its alpha says how much of it is left
flat out vec3 v_Pattern;  // its cell in the atlas, and how much is left
#endif

// One texel per key. Reading it by its integer index keeps out the colours of its neighbours.
ivec2 TexelOf(float place) {
  int last = textureSize(_PressTex, 0).x - 1;
  return ivec2(int(place * float(last) + 0.5), 0);
}

void main() {
  ivec2 key = TexelOf(a_Uv2.x);
  v_State = vec2(texelFetch(_PressTex, key, 0).r, clamp(a_Position.y * 2.0, 0.0, 1.0));
#ifdef _KEYBOARD_PAINT
  vec4 paint = texelFetch(_PaintTex, key, 0);
  v_Paint = vec4(ToLinear(paint.rgb), paint.a);
  bool hasPatterns = textureSize(_PaintPatternTex, 0).x > key.x;
  int pattern = hasPatterns ? int(texelFetch(_PaintPatternTex, key, 0).r * 255.0 + 0.5) - 1 : -1;
  int columns = int(_InkPatternAtlasGrid.x);
  v_Pattern = pattern < 0 ? vec3(0.0)
                          : vec3(pattern % columns, pattern / columns,
                                 texelFetch(_PaintPatternStrengthTex, key, 0).r);
#endif
  v_World = ToWorld(a_Position + a_Uv3 * (v_State.x * _PressDepth));
  v_Normal = WorldNormal();
  v_Letter = a_Uv1;
  v_Face = a_Uv4;
  v_Color = a_Color.rgb * _BaseColor.rgb;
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
#ifdef _KEYBOARD_PAINT
flat in vec4 v_Paint;
flat in vec3 v_Pattern;

vec3 Painted(vec3 plain) {
  vec2 place = (v_Pattern.xy + clamp(v_Face, 0.01, 0.99)) / _InkPatternAtlasGrid.xy;
  vec4 pattern = texture(_InkPatternAtlas, place);
  vec3 paint = mix(v_Paint.rgb, pattern.rgb, pattern.a * v_Pattern.z);
  return mix(plain, paint, v_Paint.a);
}
float WetGlow() { return 0.5 * v_Paint.a; }
#else
vec3 Painted(vec3 plain) { return plain; }
float WetGlow() { return 0.0; }
#endif

// Light from inside in the key's own colour: strongest in the middle of the top and below the key,
// deep at the edges. Pastel paint that shines would only turn white.
vec3 Shine(vec3 paint, float strength) {
  vec3 pure = paint / max(paint.r, max(paint.g, paint.b));
  return mix(pure * pure, pure, strength) * (0.8 + 0.5 * strength);
}

void main() {
  float shade, strength, ink = 0.0;
  if (v_Letter.x > 0.0) {  // a top
    vec2 edge = min(v_Face, 1.0 - v_Face);
    float inside = min(edge.x, edge.y);
    shade = mix(0.8, 1.0, smoothstep(0.02, 0.12, inside));
    strength = smoothstep(0.0, 0.5, inside);
    ink = texture(_Letters, v_Letter).a;
  } else {
    shade = mix(0.45, 0.7, v_State.y);
    strength = 0.8 - 0.8 * v_State.y;
  }
  vec3 paint = Painted(v_Color);
  vec3 color = mix(paint * shade, _LetterColor.rgb, ink);
  vec3 light = Lit(color, normalize(v_Normal), SunReaching());
  float glow = max(v_State.x * (2.0 - v_State.x), WetGlow());  // stays for a while, then fades
  light = mix(light, Shine(paint, strength) * (_Glow * f_Time.z), glow * (1.0 - ink));
  o_Color = vec4(Hazed(light, v_World), _Alpha);
}
