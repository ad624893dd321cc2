/*
 * Holds the GLSL sources for four kinds of quad and builds a program from them on demand. Each
 * source is joined with a common head: the vertex one turns pixels into clip space, the fragment
 * one supplies coverage, rounded boxes and the marked extras. Fragments work with premultiplied
 * colours, so scaling a whole vec4 fades it. Attribute locations here have to agree with the field
 * tables in PaintBatches.cpp.
 */
#include "engine/ui/paint/PaintShaders.h"

#include "engine/render/gpu/Shader.h"

namespace {
// Lengths are pixels. Colours leave the vertex shader multiplied by their alpha.
constexpr const char* vertexHead = R"(
uniform vec2 pixels;
layout(location = 0) in vec2 position;
layout(location = 14) in vec3 part;
layout(location = 15) in vec2 shine;
#ifdef MARKED
out vec3 partAt;
out vec2 shineAt;
#endif
vec4 Premultiplied(vec4 color) { return vec4(color.rgb * color.a, color.a); }
void Place() {
  gl_Position = vec4(position / pixels * 2.0 - 1.0, 0, 1);
#ifdef MARKED
  partAt = part;
  shineAt = shine;
#endif
}
)";

// Cover gives half at distance 0, full from half a pixel inside, none from half a pixel outside.
// In Marked, part distances grow inwards and are therefore negated, and a hole's -1 turns its box
// inside out. The shine is at full strength up to a third of the band's half width and gone at 1,
// so the default place of 9 shows none. Twelve vectors allow four shapes, the same limit as
// mostShapes in Painter.cpp.
constexpr const char* fragmentHead = R"(
out vec4 result;
float Cover(float distance) { return clamp(0.5 - distance, 0.0, 1.0); }

// Distance to a box around 0 with round corners, negative inside; radii clockwise from the upper left one.
float Box(vec2 p, vec2 halfSize, vec4 radii) {
  vec2 side = p.x < 0.0 ? radii.xw : radii.yz;
  float radius = p.y < 0.0 ? side.y : side.x;
  vec2 q = abs(p) - halfSize + radius;
  return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - radius;
}

#ifdef MARKED
uniform int clipCount;
uniform vec4 clips[12];  // three each: centre and direction; half size, 1 or -1 for a hole; radii
in vec3 partAt;          // distances into the two half planes of a part; above 0: either will do
in vec2 shineAt;         // place across the band, brightness

vec4 Marked(vec4 color) {
  float part = partAt.z > 0.0 ? max(partAt.x, partAt.y) : min(partAt.x, partAt.y);
  float cover = Cover(-part);
  for (int i = 0; i < clipCount; ++i) {
    vec4 place = clips[i * 3], size = clips[i * 3 + 1];
    vec2 p = gl_FragCoord.xy - place.xy;
    p = vec2(dot(p, place.zw), dot(p, vec2(-place.w, place.z)));
    cover *= Cover(Box(p, size.xy, clips[i * 3 + 2]) * size.z);
  }
  float light = clamp(1.5 - abs(shineAt.x) * 1.5, 0.0, 1.0) * shineAt.y;
  return vec4(mix(color.rgb, vec3(color.a), light), color.a) * cover;
}
#else
vec4 Marked(vec4 color) { return color; }
#endif
)";

// Light and dark stay unmultiplied: their alpha serves as a strength in the fragment shader, which
// scales their colour by the fill's alpha.
constexpr const char* frameVertex = R"(
layout(location = 1) in vec4 place;
layout(location = 2) in vec4 radii;
layout(location = 3) in vec4 widths;
layout(location = 4) in float rim;
layout(location = 5) in vec4 fill;
layout(location = 6) in vec4 line;
layout(location = 7) in vec4 light;
layout(location = 8) in vec4 dark;
layout(location = 9) in vec4 shadow;
out vec2 at;
flat out vec2 halfSize;
flat out vec4 corner, width, fillColor, lineColor, lightColor, darkColor, shadowColor;
flat out float rimWidth;
void main() {
  Place();
  at = place.xy;
  halfSize = place.zw;
  corner = radii;
  width = widths;
  rimWidth = rim;
  fillColor = Premultiplied(fill);
  lineColor = Premultiplied(line);
  lightColor = light;
  darkColor = dark;
  shadowColor = Premultiplied(shadow);
}
)";

// Edges come from shifted copies of the box. With half height 20, outline 2 and edge 4, light
// starts where y + 4 - 20 + 2 passes 0, at y = 14, and reaches up to the outline at 18. The lip
// does the same from below, and the shadow is the box moved down by width.w, seen where the box
// itself doesn't cover it.
constexpr const char* frameFragment = R"(
in vec2 at;
flat in vec2 halfSize;
flat in vec4 corner, width, fillColor, lineColor, lightColor, darkColor, shadowColor;
flat in float rimWidth;
void main() {
  float outside = Box(at, halfSize, corner);
  float lit = Box(at + vec2(0, width.y), halfSize, corner) + width.x + rimWidth;
  float shaded = Box(at - vec2(0, width.z), halfSize, corner) + width.x;
  float dropped = Box(at + vec2(0, width.w), halfSize, corner);

  vec4 color = fillColor;
  color.rgb = mix(color.rgb, lightColor.rgb * color.a, lightColor.a * Cover(-lit));
  color.rgb = mix(color.rgb, darkColor.rgb * color.a, darkColor.a * Cover(-shaded));
  color = mix(lineColor, color, Cover(outside + width.x));
  result = Marked(mix(shadowColor * Cover(dropped), color, Cover(outside)));
}
)";

constexpr const char* plainVertex = R"(
layout(location = 2) in vec4 color;
flat out vec4 tint;
void main() {
  Place();
  tint = Premultiplied(color);
}
)";

constexpr const char* plainFragment = R"(
flat in vec4 tint;
void main() { result = Marked(tint); }
)";

// Rewrites (value - edge) * sharpness + 0.5 as one multiply and one add: edge 0.5 and sharpness 10
// give 10 and -4.5, so a sample of 0.5 is half covered and 0.55 fully.
constexpr const char* fieldVertex = R"(
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 edge;
out vec2 at;
flat out vec4 tint;
flat out vec2 threshold;
void main() {
  Place();
  at = uv;
  tint = Premultiplied(color);
  threshold = vec2(edge.y, 0.5 - edge.x * edge.y);
}
)";

constexpr const char* fieldFragment = R"(
uniform sampler2D picture;
in vec2 at;
flat in vec4 tint;
flat in vec2 threshold;
void main() {
  result = Marked(tint * clamp(texture(picture, at).r * threshold.x + threshold.y, 0.0, 1.0));
}
)";

constexpr const char* pictureVertex = R"(
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 added;
layout(location = 4) in vec2 kind;
out vec2 at;
flat out vec4 tint, glow;
flat out vec2 greyAndStraight;
void main() {
  Place();
  at = uv;
  tint = Premultiplied(color);
  glow = added;
  greyAndStraight = kind;
}
)";

// Straight pictures are multiplied by their alpha first; grey and glow then work on premultiplied
// colour, and glow is scaled by alpha so that clear pixels stay clear.
constexpr const char* pictureFragment = R"(
uniform sampler2D picture;
in vec2 at;
flat in vec4 tint, glow;
flat in vec2 greyAndStraight;
void main() {
  vec4 color = texture(picture, at);
  color.rgb *= mix(1.0, color.a, greyAndStraight.y);
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), greyAndStraight.x);
  color *= tint;
  result = Marked(vec4(mix(color.rgb, glow.rgb * color.a, glow.a), color.a));
}
)";
}  // namespace

const Shader& PaintShaders::Get(PaintProgram program, bool marked) {
  auto& shader = _all[int(program)][marked];
  if (shader) return *shader;
  static constexpr struct {
    const char *name, *vertex, *fragment;
  } sources[] = {{"frame", frameVertex, frameFragment},
                 {"plain", plainVertex, plainFragment},
                 {"field", fieldVertex, fieldFragment},
                 {"picture", pictureVertex, pictureFragment}};
  // Indexed by the enum's value, so the rows above must keep the order of PaintProgram.
  auto& source = sources[int(program)];
  std::string head = marked ? "#define MARKED\n" : "";
  return shader.emplace(source.name, head + vertexHead + source.vertex, head + fragmentHead + source.fragment);
}
