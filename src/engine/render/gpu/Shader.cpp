/*
 * Compiles and links a vertex and a fragment stage, then lists the program's uniforms once, so
 * that `Set` finds their locations without asking the driver. A failure in either step is logged
 * and leaves the program at 0; lookups then give -1, and the setters do nothing.
 */
#include "engine/render/gpu/Shader.h"

#include <epoxy/gl.h>

#include <glm/gtc/type_ptr.hpp>

#include "engine/core/Log.h"

namespace {

constexpr std::string_view Head =
    "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2DShadow;\n#line 1\n";

GLuint Compile(GLenum stage, std::string_view name, std::string_view source) {
  const GLuint shader = glCreateShader(stage);
  const GLchar* texts[] = {Head.data(), source.data()};
  // Explicit lengths, because a `string_view` need not end in a zero.
  const GLint lengths[] = {GLint(Head.size()), GLint(source.size())};
  glShaderSource(shader, 2, texts, lengths);
  glCompileShader(shader);

  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good) return shader;
  // A longer log is cut off to fit, including its closing zero.
  char text[2000] = "";
  glGetShaderInfoLog(shader, sizeof text, nullptr, text);
  const char* kind = stage == GL_VERTEX_SHADER ? ", vertex stage: " : ", fragment stage: ";
  LogError("Shader " + std::string(name) + kind + text);
  glDeleteShader(shader);
  return 0;
}

GLuint Link(std::string_view name, GLuint vertex, GLuint fragment) {
  // A stage that failed is 0 and has already been logged, so no second message follows.
  if (!vertex || !fragment) return 0;
  const GLuint program = glCreateProgram();
  glAttachShader(program, vertex);
  glAttachShader(program, fragment);
  glLinkProgram(program);

  GLint good = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &good);
  if (good) return program;
  char text[2000] = "";
  glGetProgramInfoLog(program, sizeof text, nullptr, text);
  LogError("Shader " + std::string(name) + ": " + text);
  glDeleteProgram(program);
  return 0;
}

}  // namespace

Shader::Shader(std::string_view name, std::string_view vertex, std::string_view fragment) {
  if (!Gpu::IsOpen()) return;
  const GLuint vertexStage = Compile(GL_VERTEX_SHADER, name, vertex);
  const GLuint fragmentStage = Compile(GL_FRAGMENT_SHADER, name, fragment);
  _program = GpuName(Link(name, vertexStage, fragmentStage));
  // An attached stage is only marked here and lives on until its program is deleted. GL ignores a
  // 0 from a failed stage.
  glDeleteShader(vertexStage);
  glDeleteShader(fragmentStage);
  if (!_program) return;

  GLint count = 0;
  glGetProgramiv(_program.Id(), GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    char text[128];
    GLint size;
    GLenum type;
    glGetActiveUniform(_program.Id(), GLuint(i), sizeof text, nullptr, &size, &type, text);
    const std::string full = text;
    // GL lists an array by its first element: "weights[0]" is stored as "weights", the name that
    // the span setters look up. A name without a bracket stays whole, since `find` then returns
    // `npos`. Members of uniform blocks get location -1, which the setters skip.
    _uniforms.push_back({full.substr(0, full.find('[')), glGetUniformLocation(_program.Id(), text)});
  }
}

Shader::~Shader() {
  if (_program) glDeleteProgram(_program.Id());
}

void Shader::Use() const {
  // A program that failed to link selects 0 here, so the one used before does not stay active in
  // its place.
  if (Gpu::IsOpen()) glUseProgram(_program.Id());
}

// Searches the list one by one; -1 stands for a name that the program lacks, or that the compiler
// dropped as unused.
int Shader::Location(std::string_view name) const {
  if (!_program) return -1;
  for (const Uniform& uniform : _uniforms)
    if (uniform.Name == name) return uniform.Location;
  return -1;
}

void Shader::Set(std::string_view name, int value) const {
  // GL writes to the program in use, not to the one that the location came from. Samplers are set
  // through this overload, too: their value is the number of a texture unit.
  if (const int at = Location(name); at >= 0) glUniform1i(at, value);
}
void Shader::Set(std::string_view name, float value) const {
  if (const int at = Location(name); at >= 0) glUniform1f(at, value);
}
void Shader::Set(std::string_view name, Vec2 value) const {
  if (const int at = Location(name); at >= 0) glUniform2f(at, value.x, value.y);
}
void Shader::Set(std::string_view name, Vec3 value) const {
  if (const int at = Location(name); at >= 0) glUniform3f(at, value.x, value.y, value.z);
}
void Shader::Set(std::string_view name, Vec4 value) const {
  if (const int at = Location(name); at >= 0) glUniform4f(at, value.x, value.y, value.z, value.w);
}
void Shader::Set(std::string_view name, Color value) const { Set(name, Vec4(value.R, value.G, value.B, value.A)); }
void Shader::Set(std::string_view name, const Mat4& value) const {
  // GLM stores matrices column by column, as GL expects them, so nothing is transposed.
  if (const int at = Location(name); at >= 0) glUniformMatrix4fv(at, 1, GL_FALSE, glm::value_ptr(value));
}
void Shader::Set(std::string_view name, std::span<const float> values) const {
  if (const int at = Location(name); at >= 0) glUniform1fv(at, GLsizei(values.size()), values.data());
}
void Shader::Set(std::string_view name, std::span<const Vec4> values) const {
  // Each `Vec4` is four floats in a row, so the address of the first `x` serves for the whole
  // array; the count is in vectors, not floats.
  if (const int at = Location(name); at >= 0) glUniform4fv(at, GLsizei(values.size()), &values.data()->x);
}
