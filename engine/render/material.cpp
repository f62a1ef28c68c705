/*
 * Holds a shader with the values, keywords, switched-off passes and queue that a material sets
 * over it, and reads them from JSON files. PropertyBlock keeps the values sorted by property id.
 * Changes through the setters raise _version, and Prepare compares it and the global keyword
 * version with its stored result to decide whether to work out anew what drawing needs. Colours
 * are kept as seen and become linear light in ForShader.
 */
#include "engine/render/material.h"

#include <algorithm>

#include <nlohmann/json.hpp>

#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/render/material_prepared.h"

namespace {

RunStatic<Shared<Material>> s_default, s_materialStandIn;

// Scale and offset of a texture are a property of their own.
int PlaceOf(int textureId) {
  // Indexed by texture id, so the id must not be negative; -1 marks a name not looked up yet. This
  // saves building the name with "_ST" at each call.
  static std::vector<int>& places = *new std::vector<int>;
  if (places.size() <= static_cast<size_t>(textureId))
    places.resize(static_cast<size_t>(textureId) + 1, -1);
  int& place = places[static_cast<size_t>(textureId)];
  if (place < 0) {
    int made = ShaderProperty::Id(ShaderProperty::Name(textureId) + "_ST");
    places[static_cast<size_t>(textureId)] = made;
    return made;
  }
  return place;
}

Vec4 ToVector(const Color& color) { return {color.r, color.g, color.b, color.a}; }
Color ToColor(const Vec4& vector) { return {vector.x, vector.y, vector.z, vector.w}; }

// Stores one value from a file and returns false when the JSON does not fit the property's kind;
// ReadValues then reports it. A missing picture counts as read, since it is reported here and
// replaced by the checkered one.
bool ReadProperty(const Json& json, const Shader::Property& property, PropertyBlock& values,
                  const Object& about) {
  switch (property.kind) {
    case PropertyKind::Float:
      // Switches are floats in the shader, so true and false are taken as 1 and 0.
      if (json.is_boolean())
        values.SetFloat(property.id, json.get<bool>() ? 1.0f : 0.0f);
      else if (json.is_number())
        values.SetFloat(property.id, json.get<float>());
      else
        return false;
      return true;
    case PropertyKind::Texture: {
      if (!json.is_string()) return false;
      std::string path = json.get<std::string>();
      Shared<Texture> texture = Resources::Load<Texture>(path);
      if (!texture) {
        Log::Error("there is no picture " + path, &about);
        texture = Texture::Checkered();
      }
      values.SetTexture(property.id, texture);
      return true;
    }
    case PropertyKind::Color:
      if (json.is_string()) {
        auto color = Color::FromHex(json.get<std::string>());
        if (color) values.SetColor(property.id, *color);
        return color.has_value();
      }
      [[fallthrough]];
    case PropertyKind::Vector: {
      if (!json.is_array() || json.size() < 1 || json.size() > 4) return false;
      // Components left out are 0, but the alpha of a colour is 1: [1, 0.5] becomes (1, 0.5, 0,
      // 1).
      Vec4 vector(0, 0, 0, property.kind == PropertyKind::Color ? 1.0f : 0.0f);
      for (size_t i = 0; i < json.size(); ++i) {
        // Leaves before anything is set, so a partly wrong array does not change the property.
        if (!json[i].is_number()) return false;
        vector[static_cast<int>(i)] = json[i].get<float>();
      }
      // Keeps the property's own kind, so a colour written as numbers is converted by ForShader
      // just like a hex one.
      values.Set({property.id, property.kind, vector, {}});
      return true;
    }
  }
  return false;
}

// A wrong entry is reported and skipped, and the others are still read.
void ReadValues(const Json& json, const Shader& shader, PropertyBlock& values,
                const Object& about) {
  std::vector<std::string> names;
  for (const Shader::Property& property : shader.Properties())
    names.push_back(ShaderProperty::Name(property.id));
  for (const auto& [key, value] : json.items()) {
    const int id = ShaderProperty::Id(key);
    const Shader::Property* property = shader.FindProperty(id);
    // Scale and offset need not be declared by the shader, so four numbers under such a name are
    // taken: x and y the scale, z and w the offset.
    if (!property && key.ends_with("_ST") && value.is_array() && value.size() == 4 &&
        std::ranges::all_of(value, [](const Json& number) { return number.is_number(); })) {
      values.SetVector(id, {value[0].get<float>(), value[1].get<float>(), value[2].get<float>(),
                            value[3].get<float>()});
    } else if (!property) {
      Log::Error(shader.ShaderName() + " has no " + key + "; the nearest is " +
                     TypeRegistry::Nearest(key, names),
                 &about);
    } else if (!ReadProperty(value, *property, values, about)) {
      Log::Error(key + " cannot be " + value.dump(), &about);
    }
  }
}

// A material file without its values, whose names are those of the shader.
struct MaterialFile {
  std::string shader = "Toon/Lit";
  std::optional<int> queue;
  bool instancing = true;
  std::vector<std::string> keywords, passesOff;

  void Describe(Fields& fields) {
    fields("shader", shader);
    fields("queue", queue);
    fields("instancing", instancing);
    fields("keywords", keywords);
    fields("passesOff", passesOff);
  }
};

REGISTER_TYPE(Material, "Material", Asset);

}  // namespace

Material::Material() = default;
Material::Material(Shared<Shader> shader) : _shader(std::move(shader)) {}
Material::~Material() = default;

void PropertyBlock::SetColor(int id, const Color& color) {
  Set({id, PropertyKind::Color, ToVector(color), {}});
}

void PropertyBlock::SetTexture(int id, Shared<Texture> texture) {
  Set({id, PropertyKind::Texture, {0, 0, 0, 0}, std::move(texture)});
}

// The entries stay sorted by id with one entry for an id: with 3 and 7 present, 5 goes between
// them, and a second 7 replaces the first. Inserting may move entries, so pointers from Find do
// not last beyond this.
void PropertyBlock::Set(Entry entry) {
  auto place = std::ranges::lower_bound(_entries, entry.id, {}, &Entry::id);
  if (place != _entries.end() && place->id == entry.id)
    *place = std::move(entry);
  else
    _entries.insert(place, std::move(entry));
}

void PropertyBlock::Remove(int id) {
  std::erase_if(_entries, [&](const Entry& entry) { return entry.id == id; });
}

const PropertyBlock::Entry* PropertyBlock::Find(int id) const {
  for (const Entry& entry : _entries)
    if (entry.id == id) return &entry;
  return nullptr;
}

// A missing entry reads as 0, just like one set to 0; Find tells them apart.
float PropertyBlock::GetFloat(int id) const { return GetVector(id).x; }
Vec4 PropertyBlock::GetVector(int id) const {
  const Entry* entry = Find(id);
  return entry ? entry->value : Vec4(0, 0, 0, 0);
}
Color PropertyBlock::GetColor(int id) const { return ToColor(GetVector(id)); }
Shared<Texture> PropertyBlock::GetTexture(int id) const {
  const Entry* entry = Find(id);
  return entry ? entry->texture : nullptr;
}

// With an unknown shader the result is still a material, but one without a shader, for which
// Prepare lists no passes.
Shared<Material> Material::Make(std::string_view shaderName) {
  Shared<Shader> shader = Shader::Find(shaderName);
  if (!shader) Log::Error("there is no shader " + std::string(shaderName));
  return Shared<Material>::Make(shader);
}

// Without an original the result is an empty material, not null. The prepared state is not copied;
// the copy works out its own on first use.
Shared<Material> Material::Copy(const Shared<Material>& original) {
  auto copy = Shared<Material>::Make();
  if (!original) return copy;
  copy->SetName(original->Name());
  copy->_shader = original->_shader;
  copy->_values = original->_values;
  copy->_keywords = original->_keywords;
  copy->_passesOff = original->_passesOff;
  copy->_queue = original->_queue;
  copy->_instancing = original->_instancing;
  return copy;
}

// Made on first use and shared, so changing it changes it for everyone who uses it.
const Shared<Material>& Material::Default() {
  if (!*s_default) {
    *s_default = Make("Toon/Lit");
    (*s_default)->SetName("default");
  }
  return *s_default;
}

Shared<Material> Material::StandIn() {
  if (!*s_materialStandIn) {
    *s_materialStandIn = Make("Unlit");
    (*s_materialStandIn)->SetName("missing");
    (*s_materialStandIn)->SetTexture(ShaderProperty::Id("_BaseTex"), Texture::Checkered());
  }
  return *s_materialStandIn;
}

// Values set for the old shader stay and count again wherever the new one has properties with the
// same ids.
void Material::SetShader(Shared<Shader> shader) {
  _shader = std::move(shader);
  ++_version;
}

const std::string& Material::ShaderName() const {
  static const std::string& none = *new std::string;
  return _shader ? _shader->ShaderName() : none;
}

// Looks for the material's own value, then the shader's default, then gives zeros. Colours come
// back as seen, not as linear light.
Vec4 Material::Value(int id) const {
  if (const PropertyBlock::Entry* entry = _values.Find(id)) return entry->value;
  const Shader::Property* property = _shader ? _shader->FindProperty(id) : nullptr;
  return property ? property->value : Vec4(0, 0, 0, 0);
}

void Material::SetFloat(int id, float value) {
  _values.SetFloat(id, value);
  ++_version;
}
void Material::SetVector(int id, const Vec4& value) {
  _values.SetVector(id, value);
  ++_version;
}
Color Material::GetColor(int id) const { return ToColor(Value(id)); }
void Material::SetColor(int id, const Color& color) {
  _values.SetColor(id, color);
  ++_version;
}

// Gives only a texture set on this material; unlike Value it does not ask the shader for a
// default.
Shared<Texture> Material::GetTexture(int id) const { return _values.GetTexture(id); }
void Material::SetTexture(int id, Shared<Texture> texture) {
  _values.SetTexture(id, std::move(texture));
  ++_version;
}

Vec2 Material::GetTextureOffset(int id) const {
  const PropertyBlock::Entry* entry = _values.Find(PlaceOf(id));
  return entry ? Vec2(entry->value.z, entry->value.w) : Vec2(0, 0);
}
void Material::SetTextureOffset(int id, const Vec2& offset) {
  // Scale and offset share one vector, so the scale is read first and written back. Without an
  // entry it is (1, 1), so setting just an offset does not shrink the texture to nothing.
  SetVector(PlaceOf(id), Vec4(GetTextureScale(id), offset));
}
Vec2 Material::GetTextureScale(int id) const {
  const PropertyBlock::Entry* entry = _values.Find(PlaceOf(id));
  return entry ? Vec2(entry->value.x, entry->value.y) : Vec2(1, 1);
}

void Material::SetKeyword(std::string_view keyword, bool on) {
  int id = ShaderProperty::Id(keyword);
  // Keywords are sorted ids without duplicates, which this search relies on.
  auto place = std::ranges::lower_bound(_keywords, id);
  bool isOn = place != _keywords.end() && *place == id;
  // No change leaves _version alone, so the prepared state stays valid.
  if (isOn == on) return;
  if (on)
    _keywords.insert(place, id);
  else
    _keywords.erase(place);
  ++_version;
}

void Material::SetPass(std::string_view name, bool on) {
  int id = ShaderProperty::Id(name);
  // Removing first keeps a pass from being listed twice when it is switched off again.
  std::erase(_passesOff, id);
  if (!on) _passesOff.push_back(id);
  ++_version;
}

bool Material::IsPassOn(std::string_view name) const {
  // The usual empty list is answered without looking up the name's id.
  return _passesOff.empty() ||
         std::ranges::find(_passesOff, ShaderProperty::Id(name)) == _passesOff.end();
}

// The material's own queue comes before that of the shader; 2000 is for a material that has
// neither.
int Material::Queue() const { return _queue ? *_queue : _shader ? _shader->Queue() : 2000; }
void Material::SetQueue(std::optional<int> queue) {
  _queue = queue;
  ++_version;
}
void Material::SetInstancing(bool on) {
  _instancing = on;
  ++_version;
}

// Hashes the state and values that instances cannot vary, so that materials differing only in
// per-instance values get the same number. The material must have a shader, and prepared must be
// filled in already.
static uint64_t FindKin(const Material& material, const Material::Prepared& prepared) {
  std::string all(prepared.passes.begin(), prepared.passes.end());
  auto add = [&all](const auto&... values) {
    (all.append(reinterpret_cast<const char*>(&values), sizeof(values)), ...);
  };
  const Shader& shader = *material.GetShader();
  add(shader.Id(), prepared.keywords, prepared.queue, prepared.sourceBlend, prepared.targetBlend,
      prepared.depthWrite, material.Instancing());
  for (const Shader::Property& property : shader.Properties()) {
    if (property.perInstance) continue;
    const PropertyBlock::Entry* own = material.Values().Find(property.id);
    const PropertyBlock::Entry* place = material.Values().Find(property.placeId);
    // Unset scale and offset count as (1, 1, 0, 0), so leaving them out and writing them down
    // gives the same hash.
    add(ForShader(property, own), own && own->texture ? own->texture->Id() : 0,
        place ? place->value : Vec4(1, 1, 0, 0));
  }
  return std::hash<std::string>()(all);
}

// Returns the stored result until this material or the global keywords change. The reference stays
// with the same object, whose content the next preparation overwrites.
const Material::Prepared& Material::Prepare() const {
  uint32_t keywords = Shader::GlobalKeywordVersion();
  if (_prepared && _prepared->version == _version && _prepared->globalKeywords == keywords)
    return *_prepared;
  if (!_prepared) _prepared = std::make_unique<Prepared>();
  Prepared& prepared = *_prepared;
  // Clears what an earlier shader or value left behind. The versions are set before the early
  // return, so a material without a shader is not prepared again at each call.
  prepared = {};
  prepared.version = _version;
  prepared.globalKeywords = keywords;
  if (!_shader || _shader->GetCode().passes.empty()) return prepared;
  const Shader::Code& code = _shader->GetCode();
  prepared.keywords = code.KeywordBits(_keywords);
  prepared.queue = Queue();
  static const int kSource = ShaderProperty::Id("_SrcBlend"),
                   kTarget = ShaderProperty::Id("_DstBlend");
  static const int kDepthWrite = ShaderProperty::Id("_ZWrite"),
                   kAlpha = ShaderProperty::Id("_Alpha");
  static const int kColors[] = {ShaderProperty::Id("_BaseColor"), ShaderProperty::Id("_Color")};
  if (Has(kSource)) prepared.sourceBlend = static_cast<int>(GetFloat(kSource));
  if (Has(kTarget)) prepared.targetBlend = static_cast<int>(GetFloat(kTarget));
  if (Has(kDepthWrite)) prepared.depthWrite = GetFloat(kDepthWrite) > 0.5f;
  if (code.solid) {
    // The first one found wins, so _BaseColor goes before _Color.
    for (int color : kColors)
      if (prepared.colorProperty < 0 && Has(color)) prepared.colorProperty = color;
    if (prepared.colorProperty >= 0) prepared.colorAlpha = Value(prepared.colorProperty).w;
    if (Has(kAlpha)) {
      prepared.alphaProperty = kAlpha;
      prepared.alpha = GetFloat(kAlpha);
    }
  }
  for (const Shader::Code::Pass& pass : code.passes) {
    // A negative onlyWith means no condition; otherwise that property must be above 0. An entry is
    // added for passes that are off too, so the indices match those of code.passes.
    bool on = IsPassOn(pass.name) && (pass.onlyWith < 0 || GetFloat(pass.onlyWith) > 0);
    prepared.passes.push_back(on);
  }
  for (const Shader::Code::InstanceValue& value : code.instanceValues) {
    const Shader::Property& property = _shader->Properties()[static_cast<size_t>(value.property)];
    const PropertyBlock::Entry* entry = _values.Find(property.id);
    Vec4 number = ForShader(property, entry);
    // Floats fill single components, so several can share a slot: slot 2 with component 1 writes
    // instanceValues[2][1]. Other kinds take the whole slot.
    if (property.kind == PropertyKind::Float)
      prepared.instanceValues[static_cast<size_t>(value.slot)][value.component] = number.x;
    else
      prepared.instanceValues[static_cast<size_t>(value.slot)] = number;
  }
  // Has to come last, since it hashes the passes, keywords, queue and blending set above.
  prepared.kin = FindKin(*this, prepared);
  return prepared;
}

// Gives the value as the shader expects it, with the property's default when there is no entry.
// Colours become linear light, 0.5 turning into about 0.214, while alpha stays. A vector set on a
// colour property is passed on unchanged.
Vec4 ForShader(const Shader::Property& property, const PropertyBlock::Entry* entry) {
  Vec4 value = entry ? entry->value : property.value;
  if (property.kind != PropertyKind::Color || (entry && entry->kind == PropertyKind::Vector))
    return value;
  for (int i = 0; i < 3; ++i) value[i] = ToLight(value[i]);
  return value;
}

// The sRGB curve, undone by ToLight. The two parts meet at 0.0031308 * 12.92, about 0.04045, which
// is the limit ToLight uses. Light above 1 goes on along the power curve.
float ToSeen(float light) {
  return light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
}

float ToLight(float seen) {
  return seen <= 0.04045f ? seen / 12.92f : std::pow((seen + 0.055f) / 1.055f, 2.4f);
}

// Fails only when the file is no JSON object. Wrong fields, unknown values and a missing shader
// are logged, and the material still counts as read.
bool Material::Read(const std::vector<uint8_t>& file) {
  std::string error;
  Json json = JsonFields::Parse(JsonFields::TextIn(file), error);
  if (error.empty() && !json.is_object()) error = "is no JSON object";
  if (!error.empty()) {
    Log::Error(error, this);
    return false;
  }
  const Json values = json.value("values", Json::object());
  // The values have names from the shader, which the check for unknown fields below would report,
  // so they are taken out first.
  json.erase("values");
  MaterialFile read;
  for (const auto& problem :
       JsonFields::Read(json, JsonFields::Describing(read), JsonFields::Unknown::Report))
    Log::Error(problem.field + " " + problem.message, this);
  _queue = read.queue;
  _instancing = read.instancing;
  for (const std::string& keyword : read.keywords) SetKeyword(keyword, true);
  for (const std::string& pass : read.passesOff) SetPass(pass, false);
  // A name ending in .shader is loaded as a resource; others are looked up by shader name.
  _shader = read.shader.ends_with(".shader") ? Resources::Load<Shader>(read.shader)
                                             : Shader::Find(read.shader);
  if (!_shader) {
    Log::Error("there is no shader " + read.shader, this);
    return true;  // shown checkered
  }
  // Needs the shader, because its properties decide how a value is read.
  ReadValues(values, *_shader, _values, *this);
  // The queue, the shader and the values were written without the setters, so the version is
  // raised here.
  ++_version;
  return true;
}
