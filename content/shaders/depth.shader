{ "name": "Depth", "cull": "back" }
=== vertex
void main() { gl_Position = ToClip(WorldPosition()); }
=== fragment
void main() {}
