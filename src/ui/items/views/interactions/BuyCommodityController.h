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

// From the shop in which the article lies.
items::ItemOperationPtr MakePurchaseInSession(items::Item& article, int32_t count);

class ItemMessageBoxController;
class MessageBox;
class UiManager;

// Buys a single article: asks how many, looks whether the player can pay, and asks once more with the price. The
// question stays open until the purchase is done.
class BuyCommodityController final : public engine::TaskOwner,
                                     public std::enable_shared_from_this<BuyCommodityController> {
 public:
  using OperationResult = items::IItemsOperationProcessor::OperationResult;
  // Makes the purchase, and leaves it to this one to tell why it was refused.
  using BuyRequest = std::function<engine::Task<OperationResult>(items::ItemPtr item, int32_t count)>;
  using ResultCallback = std::function<void(const OperationResult& result)>;

  struct Messages {
    engine::LocalizedString CantDecreaseBalance;
    battle::MessageBoxConfiguration ConfirmBuy;                             // with {money-count}; empty for no question
    std::function<engine::LocalizedString(const OperationResult&)> Bought;  // of what is said at the end; may be empty
  };

  // All of them have to outlive it.
  BuyCommodityController(Messages messages, ItemMessageBoxController& itemMessageBoxController, UiManager& uiManager,
                         BuyRequest buyRequest, const meta::IWallet& wallet);
  ~BuyCommodityController();

  // The callback comes once. Without a reason the player has changed their mind.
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
  ResultCallback _resultCallback;             // of the purchase that isn't finished yet
  engine::Ref<MessageBox> _activeMessageBox;  // the question, while it is open
};

}  // namespace ui
