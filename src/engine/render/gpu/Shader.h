#pragma once
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/gpu/Gpu.h"

/// A GPU program. Both sources are GLSL ES 3.00 without the version line; high precision is the default. Attributes
/// take their place by `layout(location = n)`. A fault is logged with the program's name and the line, and then nothing
/// is drawn with it.
class Shader {
public:
  Shader() = default;
  Shader(std::string_view name, std::string_view vertex, std::string_view fragment);
  ~Shader();
  Shader(Shader&&) noexcept = default;
  Shader& operator=(Shader&&) noexcept = default;

  bool IsValid() const { return bool(_program); }
  void Use() const;

  // The program in use must be this one. Names that it lacks are ignored.
  void Set(std::string_view name, int value) const;
  void Set(std::string_view name, float value) const;
  void Set(std::string_view name, Vec2 value) const;
  void Set(std::string_view name, Vec3 value) const;
  void Set(std::string_view name, Vec4 value) const;
  void Set(std::string_view name, Color value) const;
  void Set(std::string_view name, const Mat4& value) const;
  void Set(std::string_view name, std::span<const float> values) const;
  void Set(std::string_view name, std::span<const Vec4> values) const;

private:
  int Location(std::string_view name) const;

  struct Uniform {
    std::string Name;
    int Location;
  };
  GpuName _program;
  std::vector<Uniform> _uniforms;
};
