{
  "name": "Outline",
  "properties": { "_OutlineWidth": 0.05, "_OutlineColor": "#000000" },
  "perInstance": ["_OutlineWidth", "_OutlineColor"],
  "cull": "front",
  "outline": true
}
=== vertex
out vec3 v_World;

void main() {
  v_World = OutlinePosition(_OutlineWidth);
  gl_Position = ToClip(v_World);
}
=== fragment
in vec3 v_World;

void main() { o_Color = vec4(Hazed(_OutlineColor.rgb, v_World), 1.0); }
