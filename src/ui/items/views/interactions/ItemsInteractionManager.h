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

// What it means to drop one item, the origin, on another one, the target, or to take it into a loadout: which operation
// that is, whether it may run, and what to tell the player when nothing fits. Asked while an item is dragged, and run
// when it is dropped.
//
// With the type of an operation, only that one counts; without, the first that fits. Items and loadouts may be null:
// then nothing is possible. Main thread only.
class IItemsInteractionManager {
 public:
  using ResultCallback = items::IItemsOperationProcessor::ResultCallback;
  using FailedInteractionCallback = std::function<void(const items::ErrorInfo&)>;

  virtual ~IItemsInteractionManager() = default;

  // `hasOperation` tells whether there is an operation for the two, which may still be refused; `hasReverseOperation`,
  // whether there would be one for dropping the target on the origin.
  template <class T = items::AbstractItemOperation>
  bool CanInteract(items::Item* origin, items::Item* target, bool& hasOperation, bool& hasReverseOperation,
                   items::ErrorInfo& errorInfo) const {
    return CanInteractAs(T::StaticType(), origin, target, hasOperation, hasReverseOperation, errorInfo);
  }
  virtual bool CanInteract(const items::ItemOperationPtr& operation, items::ErrorInfo& errorInfo) const = 0;
  // With any slot, in the order in which they are tried for the item.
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

  // These are true when the operation has started, or the player is asked first. `failedInteractionCallback` is called
  // at once when the rules refuse it, `resultCallback` when the outcome is known; both may be empty. Neither is when a
  // quest wants something else of the player, who is told of that.
  template <class T = items::AbstractItemOperation>
  bool Interact(items::Item* origin, items::Item* target, items::ErrorInfo& errorInfo, ResultCallback resultCallback,
                FailedInteractionCallback failedInteractionCallback) const {
    return InteractAs(T::StaticType(), origin, target, errorInfo, std::move(resultCallback),
                      std::move(failedInteractionCallback));
  }
  virtual bool Interact(const items::ItemOperationPtr& operation, items::ErrorInfo& errorInfo,
                        ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const = 0;
  // With the first slot for which it is possible. Without one, no callback is called.
  template <class T>
  bool Interact(items::Equipment* equipment, items::Item* item, items::ErrorInfo& errorInfo,
                ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const {
    return InteractAs(T::StaticType(), equipment, item, errorInfo, std::move(resultCallback),
                      std::move(failedInteractionCallback));
  }

  // Takes the item into the loadout, wherever it fits best: into a slot, onto stacks, or into what is worn.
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

// One for each place with screens of items: the shelter, a raid.
class ItemsInteractionManager final : public IItemsInteractionManager {
 public:
  // All of them have to outlive it, and the message boxes that it shows.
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
  // Puts the item into an empty slot, or drops it on what is there.
  template <class T>
  bool Interact(items::Equipment* equipment, int32_t slotIndex, items::Item* item, items::ErrorInfo& errorInfo,
                ResultCallback resultCallback, FailedInteractionCallback failedInteractionCallback) const {
    return InteractAs(T::StaticType(), equipment, slotIndex, item, errorInfo, std::move(resultCallback),
                      std::move(failedInteractionCallback));
  }

 private:
  // Gives the operation that a drop means; null when it isn't this one.
  using Factory = items::ItemOperationPtr (ItemsInteractionManager::*)(items::Item& origin, items::Item& target) const;
  struct Interaction {
    const engine::TypeInfo* type;
    Factory factory;
  };
  // In the order in which they are tried.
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

// Callbacks for Interact that tell the player why it wasn't done. They may be called when who asked is gone.
IItemsInteractionManager::FailedInteractionCallback ShowError(battle::IUiManager& uiManager);
IItemsInteractionManager::ResultCallback ShowFailedResult(battle::IUiManager& uiManager);

}  // namespace ui
