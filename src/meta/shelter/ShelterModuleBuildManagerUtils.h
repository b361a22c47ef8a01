#pragma once

#include <optional>
#include <vector>

#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "meta/api/ShelterApi.h"

namespace items {
class IReadOnlyAttributeHost;
class ItemsOperationContext;
class ShelterModuleComponent;
}  // namespace items

namespace meta {

class AccountContext;
struct ShelterModuleBuildRequirement;

// The upgrade of shelter modules: the player sends the required items, starts the build, and waits until it is over.
namespace ShelterModuleBuildManagerUtils {

// In seconds, after applying the account's attributes.
float GetBuildDuration(const ShelterModuleBuildRequirement& level, const items::IReadOnlyAttributeHost& attributeHost);

// Uses up the items that were sent. Nothing, with an error in the log, when the build can't start.
std::optional<StartBuildShelterModuleResultDto> StartBuildShelterModule(const core::UniqueId& foundationId,
                                                                        AccountContext& accountContext);

// Takes the items that the next level still needs from `sentItemIds`, and returns the items that were used.
// Nothing, with an error in the log, when the module needs no items.
std::optional<std::vector<core::CountedUniqueId>> SendItemsToModule(const core::UniqueId& moduleItemId,
                                                                    std::vector<core::CountedUniqueId> sentItemIds,
                                                                    AccountContext& accountContext,
                                                                    items::ItemsOperationContext& context);
// Publishes an event for quests and screens about sent items. Called on the client and on the meta server.
void PublishItemsSent(const items::ShelterModuleComponent& module, const core::UniqueId& accountId,
                      items::ItemsOperationContext& context);

}  // namespace ShelterModuleBuildManagerUtils
}  // namespace meta
