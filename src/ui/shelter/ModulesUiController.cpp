#include "ui/shelter/ModulesUiController.h"

#include <stdexcept>

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/events/TrustedEvents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/character/CharacterLootingItemsContainerController.h"
#include "ui/shelter/ShelterEvents.h"

namespace ui {

using meta::ShelterTabId;

static const engine::Logger kLog = engine::Logger::Get("ModulesUiController");

void ModulesUiController::Describe(engine::TypeBuilder<ModulesUiController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &ModulesUiController::_view);
  t.Field("_tabBarBackButton", &ModulesUiController::_tabBarBackButton);
  t.Field("_inventoryController", &ModulesUiController::_inventoryController);
}

void ModulesUiController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  _eventManager = &scope.Get<core::EventManager>();
  _shelterBlockDataRepository = &scope.Get<meta::IShelterBlockDataRepository>();
  _controllerMap[ShelterTabId::Inventory] = _inventoryController.Get();
  _tabBarBackButton.Get()->OnClick().Add(this, [this] { CloseShelterModule(); });
}

void ModulesUiController::InitializeFrom(const items::ItemsOperationContext::IDataProvider& dataProvider) {
  const core::ConnectionIdPtr player = dataProvider.GetLocalConnectionIdHackReplaceWithAccountContext();
  const meta::AccountContext& accountContext = *dataProvider.GetAccountContext(player);
  const meta::Account& account = accountContext.Account();
  items::Equipment* equipment = account.GetEquipment();
  if (!equipment) throw std::invalid_argument("equipment");
  items::IItemsContainer* inventory = accountContext.GetInventoryContainer();
  if (!inventory) throw std::invalid_argument("inventory");
  _inventoryController.Get()->InitializeFrom(
      {.OwnerCharacterTemplateId = account.GetCharacterTemplateId(),
       .OwnerEquipment = equipment,
       .AttributesDataProvider = dataProvider.GetPlayerAttributesDataProvider(player),
       .TargetItemsContainer = inventory,
       .Account = &account});
}

void ModulesUiController::Shutdown() {
  _inventoryController.Get()->Shutdown();
}

void ModulesUiController::EnterShelterModule(const meta::TabData& tabData) {
  AbstractController* const* requested = _controllerMap.Find(tabData.TabName);
  if (!requested) return;
  if (!_lastModuleEnteredTabData) {
    kLog.Info("Enter shelter module (ShelterTabId={ShelterTabId})", tabData.TabName);
    SetVisible(true);
    return (*requested)->SetVisible(true, [this, tabData] { ProceedOpenModule(tabData); });
  }
  AbstractController& open = *_controllerMap.At(_lastModuleEnteredTabData->TabName);
  if (tabData.TabName == _lastModuleEnteredTabData->TabName || !open.CanBecomeInvisible()) return;
  open.SetVisible(false, [this, tabData, &next = **requested] {
    next.SetVisible(true, [this, tabData] { ProceedOpenModule(tabData); });
  });
}

void ModulesUiController::ProceedOpenModule(meta::TabData tabData) {
  if (const meta::ShelterBlockData* block = _shelterBlockDataRepository->TryGetFirstDataByTabName(tabData.TabName)) {
    if (tabData.BlockHeader.IsEmpty()) tabData.BlockHeader = block->PanelHeader;
    if (tabData.ModuleUniqueIds.empty()) tabData.ModuleUniqueIds = block->GetModuleUniqueIds();
  }
  std::optional<ShelterTabId> origin;
  if (_lastModuleEnteredTabData) origin = _lastModuleEnteredTabData->TabName;
  _lastModuleEnteredTabData = std::move(tabData);
  _eventManager->Publish(meta::ShelterModuleOpenedEventArgs(_lastModuleEnteredTabData->TabName,
                                                            _lastModuleEnteredTabData->ModuleUniqueIds, origin));
}

void ModulesUiController::CloseShelterModule() {
  if (!_lastModuleEnteredTabData) return;
  AbstractController& open = *_controllerMap.At(_lastModuleEnteredTabData->TabName);
  if (!open.CanBecomeInvisible()) return;
  open.SetVisible(false, [this] {
    _eventManager->Publish(ExitShelterModuleEventArgs());
    SetVisible(false);
    _lastModuleEnteredTabData.reset();
  });
}

}  // namespace ui
