#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "meta/npcs/NpcBioData.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/items/views/item/ItemView.h"

namespace items {
struct Letter;
}

namespace ui {

class ButtonController;
class IUiItemsManager;

// The open letter: its text, its items, and the button for taking the items.
class MailboxLetterFullView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(MailboxLetterFullView)

  void InjectFrom(engine::Scope& scope) override;
  // The controller is told about taps on the items. Call it before the first letter is shown.
  void InitializeFrom(ItemView::IClickEventsHandler& itemSelectionController);
  void SetClaimItemsButtonClickCallback(std::function<void()> callback) { _claimCallback = std::move(callback); }

  void InitializeFrom(const items::Letter& letter);
  // Taken items come last, and are dimmed.
  void UpdateRewardItems(std::span<const items::ItemWithContainerDto> items,
                         std::span<const items::ItemWithContainerDto> removedItems);
  void SetClaimItemsObjectVisible(bool visible) const;
  items::Item* FindItemInRewards(const core::UniqueId& itemId) const;  // null if the item isn't shown

  void OnCreate() override;

 private:
  void AddItem(const items::ItemWithContainerDto& record, bool isTaken);

  engine::Ref<engine::LocalizedText> _sender;  // the texts of the same label
  engine::Ref<engine::Label> _senderLabel;
  engine::Ref<engine::LocalizedText> _message;
  engine::Ref<engine::Label> _messageLabel;
  engine::Ref<engine::SceneObject> _claimItemsObject;
  engine::Ref<ButtonController> _claimItemsButton;
  engine::Ref<BaseView> _attachmentView;
  engine::Ref<engine::SceneObject> _itemsToClaimRect;
  GrowOnlyBehaviourPool _itemViewPool;

  std::vector<ItemView*> _itemViews;
  std::vector<items::ItemPtr> _items;
  std::function<void()> _claimCallback;
  ItemView::IClickEventsHandler* _itemSelectionController = nullptr;

  const meta::INpcBioDataRepository* _npcBioDataRepository = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  IUiItemsManager* _itemsManager = nullptr;
};

}  // namespace ui
