/*
 * Passes the classes of the item, mailbox, market, repair, reward and shop interface to the
 * engine's type registry, and lets two classes add their config vars. Both functions are flat
 * lists without branches or state of their own; the registry and the config manager belong to the
 * caller. The two steps are independent: ItemView takes part in both, MarketManager only in the
 * config vars. A class enters the registry here through its name in an Add list, so a new one
 * needs its include and a place in a list; the include alone registers nothing.
 */
#include "engine/types/TypeRegistry.h"
#include "ui/Register.h"
#include "ui/items/screens/character/AccountBalanceController.h"
#include "ui/items/screens/character/CharacterEquipmentController.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/items/screens/character/CharacterVisualController.h"
#include "ui/items/screens/character/EquipmentController.h"
#include "ui/items/screens/character/OverallWeightController.h"
#include "ui/items/screens/character/SwapButtonsPanelController.h"
#include "ui/items/screens/containers/FlexibleContainerController.h"
#include "ui/items/screens/containers/ItemSlotController.h"
#include "ui/items/screens/containers/ItemsContainerController.h"
#include "ui/items/screens/containers/PageItemsContainerController.h"
#include "ui/items/screens/containers/PlaceItemsController.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/DraggableViewController.h"
#include "ui/items/screens/dragging/ItemReceiverButtons.h"
#include "ui/items/screens/dragging/ItemReceiverView.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/dragging/MultipleItemsSelectionController.h"
#include "ui/items/screens/dragging/SellItemController.h"
#include "ui/items/screens/information/CraftProcessInteractionController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemAttributesInformationController.h"
#include "ui/items/screens/information/ItemContainerInformationController.h"
#include "ui/items/screens/information/ItemControlPanelController.h"
#include "ui/items/screens/information/ItemHeaderController.h"
#include "ui/items/screens/information/ItemInformationController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/ItemPositionSettings.h"
#include "ui/items/screens/information/RepairProgressController.h"
#include "ui/items/screens/information/SlotItemsContainerInformationController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/screens/information/UiItemController.h"
#include "ui/items/views/containers/ItemsContainerView.h"
#include "ui/items/views/containers/ItemsListView.h"
#include "ui/items/views/containers/ListItemsContainerController.h"
#include "ui/items/views/containers/SlotContainerView.h"
#include "ui/items/views/containers/SplittedItemsContainerView.h"
#include "ui/items/views/containers/VisualGridView.h"
#include "ui/items/views/equipment/EquipSlotView.h"
#include "ui/items/views/equipment/EquipmentView.h"
#include "ui/items/views/equipment/HudEquipSlotView.h"
#include "ui/items/views/equipment/LevelArmorView.h"
#include "ui/items/views/equipment/OverallWeightView.h"
#include "ui/items/views/equipment/SlotsInfoAsset.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/items/views/interactions/RefusalHintView.h"
#include "ui/items/views/item/InformationObjectView.h"
#include "ui/items/views/item/ItemAttributeView.h"
#include "ui/items/views/item/ItemInformationView.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/items/views/item/ItemViewBoundsDrawer.h"
#include "ui/items/views/item/ItemViewDataAdapter.h"
#include "ui/items/views/item/ItemViewSettingsAsset.h"
#include "ui/items/views/item/LevelCartridgeView.h"
#include "ui/loot/MoveItemsGroupView.h"
#include "ui/loot/MoveItemsGroupsController.h"
#include "ui/loot/MoveItemsToInventoryAfterSessionController.h"
#include "ui/mailbox/MailboxController.h"
#include "ui/mailbox/MailboxLetterFullView.h"
#include "ui/mailbox/MailboxLetterPreviewView.h"
#include "ui/mailbox/MailboxView.h"
#include "ui/market/BuyMarketController.h"
#include "ui/market/BuyMarketView.h"
#include "ui/market/MarketController.h"
#include "ui/market/MarketLotView.h"
#include "ui/market/MarketManager.h"
#include "ui/market/MarketView.h"
#include "ui/market/SellMarketController.h"
#include "ui/market/SellMarketView.h"
#include "ui/repair/BodyPartHealthHudView.h"
#include "ui/repair/BodyPartHealthView.h"
#include "ui/repair/CharacterAttributesController.h"
#include "ui/repair/CharacterBodyPartReplacementController.h"
#include "ui/repair/CharacterHealthView.h"
#include "ui/repair/CharacterStatusAndItemsController.h"
#include "ui/repair/CharacterStatusController.h"
#include "ui/repair/ItemTuningController.h"
#include "ui/repair/StatusEffectViews.h"
#include "ui/rewards/ClaimLetterItemsController.h"
#include "ui/rewards/LevelExperienceController.h"
#include "ui/rewards/LevelExperienceView.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"
#include "ui/rewards/PlayerLevelView.h"
#include "ui/shops/InAppStoreController.h"
#include "ui/shops/InAppStoreView.h"
#include "ui/shops/ShopCartController.h"
#include "ui/shops/ShopCartView.h"
#include "ui/shops/ShopTabBar.h"
#include "ui/shops/ShoppingController.h"
#include "ui/shops/ShoppingNpcController.h"
#include "ui/shops/ShoppingTabs.h"

namespace ui {

// The classes are template arguments, so the set is fixed at compile time. A misspelt or
// undeclared name stops the build, but a class that is left out of the lists compiles without a
// word, so check this function when you add a class to one of these screens.
void RegisterItemsTypes(engine::TypeRegistry& r) {
  r.Add<ItemViewDataAdapter, ItemsListView, ListItemsContainerController>();
  // No included header is named after GridCellView, and the same goes for some classes further
  // down, such as TabView and PaginationView. Search for the class name before you drop an include
  // that looks unused.
  r.Add<GridCellView, VisualGridView, ItemView, ItemViewSettingsAsset, LevelArmorView, LevelCartridgeView,
        OverallWeightView, ItemsContainerView, SplittedItemsContainerView>();
  // What is added here is the class ItemMessageBoxController, not an object of it.
  // SharedControllers has a reference to an object of this class and hands that object to the
  // scope builder.
  r.Add<EquipmentView, EquipSlotView, HudEquipSlotView, EquipmentController, CharacterVisualController,
        CharacterEquipmentController, AccountBalanceController, OverallWeightController, ItemHeaderController,
        ItemContainerInformationController, RepairProgressController, ItemControlPanelController, SellItemController,
        ItemMessageBoxController, MultipleItemsSelectionController>();
  // UiItemController also serves outside the item screens: BattlePassController shows the selected
  // reward with it and passes null when nothing is selected, so its InitializeFrom has to keep
  // accepting null.
  r.Add<UiItemController, ItemPositionSettings>();
  r.Add<InformationObjectView, PlaceItemsController, CraftProcessInteractionController>();
  // SharedControllers refers to both SplitItemController and ItemActionListController, but on
  // different terms: the first goes into the scope in either registration mode, the second only
  // with ItemOperationsAvailable. The classes are added here whatever the mode.
  r.Add<ItemAttributeView, ItemAttributesInformationController, DraggableViewController, ItemInformationView,
        SlotContainerView, SplitItemController, ItemInformationController, ItemActionListController>();
  r.Add<ItemSelectionController, ItemsContainerController, FlexibleContainerController, ItemSlotController,
        SlotItemsContainerInformationController, SlotsInfoAsset>();
  // RegisterHighlightingHandlerComponent is a class like its neighbours, although it reads like a
  // call. ItemHighlightingManager is in none of these lists; SharedControllers registers it with
  // the scope builder through Single.
  r.Add<DraggableItemController, DropItemViewAnimation, RefusalHintView, RegisterHighlightingHandlerComponent>();
  r.Add<ItemReceiverView, PutToContainerButtonController, TakeButtonController, RemoveItemController,
        SwapItemsController, SwapButtonsPanelController>();
  r.Add<PageItemsContainerController, CharacterLootingItemsContainerController>();
  // ClaimLetterItemsController is shared with the calendar: BattlePassController opens the letter
  // through it after a claim or a premium purchase, and hides it before the screen closes.
  r.Add<ClaimLetterItemsController, MailboxView, MailboxLetterPreviewView, MailboxLetterFullView, MailboxController>();
  r.Add<MoveItemsGroupView, MoveItemsGroupsController, MoveItemsToInventoryAfterSessionController>();
  r.Add<CharacterHealthView, BodyPartHealthView, CharacterStatusController, CharacterStatusAndItemsController,
        CharacterAttributesController, CharacterBodyPartReplacementController, ItemTuningController,
        ItemViewBoundsDrawer>();
  r.Add<TabView, ShopVendorsTabView, ShoppingNpcController, ShopCartView, ShopCartController,
        AbstractShoppingTabController, ShoppingBuyController, ShoppingSellController, ShoppingController>();
  // SharedControllers also refers to a LevelUpAndQuestCompletedController and hides it at
  // injection, so that object starts out invisible.
  r.Add<LevelExperienceView, LevelExperienceController, PlayerLevelView, LevelUpAndQuestCompletedController>();
  r.Add<InAppEntryView, InAppStoreView, InAppStoreController>();
  r.Add<PlayerEntryView, OwnMarketLotView, MarketLotView, PaginationView, BuyMarketView, BuyMarketController,
        SellMarketView, SellMarketController, MarketView, MarketController>();
  r.Add<BodyPartHealthHudView>();
  // The controllers with matching names, BodyPartStatusEffectController and
  // OverloadStatusEffectController, are added in RegisterRaidTypes. Renaming such a pair means
  // editing both functions.
  r.Add<BodyPartStatusEffectElementView, OverloadStatusEffectElementView>();
}

// These are static calls, so no ItemView or MarketManager has to exist yet. Adding a class in
// RegisterItemsTypes does not lead to its RegisterConfigVars from here; a class that gains config
// vars needs its own line in this function.
void RegisterItemsConfigVars(core::ConfigVarManager& vars) {
  ItemView::RegisterConfigVars(vars);
  MarketManager::RegisterConfigVars(vars);
}

}  // namespace ui
