#pragma once

#include <functional>
#include <memory>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "engine/scene/Ref.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/model/Item.h"
#include "items/operations/processing/IItemsOperationProcessor.h"

namespace meta {
class IWallet;
}

namespace ui {

// Buys the article from the shop in a raid that contains it.
items::ItemOperationPtr MakePurchaseInSession(items::Item& article, int32_t count);

class ItemMessageBoxController;
class MessageBox;
class UiManager;

// Buys a single article: asks for the number of units, checks whether the player can pay, and asks for a confirmation
// of the price. The last question stays open until the purchase is done.
class BuyCommodityController final : public engine::TaskOwner,
                                     public std::enable_shared_from_this<BuyCommodityController> {
 public:
  using OperationResult = items::IItemsOperationProcessor::OperationResult;
  // Executes the purchase. If it is refused, BuyCommodityController tells the player the reason.
  using BuyRequest = std::function<engine::Task<OperationResult>(items::ItemPtr item, int32_t count)>;
  using ResultCallback = std::function<void(const OperationResult& result)>;

  struct Messages {
    engine::LocalizedString CantDecreaseBalance;
    battle::MessageBoxConfiguration ConfirmBuy;                             // contains {money-count}; may be empty
    std::function<engine::LocalizedString(const OperationResult&)> Bought;  // the last message; may be empty
  };

  // All arguments have to outlive the controller.
  BuyCommodityController(Messages messages, ItemMessageBoxController& itemMessageBoxController, UiManager& uiManager,
                         BuyRequest buyRequest, const meta::IWallet& wallet);
  ~BuyCommodityController();

  // The callback is called once. If it gets a failure without a reason, the player has cancelled the purchase.
  void InitializeFrom(const items::ItemPtr& item, ResultCallback resultCallback);

 private:
  void Confirm(const items::ItemPtr& item, int32_t count);
  engine::Task<> Buy(items::ItemPtr item, int32_t count);
  void Refuse(items::ErrorCodes reason);
  void Finish(const OperationResult& result);

  const Messages _messages;
  ItemMessageBoxController& _itemMessageBoxController;
  UiManager& _uiManager;
  const BuyRequest _buyRequest;
  const meta::IWallet& _wallet;
  ResultCallback _resultCallback;             // for the running purchase
  engine::Ref<MessageBox> _activeMessageBox;  // the open question
};

}  // namespace ui
