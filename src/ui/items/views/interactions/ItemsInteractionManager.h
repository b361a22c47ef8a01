#pragma once

#include <functional>
#include <span>

#include "items/operations/processing/IItemsOperationProcessor.h"

namespace battle {
class IUiManager;
}
namespace items {
class Equipment;
class Item;
class ItemsOperationContext;
}  // namespace items

namespace ui {

class QuestGuidelineManager;

// Finds the operation for dropping one item, the origin, on another one, the target, or for taking an item into a
// loadout. Tells whether the operation is possible, and the player why it isn't. Screens ask while the player drags an
// item, and execute the operation when the player drops it.
//
// With the type of an operation, only tries that operation; otherwise takes the first that fits. Items and loadouts may
// be null: then no operation is possible. Main thread only.
class IItemsInteractionManager {
 public:
  using ResultCallback = items::IItemsOperationProcessor::ResultCallback;
  using FailedInteractionCallback = std::function<void(const items::ErrorInfo&)>;

  virtual ~IItemsInteractionManager() = default;

  // Sets `hasOperation` if there is an operation for the two items, even if the rules refuse it now, and
  // `hasReverseOperation` if there is one for dropping the target on the origin.
  template <class T = items::AbstractItemOperation>
  bool CanInteract(items::Item* origin, items::Item* target, bool& hasOperation, bool& hasReverseOperation,
                   items::ErrorInfo& errorInfo) const {
    return CanInteractAs(T::StaticType(), origin, target, hasOperation, hasReverseOperation, errorInfo);
  }
  virtual bool CanInteract(const items::ItemOperationPtr& operation, items::ErrorInfo& errorInfo) const = 0;
  // Tries all slots, in the order for this item.
  template <class T>
  bool CanInteract(items::Equipment* equipment, items::Item* item, bool& hasOperation, bool& hasReverseOperation,
                   items::ErrorInfo& errorInfo) const {
    return CanInteractAs(T::StaticType(), equipment, item, hasOperation, hasReverseOperation, errorInfo);
  }
  template <class T>
  bool CanInteract(items::Equipment* equipment, int32_t slotIndex, items::Item* item, bool& hasOperation,
                   bool& hasReverseOperation, items::ErrorInfo& errorInfo) const {
    return CanInteractAs(T::StaticType(), equipment, slotIndex, item, hasOperation, hasReverseOperation, errorInfo);
  }

  // The Interact functions return true if the operation has started, or the player is asked first. They call
  // `failedInteractionCallback` at once if the rules refuse it, and `resultCallback` when the result is known; the
  // callbacks may be empty. If a guideline forbids the operation, they tell the player, and call neither.
  template <class T = items::AbstractItemOperation>
  bool Interact(items::Item* origin, items::Item* target, items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                FailedInteractionCallback failedInteractionCallback) const {
    return InteractAs(T::StaticType(), origin, target, errorInfo, std::move(resultCallback),
                      std::move(failedInteractionCallback));
  }
  virtual bool Interact(const items::ItemOperationPtr& operation, items::ErrorInfo& errorInfo,
                        ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const = 0;
  // Uses the first slot for which the operation is possible. Without such a slot, calls no callback.
  template <class T>
  bool Interact(items::Equipment* equipment, items::Item* item, items::ErrorInfo& errorInfo,
                ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const {
    return InteractAs(T::StaticType(), equipment, item, errorInfo, std::move(resultCallback),
                      std::move(failedInteractionCallback));
  }

  // Takes the item into the loadout where it fits best: into a slot, onto stacks, or into an equipped container. A
  // second knife takes a slot only when the containers are full.
  bool CanTake(items::Equipment* equipment, items::Item* item) const;
  bool Take(items::Equipment* equipment, items::Item* item, items::ErrorInfo& errorInfo) const;

 protected:
  virtual bool CanInteractAs(const engine::TypeInfo& type, items::Item* origin, items::Item* target, bool& hasOperation,
                             bool& hasReverseOperation, items::ErrorInfo& errorInfo) const = 0;
  virtual bool CanInteractAs(const engine::TypeInfo& type, items::Equipment* equipment, items::Item* item,
                             bool& hasOperation, bool& hasReverseOperation, items::ErrorInfo& errorInfo) const = 0;
  virtual bool CanInteractAs(const engine::TypeInfo& type, items::Equipment* equipment, int32_t slotIndex,
                             items::Item* item, bool& hasOperation, bool& hasReverseOperation,
                             items::ErrorInfo& errorInfo) const = 0;
  virtual bool InteractAs(const engine::TypeInfo& type, items::Item* origin, items::Item* target,
                          items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                          FailedInteractionCallback failedInteractionCallback) const = 0;
  virtual bool InteractAs(const engine::TypeInfo& type, items::Equipment* equipment, items::Item* item,
                          items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                          FailedInteractionCallback failedInteractionCallback) const = 0;
};

// Each place with screens for items, such as the shelter or a raid, has one of these.
class ItemsInteractionManager final : public IItemsInteractionManager {
 public:
  // All arguments have to outlive the manager and its message boxes.
  ItemsInteractionManager(battle::IUiManager& uiManager, items::ItemsOperationContext& itemsOperationContext,
                          items::IItemsOperationProcessor& itemsOperationProcessor,
                          QuestGuidelineManager& questGuidelineManager)
      : _uiManager(uiManager),
        _itemsOperationContext(itemsOperationContext),
        _itemsOperationProcessor(itemsOperationProcessor),
        _questGuidelineManager(questGuidelineManager) {}

  using IItemsInteractionManager::CanInteract;
  using IItemsInteractionManager::Interact;
  bool CanInteract(const items::ItemOperationPtr& operation, items::ErrorInfo& errorInfo) const override;
  bool Interact(const items::ItemOperationPtr& operation, items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                FailedInteractionCallback failedInteractionCallback) const override;
  // Puts the item into an empty slot, or drops it on the slot's item.
  template <class T>
  bool Interact(items::Equipment* equipment, int32_t slotIndex, items::Item* item, items::ErrorInfo& errorInfo,
                ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const {
    return InteractAs(T::StaticType(), equipment, slotIndex, item, errorInfo, std::move(resultCallback),
                      std::move(failedInteractionCallback));
  }

 private:
  // Creates the operation for a drop. Returns null if this kind of operation doesn't fit.
  using Factory = items::ItemOperationPtr (ItemsInteractionManager::*)(items::Item& origin, items::Item& target) const;
  struct Interaction {
    const engine::TypeInfo* type;
    Factory factory;
  };
  // The operations for items, in the order in which they are tried.
  static std::span<const Interaction> ItemsInteractions();
  static std::span<const Interaction> EquipmentInteractions();  // for items in slots

  bool CanInteractAs(const engine::TypeInfo& type, items::Item* origin, items::Item* target, bool& hasOperation,
                     bool& hasReverseOperation, items::ErrorInfo& errorInfo) const override;
  bool CanInteractAs(const engine::TypeInfo& type, items::Equipment* equipment, items::Item* item, bool& hasOperation,
                     bool& hasReverseOperation, items::ErrorInfo& errorInfo) const override;
  bool CanInteractAs(const engine::TypeInfo& type, items::Equipment* equipment, int32_t slotIndex, items::Item* item,
                     bool& hasOperation, bool& hasReverseOperation, items::ErrorInfo& errorInfo) const override;
  bool InteractAs(const engine::TypeInfo& type, items::Item* origin, items::Item* target, items::ErrorInfo& errorInfo,
                  ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const override;
  bool InteractAs(const engine::TypeInfo& type, items::Equipment* equipment, items::Item* item,
                  items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                  FailedInteractionCallback failedInteractionCallback) const override;
  bool InteractAs(const engine::TypeInfo& type, items::Equipment* equipment, int32_t slotIndex, items::Item* item,
                  items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                  FailedInteractionCallback failedInteractionCallback) const;

  bool CheckOperationsList(const engine::TypeInfo& type, items::Item* origin, items::Item* target,
                           std::span<const Interaction> interactions, bool& hasOperation, bool& hasReverseOperation,
                           items::ErrorInfo& errorInfo) const;
  items::ItemOperationPtr GetInteractOperation(const engine::TypeInfo& type, items::Item& origin, items::Item& target,
                                               std::span<const Interaction> interactions) const;
  static items::ErrorInfo GetErrorCodeForInteraction(const items::Item& origin, const items::Item& target);

  items::ItemOperationPtr GetLoadCartridgeOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr GetStackItemOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr UninstallBodyPartItemOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr InstallBodyPartOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr GetMoveStackableItemOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr AddToContainerOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr SwapOperation(items::Item& origin, items::Item& target) const;
  items::ItemOperationPtr GetConditionRestoreOperation(items::Item& origin, items::Item& target) const;

  battle::IUiManager& _uiManager;
  items::ItemsOperationContext& _itemsOperationContext;
  items::IItemsOperationProcessor& _itemsOperationProcessor;
  QuestGuidelineManager& _questGuidelineManager;
};

// Callbacks for Interact that tell the player why it failed. They may be called after the end of the calling screen.
IItemsInteractionManager::FailedInteractionCallback ShowError(battle::IUiManager& uiManager);
IItemsInteractionManager::ResultCallback ShowFailedResult(battle::IUiManager& uiManager);

}  // namespace ui
