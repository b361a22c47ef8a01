#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/UniqueId.h"
#include "engine/tasks/Task.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/items/screens/containers/FreeCells.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/rewards/LetterItemsContext.h"

namespace battle {
class MailboxManager;
}
namespace engine {
class ScrollView;
}
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class ButtonController;
class ItemActionListController;
class ItemSelectionController;
class PageItemsContainerController;
class QuestGuidelineManager;
class UiManager;

// The panel for taking the items of a letter: shows them beside the player's stash; the player moves them one by one or
// all at once. Every screen that earns or buys items has such a panel, which opens when the letter arrives:
//
//   _claimItems->TryOpenLetterWithRewards<items::PurchaseItemsOrigin>(trackingId);
class ClaimLetterItemsController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ClaimLetterItemsController)

  enum class State { Normal = 0, NoItems = 1, CantTakeItems = 2 };

  void InjectFrom(engine::Scope& scope) override;
  // The stash has to stay valid until Shutdown. The callback (may be empty) is called when all items are taken.
  void InitializeFrom(items::IItemsContainer& inventory, std::function<void()> returnToLetterList);
  void Shutdown();

  // Opens the unread letters with the items of that quest, purchase or other source, and the next such letter that
  // arrives until Shutdown. Calls back before opening each letter.
  template <class Origin>
  void TryOpenLetterWithRewards(const core::UniqueId& rewardOriginId, std::function<void()> openCallback = {}) {
    OpenExpectedLetter({&items::MailboxUtils::LetterHasRewardFromOrigin<Origin>, rewardOriginId, openCallback});
  }
  // Prepares the panel for the letter. The caller shows the panel.
  void InitializeOnOpening(const items::Letter& letter);
  // Moves what the stash has room for into it. Tells the player what stays in the letter.
  void TakeAll();
  const core::UniqueId& LetterId() const { return _letterId; }  // the id of the shown letter; empty without a letter

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  items::Item* FindItem(const core::UniqueId& itemId) const;

  void OnCreate() override;

 private:
  struct ExpectedLetter {
    bool (*HasRewardFromOrigin)(const items::Letter& letter, const core::UniqueId& rewardOriginId);
    core::UniqueId RewardOriginId;
    std::function<void()> OpenCallback;
    bool IsThis(const items::Letter& letter) const { return HasRewardFromOrigin(letter, RewardOriginId); }
  };

  void OnAfterOpen() override;
  void OnBeforeClose() override;
  std::span<Widget> Widgets() override { return {&_inventoryWidget, 1}; }

  void OpenExpectedLetter(ExpectedLetter expected);
  void OnNewLetterReceived(const items::Letter& letter);
  void Open(const items::Letter& letter, const std::function<void()>& openCallback);

  const items::ItemsReward* GetReward() const;  // null without a letter
  void CalculateCanTakeAllItems();
  void ScrollToFirstFreeSpace() const;
  void OnLetterItemsListChanged(const core::UniqueId& letterId);
  void OnContainerChanged(const core::UniqueId& containerId);

  engine::Task<> TakeAllItems();
  // Returns true if the item was moved, or is being moved.
  bool DropItem(items::IItemsContainer& container, const core::UniqueId& itemId, items::Cell cell, bool rotate,
                const std::function<void()>& defaultHandler);
  bool DropItemOnItem(const items::Item& item, const items::Item& target, const std::function<bool()>& defaultHandler);
  bool TakeItem(const items::IItemsContainer& container, const items::Item& item, items::Cell cell, bool rotate);
  engine::Task<> TakeSingleItem(items::ItemOperationPtr operation);
  void ShowTaken(const items::AbstractItemOperation* response);
  void ReturnToLetterList();
  engine::Task<> ReturnLater();

  engine::Ref<ItemsContainerController> _letterItemsContainerController;
  Widget _inventoryWidget;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ButtonController> _takeAllItemsButton;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;
  battle::MessageBoxConfiguration _itemsInMailboxPrompt;
  battle::MessageBoxConfiguration _claimedAllItemsMessage;
  engine::Ref<engine::ScrollView> _containerViewScrollRect;
  int32_t _visualContainerWidth = 7;
  float _closeDelay = 0.5f;  // seconds
  engine::Vec2 _autoScrollPadding = {0, 350};
  float _autoScrollDelayBySeconds = 0.2f;

  core::UniqueId _letterId;
  std::unique_ptr<LetterItemsContext> _letterItems;
  std::vector<core::UniqueId> _takenItemIds;  // taken since the panel opened; highlighted in the stash
  bool _canTakeAllItems = false;              // the stash has room for all items; otherwise, maybe for some
  bool _showItemsInMailboxPrompt = false;     // the panel opened by itself: tell the player where to find the rest
  items::IItemsContainer* _inventory = nullptr;
  engine::Ref<PageItemsContainerController> _inventoryItemsContainerController;  // null while the panel is closed
  FreeCells _freeCells;                                                          // the free cells of the stash
  std::function<void()> _returnToLetterList;
  std::vector<ExpectedLetter> _expectedLetters;
  engine::Subscription _newLetters;
  engine::Task<> _returning;

  battle::MailboxManager* _mailboxManager = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  const items::IItemPresetDataRepository* _itemPresetDataRepository = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  DraggableItemController* _draggableItemController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  UiManager* _uiManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
};
void Describe(engine::TypeBuilder<ClaimLetterItemsController::State>& t);

}  // namespace ui
