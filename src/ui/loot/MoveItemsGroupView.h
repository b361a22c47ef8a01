#pragma once

#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LayoutElement;
class LocalizedText;
}  // namespace engine

namespace ui {

class ButtonController;
class ItemsContainerView;
class UiElementComponent;

// A group of items that the player can move to the stash: its name, its grid, and a button that moves all items.
class MoveItemsGroupView final : public BaseView {
 public:
  ENGINE_TYPE(MoveItemsGroupView)

  enum class State { Normal = 0, NoItems = 1, CantTakeItems = 2 };

  ui::ItemsContainerView& ContainerView() const;
  engine::LayoutElement& ContainerViewElement() const;
  ButtonController& TransferButton() const;
  BaseView& TransferButtonView() const;  // hidden until the number of items is set
  UiElementComponent& TransferButtonElement() const;
  engine::LocalizedText& ContainerNameLabel() const;
  void SetState(State state) const { _uiStyleGroupConfig.SetValue(state); }

 private:
  engine::Ref<ItemsContainerView> _containerView;
  engine::Ref<engine::LayoutElement> _containerViewElement;
  engine::Ref<ButtonController> _transferButton;
  engine::Ref<BaseView> _transferButtonView;
  engine::Ref<UiElementComponent> _transferButtonElement;
  engine::Ref<engine::LocalizedText> _containerNameLabel;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;
};
void Describe(engine::TypeBuilder<MoveItemsGroupView::State>& t);

}  // namespace ui
