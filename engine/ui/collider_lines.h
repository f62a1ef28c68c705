#pragma once

struct ImDrawList;

// Draws what the physics sees round the main camera: what stands in one colour, what moves in
// another, triggers in a third.
void DrawColliderLines(ImDrawList& list);
