#pragma once
#include "engine/render/gpu/Shader.h"

/// The programs that draw meshes, from one source. Iridescent is Toon with a play of colours, BodyShadow a body
/// pressed flat onto the ground.
enum class SurfaceShader { Toon, Iridescent, Unlit, Ground, BodyShadow };
inline constexpr int SurfaceShaderCount = 5;

Shader MakeSurfaceShader(SurfaceShader kind);
