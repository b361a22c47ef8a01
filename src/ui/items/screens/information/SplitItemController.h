#pragma once

#include <functional>

#include "core/values/UniqueId.h"
#include "items/model/Item.h"
#include "ui/controllers/ButtonController.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class Label;
class Slider;
}  // namespace engine

namespace ui {

class ItemView;
class IUiItemsManager;

// Asks how many units of a stack the player wants to take. The window is shown until the player has answered.
class SplitItemController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(SplitItemController)

  using ConfirmCallback = std::function<void(int32_t quantity)>;  // `quantity` is the number of taken units

  void InjectFrom(engine::Scope& scope) override;
  // The stack has to have at least two units. The cancel callback may be empty.
  void InitializeFrom(items::Item& item, int32_t quantity, ConfirmCallback confirmCallback,
                      std::function<void()> cancelCallback, bool canSelectWholeStack);
  // For an item that doesn't exist yet. Does nothing if there is no such template.
  void InitializeFrom(const core::UniqueId& itemTemplateId, int32_t quantity, ConfirmCallback confirmCallback,
                      std::function<void()> cancelCallback, bool canSelectWholeStack);
  void Cancel();  // as the player does

  engine::EventList& OnClose() const { return _closeButton->OnClick(); }

  void OnCreate() override;

 private:
  int32_t TakenQuantity() const;
  void Refresh();

  engine::Ref<ItemView> _itemView;
  engine::Ref<engine::Label> _leftValueLabel;   // the number of units that stay
  engine::Ref<engine::Label> _rightValueLabel;  // the number of units that are taken
  engine::Ref<engine::Slider> _slider;
  engine::Ref<ButtonController> _addButton;
  engine::Ref<ButtonController> _removeButton;
  engine::Ref<ButtonController> _maxButton;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<ButtonController> _confirmButton;

  int32_t _initialQuantity = 0;
  ConfirmCallback _confirmCallback;
  std::function<void()> _cancelCallback;

  battle::IPhotoStudio* _photoStudioManager = nullptr;
  IUiItemsManager* _uiItemsManager = nullptr;
};

}  // namespace ui
