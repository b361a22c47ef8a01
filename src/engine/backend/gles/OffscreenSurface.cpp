/*
 * Makes an OpenGL ES context without a window and gives it a framebuffer backed by a texture,
 * which ReadPixels copies to memory. The context must come first, because the GL calls in the
 * constructor need it to be current.
 */
#include "engine/backend/gles/OffscreenSurface.h"

#include <stdexcept>

#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

namespace engine {

struct OffscreenSurface::Context {
  Context() {
    const auto getDisplay =
        reinterpret_cast<PFNEGLGETPLATFORMDISPLAYEXTPROC>(eglGetProcAddress("eglGetPlatformDisplayEXT"));
    // Mesa's surfaceless platform needs no window system. Where the function is missing or finds
    // no display, the default display is tried.
    if (getDisplay) display = getDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (display == EGL_NO_DISPLAY) display = eglGetDisplay(EGL_DEFAULT_DISPLAY);
    // EGL_SURFACE_TYPE must be named, because by default EGL picks only configurations that can
    // draw to windows.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_DONT_CARE, EGL_NONE};
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    // The API is bound before the context is created, because it decides the context's kind. The
    // count is checked because eglChooseConfig also succeeds when nothing matches.
    if (!eglInitialize(display, nullptr, nullptr) || !eglBindAPI(EGL_OPENGL_ES_API) ||
        !eglChooseConfig(display, wanted, &config, 1, &count) || count == 0 ||
        (context = eglCreateContext(display, config, EGL_NO_CONTEXT, version)) == EGL_NO_CONTEXT ||
        !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
      // The destructor doesn't run when a constructor throws.
      End();
      throw std::runtime_error("there is no OpenGL ES 3.0 on this machine");
    }
  }
  ~Context() { End(); }

  void End() const {
    // A context that is still current would not be destroyed at once.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    if (context != EGL_NO_CONTEXT) eglDestroyContext(display, context);
    eglTerminate(display);
  }

  EGLDisplay display = EGL_NO_DISPLAY;
  EGLContext context = EGL_NO_CONTEXT;
};

OffscreenSurface::OffscreenSurface(int width, int height)
    : _width(width), _height(height), _context(std::make_unique<Context>()) {
  glGenTextures(1, &_picture);
  glBindTexture(GL_TEXTURE_2D, _picture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  glGenFramebuffers(1, &_framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, _picture, 0);
}

OffscreenSurface::~OffscreenSurface() = default;  // texture and framebuffer end with the context

std::vector<uint8_t> OffscreenSurface::ReadPixels() const {
  std::vector<uint8_t> pixels(static_cast<size_t>(_width) * static_cast<size_t>(_height) * 4);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _framebuffer);
  glReadPixels(0, 0, _width, _height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace engine
