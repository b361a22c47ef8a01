/*
 * Shows one offer of the market in a row that is put together from nested views: one for the item,
 * one for the seller and one for what concerns the player's own lots. Each view declared here
 * takes its own kind of view data in Initialize and Cleanup.
 */
#pragma once

#include <vector>

#include "ui/controllers/Bindings.h"
#include "ui/controllers/UiStyleBinding.h"
#include "ui/market/LotViewData.h"

namespace ui {

class PlayerEntryView final : public BoundView<PlayerEntryViewData> {
 public:
  ENGINE_TYPE(PlayerEntryView)

 private:
  void Initialize(PlayerEntryViewData& viewData) override;
  void Cleanup(PlayerEntryViewData& viewData) override;

  TextBinding _name;
  TextBinding _rating;
};

class OwnMarketLotView final : public BoundView<OwnLotViewData> {
 public:
  ENGINE_TYPE(OwnMarketLotView)

 private:
  void Initialize(OwnLotViewData& viewData) override;
  void Cleanup(OwnLotViewData& viewData) override;

  ButtonBinding _cancelLotButton;
  // Lists, so that a layout can show the same state in several places.
  std::vector<TimeLeftBinding> _timeLeft;
  std::vector<BaseViewBinding> _ownLotInfoEnabled;
  std::vector<BaseViewBinding> _lotCancelView;
  UiStyleBinding<bool> _cancelStyle;
};

// A row in a list of offers.
class MarketLotView final : public BoundView<LotViewData> {
 public:
  ENGINE_TYPE(MarketLotView)

 private:
  void Initialize(LotViewData& viewData) override;
  void Cleanup(LotViewData& viewData) override;

  NestedViewBinding<ItemViewData> _itemBinding;
  NestedViewBinding<PlayerEntryViewData> _sellerBinding;
  NestedViewBinding<OwnLotViewData> _ownLotViewData;
  TextBinding _count;
};

}  // namespace ui
