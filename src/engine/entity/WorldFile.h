#pragma once

#include <cstdint>
#include <functional>
#include <new>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/entity/ComponentType.h"
#include "engine/serial/Bytes.h"

namespace engine {

class World;

// Saves and loads worlds as bytes. Only contains components that were added to it, by their names.
//
//   WorldFile file;
//   AddEntityFileTypes(file);
//   AddPhysicsFileTypes(file);
//   std::vector<uint8_t> bytes = file.Save(world);
class WorldFile {
 public:
  struct Entry {
    std::string name;
    const ComponentType* type;
    void (*make)(void* to);
    std::function<void(ByteWriter&, const void*)> write;
    std::function<bool(ByteReader&, void*)> read;  // reads into a default value; false for invalid data
  };

  // Adds a tag, or a component whose described fields are its whole state.
  template <class T>
  void Add(std::string_view name) {
    AddDescribed(name, componentType<T>, &Make<T>);
  }
  // Adds a component with its own functions void(ByteWriter&, const T&) and bool(ByteReader&, T&). The data may come
  // from anywhere: check counts before allocating memory.
  template <class T, class Write, class Read>
  void Add(std::string_view name, Write write, Read read) {
    _entries.push_back({std::string(name), &componentType<T>, &Make<T>,
                        [write](ByteWriter& w, const void* value) { write(w, *static_cast<const T*>(value)); },
                        [read](ByteReader& r, void* value) { return read(r, *static_cast<T*>(value)); }});
  }

  // Saves all entities with at least one of these components. References to entities are restored by Load, unless the
  // entity is missing in the file.
  std::vector<uint8_t> Save(World& world) const;
  // Adds the entities in the order of their saving. False, with a warning in the log and no entities added, for invalid
  // data. Ignores unknown components.
  bool Load(std::span<const uint8_t> bytes, World& world) const;

  // Moves all entities with all components to another world. The source is empty afterwards and can be used again.
  static void MoveAll(World& from, World& to);

 private:
  template <class T>
  static void Make(void* to) {
    new (to) T();
  }
  void AddDescribed(std::string_view name, const ComponentType& type, void (*make)(void* to));
  bool ReadAll(ByteReader& r, World& world, std::vector<Entity>& entities) const;

  std::vector<Entry> _entries;
};

// Adds the components for transforms and links.
void AddEntityFileTypes(WorldFile& file);

}  // namespace engine
