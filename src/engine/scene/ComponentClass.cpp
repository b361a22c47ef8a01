#include "engine/scene/ComponentClass.h"

#include "engine/base/Error.h"

namespace engine {

const ComponentClass& ComponentClass::Of(const TypeInfo& type) {
  static std::unordered_map<const TypeInfo*, std::unique_ptr<ComponentClass>> classes;
  std::unique_ptr<ComponentClass>& known = classes[&type];
  if (!known) {
    if (!type.IsA<Component>() || !type.CanCreate())
      throw Argument(std::string(type.Name()) + " is no component class that objects can have");
    // Any address will do: the cast only tells how far the Component part lies from the object's start.
    auto* any = reinterpret_cast<std::byte*>(uintptr_t{1} << 16);
    const ptrdiff_t part = static_cast<std::byte*>(type.Cast(any, Component::StaticType())) - any;
    known.reset(new ComponentClass{type, part, type.HasMark(Steps::kUpdate), type.HasMark(Steps::kLateUpdate),
                                   FieldCopy(type)});
  }
  return *known;
}

std::unique_ptr<Component> ComponentClass::Create() const {
  return std::unique_ptr<Component>(reinterpret_cast<Component*>(static_cast<std::byte*>(type.New()) + part));
}

}  // namespace engine
