/*
 * Sells an item that the player drops on a button. FindShop loads the shop and its pricelist
 * asynchronously; until then the button is hidden, and dropping or highlighting an item does
 * nothing. A dropped item goes through ProcessReceivedItem, which checks it and may ask for a
 * number, then Confirm, which asks about the total price, and then Sell, which sends the request.
 * The shop and the price manager are set together and shared by these steps. The confirmation box
 * is kept so that the answer to the request can close it.
 */
#include "ui/items/screens/dragging/SellItemController.h"

#include <utility>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/events/EventManager.h"
#include "engine/base/Clock.h"
#include "engine/base/TextFormat.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/EconomicComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/payments/IWallet.h"
#include "meta/shops/SellOperation.h"
#include "meta/state/ShopComponent.h"
#include "ui/controllers/MessageBox.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using Highlighting = HighlightingView::Highlighting;

void SellItemController::Describe(engine::TypeBuilder<SellItemController>& t) {
  t.Base<ItemReceiverButton>();
  t.Field("_confirmMessage", &SellItemController::_confirmMessage);
  t.Field("_notEnoughShopBalance", &SellItemController::_notEnoughShopBalance);
  t.Field("_sellContainerWithItemsError", &SellItemController::_sellContainerWithItemsError);
  t.Field("_incompatibleItemError", &SellItemController::_incompatibleItemError);
}

void SellItemController::InjectFrom(engine::Scope& scope) {
  ItemReceiverButton::InjectFrom(scope);
  scope.Get(_itemsOperationProcessor);
  // The services below stay null in raids. SetVisible tests the shop manager for that, so it never
  // wants the button there and never subscribes.
  if (_itemsOperationProcessor->IsBattleSession()) return;
  scope.Get(_itemsOperationContext, _lobbyShopManager, _itemsManager, _messageBoxController, _uiManager,
            _questGuidelineManager, _wallet, _eventManager);
  _shopSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().ShopSettings;
}

// Can be called repeatedly: the exchange lets only the first call after a subscription reach the
// event manager, which is null in raids.
void SellItemController::Shutdown() {
  if (std::exchange(_isWanted, false)) _eventManager->UnsubscribeByKey(this);
}

// --- The shop

void SellItemController::SetVisible(bool value) {
  // Drops an earlier subscription first, so showing the button twice in a row doesn't subscribe
  // twice.
  Shutdown();
  _isWanted = value && _lobbyShopManager;
  AbstractController::SetVisible(_isWanted && _shop);
  if (!_isWanted) return;
  _eventManager->Subscribe<meta::ShopsUpdatedEventArgs>([this](const auto&) { FindShop(); }, this);
  FindShop();
}

// Runs on showing and again on each update of the shops, so a run that finds nothing usable just
// ends and leaves the previous shop, if there is one, in place.
engine::Task<> SellItemController::FindShop() {
  core::UniqueId shopId =
      _lobbyShopManager->FindShopIdByShopTemplateDataId(_shopSettings->InventoryFastSellShopTemplateId);
  // Without the shop from the settings, the first shop of the lobby takes its place.
  if (shopId.IsEmpty()) shopId = _lobbyShopManager->GetFirstShopId();
  if (shopId.IsEmpty()) co_return;
  const engine::Task<items::ItemPtr> asked = _lobbyShopManager->GetShopDetails(shopId);
  const items::ItemPtr shop = co_await asked;
  const auto* component = shop ? shop->GetComponent<meta::ShopComponent>() : nullptr;
  if (!component || !component->Pricelist) co_return;
  // Shop() dereferences the component unchecked, so the shop is stored only after its component
  // and pricelist have been found.
  _shop = shop;
  _inventoryPriceManager.emplace(*_itemsManager, *_shopSettings, component->Pricelist->SellToShopDatas,
                                 component->Pricelist->AuthenticatorChipLevelCoefficient);
  // The button may have been hidden while the details were loading, so the wish is read again
  // here.
  if (_isWanted) AbstractController::SetVisible(true);
}

// Needs a loaded shop: callers test _shop first, or run in a later step of a sale that began with
// that test.
const meta::ShopComponent& SellItemController::Shop() const {
  return *_shop->GetComponent<meta::ShopComponent>();
}

items::ErrorInfo SellItemController::WhyItStays(items::Item& item) const {
  const items::Equipment* owner = _itemsOperationContext->FindOwner(item.Id());
  // The slot is tested before the general check, so a body part in its slot gets its own error
  // code.
  if (owner && owner->IsInBodyPartSlot(item.Id())) return items::ErrorCodes::IsDefaultBodyPart;
  return items::Utils::AddItemInteractionCheck(&item, nullptr, nullptr);
}

// Returns an item's price, or null. Sets missing prices first: items that were split off or bought since the inventory
// was opened have none.
const items::CommodityComponent* SellItemController::PriceOf(items::Item& item) {
  // Without a shop there is no price manager either, and using the empty optional would be
  // undefined.
  if (!_shop) return nullptr;
  if (!item.HasComponent<items::CommodityComponent>()) _inventoryPriceManager->ConfigurePrice(item);
  return item.GetComponent<items::CommodityComponent>();
}

// Tests the same conditions as ProcessReceivedItem, but for a single unit of the price. A change
// to one of the two belongs in the other as well, or the highlight will promise a sale that is
// then refused.
void SellItemController::UpdateOutlineHighlighters(items::Item& item) {
  if (!_shop) return;
  const auto* commodity = PriceOf(item);
  const bool canSell = commodity && WhyItStays(item) == items::ErrorCodes::None &&
                       items::ItemsContainerUtils::IsEmptyContainer(item) &&
                       Shop().CanDecreaseBalance(items::ShoppingUtils::ToDictionary(commodity->Price)) &&
                       _inventoryPriceManager->FindRule(item);
  SetHighlighting(canSell ? Highlighting::Available : Highlighting::NotAvailable);
}

// --- A sale

void SellItemController::ProcessReceivedItem(items::Item& item) {
  if (!_shop) return;
  if (const items::ErrorInfo refusal = WhyItStays(item); refusal != items::ErrorCodes::None)
    return _uiManager->ShowMessageBox(refusal, true);
  const auto* commodity = PriceOf(item);
  // A price alone isn't enough: the price manager must also have a rule for the item.
  if (!commodity || !_inventoryPriceManager->FindRule(item)) return ShowNotice(_incompatibleItemError);
  // This covers the price of one unit. The number isn't known yet, so Confirm repeats the check
  // for the total.
  if (!Shop().CanDecreaseBalance(items::ShoppingUtils::ToDictionary(commodity->Price))) return ShowLowBalance();
  if (!items::ItemsContainerUtils::IsEmptyContainer(item)) return ShowNotice(_sellContainerWithItemsError);

  const int32_t quantity = items::ItemUtils::GetQuantity(item);
  // A single item needs no question about the number. A stack of 30 opens the number box first,
  // and its answer leads to Confirm.
  if (quantity < 2) return Confirm(item.shared_from_this(), 1);
  _messageBoxController->InitializeFrom(
      ItemMessageBoxController::Purpose::Sell, item, quantity, _wallet->GetCurrenciesAsString(),
      [self = engine::Ref(this), item = item.shared_from_this()](int32_t chosenQuantity) {
        if (self) self->Confirm(item, chosenQuantity);
      });
  _messageBoxController->SetVisible(true);
}

void SellItemController::Confirm(const items::ItemPtr& item, int32_t quantity) {
  const auto* commodity = item->GetComponent<items::CommodityComponent>();
  if (!commodity) return;  // the item has lost its price meanwhile
  // With a unit price of 100 and a quantity of 3 the shop must be able to pay 300, although the
  // check on dropping asked for only 100.
  const items::PriceDto total = items::ShoppingUtils::Multiply(commodity->Price, quantity);
  if (!Shop().CanDecreaseBalance(items::ShoppingUtils::ToDictionary(total))) return ShowLowBalance();
  // Works on a copy, so that the item and the closing flag of this sale don't stay in the
  // configured message.
  battle::MessageBoxConfiguration question = _confirmMessage;
  question.Message.Variables().Set(
      "money-count", std::make_shared<engine::StringVariable>(battle::CurrencyTypeUtils::GetAsString(total)));
  question.Item = item;
  // The box must survive the click on its confirm button, because Sell locks that button and
  // closes the box when the answer arrives. Cancelling therefore has to close it by hand.
  question.DisableClosingByConfirmOrCancelClick = true;
  const engine::Ref self(this);
  const auto sell = [self, itemId = item->Id(), quantity] {
    if (self) self->Sell(itemId, quantity);
  };
  const auto cancel = [self] {
    if (self) self->_confirmation->CloseManually();
  };
  _confirmation = &_uiManager->ShowMessageBox(question, sell, true, cancel, false, {});
}

void SellItemController::Sell(const core::UniqueId& itemId, int32_t quantity) {
  const auto operation = std::make_shared<meta::SellItemOperationRequest>();
  operation->ShopId = Shop().Shop.Id;
  operation->NpcId = Shop().Npc->Id;
  operation->SellingItems = {{itemId, quantity}};
  // Asked before anything changes: if the quest guideline forbids the sale, the selection stays
  // and no request is sent.
  if (!_questGuidelineManager->IsCorrectGuidelineItemOperation(*operation, true)) return;
  _selection->StopInteraction();
  // The callback captures the lock as well, so it isn't released when this function returns with
  // the request still running.
  const InputLock lock(_uiManager, &_confirmation->ConfirmButton());
  _itemsOperationProcessor->Execute(operation, [lock, box = _confirmation, ui = _uiManager](const auto& result) {
    if (!box) return;
    box->SetVisible(false);  // at once: the box would come back after the next message
    if (!result.Success) ui->ShowMessageBox(result.ErrorInfo, true);
  });
}

void SellItemController::ShowLowBalance() {
  // The shop gives the time in UTC; the player reads it in local time and in the format of the
  // current culture.
  const engine::LocalTime time = engine::LocalTime::From(Shop().Shop.NextStatusWillBeAtUtc, engine::LocalOffset());
  _notEnoughShopBalance.Variables().Set(
      "next-update",
      std::make_shared<engine::StringVariable>(engine::FormatDateAndTime(time, engine::Culture::Current())));
  ShowNotice(_notEnoughShopBalance);
}

void SellItemController::ShowNotice(const engine::LocalizedString& message) const {
  _uiManager->ShowMessageBox({.Message = message}, {});
}

}  // namespace ui
