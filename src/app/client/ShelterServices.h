#pragma once

#include <memory>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/scope/Scope.h"
#include "items/equipment/EquipmentData.h"
#include "meta/account/AccountContext.h"
#include "meta/api/ShelterApi.h"

namespace items {
class IItemsOperationProcessor;
}

namespace ui {
class SharedControllers;
class UiManager;
}  // namespace ui

namespace app {

class ClientGameLoop;

// The services of the shelter: quests, letters, benches, modules and skills, and the account on which all of these
// work. The scope is for the screens.
class ShelterServices {
 public:
  // `sharedControllers` is null without screens.
  ShelterServices(ClientGameLoop& owner, ui::UiManager& uiManager, ui::SharedControllers* sharedControllers);
  ~ShelterServices();

  // Applies the data of the meta server. Returns false if the player has to log in again.
  bool Initialize(const meta::GetAllDataForShelterApi::Result& data);
  // Call it once a frame.
  void Update();

  engine::Scope& Scope() { return *_scope; }

 private:
  void BuildScope(ui::UiManager& uiManager, ui::SharedControllers* sharedControllers);
  void CreateAccountContext();
  void SetPurchasesProcessor(items::IItemsOperationProcessor* processor) const;

  ClientGameLoop& _owner;
  std::unique_ptr<engine::Scope> _scope;
  items::ItemPtr _shelter;
  std::shared_ptr<meta::AccountContext> _accountContext;
  engine::Stopwatch _sinceUpdate;

  // Parts of the account context that only the meta server fills.
  items::EquipmentAutoRepairData _autoRepairData;
  std::vector<meta::AccountShop> _shops;
  std::vector<meta::AccountPricelist> _pricelists;
  meta::AccountContext::MissionList _missions;
};

}  // namespace app
