#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace engine {

enum class GlKind : uint8_t { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

// Objects of the context whose owners are gone. These may end on any thread, the context's objects only on its own.
class GlTrash {
 public:
  void Add(GlKind kind, uint32_t name);
  void Empty();

 private:
  std::mutex _mutex;
  std::vector<std::pair<GlKind, uint32_t>> _names;
};

// Owns an object of the context.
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
