#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/values/UniqueId.h"
#include "engine/locale/Variables.h"
#include "engine/scene/Ref.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "ui/framework/data/IController.h"
#include "ui/market/LotViewData.h"

namespace meta::market {
class TradersManager;
}  // namespace meta::market

namespace ui {

class ItemBuyButtonController;
class MarketManager;
class MessageBox;
class UiManager;

// Shows the seller with that account. Without a record of the account, the entry stays empty and loading.
class PlayerEntryMapper final : public IController<core::UniqueId, PlayerEntryViewData> {
 public:
  explicit PlayerEntryMapper(const meta::market::TradersManager& tradersManager) : _tradersManager(tradersManager) {}

  void InitializeFrom(const core::UniqueId& accountId, PlayerEntryViewData& view) override;
  void Clear(PlayerEntryViewData& view) override;

 private:
  const meta::market::TradersManager& _tradersManager;
};

// Shows how long the player's own offer lasts, and withdraws the offer once the player has confirmed it.
class OwnLotMapper final : public IController<items::ItemPtr, OwnLotViewData>, public engine::TaskOwner {
 public:
  // The question may contain {returnTime}, the time when the goods come back. `onAnswer` is called with every answer of
  // the market; a refusal has been shown by then.
  OwnLotMapper(UiManager& uiManager, const battle::MessageBoxConfiguration& question, MarketManager& marketManager,
               std::function<void()> onAnswer);
  ~OwnLotMapper() override { EndTasks(); }

  void InitializeFrom(const items::ItemPtr& lot, OwnLotViewData& view) override;
  void Clear(OwnLotViewData& view) override;

 private:
  void AskToCancel(const core::UniqueId& lotId);
  engine::Task<> Cancel(core::UniqueId lotId);
  void CloseQuestion();

  UiManager& _uiManager;
  battle::MessageBoxConfiguration _question;
  const std::shared_ptr<engine::StringVariable> _returnTime = std::make_shared<engine::StringVariable>();
  MarketManager& _marketManager;
  const std::function<void()> _onAnswer;
  engine::Ref<MessageBox> _activeMessageBox;
  std::unordered_map<OwnLotViewData*, engine::Subscription> _clicks;
};

// Fills the rows of a list of offers.
class MarketLotMapper final : public IController<items::ItemPtr, LotViewData> {
 public:
  // The button is for lists from which players buy, and null for others.
  MarketLotMapper(std::shared_ptr<IController<core::UniqueId, PlayerEntryViewData>> sellerMapper,
                  std::shared_ptr<IController<items::ItemPtr, ItemViewData>> itemMapper,
                  std::shared_ptr<IController<items::ItemPtr, OwnLotViewData>> ownLotMapper,
                  std::shared_ptr<ItemBuyButtonController> buyButton)
      : _sellerMapper(std::move(sellerMapper)),
        _itemMapper(std::move(itemMapper)),
        _ownLotMapper(std::move(ownLotMapper)),
        _buyButton(std::move(buyButton)) {}

  // Sets the player's account, by which the mapper knows the player's own offers.
  void InitializeOwnAccountId(const core::UniqueId& ownAccountId) { _ownAccountId = ownAccountId; }

  void InitializeFrom(const items::ItemPtr& lot, LotViewData& view) override;
  void Clear(LotViewData& view) override;

 private:
  const std::shared_ptr<IController<core::UniqueId, PlayerEntryViewData>> _sellerMapper;
  const std::shared_ptr<IController<items::ItemPtr, ItemViewData>> _itemMapper;
  const std::shared_ptr<IController<items::ItemPtr, OwnLotViewData>> _ownLotMapper;
  const std::shared_ptr<ItemBuyButtonController> _buyButton;
  core::UniqueId _ownAccountId;
};

}  // namespace ui
