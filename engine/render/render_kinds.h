#pragma once

// Teaches Resources to load pictures, models, materials, shaders and sprites, and adds the built-in
// meshes.
void AddRenderKinds();
