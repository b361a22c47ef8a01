/*
 * Pictures are drawn into renderbuffers, which may hold several samples per pixel, and a blit
 * turns them into a plain texture. Bind directs drawing to the renderbuffers, Resolve brings the
 * texture up to date, and CopyTo runs Resolve before it writes to another framebuffer. These
 * methods leave their framebuffer bindings changed, so the caller must bind again before drawing
 * elsewhere.
 */
#include "engine/backend/gles/GlesTarget.h"

#include <GLES3/gl3.h>

namespace engine {

namespace {

constexpr GLsizei kSmoothSamples = 4;

void AddStorage(const GlObject& buffer, GLenum format, GLenum place, GLsizei samples, int width, int height) {
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
}

}  // namespace

GlesTarget::GlesTarget(int width, int height, bool hasSmoothEdges, const std::shared_ptr<GlTrash>& trash)
    : _width(width),
      _height(height),
      _hasSmoothEdges(hasSmoothEdges),
      _color(GlKind::Renderbuffer, trash),
      _depth(GlKind::Renderbuffer, trash),
      _samples(GlKind::Framebuffer, trash),
      _texture(GlKind::Texture, trash),
      _resolved(GlKind::Framebuffer, trash) {
  glBindFramebuffer(GL_FRAMEBUFFER, _samples);
  // With 0 samples the multisample call makes ordinary storage, so both cases share one path.
  // Color and depth need the same count, or the framebuffer is incomplete.
  const GLsizei samples = hasSmoothEdges ? kSmoothSamples : 0;
  AddStorage(_color, GL_RGBA8, GL_COLOR_ATTACHMENT0, samples, width, height);
  AddStorage(_depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT, samples, width, height);
  glBindTexture(GL_TEXTURE_2D, _texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glBindFramebuffer(GL_FRAMEBUFFER, _resolved);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _texture, 0);
}

void GlesTarget::Bind() const {
  glBindFramebuffer(GL_FRAMEBUFFER, _samples);
  glViewport(0, 0, _width, _height);
}

uint32_t GlesTarget::Resolve() const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _samples);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _resolved);
  // Only color is copied; depth stays behind in the renderbuffer.
  glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  return _texture;
}

void GlesTarget::CopyTo(uint32_t framebuffer, int width, int height) const {
  Resolve();
  // OpenGL ES can't scale while it resolves samples, so a change of size needs this second blit,
  // from the texture.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _resolved);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  const bool isStretched = width != _width || height != _height;
  glBlitFramebuffer(0, 0, _width, _height, 0, 0, width, height, GL_COLOR_BUFFER_BIT,
                    isStretched ? GL_LINEAR : GL_NEAREST);
}

}  // namespace engine
