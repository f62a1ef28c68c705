#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/asset.h"
#include "engine/core/maths.h"

// Names of shader properties and keywords resolve once to a number that never changes:
//   static const int kBaseColor = ShaderProperty::Id("_BaseColor");
class ShaderProperty {
 public:
  static int Id(std::string_view name);
  static const std::string& Name(int id);
};

enum class PropertyKind { Float, Vector, Color, Texture };

// How surfaces are drawn: a .shader file of the content folder. It begins with a JSON object and
// goes on with GLSL ES 3.00:
//   { "name": "Toon/Lit",
//     "properties": { "_BaseColor": "#FFFFFF", "_Shine": 0.5, "_BaseTex": "white" },
//     "keywords": ["_TRANSPARENT"],
//     "queue": 2000 }
//   === vertex
//   void main() { gl_Position = ToClip(WorldPosition()); }
//   === fragment
//   void main() { o_Color = _BaseColor; }
// content/shaders/common.glsl says what code can use, and how properties and passes are given.
class Shader : public Asset {
 public:
  Shader();
  ~Shader() override;
  // By the name in the file, among content/shaders and what is loaded; none for an unknown one.
  static Shared<Shader> Find(std::string_view name);

  const std::string& ShaderName() const { return _shaderName; }  // "Toon/Lit"

  struct Property {
    int id;
    PropertyKind kind;
    Vec4 value;                // its default; colours as seen, not yet linear
    std::string texture;       // "white", "black" or "checkered"
    int placeId = -1;          // of a texture's scale and offset, "_BaseTex_ST"
    bool perInstance = false;  // renderers with own values are still drawn together
  };
  const std::vector<Property>& Properties() const { return _properties; }
  const Property* FindProperty(int id) const;
  bool HasProperty(int id) const { return FindProperty(id) != nullptr; }
  int Queue() const { return _queue; }

  // Keywords for all materials at once.
  static void SetGlobalKeyword(std::string_view keyword, bool on);
  static bool IsGlobalKeywordOn(std::string_view keyword);
  static uint32_t GlobalKeywordVersion();  // grows with every change

  bool Read(const std::vector<uint8_t>& file);  // again: replaces it
  struct Code;                                  // its passes and their compiled forms
  Code& GetCode() { return *_code; }

 private:
  std::string _shaderName;
  std::vector<Property> _properties;
  int _queue = 2000;
  std::unique_ptr<Code> _code;
};
