#include "engine/render/gpu/RenderTarget.h"

#include <epoxy/gl.h>

#include "engine/core/Log.h"

namespace {

void MakeDepthTexture(Int2 size) {
  glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT24, size.x, size.y, 0, GL_DEPTH_COMPONENT, GL_UNSIGNED_INT, nullptr);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
}

}  // namespace

RenderTarget::RenderTarget(Int2 size, Parts parts, Texture::Options options) : _texture(size, options) {
  if (!Gpu::IsOpen()) return;
  GLuint id;
  glGenFramebuffers(1, &id);
  _name = GpuName(id);
  glBindFramebuffer(GL_FRAMEBUFFER, id);

  if (parts == Parts::DepthOnly) {
    glBindTexture(GL_TEXTURE_2D, _texture._name.Id());
    MakeDepthTexture(size);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, _texture._name.Id(), 0);
  } else {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture._name.Id(), 0);
  }
  if (parts == Parts::ColorAndDepth) {
    GLuint depth;
    glGenRenderbuffers(1, &depth);
    _depth = GpuName(depth);
    glBindRenderbuffer(GL_RENDERBUFFER, depth);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    LogError("The GPU can't draw into a texture of " + std::to_string(size.x) + " x " + std::to_string(size.y));
  Gpu::Draw(nullptr);
}

RenderTarget::~RenderTarget() {
  if (const GLuint id = _name.Id()) glDeleteFramebuffers(1, &id);
  if (const GLuint id = _depth.Id()) glDeleteRenderbuffers(1, &id);
}
