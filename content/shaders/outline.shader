{
  "name": "Outline",
  "properties": { "_OutlineWidth": 0.05, "_OutlineColor": "#000000" },
  "perInstance": ["_OutlineWidth", "_OutlineColor"],
  "cull": "front",
  "outline": true
}
=== vertex
void main() { gl_Position = ToClip(OutlinePosition(_OutlineWidth)); }
=== fragment
void main() { o_Color = vec4(_OutlineColor.rgb, 1.0); }
