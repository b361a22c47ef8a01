/*
 * Creates OpenGL objects and deletes them later in batches. A GlObject makes its name in the
 * constructor, which needs a current context; its destructor only puts the name into the shared
 * GlTrash, and Empty deletes the collected names on the context's thread.
 */
#include "engine/backend/gles/GlObject.h"

#include <GLES3/gl3.h>

namespace engine {

void GlTrash::Add(GlKind kind, uint32_t name) {
  std::lock_guard lock(_mutex);
  _names.emplace_back(kind, name);
}

void GlTrash::Empty() {
  std::lock_guard lock(_mutex);
  for (const auto& [kind, name] : _names) {
    switch (kind) {
      case GlKind::Texture:
        glDeleteTextures(1, &name);
        break;
      case GlKind::Buffer:
        glDeleteBuffers(1, &name);
        break;
      case GlKind::VertexArray:
        glDeleteVertexArrays(1, &name);
        break;
      case GlKind::Framebuffer:
        glDeleteFramebuffers(1, &name);
        break;
      case GlKind::Renderbuffer:
        glDeleteRenderbuffers(1, &name);
        break;
      case GlKind::Program:
        glDeleteProgram(name);
        break;
    }
  }
  // Names must not stay in the list: OpenGL may give a deleted name to a new object, which the
  // next call would then delete.
  _names.clear();
}

GlObject::GlObject(GlKind kind, std::shared_ptr<GlTrash> trash) : _kind(kind), _trash(std::move(trash)) {
  switch (kind) {
    case GlKind::Texture:
      glGenTextures(1, &_name);
      break;
    case GlKind::Buffer:
      glGenBuffers(1, &_name);
      break;
    case GlKind::VertexArray:
      glGenVertexArrays(1, &_name);
      break;
    case GlKind::Framebuffer:
      glGenFramebuffers(1, &_name);
      break;
    case GlKind::Renderbuffer:
      glGenRenderbuffers(1, &_name);
      break;
    case GlKind::Program:
      // Programs have no glGen function; a result of 0 means failure, and the destructor skips it.
      _name = glCreateProgram();
      break;
  }
}

}  // namespace engine
