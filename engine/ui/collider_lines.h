#pragma once

struct ImDrawList;

// Draws the colliders round the main camera: fixed ones in one colour, moving ones in another,
// triggers in a third.
void DrawColliderLines(ImDrawList& list);
