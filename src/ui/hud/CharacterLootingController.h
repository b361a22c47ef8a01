#pragma once

#include "core/values/UniqueId.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class RectTransform;
}
namespace items {
class Equipment;
class IAttributesDataProvider;
}  // namespace items

namespace ui {

class CharacterVisualController;
class EquipmentController;
class ItemActionListController;
class ItemControlPanelController;
class ItemSelectionController;
class OverallWeightController;

// The player's equipment beside that of a dead character. The player can move and swap items between them.
class CharacterLootingController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterLootingController)

  void InjectFrom(engine::Scope& scope) override;
  // The equipments and the provider have to stay valid until Shutdown.
  void InitializeFrom(const items::IAttributesDataProvider& attributesDataProvider,
                      const core::UniqueId& ownerCharacterTemplateId, items::Equipment& ownerEquipment,
                      const core::UniqueId& victimCharacterTemplateId, items::Equipment& victimEquipment);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  engine::Ref<EquipmentController> _characterEquipmentController;
  engine::Ref<CharacterVisualController> _characterVisualController;
  engine::Ref<EquipmentController> _victimEquipmentController;
  engine::Ref<CharacterVisualController> _victimVisualController;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<ItemControlPanelController> _itemControlPanelController;
  engine::Ref<OverallWeightController> _overallWeightController;
  engine::Ref<engine::RectTransform> _overrideOwnerItemInformationPosition;
  engine::Ref<engine::RectTransform> _overrideVictimItemInformationPosition;

  ItemActionListController* _itemActionListController = nullptr;
  items::Equipment* _ownerEquipment = nullptr;  // null before InitializeFrom, as is the next one
  items::Equipment* _victimEquipment = nullptr;
};

}  // namespace ui
