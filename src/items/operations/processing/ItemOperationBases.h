#pragma once

#include <concepts>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "items/operations/processing/AbstractItemOperation.h"

// Bases and marks by which processors and screens treat some operations differently.
namespace items {

// Only a server executes it, and answers nobody. Clients refuse it: its local steps throw.
class AbstractServerOnlyItemOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractServerOnlyItemOperation)
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// A server starts it, and the player's client repeats it. Nobody takes it back: reverting it throws.
class AbstractServerStartedItemOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractServerStartedItemOperation)
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
};

// The meta side sets up the shop before it, and writes the shop back after it.
class AbstractShopItemOperationRequest : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractShopItemOperationRequest)
  core::UniqueId ShopId;
  core::UniqueId NpcId;
};

// What developers do to an account for their tests. Refused wherever cheating isn't enabled.
class AbstractCheatOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractCheatOperation)
  // The client changes nothing before the meta side has answered.
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// An operation that waits for other services. The meta side awaits this; ExecuteAuthoritative of such an operation
// returns ExecuteAuthoritativeNotImplemented().
class IExecuteAuthoritativeAsync {
 public:
  ENGINE_INTERFACE(IExecuteAuthoritativeAsync)
  // The context lives until the task has ended.
  virtual engine::Task<ItemOperationPtr> ExecuteAuthoritativeAsync(ItemsOperationContext& context,
                                                                   core::ConnectionIdPtr sender) = 0;
  // Throws.
  [[noreturn]] static ItemOperationPtr ExecuteAuthoritativeNotImplemented();
};

// An operation that cuts an item, or a part of a body, to pieces.
class IDissectItemOperation {
 public:
  ENGINE_INTERFACE(IDissectItemOperation)
  virtual core::UniqueId GetTargetItemId() const = 0;
};

// The mark of operations that the market runs for itself.
class IInternalOperation : public IExecuteAuthoritativeAsync {
 public:
  ENGINE_INTERFACE(IInternalOperation)
};

// Says in the description of an operation that dragging one item onto another could also mean one of these, so that the
// player has to choose:
//
//   void RestoreConditionOperation::Describe(engine::TypeBuilder<RestoreConditionOperation>& t) {
//     t.TypeId("RestoreConditionOperation").Base<AbstractItemOperation>();
//     ConcurrentItemOperationAttribute<AddItemOperation>::AddTo(t);
//     UseItemOperationAttribute::AddTo(t);
//   }
inline constexpr std::string_view kConcurrentItemOperationMark = "ConcurrentItemOperation";
template <std::derived_from<AbstractItemOperation>... Operations>
requires(sizeof...(Operations) > 0) struct ConcurrentItemOperationAttribute {
  template <class Builder>
  static void AddTo(Builder& t) {
    t.Mark(kConcurrentItemOperationMark, {&Operations::StaticType()...});
  }
};
bool IsConcurrentFor(const engine::TypeInfo& operationType, const engine::TypeInfo& otherOperationType);

// Says that it uses an item up, so that screens ask before they execute it.
struct UseItemOperationAttribute {
  static constexpr std::string_view kMark = "UseItemOperation";
  template <class Builder>
  static void AddTo(Builder& t) {
    t.Mark(kMark);
  }
  static bool IsOn(const engine::TypeInfo& operationType) { return operationType.HasMark(kMark); }
};

}  // namespace items
