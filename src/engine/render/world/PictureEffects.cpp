/*
 * Lets the world be drawn into a picture of its own and brings that to the screen with effects.
 * Begin gives the target to draw into, and End, called with the same settings, runs the material
 * passes, the glow and one final shader over it. The picture is in _world after each step,
 * whichever way it got there. Targets and shaders are kept between pictures and made anew when a
 * size changes or a variant is first needed.
 */
#include "engine/render/world/PictureEffects.h"

#include <glm/common.hpp>

#include <string>

#include "engine/render/gpu/GraphicsCard.h"

namespace {

constexpr int SamplesOfPixel = 4;

// The lookup is a strip of N squares, each N by N: red runs across a square, green up it, and blue
// chooses the square. With N = 16, a blue of 0.5 lands at 7.5, so squares 7 and 8 are mixed half
// and half. The half pixel added to red and green aims at pixel centres and keeps filtering from
// reaching into the next square.
constexpr std::string_view Final = R"(
uniform sampler2D picture, glow, lookup;
uniform float intensity, lookupSize;
in vec2 uv;
out vec4 color;

#ifdef SMOOTH
uniform vec2 pixel;
vec3 At(vec2 shift) { return textureLod(picture, uv + shift * pixel, 0.0).rgb; }
float Brightness(vec3 c) { return dot(c, vec3(0.3, 0.59, 0.11)); }

// Along an edge neighbours are alike; mixing with them rounds off its steps.
vec3 Picture() {
  vec3 left = At(vec2(-1, 0)), right = At(vec2(1, 0)), below = At(vec2(0, -1)), above = At(vec2(0, 1));
  float across = abs(Brightness(left - right)), up = abs(Brightness(above - below));
  vec3 along = across > up ? above + below : left + right;
  return mix(At(vec2(0)), along * 0.5, clamp(max(across, up) * 8.0, 0.0, 1.0) * 0.6);
}
#else
vec3 Picture() { return texture(picture, uv).rgb; }
#endif

void main() {
  vec3 tone = Picture();
#ifdef GLOW
  tone += texture(glow, uv).rgb * intensity * (1.0 - tone);
#endif
#ifdef LOOKUP
  vec3 at = clamp(tone, 0.0, 1.0) * (lookupSize - 1.0);
  float square = floor(at.b);
  vec2 inside = (at.rg + 0.5) / vec2(lookupSize * lookupSize, lookupSize);
  vec3 a = textureLod(lookup, inside + vec2(square / lookupSize, 0), 0.0).rgb;
  vec3 b = textureLod(lookup, inside + vec2(min(square + 1.0, lookupSize - 1.0) / lookupSize, 0), 0.0).rgb;
  tone = mix(a, b, at.b - square);
#endif
  color = vec4(tone, 1);
}
)";

// Pure red has a weakest part of 0, so its light is held at 0.4, while white reaches 1. The fourth
// power then lets the glow set in softly above the threshold.
constexpr std::string_view Bright = R"(
uniform sampler2D picture;
uniform vec2 threshold;
in vec2 uv;
out vec4 color;
void main() {
  vec3 tone = texture(picture, uv).rgb;
  // Only strong light glows, not a plainly coloured field: the weakest part must be bright, too.
  float light = min(max(tone.r, max(tone.g, tone.b)), 0.4 + 0.6 * min(tone.r, min(tone.g, tone.b)));
  float excess = clamp(light - threshold.x, 0.0, threshold.y) / max(1.0 - threshold.x, 0.01);
  color = vec4(tone * 0.6 * excess * excess * excess * excess, 1);
}
)";

// The weights add up to one, 0.227 + 2 * 0.316 + 2 * 0.0705, so repeated rounds spread the light
// without changing its sum.
constexpr std::string_view Spread = R"(
uniform sampler2D picture;
uniform vec2 way;
in vec2 uv;
out vec4 color;
void main() {
  color = texture(picture, uv) * 0.227;
  color += (texture(picture, uv + way * 1.385) + texture(picture, uv - way * 1.385)) * 0.316;
  color += (texture(picture, uv + way * 3.231) + texture(picture, uv - way * 3.231)) * 0.0705;
}
)";

/// Several samples of each pixel look best, and cost a processor too much.
bool TakesSamples(const PictureSettings& settings) { return settings.Smooth && HasGraphicsCard(); }

void Resize(RenderTarget& target, Int2 size, RenderTarget::Parts parts) {
  // Parts aren't compared, so a target must be asked for with the same ones each time.
  if (!target.IsValid() || target.Size() != size) target = RenderTarget(size, parts);
}

}  // namespace

// Null means that nothing is to be done and the world goes straight to the screen.
const RenderTarget* PictureEffects::Begin(const PictureSettings& settings) {
  if (settings.IsPlain()) return nullptr;
  const Vec2 size = Vec2(Gpu::ScreenSize()) * glm::clamp(settings.Scale, 0.1f, 2.f);
  Resize(_world, glm::max(Int2(size + 0.5f), Int2(1)), RenderTarget::Parts::ColorAndDepth);
  if (!TakesSamples(settings)) return &_world;
  // Has the size of _world, into which End copies it, because the later steps read from there.
  if (!_sampled.IsValid() || _sampled.Size() != _world.Size())
    _sampled = RenderTarget(_world.Size(), RenderTarget::Parts::ColorAndDepth, {}, SamplesOfPixel);
  return &_sampled;
}

void PictureEffects::End(const PictureSettings& settings, ImagePass& images) {
  if (settings.IsPlain() || !Gpu::IsOpen()) return;
  if (TakesSamples(settings)) _sampled.CopyTo(&_world);
  for (const Material* material : settings.Passes) {
    Resize(_spare, _world.Size(), RenderTarget::Parts::ColorAndDepth);
    images.Copy(_world.Picture(), &_spare, material);
    // The result becomes the source of the next pass. Both targets have the same size and parts,
    // so they can trade places.
    std::swap(_world, _spare);
  }
  if (settings.Glow) SpreadGlow(settings, images);

  const Shader& shader = FinalShader(settings);
  shader.Use();
  shader.Set("pixel", 1.f / Vec2(_world.Size()));
  _world.Picture().Bind(0);
  if (settings.Glow) {
    shader.Set("glow", 1);
    shader.Set("intensity", settings.GlowIntensity);
    _glow.Picture().Bind(1);
  }
  if (settings.Lookup) {
    shader.Set("lookup", 2);
    // The height of the strip is its number of squares.
    shader.Set("lookupSize", float(settings.Lookup->Size().y));
    settings.Lookup->Bind(2);
  }
  images.Fill(shader, nullptr);
}

void PictureEffects::SpreadGlow(const PictureSettings& settings, ImagePass& images) {
  // An eighth of the size makes the blur cheap and lets a few pixels reach far.
  const Int2 size = glm::max(_world.Size() / 8, Int2(1));
  Resize(_glow, size, RenderTarget::Parts::Color);
  Resize(_glowSpare, size, RenderTarget::Parts::Color);
  if (!_bright.IsValid()) _bright = ImagePass::MakeShader("Bright", Bright);
  if (!_spread.IsValid()) _spread = ImagePass::MakeShader("Spread", Spread);

  _bright.Use();
  _bright.Set("threshold", Vec2(settings.GlowLow, settings.GlowHigh));
  _world.Picture().Bind();
  images.Fill(_bright, &_glow);
  _spread.Use();
  // Each round blurs across into the spare and up back into _glow, so the result ends there for
  // any number of rounds. A quality of 8 gives two; less than 8 gives one, 16 or more gives four.
  for (int round = 0; round < glm::clamp(settings.GlowQuality / 4, 1, 4); ++round) {
    _spread.Set("way", Vec2(1.f / float(size.x), 0));
    _glow.Picture().Bind();
    images.Fill(_spread, &_glowSpare);
    _spread.Set("way", Vec2(0, 1.f / float(size.y)));
    _glowSpare.Picture().Bind();
    images.Fill(_spread, &_glow);
  }
}

const Shader& PictureEffects::FinalShader(const PictureSettings& settings) {
  const bool smoothes = settings.Smooth && !TakesSamples(settings);
  // One bit for each choice: glow with a lookup but no smoothing is 2 + 4 = 6. Smoothing in the
  // shader is for pictures without several samples.
  Shader& shader = _final[smoothes + 2 * settings.Glow + 4 * (settings.Lookup != nullptr)];
  if (shader.IsValid()) return shader;
  std::string defines;
  if (smoothes) defines += "#define SMOOTH\n";
  if (settings.Glow) defines += "#define GLOW\n";
  if (settings.Lookup) defines += "#define LOOKUP\n";
  return shader = ImagePass::MakeShader("Final picture", defines + std::string(Final));
}
