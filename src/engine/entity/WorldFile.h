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

// Keeps worlds as bytes: the components that it knows, by name. Others are left out.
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
    std::function<bool(ByteReader&, void*)> read;  // into a default value; false: broken
  };

  // A tag, or a component whose described fields are all that counts.
  template <class T>
  void Add(std::string_view name) {
    AddDescribed(name, componentType<T>, &Make<T>);
  }
  // One that writes itself, by functions void(ByteWriter&, const T&) and bool(ByteReader&, T&). What is read may come
  // from anywhere: check counts before allocating.
  template <class T, class Write, class Read>
  void Add(std::string_view name, Write write, Read read) {
    _entries.push_back({std::string(name), &componentType<T>, &Make<T>,
                        [write](ByteWriter& w, const void* value) { write(w, *static_cast<const T*>(value)); },
                        [read](ByteReader& r, void* value) { return read(r, *static_cast<T*>(value)); }});
  }

  // All entities that have one of these components. Entities that they name are named again after loading, unless they
  // are missing from the file.
  std::vector<uint8_t> Save(World& world) const;
  // Adds the entities in the order of their saving. False, with a Warn, and nothing added when the bytes are broken.
  // Unknown components are passed over.
  bool Load(std::span<const uint8_t> bytes, World& world) const;

  // Gives all entities to another world, with every component. The first one is empty then and may be filled again.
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

// Transforms and links.
void AddEntityFileTypes(WorldFile& file);

}  // namespace engine
