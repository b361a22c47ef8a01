#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/scene/Ref.h"
#include "engine/types/ValueKind.h"

namespace engine {

// Copies the described fields of one class. Prepares a list of steps once, in which adjacent plain fields are copied
// together. References can be replaced during the copy.
class FieldCopy {
 public:
  explicit FieldCopy(const TypeInfo& type);

  // `to` and `from` have to point to the starts of objects of the class.
  template <class Exchange>
  void Copy(std::byte* to, const std::byte* from, Exchange&& exchange) const {
    for (const Step& step : _steps) {
      switch (step.work) {
        case Work::Plain:
          std::memcpy(to + step.offset, from + step.offset, step.size);
          break;
        case Work::Reference:
          *reinterpret_cast<AnyRef*>(to + step.offset) = exchange(*reinterpret_cast<const AnyRef*>(from + step.offset));
          break;
        case Work::Value:
          CopyValue(*step.kind, to + step.offset, from + step.offset);
          break;
        case Work::ValueWithReferences:
          CopyValue(*step.kind, to + step.offset, from + step.offset);
          ForReferences(*step.kind, to + step.offset, [&](AnyRef& ref) { ref = exchange(ref); });
      }
    }
  }

 private:
  enum class Work : uint8_t { Plain, Reference, Value, ValueWithReferences };
  struct Step {
    Work work;
    uint32_t offset;
    uint32_t size;
    const ValueKind* kind;
  };

  void Plan(const TypeInfo& type, uint32_t start);
  // Visits all references in a value, including those in owned objects.
  static void ForReferences(const ValueKind& kind, void* value, const std::function<void(AnyRef&)>& f);

  std::vector<Step> _steps;
};

}  // namespace engine
