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

// The items that stand for modules. They lie in the shelter item, one for each foundation.
namespace meta::ShelterModuleUtils {

// Null, and an Error in the log, when the template is none of a module.
items::ItemPtr CreateModule(items::IItemsManager& itemsManager, const core::UniqueId& templateId,
                            const core::UniqueId& foundationId, int32_t level);

// Puts the new module into the shelter, unless it is there, and takes the old one out. The generator no longer feeds a
// module that can't be connected any more.
void UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule, items::Item& shelter);

// These make room where there is none.
void AddToShelter(items::Item& module, items::Item& shelter);
void MoveContents(items::Item& oldModule, items::Item& newModule);

// When the module's build is over: a new item of the next level with what was in the old one, which is forgotten. The
// caller puts it into the shelter. Null as long as there is nothing to do.
items::ItemPtr TryUpdateModuleInformation(items::Item& oldModule, const core::UniqueId& accountId,
                                          core::IEventPublisher& eventPublisher, items::IItemsManager& itemsManager,
                                          const ShelterModuleFoundationData& foundation,
                                          const core::UniqueId& defaultTemplateId);

// What the next level asks for; null when there is none.
const ShelterModuleBuildRequirement* GetNextLevel(const items::ShelterModuleComponent& module,
                                                  const IShelterModuleFoundationDataRepository& foundations);

// Appends what the module does for the account at its level.
void AddAttributeModifiers(const items::Item& module, const IShelterModuleFoundationDataRepository& foundations,
                           std::vector<items::AttributeModifierPtr>& result);

}  // namespace meta::ShelterModuleUtils
