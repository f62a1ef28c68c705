#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/shader.h"
#include "engine/render/texture.h"

// Values by property id. Order does not matter for equality.
class PropertyBlock {
 public:
  struct Entry {
    int id;
    PropertyKind kind;
    Vec4 value{0, 0, 0, 0};
    Shared<Texture> texture;
    bool operator==(const Entry&) const = default;
  };

  void SetFloat(int id, float value) { Set({id, PropertyKind::Float, {value, 0, 0, 0}, {}}); }
  void SetVector(int id, const Vec4& value) { Set({id, PropertyKind::Vector, value, {}}); }
  void SetColor(int id, const Color& color);  // as seen
  void SetTexture(int id, Shared<Texture> texture);
  void Set(Entry entry);
  void Remove(int id);
  void Clear() { _entries.clear(); }

  // Return zero, a clear colour or none for values that are not set.
  float GetFloat(int id) const;
  Vec4 GetVector(int id) const;
  Color GetColor(int id) const;
  Shared<Texture> GetTexture(int id) const;

  const Entry* Find(int id) const;
  bool IsEmpty() const { return _entries.empty(); }
  const std::vector<Entry>& Entries() const { return _entries; }  // by id
  bool operator==(const PropertyBlock&) const = default;

 private:
  std::vector<Entry> _entries;
};

// A shader with its values, from a .material.json file or from code:
//   { "shader": "Toon/Lit", "values": { "_BaseColor": "#FF8A5C", "_BaseTex": "art/grid.png" },
//     "keywords": [], "queue": 2000, "instancing": true }
class Material : public Asset {
 public:
  static constexpr int kTransparentQueue = 3000;

  Material();
  explicit Material(Shared<Shader> shader);
  ~Material() override;
  static Shared<Material> Make(std::string_view shaderName);
  static Shared<Material> Copy(const Shared<Material>& original);
  static const Shared<Material>& Default();  // white, lit
  static Shared<Material> StandIn();         // checkered, for what is missing or broken

  const Shared<Shader>& GetShader() const { return _shader; }
  void SetShader(Shared<Shader> shader);  // all values stay
  const std::string& ShaderName() const;  // empty without a shader

  // Properties are those of the shader. A value for another one is kept, in case the shader is
  // changed. Reading a value that was never set gives the shader's default, or no texture.
  bool Has(int id) const { return _shader && _shader->HasProperty(id); }
  bool Has(std::string_view name) const { return Has(ShaderProperty::Id(name)); }
  float GetFloat(int id) const { return Value(id).x; }
  void SetFloat(int id, float value);
  Vec4 GetVector(int id) const { return Value(id); }
  void SetVector(int id, const Vec4& value);
  Color GetColor(int id) const;
  void SetColor(int id, const Color& color);
  Shared<Texture> GetTexture(int id) const;
  void SetTexture(int id, Shared<Texture> texture);
  // Where a texture lies on the surface.
  Vec2 GetTextureOffset(int id) const;
  void SetTextureOffset(int id, const Vec2& offset);
  Vec2 GetTextureScale(int id) const;

  void SetKeyword(std::string_view keyword, bool on);
  void SetPass(std::string_view name, bool on);  // all passes are on at first
  bool IsPassOn(std::string_view name) const;

  int Queue() const;  // the shader's, unless set
  void SetQueue(std::optional<int> queue);
  bool Instancing() const { return _instancing; }
  void SetInstancing(bool on);

  const PropertyBlock& Values() const { return _values; }
  uint32_t Version() const { return _version; }  // grows with every change
  bool Read(const std::vector<uint8_t>& file);
  struct Prepared;  // what drawing needs to know, computed after each change
  const Prepared& Prepare() const;

 private:
  Vec4 Value(int id) const;

  Shared<Shader> _shader;
  PropertyBlock _values;
  std::vector<int> _keywords;
  std::vector<int> _passesOff;
  std::optional<int> _queue;
  bool _instancing = true;
  uint32_t _version = 1;
  mutable std::unique_ptr<Prepared> _prepared;
};
