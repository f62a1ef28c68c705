#include "engine/render/render_kinds.h"

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/render/image_file.h"
#include "engine/render/mesh_file.h"
#include "engine/render/pipeline_settings.h"
#include "engine/render/sprite.h"

namespace {

template <class T>
Shared<Asset> Make() {
  return Shared<T>::Make();
}

bool ReadPicture(Asset& asset, const std::vector<uint8_t>& bytes) {
  auto& texture = static_cast<Texture&>(asset);
  ImageFile image = ImageFile::Decode(bytes.data(), bytes.size());
  if (image.rgba.empty()) {
    Log::Error("the picture cannot be read; a checkered one stands in", &asset);
    Texture::Options options;
    options.filter = TextureFilter::Point;
    const uint8_t texels[] = {255, 60, 200, 255, 40,  30, 50,  255,
                              40,  30, 50,  255, 255, 60, 200, 255};
    return texture.SetPixels(2, 2, texels, options);
  }
  // Letters and frames of the interface keep their size: it is measured in their pixels.
  bool isInterface = asset.Path().starts_with("ui/");
  for (int i = 0; i < Quality::TextureLimit() && !isInterface; ++i) image.Halve();
  return texture.SetPixels(image.width, image.height, image.rgba);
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
  auto problems = JsonFields::ReadText({reinterpret_cast<const char*>(bytes.data()), bytes.size()},
                                       JsonFields::Describing(asset), JsonFields::Unknown::Report,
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
  for (const char* name : {"rounded_box", "box", "sphere", "capsule", "cylinder", "cone", "ring",
                           "keycap", "plane", "quad"})
    Resources::Put("builtin/" + std::string(name), Mesh::Builtin(name));
  Resources::Put("builtin/white", Texture::White());
  Resources::Put("builtin/dot", Texture::Dot());
}
