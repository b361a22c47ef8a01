#pragma once

#include <memory>

#include "core/scripting/BlackboardProperty.h"
#include "core/values/UniqueId.h"
#include "engine/base/FunctionRef.h"
#include "engine/base/OrderedMap.h"

namespace core {

// The variables of scripts, by id. Variables that a blackboard lacks are searched in its parent. Found variables stay
// valid as long as their blackboard: nodes search them once, in OnInitialize, and store the pointers.
class IBlackboard {
 public:
  virtual ~IBlackboard() = default;

  // Null, with an error in the log, for an unknown variable.
  virtual IBlackboardProperty* Get(const UniqueId& id) const = 0;
  // Null for an unknown variable, without a log entry.
  virtual IBlackboardProperty* TryGet(const UniqueId& id) const = 0;
  // These functions throw for a variable of another type.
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
  // The parent has to outlive the blackboard.
  explicit Blackboard(const IBlackboard* parent = nullptr) : _parent(parent) {}

  using IBlackboard::Get;
  using IBlackboard::TryGet;
  // Doesn't search the parents for an id whose variable is null in this blackboard.
  IBlackboardProperty* Get(const UniqueId& id) const override;
  // Also searches the parents for an id whose variable is null in this blackboard.
  IBlackboardProperty* TryGet(const UniqueId& id) const override;

  // Blackboards may share a variable. For a duplicate id, keeps the first variable and logs an error.
  void Add(const UniqueId& id, std::shared_ptr<IBlackboardProperty> property);
  // Visits the variables of this blackboard, without its parents, in the order of their addition.
  void Traverse(engine::FunctionRef<void(const UniqueId&, const std::shared_ptr<IBlackboardProperty>&)> visitor) const;

 private:
  engine::OrderedMap<UniqueId, std::shared_ptr<IBlackboardProperty>> _properties;
  const IBlackboard* const _parent;
};

}  // namespace core
