{
  "name": "UI/WorldImage",
  "properties": { "_MainTex": "white" },
  "queue": 3000,
  "cull": "off",
  "blend": "premultiplied",
  "depthWrite": false
}
=== vertex
out vec2 v_Uv;
out vec4 v_Color;

void main() {
  v_Uv = a_Uv0;
  v_Color = CanvasColor(a_Color);
  gl_Position = CanvasPosition();
}
=== fragment
in vec2 v_Uv;
in vec4 v_Color;

// The edges of what a camera drew over nothing are mixed with its black background. The colour
// itself comes back by dividing the mix by how much there is.
void main() {
  vec4 picture = texture(_MainTex, v_Uv);
  vec3 color = picture.rgb / max(picture.a, 0.004);
#if defined(ON_SCREEN) && !defined(RAW_COLOR_READS)
  color = ToSeen(color);
#endif
  o_Color = Clipped(vec4(color * v_Color.rgb, 1.0) * (picture.a * v_Color.a));
}
