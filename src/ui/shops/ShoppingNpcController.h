/*
 * Declares a controller that is fed through setters and answers through two stored callbacks; the
 * shop and the price passed in are written to the child controls and not kept.
 */
#pragma once

#include <functional>

#include "items/data/PriceDto.h"
#include "ui/controllers/AbstractController.h"
#include "ui/shops/BalanceAnimation.h"

namespace engine {
class LocalizedText;
}
namespace meta {
class ShopComponent;
}

namespace ui {

// Forward declarations are enough, since this header uses these types just as arguments of Ref.
class AssetImageController;
class ButtonController;
class CountdownTimerController;

// The merchant's name, money and remaining time. Two buttons lead to the previous and the next merchant.
class ShoppingNpcController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ShoppingNpcController)

  // Both callbacks may be empty.
  void SetCallbacks(std::function<void()> showPreviousShop, std::function<void()> showNextShop);
  void SetButtonsState(bool interactablePreviousShopButton, bool interactableNextShopButton) const;
  void SetNpc(const meta::ShopComponent& shop) const;
  void SetBalance(const items::PriceDto& shopBalance);

  void OnCreate() override;

 private:
  float _balanceAnimationTime = 1;  // seconds
  engine::Ref<engine::LocalizedText> _npcName;
  engine::Ref<engine::LocalizedText> _npcDescription;
  engine::Ref<AssetImageController> _npcAvatar;
  engine::Ref<engine::Label> _balanceLabel;
  engine::Ref<CountdownTimerController> _countdownTimerController;
  engine::Ref<ButtonController> _previousShopButton;
  engine::Ref<ButtonController> _nextShopButton;
  engine::Ref<BaseView> _refreshTimeLabel;  // beside the countdown
  // Takes the place of _refreshTimeLabel when the countdown runs to the closing of the shop; both
  // are hidden without a countdown.
  engine::Ref<BaseView> _closeTimeLabel;

  std::function<void()> _showPreviousShopCallback;
  std::function<void()> _showNextShopCallback;
  // A member and not a local, so that it outlives the SetBalance call that starts it.
  BalanceAnimation _balanceAnimation;
};

}  // namespace ui
