#pragma once

// Teaches Resources pictures, models, materials, shaders and sprites, and the built-in meshes.
void AddRenderKinds();
