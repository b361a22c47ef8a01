#pragma once

#include <functional>
#include <vector>

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/scene/Template.h"
#include "ui/items/views/item/InformationObjectView.h"

namespace ui {

class AbstractSwitcher;
class ButtonController;
class CountdownWithProgressController;
class CraftProcessInteractionController;
class ItemView;
class PlaceItemsController;

// The panel beside the object in view: what it is, and a button for each action.
class InteractiveObjectActionsListView final : public BaseView {
 public:
  ENGINE_TYPE(InteractiveObjectActionsListView)

  enum class ViewState : int32_t {
    None = 0,
    Item = 1,
    Object = 2,
    DeprecatedDoor = 3,
    PlaceItem = 4,
    DeprecatedLadder = 5,
    SelectItem = 6,
    StartCraft = 7
  };

  // While the player chooses items in the panel, it has the input.
  bool IsInputBlock() const;
  void SetRaycastBlocker(bool value) const;

  // --- Buttons. Secondary ones are made as needed, and reused after Clear.

  ButtonController& AddActionView(bool isSecondaryAction);
  ButtonController& AddSpecialActionView(bool isSecondaryAction);
  void Clear() const;
  void SetButtonsVisible(bool value) const;

  // --- What the panel describes

  ItemView& SetItem(const items::Item& item) const;
  void SetObject(const engine::LocalizedString& localizedName, InformationObjectView::State state,
                 const engine::LocalizedString& localizedStatusName = {}) const;
  // Shows an item in place of the object's icon, such as the key of a door.
  ItemView& OverrideIcon(const items::Item& item) const;
  void SetPlaceItems(battle::HudPlaceItemsInfo placeItemsInfo, const engine::LocalizedString& localizedName,
                     std::function<void()> serverConfirmationCallback);
  void SetCraftItems(battle::ProcessInteractionInfo processInteractionInfo,
                     const engine::LocalizedString& localizedName, std::function<void()> serverConfirmationCallback);
  void ShowPlaceItemsSelection() const;
  void ShowPlaceItemsForCraftSelection() const;
  void SetCountdown(float duration, float timeLeft, const engine::LocalizedString* inProgressLabel) const;
  void ClearCountdown() const;
  void SetVisible(bool value) override;

 private:
  void SetState(ViewState state) const;
  void HideOverrideIcon() const;
  ButtonController& GetOrCreateActionButton(engine::SceneObject& actionRoot);

  engine::Ref<AbstractSwitcher> _viewSwitcher;
  engine::Ref<ItemView> _shortInformationItemView;
  engine::Ref<ItemView> _overrideObjectIcon;
  engine::Ref<InformationObjectView> _informationObjectView;
  engine::Ref<PlaceItemsController> _placeItemsController;
  engine::Ref<CraftProcessInteractionController> _startCraftController;
  engine::Ref<CountdownWithProgressController> _countdown;
  engine::AssetRef<engine::Template> _actionButtonTemplate;
  engine::Ref<engine::SceneObject> _actionsRoot;
  engine::Ref<engine::SceneObject> _specialActionsRoot;
  engine::Ref<engine::SceneObject> _raycastBlocker;
  engine::Ref<ButtonController> _mainActionView;
  engine::Ref<ButtonController> _specialActionView;
  std::vector<engine::Ref<ButtonController>> _actionViews;  // the secondary buttons that exist
};
void Describe(engine::TypeBuilder<InteractiveObjectActionsListView::ViewState>& t);

}  // namespace ui
