/*
 * Builds programs from shader files, one for each combination of a shader and its keywords. Find
 * looks the program up by a key and calls Compile on a miss, which joins the shared source with
 * the shader's own, links both parts and lists the material's properties. Errors below Find travel
 * as exceptions and end there as a log entry and a null program.
 */
#include "engine/backend/gles/GlesShaders.h"

#include <sstream>
#include <stdexcept>

#include <GLES3/gl3.h>

#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/render/Material.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("Core.Render");

std::string ReadShader(std::string_view name) {
  std::optional<std::string> text = ReadText(PackagedFolder(), "Shaders/" + std::string(name) + ".glsl");
  if (!text) throw std::runtime_error("there is no shader of that name");
  return std::move(*text);
}

// Reads the default values of a shader's properties, from lines such as "//! _Color 1 1 1 1".
std::unordered_map<std::string, Vec4> ReadDefaults(const std::string& source) {
  // For "//! _Color 1 0.5 0 1" the entry _Color becomes (1, 0.5, 0, 1). Lines without the exact
  // prefix, including its space, are skipped, and a repeated name keeps its last value.
  std::unordered_map<std::string, Vec4> defaults;
  std::istringstream lines(source);
  for (std::string line; std::getline(lines, line);) {
    if (!line.starts_with("//! ")) continue;
    std::istringstream words(line.substr(4));
    std::string name;
    Vec4 value;
    words >> name >> value.x >> value.y >> value.z >> value.w;
    defaults[name] = value;
  }
  return defaults;
}

GLuint CompilePart(GLenum part, const std::string& source) {
  const GLuint shader = glCreateShader(part);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint isFine = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
  if (isFine) return shader;
  std::array<char, 2048> message{};
  glGetShaderInfoLog(shader, message.size(), nullptr, message.data());
  // The message is read before the shader is deleted, and the deletion comes before the throw, as
  // nothing else owns the shader.
  glDeleteShader(shader);
  throw std::runtime_error(message.data());
}

}  // namespace

// Asks OpenGL once for each name and also remembers -1, which the glUniform functions ignore. The
// map keeps only a view of the name, so the characters have to outlive the program.
int32_t GlesProgram::Location(const char* name) const {
  const auto [entry, isNew] = locations.try_emplace(name, -1);
  if (isNew) entry->second = glGetUniformLocation(program, name);
  return entry->second;
}

GlesProgram* GlesShaders::Find(std::string_view shader, const std::vector<std::string_view>& keywords) {
  // The shader "Lit" with the keywords A and B has the key "Lit A B". The order counts: B before A
  // makes a second program.
  _key = shader;
  for (std::string_view keyword : keywords) (_key += ' ') += keyword;
  // The entry exists before compiling starts. After a failure it stays null, so later calls return
  // null without compiling or logging again.
  const auto [entry, isNew] = _programs.try_emplace(_key);
  if (isNew) {
    try {
      entry->second = Compile(shader, keywords);
    } catch (const std::exception& error) {
      kLog.Error(error, "Can't compile the shader {Name}", _key);
    }
  }
  return entry->second.get();
}

std::unique_ptr<GlesProgram> GlesShaders::Compile(std::string_view shader,
                                                  const std::vector<std::string_view>& keywords) const {
  const std::string source = ReadShader(shader);
  // The version has to be the very first line, ahead of all defines. GLSL ES has no default
  // precision for sampler2DShadow, so it is declared here.
  std::string start =
      "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2DShadow;\n";
  for (std::string_view keyword : keywords) ((start += "#define ") += keyword) += '\n';
  // Restarts the count of lines after the shared source, so that messages of the compiler refer to
  // lines in the shader's own file.
  const std::string common = ReadShader("Common") + "#line 1\n";
  auto made = std::make_unique<GlesProgram>();
  made->program = GlObject(GlKind::Program, _trash);
  // Both parts compile the same text, and only the macro VERTEX selects which half is used.
  for (const auto& [part, define] :
       {std::pair(GL_VERTEX_SHADER, "#define VERTEX\n"), std::pair(GL_FRAGMENT_SHADER, "")}) {
    const GLuint compiled = CompilePart(part, start + define + common + source);
    glAttachShader(made->program, compiled);
    glDeleteShader(compiled);  // the program keeps the shader
  }
  glLinkProgram(made->program);
  GLint isFine = 0, count = 0;
  glGetProgramiv(made->program, GL_LINK_STATUS, &isFine);
  if (!isFine) {
    std::array<char, 2048> message{};
    glGetProgramInfoLog(made->program, message.size(), nullptr, message.data());
    throw std::runtime_error(message.data());
  }

  // Uniforms whose names start with "_" belong to the material.
  const std::unordered_map<std::string, Vec4> defaults = ReadDefaults(source);
  // glUniform1i below writes to the program in use, so this one has to be active.
  glUseProgram(made->program);
  int32_t unit = 1;  // unit 0 is the shadow map's
  glGetProgramiv(made->program, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    std::array<char, 128> name{};
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(made->program, static_cast<GLuint>(i), name.size(), nullptr, &size, &type, name.data());
    const std::string text = name.data();
    // Scale and offset of a texture are no property of their own: for _MainTex, the uniform
    // _MainTex_ST is found through the property's scale.
    if (text[0] != '_' || text.ends_with("_ST")) continue;
    GlesProgram::Property& property = made->properties.emplace_back();
    property.id = PropertyId(text);
    property.location = glGetUniformLocation(made->program, text.c_str());
    // Textures get the units 1, 2 and so on in the order in which OpenGL lists them. The program
    // stores the unit, so setting it once is enough.
    property.unit = type == GL_SAMPLER_2D ? unit++ : -1;
    property.scale = glGetUniformLocation(made->program, (text + "_ST").c_str());
    if (const auto found = defaults.find(text); found != defaults.end()) property.byDefault = found->second;
    if (property.unit >= 0) glUniform1i(property.location, property.unit);
    property.components = type == GL_FLOAT ? 1 : type == GL_FLOAT_VEC2 ? 2 : type == GL_FLOAT_VEC3 ? 3 : 4;
  }
  return made;
}

}  // namespace engine
