// program.h
// A vertex and a fragment shader, compiled at the first use in each context. An error of the
// compiler is thrown with the program's name.
//
//   Program sky("sky", kVertex, kFragment, {"FOG"});
//   const int light = sky.Uniform("light");
//   sky.Use();
//   sky.Set(light, {0, 1, 0});
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <vector>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d::gpu {

class Program {
 public:
  // The sources begin after "#version 300 es", the precisions and one "#define" for each of
  // `defines`. Attributes name their places: layout(location = 0).
  Program(std::string name, std::string vertex, std::string fragment,
          const std::vector<std::string>& defines = {});

  void Use();
  // How many were compiled in this run: a fight should add none.
  static int compiled();

  // The uniform block of this name reads what is bound there (see UniformRing).
  void Block(std::string name, int binding);

  // A handle that is good in every context; unknown names may be set and do nothing.
  int Uniform(const char* name);
  // 1 to 4 numbers, or a matrix of 3 x 3 or 4 x 4, column by column.
  void Set(int uniform, std::span<const float> numbers);
  void Set(int uniform, std::initializer_list<float> numbers) {
    Set(uniform, std::span<const float>(numbers.begin(), numbers.size()));
  }
  void SetVectors(int uniform, std::span<const float> vectors);  // an array of vec4
  void SetUnit(int uniform, int unit);                           // a sampler

 private:
  void Build();
  int location(int uniform) const { return uniforms_[uniform].location; }

  struct Named {
    std::string name;
    int location;
  };
  std::string name_, vertex_, fragment_;
  Object object_{Object::Kind::Program};
  std::vector<Named> uniforms_;
  std::vector<std::pair<std::string, int>> blocks_;
};

}  // namespace platform::draw2d::gpu
