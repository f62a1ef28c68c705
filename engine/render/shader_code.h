#pragma once

#include <string>
#include <vector>

#include "engine/render/gpu.h"
#include "engine/render/shader.h"

enum class Cull : uint8_t { Off, Back, Front };
enum class Blend : uint8_t { Off, Alpha, Add, Premultiplied, ByMaterial };

// A shader's passes with their compiled programs and the device settings that they need.
struct Shader::Code {
  // Forms of one pass besides the material's keywords.
  static constexpr uint32_t Body = 1, OnScreen = 2, SoftShadows = 4, NoShadows = 8, FromTarget = 16;

  struct Program {
    uint32_t keywords = 0, form = 0;
    GpuObject object;
    std::vector<int> places;   // of each property's uniform, -1 when unused
    std::vector<int> offsets;  // of a texture's _ST
    int clip = -1;
    // What it was last given, so that the same is not sent again.
    uint32_t materialId = 0, materialVersion = 0;
  };

  struct PassState {
    Cull cull = Cull::Back;
    Blend blend = Blend::Off;
    bool depthWrite = true, depthTest = true;
    bool outline = false;  // the normals are those that push outlines
    int onlyWith = -1;     // a property that has to be above 0
  };
  struct Pass : PassState {
    std::string name;
    std::string vertex, fragment;
    int vertexLine = 1, fragmentLine = 1;  // where the code begins in the file
    std::vector<std::unique_ptr<Program>> programs;
  };

  // Where an overridable value travels: which of the five vectors, from which component on.
  struct InstanceValue {
    int property;  // index
    int slot, component;
  };

  std::vector<Pass> passes;  // the main one first
  std::vector<int> keywords;
  std::vector<InstanceValue> instanceValues;
  std::vector<int> instanceValueOf;  // by property index, -1 for none
  int slots = 0;
  bool solid = false;
  bool broken = false;

  // None when it does not compile; that is logged once with its line.
  Program* Find(Shader& shader, Pass& pass, uint32_t keywords, uint32_t form);
  uint32_t KeywordBits(const std::vector<int>& materialKeywords) const;

 private:
  std::string Preamble(const Shader& shader, const Pass& pass, uint32_t keywordBits, uint32_t form,
                       bool isVertex) const;
};

// The engine's own shader files; content/shaders wins when it has one of the same name.
struct BuiltinShaderFile {
  const char* name;  // "lit.shader"
  const char* text;
};
extern const BuiltinShaderFile kBuiltinShaderFiles[];
extern const int kBuiltinShaderFileCount;
