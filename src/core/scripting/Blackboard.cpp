/*
 * Finds script variables by id along a chain of blackboards and reports what goes wrong. A lookup
 * tries the blackboard's own map first and then recurses into the parent, so a variable hides one
 * with the same id further up. A miss in Get or a duplicate in Add is logged, while a wrong type
 * throws.
 */
#include "core/scripting/Blackboard.h"

#include <string>
#include <utility>

#include "engine/base/Error.h"
#include "engine/log/Log.h"

namespace core {

static const engine::Logger kLog = engine::Logger::Get("Blackboard");

// Cast calls this only for a variable that exists, so a missing one gives null instead of an
// exception.
void IBlackboard::ThrowWrongKind(const UniqueId& id, const IBlackboardProperty& property,
                                 const engine::TypeInfo& wanted) {
  throw engine::InvalidOperation("The blackboard property " + id.ToString() + " is a " +
                                 std::string(property.GetType().Name()) + ", not a " + std::string(wanted.Name()));
}

IBlackboardProperty* Blackboard::Get(const UniqueId& id) const {
  const std::shared_ptr<IBlackboardProperty>* own = _properties.Find(id);
  IBlackboardProperty* found = own ? own->get() : _parent ? _parent->Get(id) : nullptr;
  // Runs at each level that misses: an id unknown to a blackboard and its parent is logged twice,
  // first by the parent.
  if (!found) kLog.Error("Blackboard property not found! (propertyId={PropertyId})", id);
  return found;
}

IBlackboardProperty* Blackboard::TryGet(const UniqueId& id) const {
  if (const std::shared_ptr<IBlackboardProperty>* own = _properties.Find(id); own && *own) return own->get();
  return _parent ? _parent->TryGet(id) : nullptr;
}

void Blackboard::Add(const UniqueId& id, std::shared_ptr<IBlackboardProperty> property) {
  if (!_properties.Add(id, std::move(property)))
    kLog.Error("Blackboard already contains property! (propertyId={PropertyId})", id);
}

void Blackboard::Traverse(
    engine::FunctionRef<void(const UniqueId&, const std::shared_ptr<IBlackboardProperty>&)> visitor) const {
  for (const auto& [id, property] : _properties) visitor(id, property);
}

}  // namespace core
