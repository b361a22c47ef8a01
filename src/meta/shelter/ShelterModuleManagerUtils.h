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

// The meta side's rules of shelters. No timer runs for builds: one that is over is finished when somebody looks.
namespace ShelterModuleManagerUtils {

// Makes the shelter of an account, of what was stored or anew, before there is a context for it: with one module for
// each foundation. Those whose first level asks for nothing are built, with `forceBuildShelterModuleFirstLevel` all
// that aren't switched off. Throws without a proper template for shelters.
items::ItemPtr Initialize(const core::UniqueId& accountId, const std::optional<items::ItemWithContainerDto>& stored,
                          const core::ILoadableRepositoryManager& repositories, core::IEventPublisher& eventPublisher,
                          items::IItemsManager& itemsManager, bool forceBuildShelterModuleFirstLevel);
// Of several modules on one foundation the most advanced stays. Among equals the first, with what was sent to both.
void FixDuplicates(items::Item& shelter);
// Designers switch a module off by an account level that nobody has. Null is no such level.
bool ModuleDisabledByConfiguration(const ShelterModuleBuildRequirement* firstLevel);

// Finishes the module's build if it is over. The module as it is then; null when the account has none there.
items::Item* UpdateModule(const core::UniqueId& foundationId, AccountContext& accountContext);
// The same for clients.
std::optional<items::ItemWithContainerDto> GetShelterModule(const core::UniqueId& foundationId,
                                                            AccountContext& accountContext);

}  // namespace ShelterModuleManagerUtils
}  // namespace meta
