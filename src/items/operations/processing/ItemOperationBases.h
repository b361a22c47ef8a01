#pragma once

#include <concepts>
#include <string_view>

#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "items/operations/processing/AbstractItemOperation.h"

// Base classes and marks for operations that processors and screens treat in a special way.
namespace items {

// An operation that only servers execute, without a response. Clients refuse it: its local functions throw.
class AbstractServerOnlyItemOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractServerOnlyItemOperation)
  bool ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// An operation that a server starts and the player's client repeats. It can't be undone: reverting it throws.
class AbstractServerStartedItemOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractServerStartedItemOperation)
  bool RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) final;
};

// The meta server prepares the shop before the operation, and stores it afterwards.
class AbstractShopItemOperationRequest : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractShopItemOperationRequest)
  core::UniqueId ShopId;
  core::UniqueId NpcId;
};

// Changes of an account for tests by developers. Refused unless cheats are enabled.
class AbstractCheatOperation : public AbstractItemOperation {
 public:
  ENGINE_TYPE(AbstractCheatOperation)
  // Both do nothing: the client changes nothing before the response of the meta server.
  bool ExecuteLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
  bool RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) override { return true; }
};

// An operation that waits for other services. The meta server calls ExecuteAuthoritativeAsync; the operation's
// ExecuteAuthoritative has to return ExecuteAuthoritativeNotImplemented().
class IExecuteAuthoritativeAsync {
 public:
  ENGINE_INTERFACE(IExecuteAuthoritativeAsync)
  // The context outlives the task.
  virtual engine::Task<ItemOperationPtr> ExecuteAuthoritativeAsync(ItemsOperationContext& context,
                                                                   core::ConnectionIdPtr sender) = 0;
  // Throws an exception.
  [[noreturn]] static ItemOperationPtr ExecuteAuthoritativeNotImplemented();
};

// An operation that dissects an item or a body part.
class IDissectItemOperation {
 public:
  ENGINE_INTERFACE(IDissectItemOperation)
  virtual core::UniqueId GetTargetItemId() const = 0;
};

// Marks operations that only the market executes.
class IInternalOperation : public IExecuteAuthoritativeAsync {
 public:
  ENGINE_INTERFACE(IInternalOperation)
};

// Add this to an operation's description when dragging one item onto another could also start one of `Operations`, so
// that the player has to choose:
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

// Marks operations that use up an item, so that screens ask the player first.
struct UseItemOperationAttribute {
  static constexpr std::string_view kMark = "UseItemOperation";
  template <class Builder>
  static void AddTo(Builder& t) {
    t.Mark(kMark);
  }
  static bool IsOn(const engine::TypeInfo& operationType) { return operationType.HasMark(kMark); }
};

}  // namespace items
