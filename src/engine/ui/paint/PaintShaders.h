#pragma once
#include <string>

class Shader;

/// What a quad is drawn with.
enum class PaintProgram {
  Frame,    ///< FrameVertex: boxes with all their edges.
  Plain,    ///< FieldVertex: one colour.
  Field,    ///< FieldVertex: letters and icons.
  Picture,  ///< PictureVertex.
};

/// Makes the program. The marked form knows clips, parts and shine, which most quads do without: each line of a shader
/// costs where a processor draws in the place of a graphics card.
Shader MakePaintShader(PaintProgram program, bool marked);
