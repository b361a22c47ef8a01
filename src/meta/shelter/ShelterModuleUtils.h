#pragma once

#include <cstdint>
#include <vector>

#include "core/values/UniqueId.h"
#include "items/attributes/AttributeModifiers.h"
#include "items/components/ShelterComponents.h"
#include "items/model/IItemsManager.h"
#include "meta/shelter/ShelterModuleFoundationData.h"

namespace core {
class IEventPublisher;
}

// The items that represent shelter modules. They are in the shelter's item, one for each foundation.
namespace meta::ShelterModuleUtils {

// Null, with an error in the log, when the template is no module.
items::ItemPtr CreateModule(items::IItemsManager& itemsManager, const core::UniqueId& templateId,
                            const core::UniqueId& foundationId, int32_t level);

// Adds the new module to the shelter, unless it is there, and removes the old one. Frees the old one's socket if the
// new one can't use power any more.
void UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule, items::Item& shelter);
// Leaves the power generator with one taken socket for each connected module.
void FreeUnusedSockets(const items::Item& shelter);

// These enlarge the container if it is full.
void AddToShelter(items::Item& module, items::Item& shelter);
void MoveContents(items::Item& oldModule, items::Item& newModule);

// If the build's time is over, returns a new item for the next level, with the contents of the old item, and removes
// the old item from the manager. The caller adds the new item to the shelter. Null while the build isn't over.
items::ItemPtr TryUpdateModuleInformation(items::Item& oldModule, const core::UniqueId& accountId,
                                          core::IEventPublisher& eventPublisher, items::IItemsManager& itemsManager,
                                          const ShelterModuleFoundationData& foundation,
                                          const core::UniqueId& defaultTemplateId);

// The requirements of the next level; null for the highest level.
const ShelterModuleBuildRequirement* GetNextLevel(const items::ShelterModuleComponent& module,
                                                  const IShelterModuleFoundationDataRepository& foundations);

// Appends the module's modifiers for the account at its current level.
void AddAttributeModifiers(const items::Item& module, const IShelterModuleFoundationDataRepository& foundations,
                           std::vector<items::AttributeModifierPtr>& result);

}  // namespace meta::ShelterModuleUtils
