/*
 * Takes a purchase from the chosen article to a single result. InitializeFrom asks for a count
 * unless there is just one unit, Confirm checks the price against the wallet and may ask again,
 * and Buy awaits the request. Cancelling, refusal and completion all pass through Finish, which
 * closes the open question and reports to the callback. The dialogs hold weak pointers, so the
 * controller has to be owned by a shared_ptr; otherwise their answers are dropped.
 */
#include "ui/items/views/interactions/BuyCommodityController.h"

#include <utility>

#include "battle/client/localization/CurrencyTexts.h"
#include "engine/locale/Variables.h"
#include "engine/log/Log.h"
#include "items/components/EconomicComponents.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/model/ItemUtils.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/payments/IWallet.h"
#include "meta/shops/BuyOperations.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/screens/InputLock.h"
#include "ui/screens/UiManager.h"

namespace ui {

using items::ErrorCodes;

static const engine::Logger kLog = engine::Logger::Get("BuyCommodityController");

// The shop is the root of the item tree that holds the article. NpcId is set only if that root has
// a ShopTemplateComponent.
items::ItemOperationPtr MakePurchaseInSession(items::Item& article, int32_t count) {
  items::Item& shop = items::ItemUtils::GetRoot(article);
  auto operation = std::make_shared<meta::BuyItemInSessionOperationRequest>();
  operation->ShopId = shop.Id();
  if (const auto* component = shop.GetComponent<items::ShopTemplateComponent>())
    operation->NpcId = component->NpcBioId();
  operation->BuyingItems = {{article.Id(), count}};
  return operation;
}

BuyCommodityController::BuyCommodityController(Messages messages, ItemMessageBoxController& itemMessageBoxController,
                                               UiManager& uiManager, BuyRequest buyRequest, const meta::IWallet& wallet)
    : _messages(std::move(messages)),
      _itemMessageBoxController(itemMessageBoxController),
      _uiManager(uiManager),
      _buyRequest(std::move(buyRequest)),
      _wallet(wallet) {}

BuyCommodityController::~BuyCommodityController() {
  // Called in the destructor's body, so tasks end while the members they use still exist.
  EndTasks();
}

void BuyCommodityController::InitializeFrom(const items::ItemPtr& item, ResultCallback resultCallback) {
  if (_activeMessageBox) {
    kLog.Error("You should finish previouse purchase before starting new one.");
    // An open confirmation counts as a running purchase: its callback gets an empty result before
    // the new callback is stored.
    Finish({});
  }
  _resultCallback = std::move(resultCallback);
  const auto* commodity = item->GetComponent<items::CommodityComponent>();
  if (!commodity) return Refuse(ErrorCodes::NotCompatibleItems);
  if (commodity->Count == 1) return Confirm(item, 1);
  _itemMessageBoxController.InitializeFrom(
      ItemMessageBoxController::Purpose::Buy, *item, commodity->Count, _wallet.GetCurrenciesAsString(),
      [weak = weak_from_this(), item](int32_t count) {
        if (const auto self = weak.lock()) self->Confirm(item, count);
      },
      [weak = weak_from_this()] {
        if (const auto self = weak.lock()) self->Finish({});
      });
  _itemMessageBoxController.SetVisible(true);
}

void BuyCommodityController::Confirm(const items::ItemPtr& item, int32_t count) {
  const auto* commodity = item->GetComponent<items::CommodityComponent>();
  if (!commodity) return Refuse(ErrorCodes::NotCompatibleItems);  // the item was sold meanwhile
  // The price covers all units: 3 at 50 each make 150.
  const items::PriceDto price = items::ShoppingUtils::Multiply(commodity->Price, count);
  if (!_wallet.CanDecreaseCurrencies(price)) {
    // Refuse goes through Finish, so the callback has its result before the message appears.
    Refuse(ErrorCodes::NotEnoughZazoruInPlayer);
    return _uiManager.ShowMessageBox(_messages.CantDecreaseBalance);
  }
  // Without a confirmation text, or at a price of zero, the purchase starts at once and
  // _activeMessageBox stays null.
  if (_messages.ConfirmBuy.IsEmpty() || items::ShoppingUtils::IsZero(price)) {
    Buy(item, count);
    return;
  }
  battle::MessageBoxConfiguration question = _messages.ConfirmBuy;
  // A click leaves the question open; Finish closes it once the result is known.
  question.DisableClosingByConfirmOrCancelClick = true;
  question.Item = item;
  question.Message.Variables().Set(
      "money-count", std::make_shared<engine::StringVariable>(battle::CurrencyTypeUtils::GetAsString(price)));
  _activeMessageBox = &_uiManager.ShowMessageBox(
      question,
      [weak = weak_from_this(), item, count] {
        if (const auto self = weak.lock()) self->Buy(item, count);
      },
      question.ShowCancelButton,
      [weak = weak_from_this()] {
        if (const auto self = weak.lock()) self->Finish({});
      },
      false, {});
}

engine::Task<> BuyCommodityController::Buy(items::ItemPtr item, int32_t count) {
  const MessageBox* question = _activeMessageBox.Get();
  InputLock lock(&_uiManager, question ? &question->ConfirmButton() : nullptr);
  const engine::Task<OperationResult> purchase = _buyRequest(std::move(item), count);
  const OperationResult result = co_await purchase;
  // Input is released before Finish, so the callback and the messages that follow don't run under
  // this lock.
  lock = {};
  Finish(result);
  if (!result.Success) {
    _uiManager.ShowMessageBox(result.ErrorInfo, true);
  } else if (_messages.Bought) {
    _uiManager.ShowMessageBox(_messages.Bought(result));
  }
}

void BuyCommodityController::Refuse(ErrorCodes reason) {
  Finish({.ErrorInfo = items::ErrorInfo(reason)});
}

void BuyCommodityController::Finish(const OperationResult& result) {
  // Both members are emptied before use, so the callback can start a new purchase without its
  // state being overwritten, and a second Finish does nothing.
  if (MessageBox* question = std::exchange(_activeMessageBox, {}).Get()) question->CloseManually();
  if (const ResultCallback callback = std::exchange(_resultCallback, {})) callback(result);
}

}  // namespace ui
