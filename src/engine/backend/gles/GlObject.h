#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

enum class GlKind : uint8_t { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

// Collects OpenGL objects to delete on the context's thread. Their owners may be destroyed on any thread.
class GlTrash {
 public:
  void Add(GlKind kind, uint32_t name);
  void Empty();

 private:
  std::mutex _mutex;
  std::vector<std::pair<GlKind, uint32_t>> _names;
};

// Owns an OpenGL object.
class GlObject {
 public:
  GlObject() = default;
  GlObject(GlKind kind, std::shared_ptr<GlTrash> trash);
  GlObject(GlObject&& other) noexcept
      : _kind(other._kind), _name(std::exchange(other._name, 0)), _trash(std::move(other._trash)) {}
  GlObject& operator=(GlObject&& other) noexcept {
    std::swap(_kind, other._kind);
    std::swap(_name, other._name);
    std::swap(_trash, other._trash);
    return *this;
  }
  ~GlObject() {
    if (_name) _trash->Add(_kind, _name);
  }

  operator uint32_t() const { return _name; }

 private:
  GlKind _kind = GlKind::Texture;
  uint32_t _name = 0;
  std::shared_ptr<GlTrash> _trash;
};

}  // namespace engine
