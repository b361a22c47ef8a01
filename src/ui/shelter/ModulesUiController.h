#pragma once

#include <optional>

#include "engine/base/OrderedMap.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/shelter/ShelterBlockData.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace ui {

class ButtonController;
class CharacterLootingItemsContainerController;

// Holds the full screens of the shelter, of which at most one is open. It is visible exactly while one is. A screen may
// refuse to be left; until it agrees, no other one is entered.
class ModulesUiController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ModulesUiController)

  void InjectFrom(engine::Scope& scope) override;
  // Gives the screens the player's account, once it is there.
  void InitializeFrom(const items::ItemsOperationContext::IDataProvider& dataProvider);
  void Shutdown();

  void EnterShelterModule(const meta::TabData& tabData);
  void CloseShelterModule();
  bool IsTabAvailable(meta::ShelterTabId tabId) const { return _controllerMap.Has(tabId); }

 private:
  void ProceedOpenModule(meta::TabData tabData);

  engine::Ref<ButtonController> _tabBarBackButton;
  engine::Ref<CharacterLootingItemsContainerController> _inventoryController;

  core::EventManager* _eventManager = nullptr;
  const meta::IShelterBlockDataRepository* _shelterBlockDataRepository = nullptr;
  engine::OrderedMap<meta::ShelterTabId, AbstractController*> _controllerMap;
  std::optional<meta::TabData> _lastModuleEnteredTabData;  // of the open screen
};

}  // namespace ui
