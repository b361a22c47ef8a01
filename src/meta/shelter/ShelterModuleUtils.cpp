#include "meta/shelter/ShelterModuleUtils.h"

#include "engine/log/Log.h"
#include "items/containers/IItemsContainer.h"

namespace meta::ShelterModuleUtils {

static const engine::Logger _log = engine::Logger::Get("ShelterModuleUtils");

void UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule, items::Item& shelter) {
  items::IItemsContainer* modules = shelter.Container();
  if (!modules) return;
  if (!modules->RemoveItem(oldModuleId)) _log.Warn("Can't remove old module (oldModuleId={oldModuleId})", oldModuleId);
  if (newModule.Parent() != &shelter) modules->AddItem(newModule);
}

}  // namespace meta::ShelterModuleUtils
