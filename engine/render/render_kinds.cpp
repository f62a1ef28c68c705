#include "engine/render/render_kinds.h"

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/render/image_file.h"
#include "engine/render/mesh_file.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/sprite.h"

namespace {

// The readers below cast the asset without a check, so each has to be registered with the Make of
// the type it casts to.
template <class T>
Shared<Asset> Make() {
  return Shared<T>::Make();
}

bool ReadPicture(Asset& asset, const std::vector<uint8_t>& bytes) {
  auto& texture = static_cast<Texture&>(asset);
  IVec2 size = ImageFile::SizeOf(bytes.data(), bytes.size());
  // Without a size these bytes are no picture. The texture is marked and still returned, so
  // whoever uses it has something to draw.
  if (size.x < 1) {
    texture.SetUnreadable();
    return true;
  }
  Texture::Options options;
  // Keeps the opposite edge of a picture from bleeding in at the border of ui elements.
  if (asset.Path().starts_with("ui/")) options.wrap = TextureWrap::Clamp;
  // Holds its own copy of the bytes, because it may run after this function has returned and the
  // caller's are gone.
  auto decode = [bytes] { return std::move(ImageFile::Decode(bytes.data(), bytes.size()).rgba); };
  return texture.SetPixelsLater(size.x, size.y, decode, options);
}

bool ReadModel(Asset& asset, const std::vector<uint8_t>& bytes) {
  auto& mesh = static_cast<Mesh&>(asset);
  bool done = asset.Path().ends_with(".glb") ? MeshFile::ReadGlb(mesh, bytes)
                                             : MeshFile::ReadRecipe(mesh, bytes);
  if (!done) mesh.Combine({{Mesh::StandIn()}});
  return true;
}

bool ReadMaterial(Asset& asset, const std::vector<uint8_t>& bytes) {
  return static_cast<Material&>(asset).Read(bytes);
}
bool ReadShader(Asset& asset, const std::vector<uint8_t>& bytes) {
  return static_cast<Shader&>(asset).Read(bytes);
}

bool ReadSprite(Asset& asset, const std::vector<uint8_t>& bytes) {
  // The two functions at the end resolve references to objects and to other assets, such as the
  // sprite's texture.
  auto problems = JsonFields::ReadText(JsonFields::TextIn(bytes), JsonFields::Describing(asset),
                                       JsonFields::Unknown::Report,
                                       {&Resources::FindObjectFor, &Resources::LoadAsset});
  for (const auto& problem : problems) Log::Error(problem.field + " " + problem.message, &asset);
  return true;
}

}  // namespace

void AddRenderKinds() {
  for (const char* ending : {".png", ".jpg", ".jpeg"})
    Resources::AddKind(ending, {&Make<Texture>, &ReadPicture});
  for (const char* ending : {".glb", ".mesh.json"})
    Resources::AddKind(ending, {&Make<Mesh>, &ReadModel});
  Resources::AddKind(".material.json", {&Make<Material>, &ReadMaterial});
  Resources::AddKind(".shader", {&Make<Shader>, &ReadShader});
  Resources::AddKind(".sprite.json", {&Make<Sprite>, &ReadSprite});
  // Built-in meshes carry their own paths, so they are found like files.
  for (const Shared<Mesh>& mesh : Mesh::AllBuiltin()) Resources::Put(mesh->Path(), mesh);
  Resources::Put("builtin/white", Texture::White());
  Resources::Put("builtin/dot", Texture::Dot());
}
