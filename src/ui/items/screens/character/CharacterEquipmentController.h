/*
 * Declares a screen controller with two nested phases. Between InitializeFrom and Shutdown it is
 * bound to a character's equipment; between OnAfterOpen and OnBeforeClose it also connects the
 * item actions to the selection. Binding has to come first, because opening uses the equipment.
 */
#pragma once

#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace engine {
class RectTransform;
}
namespace items {
class Equipment;
class IAttributesDataProvider;
}  // namespace items
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class CharacterVisualController;
class EquipmentController;
class ItemActionListController;
class ItemControlPanelController;
class ItemSelectionController;
class OverallWeightController;
class QuestGuidelineManager;

// The screen of one character: the figure, its equipment, the weight, and the actions for the character.
class CharacterEquipmentController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterEquipmentController)

  void InjectFrom(engine::Scope& scope) override;
  // The equipment and the provider have to stay valid until Shutdown.
  void InitializeFrom(const core::UniqueId& characterTemplateId, items::Equipment& equipment,
                      const items::IAttributesDataProvider& attributesDataProvider);
  // May be called more than once; without a bound equipment it returns at once.
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // False while the guideline manager requires the player to follow a guideline here.
  bool CanBecomeInvisible() const override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  // Replaces the active guideline of this screen. Does nothing while unbound or hidden.
  void UpdateGuidelines();

  // The references down to the position are fields registered in Describe; the manager pointers
  // further below are filled from the scope by InjectFrom.
  engine::Ref<EquipmentController> _equipmentController;
  engine::Ref<CharacterVisualController> _characterVisualController;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<OverallWeightController> _overallWeightController;
  engine::Ref<ItemControlPanelController> _itemControlPanelController;
  engine::Ref<engine::RectTransform> _overrideItemInformationPosition;

  // Not owned. Null while unbound, which Shutdown and UpdateGuidelines check.
  items::Equipment* _equipment = nullptr;
  ItemActionListController* _itemActionListController = nullptr;
  core::EventManager* _eventManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
};

}  // namespace ui
