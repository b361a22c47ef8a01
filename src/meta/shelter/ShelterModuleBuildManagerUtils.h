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

// How modules get to their next level: the player sends the items that it takes, starts the build, and waits.
namespace ShelterModuleBuildManagerUtils {

// In seconds, with what the account's attributes make of it.
float GetBuildDuration(const ShelterModuleBuildRequirement& level, const items::IReadOnlyAttributeHost& attributeHost);

// Uses up what was sent. Nothing, and an Error in the log, when the build can't start.
std::optional<StartBuildShelterModuleResultDto> StartBuildShelterModule(const core::UniqueId& foundationId,
                                                                        AccountContext& accountContext);

// Takes what the next level still needs out of the offer (items, and how many of each), and tells what is gone.
// Nothing, and an Error in the log, when the module takes none.
std::optional<std::vector<core::CountedUniqueId>> SendItemsToModule(const core::UniqueId& moduleItemId,
                                                                    std::vector<core::CountedUniqueId> sentItemIds,
                                                                    AccountContext& accountContext,
                                                                    items::ItemsOperationContext& context);
// Tells quests and screens that the module has got something. Both sides do.
void PublishItemsSent(const items::ShelterModuleComponent& module, const core::UniqueId& accountId,
                      items::ItemsOperationContext& context);

}  // namespace ShelterModuleBuildManagerUtils
}  // namespace meta
