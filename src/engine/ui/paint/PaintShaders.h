#pragma once
#include <optional>

#include "engine/render/gpu/Shader.h"

/// What a quad is drawn with.
enum class PaintProgram {
  Frame,    ///< FrameVertex: boxes with all their edges.
  Plain,    ///< FieldVertex: one colour.
  Field,    ///< FieldVertex: letters and icons.
  Picture,  ///< PictureVertex.
};

/// The programs, each made when it is first needed. The marked form knows clips, parts and shine, which most quads do
/// without: each line of a shader costs where a processor draws in the place of a graphics card.
class PaintShaders {
public:
  const Shader& Get(PaintProgram program, bool marked);

private:
  std::optional<Shader> _all[4][2];
};
