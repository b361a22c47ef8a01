#pragma once

#include <functional>
#include <memory>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class RectTransform;
}
namespace items {
class Equipment;
class IItemsOperationProcessor;
class Item;
}  // namespace items
namespace meta {
class IAlertNotificationManager;
}

namespace ui {

class EquipmentController;
class ItemActionListController;
class ItemSelectionController;
class QuestGuidelineManager;
class UiManager;

// The parts of a dead character's body, each with the number of cuts that it takes. After a question, the player's
// character cuts the tapped part off.
class CharacterDissectingController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterDissectingController)

  void InjectFrom(engine::Scope& scope) override;
  // The equipment has to stay valid until Shutdown. The callback is called when the character begins to cut.
  void InitializeFrom(items::Equipment& victimEquipment, std::function<void()> closeCharacterTabBarCallback);
  void Shutdown();

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  bool CanBecomeInvisible() const override;

  void OnCreate() override;

 protected:
  void OnAfterOpen() override;
  void OnBeforeClose() override;

 private:
  void OfferToDissect(const items::Item& item);
  bool IsUndroppable(const items::Item& item) const;
  void RefreshDissectionCosts() const;
  void UpdateGuidelines();

  engine::Ref<EquipmentController> _victimEquipmentController;
  engine::Ref<ItemSelectionController> _itemSelectionController;
  engine::Ref<engine::RectTransform> _overrideVictimItemInformationPosition;
  battle::MessageBoxConfiguration _dissectConfirmationMessage;  // contains {dissect-operation-cost}

  std::shared_ptr<engine::IntVariable> _dissectCostVariable = std::make_shared<engine::IntVariable>();
  UiManager* _uiManager = nullptr;
  meta::IAlertNotificationManager* _alertNotificationManager = nullptr;
  QuestGuidelineManager* _questGuidelineManager = nullptr;
  items::IItemsOperationProcessor* _itemsOperationProcessor = nullptr;
  ItemActionListController* _itemActionListController = nullptr;

  items::Equipment* _victimEquipment = nullptr;  // null before InitializeFrom
  std::function<void()> _closeCharacterTabBarCallback;
};

}  // namespace ui
