#pragma once

#include <memory>

#include "engine/scene/Component.h"
#include "engine/scene/FieldCopy.h"

namespace engine {

// What the scene asks again and again about a class of components.
struct ComponentClass {
  // Throws for what is no component, or abstract.
  static const ComponentClass& Of(const TypeInfo& type);

  std::unique_ptr<Component> Create() const;
  std::byte* Start(const Component& component) const {
    return reinterpret_cast<std::byte*>(const_cast<Component*>(&component)) - part;
  }

  const TypeInfo& type;
  ptrdiff_t part;  // where the Component lies in an object of the class
  bool updates;
  bool updatesLate;
  FieldCopy fields;
};

}  // namespace engine
