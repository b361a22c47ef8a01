/*
 * Records changes as a list of commands, whose values lie in an arena, and later runs them in
 * order on the world. There are two lists and two arenas: one pair records while the other is
 * played. The arena only hands out memory, so each recorded value has to be destroyed here, after
 * its command has run or when it is dropped.
 */
#include "engine/entity/CommandBuffer.h"

#include <algorithm>

#include "engine/entity/World.h"
#include "engine/log/Log.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("CommandBuffer");

}  // namespace

void* CommandBuffer::Arena::Take(size_t bytes) {
  constexpr size_t kPageBytes = 16 * 1024;
  constexpr size_t kAlign = alignof(std::max_align_t);
  // Rounds up so that the next value is aligned as well: with an alignment of 16, 20 bytes take
  // 32.
  bytes = (bytes + kAlign - 1) / kAlign * kAlign;
  // Goes on to the first later page with enough room. The rest of a page that is passed over stays
  // unused until Reset.
  while (_page < _pages.size() && _used + bytes > _pages[_page].size) {
    ++_page;
    _used = 0;
  }
  if (_page == _pages.size()) {
    // A value above 16 KiB gets a page of exactly its rounded size.
    const size_t size = std::max(bytes, kPageBytes);
    _pages.push_back({std::make_unique_for_overwrite<std::byte[]>(size), size});
  }
  void* place = _pages[_page].bytes.get() + _used;
  _used += bytes;
  return place;
}

// Keeps the pages for the next round. Values must be destroyed before, since their places are
// handed out again.
void CommandBuffer::Arena::Reset() {
  _page = 0;
  _used = 0;
}

CommandBuffer::CommandBuffer(World& world) : _world(world) {}

CommandBuffer::~CommandBuffer() {
  Clear();
}

Entity CommandBuffer::Create() {
  // Reserved at once, so that later commands can already name the entity; it begins to exist in
  // Run.
  const Entity entity = _world.Entities().Reserve();
  Record(Operation::Create, entity, nullptr, 0);
  return entity;
}

Entity CommandBuffer::Instantiate(Entity source) {
  const Entity entity = _world.Entities().Reserve();
  Record(Operation::Instantiate, entity, nullptr, 0);
  _commands.back().source = source;
  return entity;
}

void CommandBuffer::Destroy(Entity entity) {
  Record(Operation::Destroy, entity, nullptr, 0);
}

void* CommandBuffer::Record(Operation operation, Entity entity, const ComponentType* type, size_t size) {
  void* value = size ? _values.Take(size) : nullptr;
  _commands.push_back({operation, entity, type, value, {}});
  return value;
}

void CommandBuffer::Play() {
  // A call from within a running command returns here, because the outer loop is still reading
  // _playing.
  if (_isPlaying) return;
  _isPlaying = true;
  // After the swap, commands recorded during playback go to the other list and arena, so the
  // loop's list doesn't grow under it.
  std::swap(_commands, _playing);
  std::swap(_values, _playingValues);
  for (const Command& command : _playing) {
    try {
      Run(command);
    } catch (...) {
      kLog.Error(std::current_exception(), "A recorded change failed (World={World})", _world.Name());
    }
    // Also reached after a failure, so the value is destroyed exactly once either way.
    DestroyValue(command);
  }
  _playing.clear();
  _playingValues.Reset();
  _isPlaying = false;
}

void CommandBuffer::Run(const Command& command) {
  EntityStore& entities = _world.Entities();
  switch (command.operation) {
    case Operation::Create:
      return entities.Begin(command.entity);
    case Operation::Instantiate:
      return _world.CopyTo(command.entity, command.source);
    case Operation::Destroy:
      return _world.Destroy(command.entity);
    case Operation::Add:
      entities.Add(command.entity, *command.type, command.value);
      return;
    case Operation::Remove:
      return entities.Remove(command.entity, *command.type);
    case Operation::Append:
      return entities.Append(command.entity, *command.type, command.value);
  }
}

void CommandBuffer::DestroyValue(const Command& command) {
  if (command.operation == Operation::Add) command.type->Destroy(command.value);
  // The command's type is the list, but the value is a single element, so the element's type has
  // to destroy it.
  if (command.operation == Operation::Append) command.type->functions.element->Destroy(command.value);
}

// Affects only waiting commands, not those being played. Reserved entities are given back, as no
// playback will make them.
void CommandBuffer::Clear() {
  for (const Command& command : _commands) {
    DestroyValue(command);
    if (command.operation == Operation::Create || command.operation == Operation::Instantiate)
      _world.Entities().Free(command.entity);
  }
  _commands.clear();
  _values.Reset();
}

}  // namespace engine
