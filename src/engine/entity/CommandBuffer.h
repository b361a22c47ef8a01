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

// Records changes of a world, to be made later and in that order. World::Commands gives the buffers that are played at
// fixed points of the frame; one of your own is played by hand. What a buffer holds at its end is thrown away.
//
// Commands for an entity that is gone are skipped: destroying twice is normal. One that fails is logged, and the next
// is played.
class CommandBuffer {
 public:
  explicit CommandBuffer(World& world);
  CommandBuffer(const CommandBuffer&) = delete;
  CommandBuffer& operator=(const CommandBuffer&) = delete;
  ~CommandBuffer();

  // The entity that will exist after the play-back. Until then it may stand in later commands, in values and in other
  // buffers.
  Entity Create();
  Entity Instantiate(Entity source);
  void Destroy(Entity entity);

  // Overwrites what is there.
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
  // An empty list in place of the one that may be there. Fill it before the play-back.
  template <class T>
  DynamicList<T>& AddList(Entity entity) {
    using List = DynamicList<T>;
    return *new (Record(Operation::Add, entity, &componentType<List>, sizeof(List))) List();
  }
  // To the end of the entity's DynamicList<T>, which is made when there is none.
  template <class T>
  void Append(Entity entity, T element) {
    new (Record(Operation::Append, entity, &componentType<DynamicList<T>>, sizeof(T))) T(std::move(element));
  }

  bool IsEmpty() const { return _commands.empty(); }
  // Makes the changes. What is recorded meanwhile waits for the next time.
  void Play();
  // Forgets them; the reserved entities are given back.
  void Clear();

 private:
  enum class Operation : uint8_t { Create, Instantiate, Destroy, Add, Remove, Append };
  struct Command {
    Operation operation;
    Entity entity;
    const ComponentType* type;
    void* value;  // of Instantiate, none: the source stands in `source`
    Entity source;
  };
  // Memory for values, used again after each play-back.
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

  // Gives the place for a value of that size.
  void* Record(Operation operation, Entity entity, const ComponentType* type, size_t size);
  void Run(const Command& command);
  static void DestroyValue(const Command& command);

  World& _world;
  std::vector<Command> _commands, _playing;
  Arena _values, _playingValues;
  bool _isPlaying = false;
};

}  // namespace engine
