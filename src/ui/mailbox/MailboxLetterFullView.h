#pragma once

#include <functional>
#include <span>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "items/dto/ItemDto.h"
#include "items/model/Item.h"
#include "meta/npcs/NpcBioData.h"
#include "ui/framework/GrowOnlyBehaviourPool.h"
#include "ui/items/views/item/ItemView.h"

namespace items {
struct Letter;
}

namespace ui {

class ButtonController;
class IUiItemsManager;

// The letter that is open: what it says, what came with it, and the button that leads to taking it.
class MailboxLetterFullView final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(MailboxLetterFullView)

  void InjectFrom(engine::Scope& scope) override;
  // Gets the taps on the items; before the first letter.
  void InitializeFrom(ItemView::IClickEventsHandler& itemSelectionController);
  void SetClaimItemsButtonClickCallback(std::function<void()> callback) { _claimCallback = std::move(callback); }

  void InitializeFrom(const items::Letter& letter);
  // Those that were taken come last, and dimmed.
  void UpdateRewardItems(std::span<const items::ItemWithContainerDto> items,
                         std::span<const items::ItemWithContainerDto> removedItems);
  void SetClaimItemsObjectVisible(bool visible) const;
  items::Item* FindItemInRewards(const core::UniqueId& itemId) const;  // null when it isn't shown

  void OnCreate() override;

 private:
  void AddItem(const items::ItemWithContainerDto& record, bool isTaken);

  engine::Ref<engine::LocalizedText> _sender;  // both of one label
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
