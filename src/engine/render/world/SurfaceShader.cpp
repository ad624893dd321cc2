/*
 * Holds one vertex and one fragment source for every way a mesh is drawn and builds the program
 * asked for. MakeSurfaceShader puts the defines of the kind in front of both, and the preprocessor
 * keeps the matching branch of each. What a vertex branch puts out must therefore be what the
 * fragment branch of the same define takes in. Place, normal and colours of an instance are read
 * the same way in the branches that need them.
 */
#include "engine/render/world/SurfaceShader.h"

#include <string>

namespace {

// Stands before both sources, as both unpack colours. The lowest byte is red: 0xFF0000FF is opaque
// red.
constexpr std::string_view Colors = R"(
// Four bytes, red first.
vec4 colorOf(uint bytes) {
  return vec4(uvec4(bytes, bytes >> 8, bytes >> 16, bytes >> 24) & 255u) / 255.0;
}
)";

// Normals are divided by the squared scale of each axis before they are turned, so they stay
// upright on unevenly scaled meshes: with x doubled, (1, 1, 0) becomes (0.5, 1, 0) before it gets
// length 1. Toon sends signed distances to its borders instead of colours. Its shine compares the
// normal with the direction halfway between sun and viewer: at 0 the value is at most -0.05 and
// shows nothing, at 1 the spot begins at a cosine of 0.85. Ground works out lamps and fog at the
// vertices, so its mesh must be fine enough to show them.
constexpr std::string_view Vertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 corner;
layout(location = 3) in vec4 row0;
layout(location = 4) in vec4 row1;
layout(location = 5) in vec4 row2;
layout(location = 6) in uvec4 colors;    // light, shade, rim, iridescence
layout(location = 7) in vec4 style;      // rim edge, rim only on the lit side, shine, size of the iridescence

uniform mat4 toClip;
uniform vec4 eye;                        // the camera's place and 1, or the way towards it and 0
uniform vec3 sun;                        // the way towards it
uniform float sink;                      // how much deeper than it lies something is sorted

vec4 clipOf(vec3 place) {
  vec4 clip = toClip * vec4(place, 1);
  clip.z = (toClip * vec4(place - vec3(0, sink, 0), 1)).z;
  return clip;
}

vec3 world() {
  vec4 local = vec4(position, 1);
  return vec3(dot(row0, local), dot(row1, local), dot(row2, local));
}

vec3 turnedNormal() {
  vec3 scales = row0.xyz * row0.xyz + row1.xyz * row1.xyz + row2.xyz * row2.xyz;
  vec3 slanted = normal / scales;
  vec3 turned = vec3(dot(row0.xyz, slanted), dot(row1.xyz, slanted), dot(row2.xyz, slanted));
  return turned * inversesqrt(dot(turned, turned));
}

#if defined(TOON)
flat out uvec3 tones;                    // light, shade, rim: one value for all, since each costs every triangle time
out vec3 facing;                         // light, rim, shine: each shows where it is positive
#ifdef IRIDESCENT
out vec3 rainbow;
#endif

void main() {
  vec3 place = world(), way = turnedNormal();
  vec3 view = eye.w > 0.5 ? normalize(eye.xyz - place) : eye.xyz;
  float towards = dot(way, view), lit = dot(way, sun);
  gl_Position = toClip * vec4(place, 1);
  tones = colors.xyz;
  facing = vec3(lit, style.x - towards - style.y * clamp(-4.0 * lit, 0.0, 2.0),
                (lit + towards) * inversesqrt(2.0 + 2.0 * dot(sun, view)) - 1.05 + 0.2 * style.z);
#ifdef IRIDESCENT
  vec4 iridescence = colorOf(colors.w);
  vec3 waves = 0.5 + 0.5 * cos(6.28 * (towards * 1.5 + vec3(0.0, 0.33, 0.67)));
  rainbow = 0.6 * waves * iridescence.rgb * iridescence.a * smoothstep(style.w + 0.3, 0.0, towards - style.w);
#endif
}

#elif defined(UNLIT)
uniform vec4 pictureFrame;               // scale and offset
flat out vec4 light;
flat out vec3 added;
out vec2 uv;

void main() {
  gl_Position = clipOf(world());
  light = colorOf(colors.x);
  added = colorOf(colors.z).rgb;
  uv = corner * pictureFrame.xy + pictureFrame.zw;
}

#elif defined(GROUND)
uniform vec4 lamps[8], lampColors[8];    // place and range
uniform int lampCount;
uniform vec4 fogStart, fogEnd, fogGlow;
uniform vec4 fogDistance;                // start, end, fall-off, 1 where there is fog
uniform vec3 fogHeight;
uniform vec3 cameraPlace;
uniform float tileSize;
flat out vec4 light;
flat out vec3 shade;
out vec3 haze;                           // what fog and lamps add
out float clear;                         // what it leaves of the ground
out vec2 uv;

float Ramp(float value, float from, float to, float falloff) {
  return pow(clamp((value - from) / max(to - from, 1e-4), 0.0, 1.0), falloff);
}

void main() {
  vec3 place = world();
  gl_Position = clipOf(place);
  light = colorOf(colors.x);
  shade = colorOf(colors.y).rgb;
  uv = place.xz / tileSize;
  vec3 lamp = vec3(0);
  for (int i = 0; i < lampCount; ++i)
    lamp += lampColors[i].rgb * max(1.0 - distance(lamps[i].xyz, place) / lamps[i].w, 0.0);
  float far = Ramp(distance(place, cameraPlace), fogDistance.x, fogDistance.y, fogDistance.z);
  float low = 1.0 - Ramp(place.y, fogHeight.x, fogHeight.y, 1.0 / max(fogHeight.z, 0.01));
  vec4 fog = mix(fogStart, fogEnd, far);
  float hidden = far * low * fog.a * fogDistance.w;
  clear = 1.0 - hidden;
  haze = mix(fog.rgb, fogGlow.rgb, fogGlow.a) * hidden + lamp * light.rgb * clear;
}

#else
flat out vec4 light;

void main() {
  vec3 place = world();
  place -= sun * max(place.y, 0.0) / max(sun.y, 0.2);
  place.y = 0.01;
  gl_Position = clipOf(place);
  light = vec4(0.169, 0.106, 0.2, 0.28);
}
#endif
)";

// Toon's factor of 24 turns a border into a ramp from -1/48 to 1/48, with half of each tone at 0.
// Rim is laid over light and shade, and shine moves the result a quarter of the way to white.
// Ground sums the numbers of a tile: an even sum leaves a fraction of 0 and takes the light
// colour, an odd one 0.5 and the shade, below zero too.
constexpr std::string_view Fragment = R"(
out vec4 color;

#if defined(TOON)
flat in uvec3 tones;
in vec3 facing;
#ifdef IRIDESCENT
in vec3 rainbow;
#endif
void main() {
  // A ramp a little wider than a pixel keeps the borders of the tones smooth.
  vec3 shown = clamp(facing * 24.0 + 0.5, 0.0, 1.0);
  vec4 light = colorOf(tones.x);
  vec3 tone = mix(mix(colorOf(tones.y).rgb, light.rgb, shown.x), colorOf(tones.z).rgb, shown.y);
  tone += shown.z * 0.25 * (1.0 - tone);
#ifdef IRIDESCENT
  tone += rainbow;
#endif
  color = vec4(tone, light.a);
}

#elif defined(UNLIT)
uniform sampler2D picture;
flat in vec4 light;
flat in vec3 added;
in vec2 uv;
void main() {
  color = texture(picture, uv);
  color = vec4(color.rgb * light.rgb + added, color.a * light.a);
}

#elif defined(GROUND)
flat in vec4 light;
flat in vec3 shade;
in vec3 haze;
in float clear;
in vec2 uv;
void main() {
  vec2 tile = floor(uv);
  vec3 tone = fract((tile.x + tile.y) * 0.5) < 0.25 ? light.rgb : shade;
  color = vec4(tone * clear + haze, 1);
}

#else
flat in vec4 light;
void main() { color = light; }
#endif
)";

}  // namespace

// The last #else of both sources is the body shadow. It slides each point along the sun's rays
// down to the ground: at height 2 with a sun of (0.6, 0.8, 0) it moves by 1.5 against x. Taking
// the sun's height as at least 0.2 keeps shadows from growing without end when it is low, and the
// height of 0.01 keeps them just above the ground.
Shader MakeSurfaceShader(SurfaceShader kind) {
  // In the order of the enum, whose value is the index: a new kind needs its row at the same
  // place, and SurfaceShaderCount must grow with it.
  static constexpr struct {
    std::string_view Name, Define;
  } variants[SurfaceShaderCount] = {{"Toon", "#define TOON\n"},
                                    {"Iridescent", "#define TOON\n#define IRIDESCENT\n"},
                                    {"Unlit", "#define UNLIT\n"},
                                    {"Ground", "#define GROUND\n"},
                                    {"Body shadow", "#define BODY_SHADOW\n"}};
  const auto& [name, define] = variants[int(kind)];
  // Both stages get the same head, or their branches wouldn't fit together.
  const std::string head = std::string(define) + std::string(Colors);
  return Shader(name, head + std::string(Vertex), head + std::string(Fragment));
}
