/*
 * Detects software rendering by known names in GL's renderer string; the first answer is kept, so
 * that call needs a current context.
 */
#include "engine/render/gpu/GraphicsCard.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <string_view>

bool HasGraphicsCard() {
  static const bool has = [] {
    const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    return std::ranges::none_of(std::array{"llvmpipe", "softpipe", "SwiftShader"},
                                [&](std::string_view software) { return renderer.contains(software); });
  }();
  return has;
}
