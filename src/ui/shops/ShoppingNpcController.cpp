/*
 * Passes clicks on two buttons to callbacks from outside and fills a panel with the data of one
 * shop. The click handlers from OnCreate read the stored callbacks at the moment of a click, so
 * SetCallbacks may come before or after it and may replace them later. SetNpc, SetBalance and
 * SetButtonsState refresh separate parts of the panel and don't depend on each other's order.
 */
#include "ui/shops/ShoppingNpcController.h"

#include <utility>

#include "battle/client/localization/CurrencyTexts.h"
#include "core/locale/LocalizationUtils.h"
#include "core/time/DateTimeUtils.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/state/ShopComponent.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/CountdownTimerController.h"

namespace ui {

using core::LocalizationUtils::CreateLocalizedString;

void ShoppingNpcController::Describe(engine::TypeBuilder<ShoppingNpcController>& t) {
  using Self = ShoppingNpcController;
  t.Base<AbstractController>();
  // _view isn't declared in this class; it is registered here because the base named above is
  // AbstractController, not GenericController.
  t.Field("_view", &Self::_view);
  t.Field("_balanceAnimationTime", &Self::_balanceAnimationTime);
  t.Field("_npcName", &Self::_npcName);
  t.Field("_npcDescription", &Self::_npcDescription);
  t.Field("_npcAvatar", &Self::_npcAvatar);
  t.Field("_balanceLabel", &Self::_balanceLabel);
  t.Field("_countdownTimerController", &Self::_countdownTimerController);
  t.Field("_previousShopButton", &Self::_previousShopButton);
  t.Field("_nextShopButton", &Self::_nextShopButton);
  t.Field("_refreshTimeLabel", &Self::_refreshTimeLabel);
  t.Field("_closeTimeLabel", &Self::_closeTimeLabel);
}

void ShoppingNpcController::OnCreate() {
  // Turns a click without a callback into a no-op; calling an empty std::function would throw.
  const auto call = [](const std::function<void()>& callback) {
    if (callback) callback();
  };
  _previousShopButton->OnClick().Add(this, [this, call] { call(_showPreviousShopCallback); });
  _nextShopButton->OnClick().Add(this, [this, call] { call(_showNextShopCallback); });
}

void ShoppingNpcController::SetCallbacks(std::function<void()> showPreviousShop, std::function<void()> showNextShop) {
  _showPreviousShopCallback = std::move(showPreviousShop);
  _showNextShopCallback = std::move(showNextShop);
}

static void SetButtonState(const ButtonController& button, bool interactable) {
  button.SetInteractable(interactable);
  button.SetDisableOverlayVisible(!interactable);
}

void ShoppingNpcController::SetButtonsState(bool interactablePreviousShopButton,
                                            bool interactableNextShopButton) const {
  SetButtonState(*_previousShopButton, interactablePreviousShopButton);
  SetButtonState(*_nextShopButton, interactableNextShopButton);
}

// Needs a shop whose Npc is set.
void ShoppingNpcController::SetNpc(const meta::ShopComponent& shop) const {
  _npcName->SetString(CreateLocalizedString(shop.Npc->LocalizedName));
  _npcDescription->SetString(CreateLocalizedString(shop.Npc->LocalizedDescription));
  _npcAvatar->InitializeFrom(shop.Npc->AtlasName, shop.Npc->AvatarName);

  const double seconds = (shop.Shop.NextStatusWillBeAtUtc - core::DateTimeUtils::UtcNow()).Seconds();
  // A change that is already due gives zero or negative seconds and counts as no countdown, as
  // does a locked shop or one that hides its timer.
  const bool isCounting = !shop.Shop.HideCountdownTimer && seconds > 0 && shop.Shop.Status != meta::ShopStatus::Locked;
  // An opened, scheduled shop counts down to its closing, others to a refresh. With 90 seconds
  // left, Opened with IsScheduled shows the close label; Opened without it shows the refresh
  // label.
  const bool isCountingToClosing = shop.Shop.Status == meta::ShopStatus::Opened && shop.Shop.IsScheduled;
  if (isCounting) _countdownTimerController->StartCountdown(seconds);
  _countdownTimerController->SetVisible(isCounting);
  _closeTimeLabel->SetVisible(isCounting && isCountingToClosing);
  _refreshTimeLabel->SetVisible(isCounting && !isCountingToClosing);
}

void ShoppingNpcController::SetBalance(const items::PriceDto& shopBalance) {
  _balanceAnimation.Show(*_balanceLabel, battle::CurrencyTypeUtils::GetAsString(shopBalance), _balanceAnimationTime);
}

}  // namespace ui
