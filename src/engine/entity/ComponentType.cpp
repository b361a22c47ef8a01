/*
 * Handles component values through untyped pointers: gives their types numbers, moves and copies
 * values by function or by bytes, and finds the entities in them. EachEntity starts at a type's
 * description; from there VisitFields and VisitEntities call each other down through records,
 * optionals and lists. The visitor gets each entity by reference, so it can change it in place.
 */
#include "engine/entity/ComponentType.h"

#include <cstring>
#include <mutex>

#include "engine/base/Error.h"
#include "engine/log/ReadableName.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

namespace {

void VisitEntities(const ValueKind& kind, void* value, FunctionRef<void(Entity&)> visit);

void VisitFields(const TypeInfo& type, void* object, FunctionRef<void(Entity&)> visit) {
  // Ends the descent. Entity is described too, so without this check the walk would go on into its
  // index and version and visit nothing.
  if (&type == &Entity::StaticType()) return visit(*static_cast<Entity*>(object));
  for (const FieldInfo& field : type.Fields()) VisitEntities(*field.kind, field.In(object), visit);
}

void VisitEntities(const ValueKind& kind, void* value, FunctionRef<void(Entity&)> visit) {
  switch (kind.form) {
    case ValueKind::Form::Record:
      return VisitFields(kind.type(), value, visit);
    case ValueKind::Form::Optional:
      if (void* held = kind.optional->get(value)) VisitEntities(*kind.element, held, visit);
      return;
    case ValueKind::Form::List: {
      size_t count = 0;
      auto* data = static_cast<std::byte*>(kind.list->data(value, count));
      for (size_t i = 0; i < count; ++i) VisitEntities(*kind.element, data + i * kind.element->size, visit);
      return;
    }
    default:
      return;
  }
}

}  // namespace

uint32_t ComponentType::GiveNumber() const {
  static std::mutex mutex;
  static uint32_t newest = 0;
  std::lock_guard lock(mutex);
  // Two threads can both read 0 in Number(); the second to get the lock finds the number here and
  // returns it.
  if (_number == 0) {
    // The last number is 4095, because the pool table has 4096 places and 0 means unused.
    if (newest + 1 == kMostTypes) throw InvalidOperation("Too many types of components");
    _number = ++newest;
  }
  return _number;
}

std::string ComponentType::Name() const {
  return SimpleClassName(_type);
}

bool ComponentType::CanCopy() const {
  // A move function without a copy function marks a type that can't be copied.
  return isCopied && !isCleanup && (functions.copy || !functions.move);
}

void ComponentType::Move(void* to, void* from) const {
  if (functions.move) {
    functions.move(to, from);
  } else if (!isTag) {
    std::memcpy(to, from, size);
  }
}

void ComponentType::Copy(void* to, const void* from) const {
  if (functions.copy) {
    functions.copy(to, from);
  } else if (!isTag) {
    std::memcpy(to, from, size);
  }
}

void ComponentType::EachEntity(void* value, FunctionRef<void(Entity&)> visit) const {
  if (functions.description) VisitFields(functions.description(), value, visit);
  if (!functions.element || !functions.element->functions.description) return;
  const auto& list = *static_cast<const DynamicListBase*>(value);
  for (int i = 0; i < list.Count(); ++i)
    functions.element->EachEntity(static_cast<std::byte*>(list.Data()) + functions.element->size * size_t(i), visit);
}

void Entity::Describe(TypeBuilder<Entity>& t) {
  t.Field("index", &Entity::index);
  t.Field("version", &Entity::version);
}

}  // namespace engine
