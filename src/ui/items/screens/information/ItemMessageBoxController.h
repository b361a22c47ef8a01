#pragma once

#include <functional>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/Item.h"
#include "ui/framework/data/BaseView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace ui {

class ButtonController;
class ItemView;

// Asks how many units of a commodity the player wants to buy or to sell, and shows their price.
class ItemMessageBoxController final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(ItemMessageBoxController)

  static constexpr int32_t kMaxQuantity = 200;            // the greatest number that the player can choose
  enum class Purpose : uint8_t { Buy, Sell, AddToCart };  // what confirming does: the button says so

  void InjectFrom(engine::Scope& scope) override;
  // The caller shows the box; it hides once the player has answered. A negative quantity is unlimited. `balance` is the
  // text with the available money. The cancel callback may be empty.
  void InitializeFrom(Purpose purpose, items::Item& item, int32_t quantity, std::string balance,
                      std::function<void(int32_t quantity)> confirmCallback, std::function<void()> cancelCallback = {});
  void Cancel();  // as the player does

  void OnCreate() override;

 private:
  int32_t Quantity() const;
  void Refresh();
  void Confirm();

  engine::Ref<ItemView> _itemView;
  engine::Ref<ButtonController> _confirmButton;
  engine::Ref<ButtonController> _cancelButton;
  engine::Ref<ButtonController> _addButton;
  engine::Ref<ButtonController> _maxButton;
  engine::Ref<ButtonController> _removeButton;
  engine::Ref<engine::Label> _quantityLabel;
  engine::Ref<engine::Label> _priceLabel;
  engine::Ref<engine::Label> _balanceLabel;
  engine::Ref<engine::Slider> _slider;
  engine::LocalizedString _buyText;
  engine::LocalizedString _sellText;
  engine::LocalizedString _addToCartText;

  items::ItemPtr _item;
  std::function<void(int32_t)> _confirmCallback;
  std::function<void()> _cancelCallback;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
};

}  // namespace ui
