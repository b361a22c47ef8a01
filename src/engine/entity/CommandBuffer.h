#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

#include "engine/entity/ComponentType.h"
#include "engine/entity/Entity.h"

namespace engine {

class World;

// Records changes of a world, which are made later in the same order. World::Commands returns the buffers that are
// played at fixed points of the frame; for other buffers, call Play. Destroying a buffer drops its commands.
//
// Commands for destroyed entities are skipped, so an entity may be destroyed twice. A failing command is logged, and
// the next one is played.
class CommandBuffer {
 public:
  explicit CommandBuffer(World& world);
  CommandBuffer(const CommandBuffer&) = delete;
  CommandBuffer& operator=(const CommandBuffer&) = delete;
  ~CommandBuffer();

  // Returns the entity that the playback will make. Until then, it may only be used in later commands, in component
  // values and in other buffers.
  Entity Create();
  Entity Instantiate(Entity source);
  void Destroy(Entity entity);

  // Replaces an existing component.
  template <class T>
  void Add(Entity entity, T value = {}) {
    new (Record(Operation::Add, entity, &componentType<T>, sizeof(T))) T(std::move(value));
  }
  template <class T>
  void Set(Entity entity, T value) {
    Add(entity, std::move(value));
  }
  template <class T>
  void Remove(Entity entity) {
    Record(Operation::Remove, entity, &componentType<T>, 0);
  }
  // Adds an empty list, or replaces the existing one. Fill it before the playback.
  template <class T>
  DynamicList<T>& AddList(Entity entity) {
    using List = DynamicList<T>;
    return *new (Record(Operation::Add, entity, &componentType<List>, sizeof(List))) List();
  }
  // Appends to the entity's DynamicList<T>, which is made if necessary.
  template <class T>
  void Append(Entity entity, T element) {
    new (Record(Operation::Append, entity, &componentType<DynamicList<T>>, sizeof(T))) T(std::move(element));
  }

  bool IsEmpty() const { return _commands.empty(); }
  // Makes the recorded changes. Commands that are recorded meanwhile wait for the next call.
  void Play();
  // Drops the recorded commands and the reserved entities.
  void Clear();

 private:
  enum class Operation : uint8_t { Create, Instantiate, Destroy, Add, Remove, Append };
  struct Command {
    Operation operation;
    Entity entity;
    const ComponentType* type;
    void* value;  // null for Instantiate, which uses `source`
    Entity source;
  };
  // The memory for values, reused after each playback.
  class Arena {
   public:
    void* Take(size_t bytes);
    void Reset();

   private:
    struct Page {
      std::unique_ptr<std::byte[]> bytes;
      size_t size;
    };
    std::vector<Page> _pages;
    size_t _page = 0;
    size_t _used = 0;
  };

  // Returns the memory for a value of that size.
  void* Record(Operation operation, Entity entity, const ComponentType* type, size_t size);
  void Run(const Command& command);
  static void DestroyValue(const Command& command);

  World& _world;
  std::vector<Command> _commands, _playing;
  Arena _values, _playingValues;
  bool _isPlaying = false;
};

}  // namespace engine
