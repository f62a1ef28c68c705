/*
 * Reads shader files and turns them into GL programs on demand. Shader::Read splits a file into a
 * JSON header and code sections and builds a fresh Code with its passes, keywords and per-instance
 * layout. No GL program is made at that point: Code::Find compiles one when a pass is first wanted
 * with a given set of keyword bits and form, and keeps it in the pass. Property and keyword names
 * are interned to numbers that the whole process shares, so later steps compare ints. A library of
 * shaders by name is filled by the first Shader::Find, and the same library holds the global
 * keywords that KeywordBits mixes with a material's own.
 */
#include "engine/render/shader.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include <nlohmann/json.hpp>

#include "engine/core/files.h"
#include "engine/core/json_fields.h"
#include "engine/core/log.h"
#include "engine/core/resources.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/core/utf8.h"
#include "engine/render/shader_code.h"

namespace {

// The vector is indexed by number and points at the keys inside the map. Rehashing an
// unordered_map does not move its nodes, so these pointers hold as long as no entry is erased.
struct Names {
  std::unordered_map<std::string, int> ids;
  std::vector<const std::string*> names;
};
// The numbers stay the same for the whole process.
Names& AllNames() {
  // Allocated and not deleted, so that names can still be looked up while other statics are
  // destroyed at exit.
  static Names& names = *new Names;
  return names;
}

struct Library {
  // std::less<> lets Find look up a string_view without building a string first.
  std::map<std::string, Shared<Shader>, std::less<>> byName;
  bool filled = false;
  std::string common;
  std::vector<int> globalKeywords;
  uint32_t globalKeywordVersion = 1;
};
RunStatic<Library> s_library;

// A file in the content folder wins over the built-in text of the same name. A name found in
// neither place gives an empty string.
std::string ReadEngineFile(const std::string& name) {
  if (auto text = Files::ReadText(Files::ContentPath("shaders/" + name))) return *text;
  for (int i = 0; i < kBuiltinShaderFileCount; ++i)
    if (name == kBuiltinShaderFiles[i].name) return kBuiltinShaderFiles[i].text;
  return {};
}

void FillLibrary() {
  Library& library = *s_library;
  // Set before loading, so that a Find reached during the loop would not start filling again.
  library.filled = true;
  std::vector<std::string> files = Files::List(Files::ContentPath("shaders"));
  // A name may now be in the list twice, once from the content folder and once built in. That does
  // no harm, because emplace below keeps the first entry for a shader name.
  for (int i = 0; i < kBuiltinShaderFileCount; ++i) files.push_back(kBuiltinShaderFiles[i].name);
  for (const std::string& file : files) {
    if (!file.ends_with(".shader")) continue;
    std::string path = "shaders/" + file;
    Shared<Shader> shader = Resources::Load<Shader>(path);
    // The built-in text stands in only where no content file exists. A content file that exists
    // but does not load is left out, not replaced by the built-in one.
    if (!shader && !Files::Exists(Files::ContentPath(path))) {
      shader = Shared<Shader>::Make();
      // 7 is the length of ".shader", so "glow.shader" gets the name "glow".
      Resources::SetOrigin(*shader, path, file.substr(0, file.size() - 7));
      std::string text = ReadEngineFile(file);
      shader->Read({text.begin(), text.end()});
    }
    if (shader) library.byName.emplace(shader->ShaderName(), shader);
  }
}

template <class T>
T ReadValue(const Json& json, const char* key, T otherwise, const Object& about) {
  // A missing key quietly gives the default; a value of the wrong type gives it too, but is
  // logged.
  auto found = json.find(key);
  if (found == json.end()) return otherwise;
  try {
    return found->get<T>();
  } catch (const Json::exception&) {
    Log::Error(std::string("\"") + key + "\" cannot be " + found->dump(), &about);
    return otherwise;
  }
}

template <class E>
void ReadEnum(const Json& json, const char* key,
              std::initializer_list<std::pair<const char*, E>> names, E& value,
              const Object& about) {
  if (!json.contains(key)) return;
  // A value that is no string is dumped to text, so that false, for example, matches no name and
  // shows up in the error. On a missing or unknown value the target keeps what it held, which
  // ReadPasses relies on for inherited state.
  std::string text = json[key].is_string() ? json[key].get<std::string>() : json[key].dump();
  for (const auto& [name, named] : names)
    if (text == name) {
      value = named;
      return;
    }
  std::string known;
  for (const auto& [name, named] : names) known += std::string(known.empty() ? "" : ", ") + name;
  Log::Error(std::string("\"") + key + "\" is one of " + known + ", not " + text, &about);
}

void ReadPassState(const Json& json, Shader::Code::Pass& pass, const Object& about) {
  // Changes only the fields that the JSON names, so the same function serves the main pass, which
  // starts from defaults, and the named passes, which start from a copy of the main one.
  ReadEnum<Cull>(json, "cull", {{"off", Cull::Off}, {"back", Cull::Back}, {"front", Cull::Front}},
                 pass.cull, about);
  ReadEnum<Blend>(json, "blend",
                  {{"off", Blend::Off},
                   {"alpha", Blend::Alpha},
                   {"add", Blend::Add},
                   {"premultiplied", Blend::Premultiplied},
                   {"material", Blend::ByMaterial}},
                  pass.blend, about);
  auto flag = [&](const char* key, bool& value) {
    if (json.contains(key) && json[key].is_boolean()) value = json[key].get<bool>();
  };
  flag("depthWrite", pass.depthWrite);
  flag("depthTest", pass.depthTest);
  flag("outline", pass.outline);
  if (json.contains("onlyWith") && json["onlyWith"].is_string())
    pass.onlyWith = ShaderProperty::Id(json["onlyWith"].get<std::string>());
}

bool ReadProperty(const std::string& name, const Json& json, Shader::Property& property) {
  // The form of the default value decides the kind: a number is a Float, an array of one to four
  // numbers a Vector, a string with '#' a Color, another string a Texture. Missing components stay
  // 0, so [1, 2] becomes (1, 2, 0, 0). On false the property may be half filled and must be
  // dropped.
  property.id = ShaderProperty::Id(name);
  property.value = Vec4(0, 0, 0, 0);
  property.perInstance = false;
  if (json.is_number()) {
    property.kind = PropertyKind::Float;
    property.value.x = json.get<float>();
    return true;
  }
  if (json.is_array() && json.size() >= 1 && json.size() <= 4) {
    property.kind = PropertyKind::Vector;
    for (size_t i = 0; i < json.size(); ++i) {
      if (!json[i].is_number()) return false;
      property.value[static_cast<int>(i)] = json[i].get<float>();
    }
    return true;
  }
  if (!json.is_string()) return false;
  std::string text = json.get<std::string>();
  // Both tests must pass. Text that fails either is taken as a texture name and is then refused
  // below unless it is one of the three known ones.
  if (auto color = Color::FromHex(text); color && text.starts_with('#')) {
    property.kind = PropertyKind::Color;
    property.value = {color->r, color->g, color->b, color->a};
    return true;
  }
  property.kind = PropertyKind::Texture;
  property.texture = text;
  // Must match the "_ST" uniform that Preamble declares and FindPlaces looks up.
  property.placeId = ShaderProperty::Id(name + "_ST");
  return text == "white" || text == "black" || text == "checkered";
}

// The file's lines from "=== vertex Name" on.
struct Section {
  std::string stage, pass, code;
  // Where the code starts in the file, counted from 1; Preamble passes it to #line.
  int line = 1;
};
std::vector<Section> Split(const std::string& text, std::string& json) {
  std::vector<Section> sections;
  int line = 0;
  for (size_t at = 0; at < text.size();) {
    // With no newline left, find gives npos, so min picks size - 1 and end becomes size: for "ab"
    // that is min(npos, 1) + 1 = 2. The last line therefore needs no newline.
    size_t end = std::min(text.find('\n', at), text.size() - 1) + 1;
    std::string one = text.substr(at, end - at);
    ++line;
    at = end;
    if (one.starts_with("===")) {
      // "=== vertex Shadow" gives the stage "vertex" and the pass "Shadow"; "=== vertex" leaves
      // the pass empty, which means code shared by the passes.
      std::string title(Utf8::Trimmed(one.substr(one.find_last_of('=') + 1)));
      size_t space = title.find(' ');
      sections.push_back({title.substr(0, space),
                          space == std::string::npos ? "" : title.substr(space + 1), "", line + 1});
    } else {
      (sections.empty() ? json : sections.back().code) += one;
    }
  }
  return sections;
}

// The main pass and those that the file names. Each uses the shared code or its own.
void ReadPasses(const Json& json, const std::vector<Section>& sections, Shader::Code& code,
                const Object& about) {
  // The main pass is at index 0 and has an empty name.
  code.passes.emplace_back();
  ReadPassState(json, code.passes[0], about);
  const Json passes = json.value("passes", Json::object());
  // Room for every pass up front: the loop copies from a reference to passes[0] while emplace_back
  // adds an element, and a reallocation would leave that reference dangling.
  code.passes.reserve(passes.size() + 1);
  for (const auto& [name, state] : passes.items()) {
    // The cast copies the state alone, not the name, code or programs. ReadPassState then
    // overrides what this pass sets itself.
    static_cast<Shader::Code::PassState&>(code.passes.emplace_back()) = code.passes[0];
    code.passes.back().name = name;
    ReadPassState(state, code.passes.back(), about);
  }
  // Shared sections go in first, then those that carry the pass's name replace them. A pass with
  // only its own fragment section thus keeps the shared vertex code, along with the right line
  // number for each.
  for (Shader::Code::Pass& pass : code.passes)
    for (bool own : {false, true})
      for (const Section& section : sections) {
        if (section.pass != (own ? pass.name : "")) continue;
        bool isVertex = section.stage == "vertex";
        (isVertex ? pass.vertex : pass.fragment) = section.code;
        (isVertex ? pass.vertexLine : pass.fragmentLine) = section.line;
      }
}

// Whole vectors take a slot each, single numbers share what is left.
void ReadInstanceValues(const Json& json, std::vector<Shader::Property>& properties,
                        Shader::Code& code, const Object& about) {
  // Runs parallel to properties; -1 marks a property that stays a uniform.
  code.instanceValueOf.assign(properties.size(), -1);
  int floats = 0;
  std::vector<size_t> numbers;
  for (const Json& name : json.value("perInstance", Json::array())) {
    int id = ShaderProperty::Id(name.is_string() ? name.get<std::string>() : "");
    auto found = std::ranges::find(properties, id, &Shader::Property::id);
    if (found == properties.end() || found->kind == PropertyKind::Texture) {
      Log::Error("perInstance names " + name.dump() + ", which is no value property", &about);
      continue;
    }
    auto index = static_cast<size_t>(found - properties.begin());
    if (found->kind == PropertyKind::Float) {
      // Numbers wait until the vectors have their slots, so that they can be packed together
      // behind them.
      numbers.push_back(index);
      continue;
    }
    properties[index].perInstance = true;
    code.instanceValueOf[index] = static_cast<int>(code.instanceValues.size());
    code.instanceValues.push_back({static_cast<int>(index), code.slots++, 0});
  }
  for (size_t index : numbers) {
    properties[index].perInstance = true;
    code.instanceValueOf[index] = static_cast<int>(code.instanceValues.size());
    // code.slots still counts just the vectors here, so it may only grow after the loop. With one
    // color and five numbers, the color has slot 0, the first four numbers slot 1 from x to w, and
    // the fifth slot 1 + 4 / 4 = 2, component 0. The total is then 1 + (5 + 3) / 4 = 3.
    code.instanceValues.push_back({static_cast<int>(index), code.slots + floats / 4, floats % 4});
    ++floats;
  }
  code.slots += (floats + 3) / 4;
}

// Compilers name lines as "0:12(3): error" or "ERROR: 0:12: ..."; string 0 is the file itself,
// string 1 what stands before it.
std::string WithPlace(const std::string& message, const std::string& file) {
  for (size_t at = 0; at + 2 < message.size(); ++at) {
    // The look at the character before keeps the end of a longer number, such as the "0:" in
    // "10:5", from passing for a string number.
    if ((message[at] != '0' && message[at] != '1') || message[at + 1] != ':' ||
        (at > 0 && std::isdigit(static_cast<unsigned char>(message[at - 1]))))
      continue;
    size_t end = at + 2;
    while (end < message.size() && std::isdigit(static_cast<unsigned char>(message[end]))) ++end;
    if (end == at + 2) continue;
    // "ERROR: 0:12: bad" in a.shader becomes "a.shader:12: ERROR: 0:12: bad". The message is cut
    // at the end of that line, so later errors are left out.
    return (message[at] == '0' ? file : "shaders/common.glsl") + ":" +
           message.substr(at + 2, end - at - 2) + ": " + message.substr(0, message.find('\n', at));
  }
  return file + ": " + message;
}

// Returns 0 on failure, which GL does not use for a real shader, with the start of the compiler's
// log in error.
unsigned Compile(unsigned stage, const std::string& code, std::string& error) {
  unsigned shader = glCreateShader(stage);
  const char* text = code.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  int done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (done) return shader;
  char log[2048] = "";
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  error = log;
  glDeleteShader(shader);
  return 0;
}

GpuObject Link(unsigned vertex, unsigned fragment, std::string& error) {
  GpuObject program(GpuObject::Kind::Program);
  glAttachShader(program.Id(), vertex);
  glAttachShader(program.Id(), fragment);
  glLinkProgram(program.Id());
  int done = 0;
  glGetProgramiv(program.Id(), GL_LINK_STATUS, &done);
  if (done) return program;
  char log[2048] = "";
  glGetProgramInfoLog(program.Id(), sizeof log, nullptr, log);
  error = log;
  return {};
}

// Finds where the program expects its inputs.
void FindPlaces(Shader::Code::Program& program, const std::vector<Shader::Property>& properties) {
  unsigned id = program.object.Id();
  // glUniform1i acts on the program in use, so this must come first. The program is still in use
  // when the function returns.
  glUseProgram(id);
  if (unsigned block = glGetUniformBlockIndex(id, "Frame"); block != GL_INVALID_INDEX)
    glUniformBlockBinding(id, block, 0);
  if (unsigned block = glGetUniformBlockIndex(id, "Parts"); block != GL_INVALID_INDEX)
    glUniformBlockBinding(id, block, 1);
  int unit = 0;
  for (const Shader::Property& property : properties) {
    const std::string& name = ShaderProperty::Name(property.id);
    // places and offsets get one entry per property, in the same order. GL gives -1 for a uniform
    // the program does not use, and per-instance values get -1 because they arrive as attributes.
    int place = property.perInstance ? -1 : glGetUniformLocation(id, name.c_str());
    bool isTexture = property.kind == PropertyKind::Texture;
    // Only textures that the program uses take a unit, so the numbers run on without gaps. Code
    // that binds textures has to count in the same way.
    if (isTexture && place >= 0) glUniform1i(place, unit++);
    program.places.push_back(place);
    program.offsets.push_back(isTexture ? glGetUniformLocation(id, (name + "_ST").c_str()) : -1);
  }
  // OpenGL ES 3.0 promises a fragment shader at least 16 units, 0 to 15. The shadow map takes the
  // last of these, away from the property textures that count up from 0.
  if (int place = glGetUniformLocation(id, "u_ShadowMap"); place >= 0) glUniform1i(place, 15);
  program.clip = glGetUniformLocation(id, "u_Clip");
}

REGISTER_TYPE(Shader, "Shader", Asset);

}  // namespace

GpuObject Gpu::BuildProgram(const std::string& vertex, const std::string& fragment,
                            std::string& error) {
  GpuObject program;
  const unsigned first = Compile(GL_VERTEX_SHADER, vertex, error);
  // The fragment stage is not tried after a failed vertex stage, so error holds the first failure.
  const unsigned second = first ? Compile(GL_FRAGMENT_SHADER, fragment, error) : 0;
  if (first && second) program = Link(first, second, error);
  // GL keeps an attached shader alive for as long as the program needs it, so the handles can go
  // right after linking.
  if (first) glDeleteShader(first);
  if (second) glDeleteShader(second);
  return program;
}

int ShaderProperty::Id(std::string_view name) {
  Names& all = AllNames();
  // The next free number is the current count, which is also the index where the name is then
  // pushed. Both containers must grow together.
  auto [entry, isNew] = all.ids.try_emplace(std::string(name), static_cast<int>(all.names.size()));
  if (isNew) all.names.push_back(&entry->first);
  return entry->second;
}

const std::string& ShaderProperty::Name(int id) {
  // at() throws for a number that Id did not hand out; a negative one turns into a huge index and
  // throws as well.
  return *AllNames().names.at(static_cast<size_t>(id));
}

Shader::Shader() : _code(std::make_unique<Code>()) {}
Shader::~Shader() = default;

Shared<Shader> Shader::Find(std::string_view name) {
  if (!s_library->filled) FillLibrary();
  auto found = s_library->byName.find(name);
  return found == s_library->byName.end() ? nullptr : found->second;
}

const Shader::Property* Shader::FindProperty(int id) const {
  for (const Property& property : _properties)
    if (property.id == id) return &property;
  return nullptr;
}

void Shader::SetGlobalKeyword(std::string_view keyword, bool on) {
  std::vector<int>& keywords = s_library->globalKeywords;
  int id = ShaderProperty::Id(keyword);
  // Erased even when turning on, so that a keyword is in the list once at most. The version rises
  // on each call, even without a change, and tells holders of earlier KeywordBits to compute them
  // again.
  std::erase(keywords, id);
  if (on) keywords.push_back(id);
  ++s_library->globalKeywordVersion;
}
uint32_t Shader::GlobalKeywordVersion() { return s_library->globalKeywordVersion; }

bool Shader::IsGlobalKeywordOn(std::string_view keyword) {
  return std::ranges::find(s_library->globalKeywords, ShaderProperty::Id(keyword)) !=
         s_library->globalKeywords.end();
}

// Nothing is assigned until the header has parsed, so a file with bad JSON leaves the shader as it
// was.
bool Shader::Read(const std::vector<uint8_t>& file) {
  std::string jsonText, error;
  std::vector<Section> sections = Split({file.begin(), file.end()}, jsonText);
  Json json = JsonFields::Parse(jsonText, error);
  if (error.empty() && !json.is_object()) error = "begins with no JSON object";
  if (!error.empty()) {
    Log::Error(error, this);
    return false;
  }
  auto code = std::make_unique<Code>();
  _shaderName = ReadValue(json, "name", Name(), *this);
  _queue = ReadValue(json, "queue", 2000, *this);
  code->solid = ReadValue(json, "solid", false, *this);
  _properties.clear();
  const Json properties = json.value("properties", Json::object());
  for (const auto& [name, value] : properties.items()) {
    Property property;
    if (ReadProperty(name, value, property))
      _properties.push_back(property);
    else
      Log::Error("property " + name + " has no usable default", this);
  }
  // A keyword's place in this list is its bit in KeywordBits, so the limit of 24 keeps the bits
  // within a uint32_t. Keywords past it are dropped without a message.
  for (const Json& keyword : json.value("keywords", Json::array()))
    if (keyword.is_string() && code->keywords.size() < 24)
      code->keywords.push_back(ShaderProperty::Id(keyword.get<std::string>()));

  // Needs the finished property list, because it stores indices into it.
  ReadInstanceValues(json, _properties, *code, *this);
  // Slots become vertex attributes from location 11 on, and five of them end at 15, the last
  // location that OpenGL ES 3.0 promises.
  if (code->slots > 5) {
    Log::Error("perInstance has room for five vectors", this);
    return false;
  }

  ReadPasses(json, sections, *code, *this);
  // The new Code has no programs yet, so Find compiles them afresh after a reload.
  _code = std::move(code);
  return true;
}

uint32_t Shader::Code::KeywordBits(const std::vector<int>& materialKeywords) const {
  // Bit i stands for keywords[i]. With keywords A, B, C, a material that sets C and a global A,
  // the result is 1 | 4 = 5. Keywords that the shader does not list add no bit and so cause no
  // extra program.
  uint32_t bits = 0;
  for (size_t i = 0; i < keywords.size(); ++i)
    if (std::ranges::find(materialKeywords, keywords[i]) != materialKeywords.end() ||
        std::ranges::find(s_library->globalKeywords, keywords[i]) !=
            s_library->globalKeywords.end())
      bits |= 1u << i;
  return bits;
}

std::string Shader::Code::Preamble(const Shader& shader, const Pass& pass, uint32_t keywordBits,
                                   uint32_t form, bool isVertex) const {
  // #version has to open the source. The defines follow before the common code, so that it can
  // depend on them too.
  std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
  text += "precision highp sampler2D;\n";
  text += isVertex ? "#define VERTEX\n" : "#define FRAGMENT\n";
  if (!pass.name.empty()) text += "#define PASS_" + pass.name + "\n";
  if (form & Body) text += "#define BODY\n";
  if (form & OnScreen) text += "#define ON_SCREEN\n";
  if (form & SoftShadows) text += "#define SOFT_SHADOWS\n";
  if (form & NoShadows) text += "#define NO_SHADOWS\n";
  if (form & FromTarget) text += "#define FROM_TARGET\n";
  if (Gpu::Can().rawColorReads) text += "#define RAW_COLOR_READS\n";
  for (size_t i = 0; i < keywords.size(); ++i)
    if (keywordBits >> i & 1u) text += "#define " + ShaderProperty::Name(keywords[i]) + "\n";

  if (s_library->common.empty()) s_library->common = ReadEngineFile("common.glsl");
  text += "#line 1 1\n" + s_library->common + "\n";

  // Each slot enters the vertex stage as an attribute and reaches the fragment stage as a flat
  // varying, which is not interpolated. Names and types must agree in both stages or the program
  // will not link.
  for (int slot = 0; slot < slots; ++slot) {
    std::string digit = std::to_string(slot);
    if (isVertex)
      text += "layout(location = " + std::to_string(11 + slot) + ") in vec4 a_Values" + digit +
              ";\nflat out vec4 v_Values" + digit + ";\n";
    else
      text += "flat in vec4 v_Values" + digit + ";\n";
  }
  for (size_t i = 0; i < shader._properties.size(); ++i) {
    const Property& property = shader._properties[i];
    const std::string& name = ShaderProperty::Name(property.id);
    // A macro stands in for the uniform, so shader code reads the same either way. A number u_Glow
    // in slot 1, component 2 becomes a_Values1.z in the vertex stage and v_Values1.z in the
    // fragment stage.
    if (instanceValueOf[i] >= 0) {
      const InstanceValue& value = instanceValues[static_cast<size_t>(instanceValueOf[i])];
      text +=
          "#define " + name + (isVertex ? " a_Values" : " v_Values") + std::to_string(value.slot);
      if (property.kind == PropertyKind::Float)
        text += std::string(".") + "xyzw"[static_cast<size_t>(value.component)];
      text += "\n";
    } else if (property.kind == PropertyKind::Texture) {
      text += "uniform sampler2D " + name + ";\nuniform vec4 " + name + "_ST;\n";
    } else {
      text += std::string("uniform ") +
              (property.kind == PropertyKind::Float ? "float " : "vec4 ") + name + ";\n";
    }
  }
  // Frees the name main for the wrapper that Find appends to the vertex code.
  if (isVertex && slots > 0) text += "#define main ShaderMain\n";
  return text + "#line " + std::to_string(isVertex ? pass.vertexLine : pass.fragmentLine) + " 0\n";
}

Shader::Code::Program* Shader::Code::Find(Shader& shader, Pass& pass, uint32_t keywordBits,
                                          uint32_t form) {
  // Looked up before the broken flag, so programs built earlier stay usable after another
  // combination fails. An entry with an empty object is a remembered failure and gives null
  // without compiling again.
  for (auto& program : pass.programs)
    if (program->keywords == keywordBits && program->form == form)
      return program->object ? program.get() : nullptr;
  if (broken) return nullptr;

  auto made = std::make_unique<Program>();
  made->keywords = keywordBits;
  made->form = form;
  std::string after;
  if (slots > 0) {
    // The leading newline makes sure that #undef starts a line even if the section does not end
    // with one. The new main fills the varyings from the attributes and then runs the shader's own
    // main under its other name.
    after = "\n#undef main\nvoid main() {\n";
    for (int slot = 0; slot < slots; ++slot) {
      std::string digit = std::to_string(slot);
      after += "  v_Values" + digit + " = a_Values" + digit + ";\n";
    }
    after += "  ShaderMain();\n}\n";
  }
  std::string error;
  made->object = Gpu::BuildProgram(
      Preamble(shader, pass, keywordBits, form, true) + pass.vertex + after,
      Preamble(shader, pass, keywordBits, form, false) + pass.fragment + "\n", error);
  // Stored before the check, so that a failure is remembered as well. Programs are held by
  // pointer, so those already handed out stay valid while the list grows.
  pass.programs.push_back(std::move(made));
  Program& program = *pass.programs.back();
  if (!program.object) {
    // One failure stops further compiling for this Code, which keeps the same mistake from being
    // logged for each combination.
    broken = true;
    Log::Error(WithPlace(error, shader.Path().empty() ? shader.ShaderName() : shader.Path()));
    return nullptr;
  }

  FindPlaces(program, shader.Properties());
  return &program;
}
