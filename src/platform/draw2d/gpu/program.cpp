/*
 * Builds a GL program from two shader texts when it is first needed in a context, and sets its
 * uniforms. The constructor only puts text together, so it needs no context; `Use` makes the GL
 * object and, when that is new, compiles and links it. Handles from `Uniform` are places in
 * `uniforms_`, whose locations are looked up again after each build, so they outlast the GL
 * object. The setters act on the program in use, so `Use` must come before them.
 */
#include "platform/draw2d/gpu/program.h"

#include <GLES3/gl3.h>

#include <stdexcept>

namespace platform::draw2d::gpu {
namespace {

int allCompiled = 0;

std::string LogOf(GLuint shader) {
  char text[1024] = {};
  glGetShaderInfoLog(shader, sizeof text, nullptr, text);
  return text;
}

void Compile(GLuint program, GLenum kind, const std::string& source, const std::string& name) {
  const GLuint shader = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  const std::string log = done ? "" : LogOf(shader);
  glAttachShader(program, shader);
  glDeleteShader(shader);  // goes with the program
  // Thrown only once the shader is attached and marked for deletion, so that it goes when `Build`
  // deletes the program.
  if (!done) throw std::runtime_error("program " + name + ": " + log);
}

}  // namespace

Program::Program(std::string name, std::string vertex, std::string fragment,
                 const std::vector<std::string>& defines)
    : name_(std::move(name)) {
  std::string head =
      "#version 300 es\nprecision highp float;\nprecision highp int;\n"
      "precision highp sampler2DArray;\nprecision highp sampler2DShadow;\n";
  // GLSL wants "#version" first, so these lines follow it: {"FOG"} adds "#define FOG".
  for (const std::string& define : defines) head += "#define " + define + "\n";
  vertex_ = head + std::move(vertex);
  fragment_ = head + std::move(fragment);
}

void Program::Use() {
  if (object_.Make()) Build();
  glUseProgram(object_.id());
}

void Program::Build() {
  const GLuint id = object_.id();
  try {
    Compile(id, GL_VERTEX_SHADER, vertex_, name_);
    Compile(id, GL_FRAGMENT_SHADER, fragment_, name_);
    glLinkProgram(id);
    GLint done = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &done);
    if (!done) {
      char text[1024] = {};
      glGetProgramInfoLog(id, sizeof text, nullptr, text);
      throw std::runtime_error("program " + name_ + ": " + text);
    }
  } catch (...) {
    // Otherwise the next `Use` would find the object there, skip the build and use a program that
    // never linked.
    object_.Delete();
    throw;
  }
  for (Named& uniform : uniforms_) {
    uniform.location = glGetUniformLocation(id, uniform.name.c_str());
  }
  for (const auto& [name, binding] : blocks_) {
    const GLuint block = glGetUniformBlockIndex(id, name.c_str());
    // A block that the shaders do not use may have no index and is passed over. Bindings are
    // applied only here, so `Block` must be called before the `Use` that builds.
    if (block != GL_INVALID_INDEX) glUniformBlockBinding(id, block, binding);
  }
  ++allCompiled;
}

int Program::compiled() { return allCompiled; }

void Program::Block(std::string name, int binding) {
  blocks_.emplace_back(std::move(name), binding);
}

int Program::Uniform(const char* name) {
  // -1 stands until `Build` looks the name up; GL ignores what is set there.
  const int location = object_.alive() ? glGetUniformLocation(object_.id(), name) : -1;
  uniforms_.push_back({name, location});
  return static_cast<int>(uniforms_.size()) - 1;
}

void Program::Set(int uniform, std::span<const float> numbers) {
  const int at = location(uniform);
  switch (numbers.size()) {
    case 1:
      return glUniform1f(at, numbers[0]);
    case 2:
      return glUniform2fv(at, 1, numbers.data());
    case 3:
      return glUniform3fv(at, 1, numbers.data());
    case 4:
      return glUniform4fv(at, 1, numbers.data());
    case 9:
      return glUniformMatrix3fv(at, 1, GL_FALSE, numbers.data());
    case 16:
      return glUniformMatrix4fv(at, 1, GL_FALSE, numbers.data());
    default:
      throw std::logic_error("a uniform has 1 to 4, 9 or 16 numbers");
  }
}

void Program::SetVectors(int uniform, std::span<const float> vectors) {
  // Counts whole vectors: 8 numbers are 2, and a rest below 4 is dropped.
  glUniform4fv(location(uniform), static_cast<GLsizei>(vectors.size() / 4), vectors.data());
}

void Program::SetUnit(int uniform, int unit) { glUniform1i(location(uniform), unit); }

}  // namespace platform::draw2d::gpu
