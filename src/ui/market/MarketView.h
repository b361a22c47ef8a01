#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/controllers/Bindings.h"

namespace ui {

struct MarketViewData {
  enum class MarketMode : int32_t { Buy = 0, Sell = 1 };

  Property<Unit> Back;
  Property<MarketMode> SelectedMarketMode;
  Property<std::string> Rating;  // of the player
  Property<std::string> Slots;   // the player's offers, and how many there can be: 2/5
  Property<std::string> Balance;
  Property<Unit> ToggleMarketModeCommand;
  Property<ButtonName> MarketModeToggleText;
};
void Describe(engine::TypeBuilder<MarketViewData::MarketMode>& t);

// The frame around the screens for buying and selling.
class MarketView final : public BoundView<MarketViewData> {
 public:
  ENGINE_TYPE(MarketView)

 private:
  void Initialize(MarketViewData& viewData) override;
  void Cleanup(MarketViewData& viewData) override;

  ButtonBinding _backButton;
  SwitcherBinding<MarketViewData::MarketMode> _marketModeSwitcher;
  ButtonNameBinding _marketModeToggleText;
  TextBinding _balanceLabel;
  TextBinding _slotsLabel;
  TextBinding _ratingLabel;
  std::vector<ButtonBinding> _marketStateToggles;
};

}  // namespace ui
