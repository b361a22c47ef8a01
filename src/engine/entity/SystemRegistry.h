#pragma once

#include <memory>
#include <vector>

#include "engine/entity/System.h"

namespace engine {

// The systems that new worlds start with. Each library has one function that adds its own in a fixed order, which is
// also the order where nothing else decides:
//
//   void RegisterDoorSystems(engine::SystemRegistry& r) { r.Add<DoorInteractionSystem, DoorRotatingSystem>(); }
class SystemRegistry {
 public:
  struct Entry {
    const TypeInfo* type;
    std::unique_ptr<System> (*create)();
    void (*place)(SystemPlace&);
  };

  // The program's own.
  static SystemRegistry& Shared();

  // One that is there already stays where it is.
  template <class... T>
  void Add() {
    (Add({&T::StaticType(), []() -> std::unique_ptr<System> { return std::make_unique<T>(); }, &T::Place}), ...);
  }
  const std::vector<Entry>& Entries() const { return _entries; }

 private:
  void Add(const Entry& entry);

  std::vector<Entry> _entries;
};

}  // namespace engine
