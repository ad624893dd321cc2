/*
 * Draws whole images into a target by covering it with a single triangle. Copy picks a program by
 * the material's shader name, builds it at first use, hands over the material's values and the
 * picture, and leaves the drawing to Fill. Other passes can bring their own fragment stage through
 * MakeShader and Fill.
 */
#include "engine/render/world/ImagePass.h"

namespace {

constexpr std::string_view ImageVertexSource = R"(
layout(location = 0) in vec2 corner;
out vec2 uv;
void main() {
  uv = corner;
  gl_Position = vec4(corner * 2.0 - 1.0, 0, 1);
}
)";

constexpr std::string_view CopyFragment = R"(
uniform sampler2D picture;
in vec2 uv;
out vec4 color;
void main() { color = texture(picture, uv); }
)";

// Takes the middle and nine points to each side, so brightness is kept when the first weight plus
// twice the sum of the others is 1.
constexpr std::string_view BlurFragment = R"(
uniform sampler2D picture;
uniform float _Weights[10];
uniform vec4 _Offsets;
in vec2 uv;
out vec4 color;
void main() {
  color = texture(picture, uv) * _Weights[0];
  for (int i = 1; i < 10; ++i) {
    vec2 way = _Offsets.xy * float(i);
    color += (texture(picture, uv + way) + texture(picture, uv - way)) * _Weights[i];
  }
}
)";

// The edge share is 1 at the border and 0 from a quarter of the picture inwards, where all 25
// samples fall on the same point and the picture stays sharp.
constexpr std::string_view InnerBlurFragment = R"(
uniform sampler2D picture;
uniform vec4 _Color;
in vec2 uv;
out vec4 color;
void main() {
  vec2 fromEdge = min(uv, 1.0 - uv);
  float edge = 1.0 - smoothstep(0.0, 0.25, min(fromEdge.x, fromEdge.y));
  vec4 sum = vec4(0);
  for (int x = -2; x <= 2; ++x)
    for (int y = -2; y <= 2; ++y) sum += texture(picture, uv + vec2(x, y) * 0.006 * edge);
  color = sum / 25.0;
  color.rgb = mix(color.rgb, _Color.rgb, edge * _Color.a);
}
)";

void SetValues(const Shader& shader, const MaterialValues& values) {
  for (const auto& [id, value] : values.Entries()) shader.Set(MaterialValues::NameOf(id), value);
  for (const auto& [id, list] : values.Lists()) shader.Set(MaterialValues::NameOf(id), std::span<const float>(list));
}

}  // namespace

Shader ImagePass::MakeShader(std::string_view name, std::string_view fragment) {
  return Shader(name, ImageVertexSource, fragment);
}

void ImagePass::Fill(const Shader& shader, const RenderTarget* to, const DrawState& state) {
  if (!_triangle.IsValid()) {
    const VertexField corner{0, 2, 0};
    _triangle = Geometry(sizeof(Vec2), {&corner, 1});
    // Corners at 0 and 2 become -1 and 3 in clip space, so the triangle reaches past the target on
    // two sides, and uv runs from 0 to 1 over the part that shows.
    _triangle.SetVertices(std::span<const Vec2>({Vec2(0, 0), Vec2(2, 0), Vec2(0, 2)}));
  }
  Gpu::Draw(to);
  Gpu::Set(state);
  _triangle.Draw(0, 3);
}

void ImagePass::Copy(const Texture& from, const RenderTarget* to, const Material* through) {
  if (!Gpu::IsOpen()) return;
  const std::string_view name = through ? std::string_view(through->Shader()) : "";
  const bool isBlur = name == "Custom/BlurEffect", isInner = name == "Custom/InnerBlur";
  Shader& shader = isBlur ? _blur : isInner ? _innerBlur : _copy;
  if (!shader.IsValid())
    shader = MakeShader("Copy", isBlur ? BlurFragment : isInner ? InnerBlurFragment : CopyFragment);
  // Fill does not call Use itself, so the program has to be in use before it.
  shader.Use();
  if (through) SetValues(shader, through->Values);
  from.Bind();
  Fill(shader, to);
}
