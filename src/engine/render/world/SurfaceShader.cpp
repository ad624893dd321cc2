#include "engine/render/world/SurfaceShader.h"

#include <string>

namespace {

constexpr std::string_view Vertex = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normalAndShell;
layout(location = 2) in vec2 corner;
layout(location = 3) in vec4 row0;
layout(location = 4) in vec4 row1;
layout(location = 5) in vec4 row2;
layout(location = 6) in vec4 albedo;
layout(location = 7) in vec4 emission;     // alpha: size of the iridescence
layout(location = 8) in vec4 rim;
layout(location = 9) in vec4 iridescence;
layout(location = 10) in vec4 style;       // rim edge, rim on the lit side only, outline in pixels, shine

uniform mat4 toClip;
uniform vec4 eye;            // the camera's place and 1, or the way towards it and 0
uniform vec2 pixel;          // the size of one in clip space
uniform vec4 outlineColor;
uniform vec3 sun;            // the way towards it
uniform vec3 litColor, shadeColor;
uniform int lampCount;
uniform vec4 lamps[8];       // place and range
uniform vec4 lampColors[8];
uniform vec4 fogStart, fogEnd, fogGlow;
uniform vec4 fogDistance;    // start, 1 / length, fall-off, 1 where there is fog
uniform vec4 fogHeight;      // upper end, 1 / length, fall-off
uniform vec3 cameraPlace;
uniform vec4 pictureFrame;   // scale and offset
uniform float tileSize;

flat out vec4 light;
flat out vec3 shade;
flat out vec3 edge;
out vec3 facing;             // light, rim, shine: each shows where it is positive
out vec4 haze;               // added light, and how much of the surface is hidden
out vec2 uv;

float Ramp(float value, float falloff) {
  value = clamp(value, 0.0, 1.0);
  return falloff == 1.0 ? value : pow(value, falloff);
}

void main() {
  vec4 local = vec4(position, 1);
  vec3 world = vec3(dot(row0, local), dot(row1, local), dot(row2, local));

#ifdef SHADOW_OF_BODY
  world -= sun * max(world.y, 0.0) / max(sun.y, 0.2);
  world.y = 0.01;
  gl_Position = toClip * vec4(world, 1);
  light = albedo;
  return;
#endif

  gl_Position = toClip * vec4(world, 1);
  light = albedo;
  haze = vec4(0);

#ifdef TOON
  vec3 scales = row0.xyz * row0.xyz + row1.xyz * row1.xyz + row2.xyz * row2.xyz;
  vec3 slanted = normalAndShell.xyz / scales;
  vec3 normal = normalize(vec3(dot(row0.xyz, slanted), dot(row1.xyz, slanted), dot(row2.xyz, slanted)));

  if (normalAndShell.w > 0.5) {
    vec2 out2 = (toClip * vec4(normal, 0)).xy / pixel;
    gl_Position.xy += out2 * inversesqrt(max(dot(out2, out2), 1e-9)) * style.z * pixel * gl_Position.w;
    light = vec4(outlineColor.rgb, albedo.a);
    shade = light.rgb;
    edge = light.rgb;
    facing = vec3(1, -1, -1);
  } else {
    vec3 view = eye.w > 0.5 ? normalize(eye.xyz - world) : eye.xyz;
    float towards = dot(normal, view), lit = dot(normal, sun);
    light = vec4(albedo.rgb * litColor, albedo.a);
    shade = albedo.rgb * shadeColor;
    edge = rim.rgb;
    facing = vec3(lit, style.x - towards - style.y * clamp(-4.0 * lit, 0.0, 2.0),
                  dot(normal, normalize(sun + view)) - 1.0 + 0.2 * style.w);
    if (style.w == 0.0) facing.z = -1.0;

    haze.rgb = emission.rgb;
    if (iridescence.a > 0.0) {
      vec3 rainbow = 0.5 + 0.5 * cos(6.28 * (towards * 1.5 + vec3(0.0, 0.33, 0.67)));
      haze.rgb += rainbow * iridescence.rgb * iridescence.a * smoothstep(emission.a + 0.3, 0.0, towards - emission.a);
    }
    for (int i = 0; i < lampCount; ++i) {
      vec3 way = lamps[i].xyz - (lamps[i].w > 0.0 ? world : vec3(0));
      float near = lamps[i].w > 0.0 ? max(1.0 - length(way) / lamps[i].w, 0.0) : 1.0;
      haze.rgb += albedo.rgb * lampColors[i].rgb * near * max(dot(normal, normalize(way)), 0.0);
    }
  }
#endif

#ifdef GROUND
  uv = world.xz / tileSize;
  shade = rim.rgb * litColor;  // the other tiles
  light.rgb *= litColor;
  for (int i = 0; i < lampCount; ++i) {
    if (lamps[i].w > 0.0)
      haze.rgb += albedo.rgb * lampColors[i].rgb * max(1.0 - distance(lamps[i].xyz, world) / lamps[i].w, 0.0);
  }
  // Marks may lie a little below the ground and still show.
  gl_Position.z = (toClip * vec4(world - vec3(0, 0.05, 0), 1)).z;
#endif
#ifdef UNLIT
  uv = corner * pictureFrame.xy + pictureFrame.zw;
  haze.rgb = emission.rgb;
#endif

  if (fogDistance.w > 0.0) {
    float far = Ramp((distance(world, cameraPlace) - fogDistance.x) * fogDistance.y, fogDistance.z);
    float low = Ramp((fogHeight.x - world.y) * fogHeight.y, fogHeight.z);
    vec4 fog = mix(fogStart, fogEnd, far);
    fog.rgb = mix(fog.rgb, fogGlow.rgb, fogGlow.a);
    float amount = far * low * fog.a;
    haze = vec4(mix(haze.rgb, fog.rgb, amount), amount);
  }
}
)";

constexpr std::string_view Fragment = R"(
flat in vec4 light;
flat in vec3 shade;
flat in vec3 edge;
in vec3 facing;
in vec4 haze;
in vec2 uv;
uniform sampler2D picture;
out vec4 color;

void main() {
#ifdef TOON
  // A ramp a little wider than a pixel keeps the borders of the tones smooth.
  vec3 shown = clamp(facing * 24.0 + 0.5, 0.0, 1.0);
  vec3 tone = mix(mix(shade, light.rgb, shown.x), edge, shown.y);
  tone += shown.z * 0.25 * (1.0 - tone);
  color = vec4(tone * (1.0 - haze.a) + haze.rgb, light.a);
#elif defined(GROUND)
  vec2 tile = floor(uv);
  vec3 tone = fract((tile.x + tile.y) * 0.5) < 0.25 ? light.rgb : shade;
  color = vec4(tone * (1.0 - haze.a) + haze.rgb, 1);
#elif defined(UNLIT)
  color = texture(picture, uv) * light;
  color.rgb = color.rgb * (1.0 - haze.a) + haze.rgb;
#else
  color = light;
#endif
}
)";

}  // namespace

Shader MakeSurfaceShader(SurfaceShader kind) {
  static constexpr struct {
    std::string_view Name, Define;
  } Variants[] = {{"Toon", "#define TOON\n"},
                  {"Unlit", "#define UNLIT\n"},
                  {"Ground", "#define GROUND\n"},
                  {"Shadow", "#define SHADOW_OF_BODY\n"}};
  const auto& [name, define] = Variants[int(kind)];
  return Shader(name, std::string(define) + std::string(Vertex), std::string(define) + std::string(Fragment));
}
