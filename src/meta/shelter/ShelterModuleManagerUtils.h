#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"

namespace core {
class IEventPublisher;
class ILoadableRepositoryManager;
}  // namespace core

namespace meta {

class AccountContext;
struct ShelterModuleBuildRequirement;

// The meta server's rules for shelters. Builds have no timer: the next request finishes a build whose time is over.
namespace ShelterModuleManagerUtils {

// Makes the shelter of an account, from its saved data or new, before the account has a context. The shelter has one
// module for each foundation. Modules whose first level has no requirements are built; with
// `forceBuildShelterModuleFirstLevel` all that aren't disabled. Throws without a valid template for shelters.
items::ItemPtr Initialize(const core::UniqueId& accountId, const std::optional<items::ItemWithContainerDto>& stored,
                          const core::ILoadableRepositoryManager& repositories, core::IEventPublisher& eventPublisher,
                          items::IItemsManager& itemsManager, bool forceBuildShelterModuleFirstLevel);
// Keeps one module for each foundation: the highest level, else the first, with the items that were sent to both.
void FixDuplicates(items::Item& shelter);
// Design data disables a module by an account level that no player can reach. False for null.
bool ModuleDisabledByConfiguration(const ShelterModuleBuildRequirement* firstLevel);

// Finishes the module's build if its time is over, and returns the current module. Null for a foundation without one.
items::Item* UpdateModule(const core::UniqueId& foundationId, AccountContext& accountContext);
// Calls UpdateModule, and returns the module's DTO for clients.
std::optional<items::ItemWithContainerDto> GetShelterModule(const core::UniqueId& foundationId,
                                                            AccountContext& accountContext);

}  // namespace ShelterModuleManagerUtils
}  // namespace meta
