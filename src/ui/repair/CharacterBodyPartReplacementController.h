/*
 * Declares a shelter screen that ties an inventory widget to the character's equipment, visuals
 * and attributes. InitializeFrom receives the screen's context and Shutdown ends its use, while
 * OnAfterOpen and OnBeforeClose bracket each time that it is shown. The dimming and guideline
 * helpers are private, so other classes can't trigger them directly.
 */
#pragma once

#include <span>

#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/WidgetPooledFactory.h"
#include "ui/screens/ShelterScreen.h"

namespace core {
class EventManager;
}
namespace engine {
class RectTransform;
}
namespace items {
class Item;
}
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

// Forward declarations are enough here, as the class only holds references and pointers to these
// types. Code that uses their members needs the full headers.
class CharacterAttributesController;
class CharacterVisualController;
class DragObjectRotator;
class EquipmentController;
class ItemActionListController;
class ItemActionListManager;
class ItemHeaderController;
class ItemSelectionController;
class ItemView;
class PageItemsContainerController;
class QuestGuidelineManager;

// The player replaces body parts, or the items that cover them, with items from the stash, and sees the effect on the
// character. Each tab highlights the items that it is for, and dims all others.
class CharacterBodyPartReplacementController final : public GenericController<BaseView>, public IShelterScreen {
 public:
  ENGINE_TYPE(CharacterBodyPartReplacementController)

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(const ShelterScreenContext& context) override;
  void Shutdown() override;

  using AbstractController::SetVisible;
  // This override would hide the base class's other overloads of SetVisible without the
  // using-declaration above.
  void SetVisible(bool value) override;
  bool CanBecomeInvisible() const override;

 private:
  void OnAfterOpen() override;
  void OnBeforeClose() override;
  // The span points at the member itself, so it holds one widget and is valid only as long as this
  // controller.
  std::span<Widget> Widgets() override { return {&_inventoryWidget, 1}; }

  items::Item* FindItem(const core::UniqueId& itemId) const;
  void UpdateDimOverlay(ItemView& itemView) const;
  void UpdateGuidelines();

  Widget _inventoryWidget;
  engine::Ref<EquipmentController> _characterEquipmentController;
  engine::Ref<ItemHeaderController> _itemHeaderController;
  engine::Ref<CharacterVisualController> _characterVisualController;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<engine::RectTransform> _overrideItemInformationPosition;
  engine::Ref<CharacterAttributesController> _attributesController;
  engine::Ref<DragObjectRotator> _objectRotator;

  // Plain pointers, here and below, don't own their objects. They start as null, so nothing may be
  // read through them before they are set.
  items::Equipment* _equipment = nullptr;
  items::IItemsContainer* _targetItemsContainer = nullptr;
  const items::IItemsFilter* _interactableItemsInContainer = nullptr;
  engine::Ref<PageItemsContainerController> _pageItemsContainerController;  // null while the screen is closed

  core::EventManager* _eventManager = nullptr;
  items::IItemsManager* _itemsManager = nullptr;
  ItemActionListManager* _itemActionListManager = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
