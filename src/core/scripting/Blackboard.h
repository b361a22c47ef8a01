#pragma once

#include <memory>

#include "core/scripting/BlackboardProperty.h"
#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"

namespace core {

// The variables of scripts, by id. What a blackboard doesn't hold is searched in its parent. What is found stays good
// as long as the blackboard that holds it: nodes search once, in OnInitialize, and keep the pointer.
class IBlackboard {
 public:
  virtual ~IBlackboard() = default;

  // Null, and an error in the log, when there is none.
  virtual IBlackboardProperty* Get(const UniqueId& id) const = 0;
  // The same without the log.
  virtual IBlackboardProperty* TryGet(const UniqueId& id) const = 0;
  // Both throw when the variable is of another kind.
  template <class T>
  T* Get(const UniqueId& id) const {
    return Cast<T>(id, Get(id));
  }
  template <class T>
  T* TryGet(const UniqueId& id) const {
    return Cast<T>(id, TryGet(id));
  }

 private:
  template <class T>
  static T* Cast(const UniqueId& id, IBlackboardProperty* property) {
    T* exact = engine::As<T>(property);
    if (property && !exact) ThrowWrongKind(id, *property, T::StaticType());
    return exact;
  }
  [[noreturn]] static void ThrowWrongKind(const UniqueId& id, const IBlackboardProperty& property,
                                          const engine::TypeInfo& wanted);
};

class Blackboard final : public IBlackboard {
 public:
  // The parent has to live longer.
  explicit Blackboard(const IBlackboard* parent = nullptr) : _parent(parent) {}

  using IBlackboard::Get;
  using IBlackboard::TryGet;
  // An entry that is there, but null, hides those of the parents here ...
  IBlackboardProperty* Get(const UniqueId& id) const override;
  // ... yet not here.
  IBlackboardProperty* TryGet(const UniqueId& id) const override;

  // Blackboards may share a variable. Of an id that is there already the first one stays, and the log tells.
  void Add(const UniqueId& id, std::shared_ptr<IBlackboardProperty> property);
  // The own ones, in the order in which they were added.
  void Traverse(engine::FunctionRef<void(const UniqueId&, const std::shared_ptr<IBlackboardProperty>&)> visitor) const;

 private:
  engine::OrderedMap<UniqueId, std::shared_ptr<IBlackboardProperty>> _properties;
  const IBlackboard* const _parent;
};

}  // namespace core
