#pragma once
#include "engine/render/gpu/Shader.h"

/// The programs that draw meshes. They share the vertex stage, in which nearly everything is worked out: a toy has few
/// corners and many pixels. What is left for a pixel is to choose between light, shade and rim.
enum class SurfaceShader { Toon, Unlit, Ground, Shadow };

Shader MakeSurfaceShader(SurfaceShader kind);
