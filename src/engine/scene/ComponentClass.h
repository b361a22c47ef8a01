#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/FieldCopy.h"

namespace engine {

// The properties of a component class that the scene needs frequently.
struct ComponentClass {
  // Throws for a class that is no component, and for an abstract one.
  static const ComponentClass& Of(const TypeInfo& type);

  std::unique_ptr<Component> Create() const;
  std::byte* Start(const Component& component) const {
    return reinterpret_cast<std::byte*>(const_cast<Component*>(&component)) - part;
  }

  const TypeInfo& type;
  ptrdiff_t part;  // the offset of the Component in an object of the class
  bool updates;
  bool updatesLate;
  FieldCopy fields;
};

}  // namespace engine
