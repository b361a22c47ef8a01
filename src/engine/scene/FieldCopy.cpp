/*
 * Turns the described fields of a class into a flat list of copy steps, and finds the references
 * inside copied values. The constructor runs Plan once, which descends into nested records and
 * picks a kind of step for each other field. Copy then replays the steps for a pair of objects,
 * and calls ForReferences just for values whose kind can hold references.
 */
#include "engine/scene/FieldCopy.h"

#include "engine/types/FieldInfo.h"

namespace engine {

namespace {

using Form = ValueKind::Form;

bool IsReference(const ValueKind& kind) {
  return kind.form == Form::Custom && kind.element == &valueKind<AnyRef>;
}

// Returns whether a value can hold references. Types that contain themselves are looked at once.
bool CanHoldReferences(const ValueKind& kind, std::vector<const TypeInfo*>& seen) {
  switch (kind.form) {
    case Form::Custom:
      return IsReference(kind);
    case Form::Optional:
    case Form::List:
      return CanHoldReferences(*kind.element, seen);
    case Form::Map:
      return CanHoldReferences(*kind.key, seen) || CanHoldReferences(*kind.element, seen);
    case Form::Pointer:
      return !kind.pointer->share;  // may point to any derived class
    case Form::Record:
      // A type seen before adds nothing: if it could hold references, the search would have ended
      // with true at its first visit.
      if (std::ranges::find(seen, &kind.type()) != seen.end()) return false;
      seen.push_back(&kind.type());
      return std::ranges::any_of(kind.type().Fields(),
                                 [&](const FieldInfo& field) { return CanHoldReferences(*field.kind, seen); });
    default:
      return false;
  }
}

}  // namespace

FieldCopy::FieldCopy(const TypeInfo& type) {
  Plan(type, 0);
}

void FieldCopy::Plan(const TypeInfo& type, uint32_t start) {
  for (const FieldInfo& field : type.Fields()) {
    const ValueKind& kind = *field.kind;
    // Offsets count from the start of the outermost object: a record at 16 with a field at 4 gives
    // 20.
    const uint32_t offset = start + static_cast<uint32_t>(field.offset);
    if (kind.form == Form::Record) {
      Plan(kind.type(), offset);
    } else if (kind.form < Form::Text) {
      Step* last = _steps.empty() ? nullptr : &_steps.back();
      // Extends the last step only if no gap lies between: 4 bytes at 8 and 4 bytes at 12 become
      // one step of 8 bytes at 8, while a field at 24 would start a new step.
      if (last && last->work == Work::Plain && last->offset + last->size == offset) {
        last->size += kind.size;
      } else {
        _steps.push_back({Work::Plain, offset, kind.size, nullptr});
      }
    } else if (IsReference(kind)) {
      _steps.push_back({Work::Reference, offset, 0, nullptr});
    } else {
      std::vector<const TypeInfo*> seen;
      const Work work = CanHoldReferences(kind, seen) ? Work::ValueWithReferences : Work::Value;
      _steps.push_back({work, offset, 0, &kind});
    }
  }
}

void FieldCopy::ForReferences(const ValueKind& kind, void* value, const std::function<void(AnyRef&)>& f) {
  auto forFields = [&](const TypeInfo& type, void* object) {
    for (const FieldInfo& field : type.Fields()) ForReferences(*field.kind, field.In(object), f);
  };
  switch (kind.form) {
    case Form::Custom:
      if (IsReference(kind)) f(*static_cast<AnyRef*>(value));
      return;
    case Form::Record:
      return forFields(kind.type(), value);
    case Form::Pointer:
      // Shared objects are left alone, by the same rule as in CanHoldReferences.
      if (kind.pointer->share) return;
      // The fields come from the type of the object found, which may be derived from the declared
      // one.
      if (ValueKind::PointerOps::Target target = kind.pointer->get(value); target.object)
        forFields(*target.type, target.object);
      return;
    case Form::Optional:
      if (void* held = kind.optional->get(value)) ForReferences(*kind.element, held, f);
      return;
    case Form::List: {
      size_t count = 0;
      auto* element = static_cast<std::byte*>(kind.list->data(value, count));
      for (; count > 0; --count, element += kind.element->size) ForReferences(*kind.element, element, f);
      return;
    }
    case Form::Map:
      // Keys stay as they are: a map wouldn't find its entries by other keys.
      for (size_t i = 0; i < kind.map->count(value); ++i) {
        const void* key = nullptr;
        ForReferences(*kind.element, kind.map->entry(value, i, key), f);
      }
      return;
    default:
      return;
  }
}

}  // namespace engine
