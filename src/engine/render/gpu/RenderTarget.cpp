/*
 * Builds framebuffers that draw into a texture or, with several samples, into a renderbuffer, and
 * copies colours between them and the screen. Making a target or copying goes through `Gpu::Draw`,
 * so the current target, viewport and clipping change along the way.
 */
#include "engine/render/gpu/RenderTarget.h"

#include <epoxy/gl.h>

#include "engine/core/Log.h"

namespace {

void MakeDepthTexture(Int2 size) {
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, size.x, size.y, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
  // With comparison on, a shadow sampler returns the test's result instead of the depth: 0.4
  // against a stored 0.5 passes and gives 1.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
}

// Attaches to the framebuffer that is bound now. Colour and depth need equal sample counts, or the
// framebuffer is incomplete.
GpuName AddBuffer(GLenum place, GLenum format, Int2 size, int samples) {
  GLuint id;
  glGenRenderbuffers(1, &id);
  glBindRenderbuffer(GL_RENDERBUFFER, id);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, format, size.x, size.y);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, id);
  return GpuName(id);
}

}  // namespace

RenderTarget::RenderTarget(Int2 size, Parts parts, Texture::Options options, int samples)
    : _size(size), _texture(samples > 1 ? New<Texture>() : New<Texture>(size, options)) {
  if (!Gpu::IsOpen()) return;
  GLuint id;
  glGenFramebuffers(1, &id);
  _name = GpuName(id);
  glBindFramebuffer(GL_FRAMEBUFFER, id);

  if (samples > 1) {
    _samples = AddBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, size, samples);
  } else if (parts == Parts::DepthOnly) {
    glBindTexture(GL_TEXTURE_2D, _texture->_name.Id());
    // Gives the texture new storage with a depth format in place of what its constructor made.
    MakeDepthTexture(size);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _texture->_name.Id(), 0);
  } else {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture->_name.Id(), 0);
  }
  if (parts == Parts::ColorAndDepth)
    _depth = AddBuffer(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, size, samples);
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    LogError("The GPU can't draw into a texture of " + std::to_string(size.x) + " x " + std::to_string(size.y));
  // Leaves the screen as the target: whoever was drawing into another one has to select it again.
  Gpu::Draw(nullptr);
}

RenderTarget::~RenderTarget() {
  if (const GLuint id = _name.Id()) glDeleteFramebuffers(1, &id);
  for (const GpuName* buffer : {&_depth, &_samples})
    if (const GLuint id = buffer->Id()) glDeleteRenderbuffers(1, &id);
}

void RenderTarget::CopyTo(const RenderTarget* other) const {
  if (_name) Copy(_name.Id(), Size(), other);
}

void RenderTarget::CopyFromScreen() const {
  if (_name) Copy(0, Gpu::ScreenSize(), this);
}

void RenderTarget::Copy(unsigned source, Int2 from, const RenderTarget* target) {
  const Int2 to = target ? target->Size() : Gpu::ScreenSize();
  Gpu::Draw(target);
  // `Gpu::Draw` binds its target for reading, too, so the source has to be bound after it.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
  glBlitFramebuffer(0, 0, from.x, from.y, 0, 0, to.x, to.y, GL_COLOR_BUFFER_BIT, from == to ? GL_NEAREST : GL_LINEAR);
  // Binds the target for reading again; otherwise `Gpu::Capture` would read the source.
  Gpu::Draw(target);
}
