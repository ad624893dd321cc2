/*
 * Holds the process-wide record of the open context and passes drawing state on to GL. `Display`
 * opens and closes the record and keeps the screen size current; `Draw` picks the target that
 * later viewports, clears and captures refer to. `Set` compares with the last state sent, and
 * `GpuName` compares its context number with the current one.
 */
#include "engine/render/gpu/Gpu.h"

#include <epoxy/gl.h>

#include <utility>

#include "engine/render/gpu/RenderTarget.h"

namespace {

struct {
  unsigned Context = 0;  // 0 while closed, else a number that no earlier context had
  unsigned LastContext = 0;
  Int2 ScreenSize{0, 0}, TargetSize{0, 0};
  // Empty after opening: the driver's state then counts as unknown, and the first `Set` sends
  // every field.
  std::optional<DrawState> State;
} gpu;

void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

void SetBlend(Blend blend) {
  Switch(GL_BLEND, blend != Blend::None);
  // Alpha is added up as coverage, so that pictures of render targets can be laid over others.
  switch (blend) {
    case Blend::None: break;
    // Half-covering paint over alpha 0.5 gives 0.5 + 0.5 * 0.5 = 0.75. The colour's factors would
    // give 0.5 for alpha as well.
    case Blend::Alpha: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    case Blend::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    // Light is added to the colour, while the target's alpha stays as it was; `Multiply` keeps it,
    // too.
    case Blend::Add: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
    case Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
  }
}

}  // namespace

bool Gpu::IsOpen() { return gpu.Context != 0; }

void Gpu::Opened(Int2 size) {
  // The count goes on across displays: after contexts 1 and 2, a name from 1 can't pass for one of
  // 2.
  gpu = {.Context = gpu.LastContext + 1, .LastContext = gpu.LastContext + 1, .ScreenSize = size, .TargetSize = size};
  // Rows are packed without gaps. GL's default of 4 would expect a row of 3 bytes to take up 4.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glDepthFunc(GL_LEQUAL);
  // For `Once`: a pixel passes while its stencil is 0 and is then raised to 1, so the next
  // triangle fails there.
  glStencilFunc(GL_EQUAL, 0, 0xff);
  glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
}

void Gpu::Closed() { gpu.Context = 0; }

void Gpu::SetScreenSize(Int2 size) { gpu.ScreenSize = size; }
Int2 Gpu::ScreenSize() { return gpu.ScreenSize; }

void Gpu::Draw(const RenderTarget* target) {
  if (!IsOpen()) return;
  glBindFramebuffer(GL_FRAMEBUFFER, target ? target->Id() : 0);
  gpu.TargetSize = target ? target->Size() : gpu.ScreenSize;
  // A clip left over from the previous target would cut off clears and copies as well.
  SetClip({});
  SetViewport({{0, 0}, gpu.TargetSize});
}

void Gpu::SetViewport(Rect pixels) {
  if (!IsOpen()) return;
  glViewport(int(pixels.Min.x), int(pixels.Min.y), int(pixels.Size.x), int(pixels.Size.y));
}

void Gpu::SetClip(std::optional<Rect> pixels) {
  if (!IsOpen()) return;
  Switch(GL_SCISSOR_TEST, pixels.has_value());
  if (!pixels) return;
  // GL rejects negative sizes and would keep the old clip; a size of 0 hides everything.
  const Vec2 size = glm::max(pixels->Size, Vec2(0));
  glScissor(int(pixels->Min.x), int(pixels->Min.y), int(size.x), int(size.y));
}

void Gpu::Clear(std::optional<Color> color, bool depth) {
  if (!IsOpen()) return;
  // This replaces the caller's state, so `Set` is needed again before the next draw.
  Set({});  // masks hold back a clear as well
  if (color) glClearColor(color->R, color->G, color->B, color->A);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0));
}

void Gpu::Set(const DrawState& state) {
  if (!IsOpen() || gpu.State == state) return;
  const auto changed = [&](auto member) { return !gpu.State || gpu.State.value().*member != state.*member; };

  if (changed(&DrawState::Mix)) SetBlend(state.Mix);
  if (changed(&DrawState::Faces)) {
    Switch(GL_CULL_FACE, state.Faces != Cull::None);
    if (state.Faces != Cull::None) glCullFace(state.Faces == Cull::Back ? GL_BACK : GL_FRONT);
  }
  if (changed(&DrawState::DepthTest)) Switch(GL_DEPTH_TEST, state.DepthTest);
  if (changed(&DrawState::DepthWrite)) glDepthMask(state.DepthWrite);
  if (changed(&DrawState::ColorWrite)) {
    const GLboolean on = state.ColorWrite;
    glColorMask(on, on, on, on);
  }
  if (changed(&DrawState::Once)) Switch(GL_STENCIL_TEST, state.Once);
  // Changing these GL switches past `Set` would make this copy wrong, and later changes could be
  // skipped.
  gpu.State = state;
}

Bitmap Gpu::Capture() {
  if (!IsOpen()) return {};
  Bitmap image(gpu.TargetSize.x, gpu.TargetSize.y);
  glReadPixels(0, 0, image.Width, image.Height, GL_RGBA, GL_UNSIGNED_BYTE, image.Pixels.data());
  return image;
}

void Gpu::Finish() {
  if (IsOpen()) glFinish();
}

GpuName::GpuName(unsigned id) : _id(id), _context(gpu.Context) {}
GpuName::GpuName(GpuName&& other) noexcept : _id(std::exchange(other._id, 0)), _context(other._context) {}

GpuName& GpuName::operator=(GpuName&& other) noexcept {
  // Swapping hands the old object to `other`, whose owner deletes it in its destructor. The
  // owners' defaulted move assignments rely on this.
  std::swap(_id, other._id);
  std::swap(_context, other._context);
  return *this;
}

unsigned GpuName::Id() const { return _context == gpu.Context ? _id : 0; }
