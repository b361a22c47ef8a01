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

// What the player can do at home: quests, letters, benches, modules and skills, and the account on which all of these
// work. Its scope is for the screens.
class ShelterServices {
 public:
  // Without screens there is nothing to be shared by them.
  ShelterServices(ClientGameLoop& owner, ui::UiManager& uiManager, ui::SharedControllers* sharedControllers);
  ~ShelterServices();

  // With all that the meta side has told. False when the player has to log in anew.
  bool Initialize(const meta::GetAllDataForShelterApi::Result& data);
  // Once a frame.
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

  // Parts of the context that only the meta side fills.
  items::EquipmentAutoRepairData _autoRepairData;
  std::vector<meta::AccountShop> _shops;
  std::vector<meta::AccountPricelist> _pricelists;
  meta::AccountContext::MissionList _missions;
};

}  // namespace app
