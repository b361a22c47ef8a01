#pragma once

#include <memory>
#include <span>

#include "engine/base/Time.h"
#include "items/dto/ItemDto.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/ItemTemplatesRepository.h"

namespace core {
class ILoadableRepositoryManager;
class MetaEventManager;
}  // namespace core
namespace items {
class Equipment;
class IItemIdCollisionResolver;
}  // namespace items

namespace meta {

class AccountContext;

// What the meta side does with the loadouts of accounts: it hands them out, brings them home from raids, replaces them
// after a death, and lets bodies repair themselves. The accounts must have an equipment.
//
// These rules never fail their caller: they log what is wrong and go on, so that everybody always has something to play
// with. No item is left without a place.
namespace EquipmentManagerUtils {

// --- After a raid. All three begin the repair of the body, which is what remains to be seen of a death: parts that
// aren't broken are as good as new at once.

// The equipment becomes the one that the battle server reports. The account keeps its own safe stash in any case.
void UpdateEquipmentAfterMatch(items::EquipmentDto reported, AccountContext& accountContext,
                               items::IItemIdCollisionResolver& itemIdCollisionResolver,
                               core::ILoadableRepositoryManager& loadableRepositoryManager);

// After a death or a lost signal. The equipment becomes a default loadout, into which the player gets back what was in
// slots that survive a death, and the contents of the safe stash. Gives the default loadout as it was handed out.
items::EquipmentDto LoseEquipment(bool isLostSignal, items::EquipmentDto equipmentAfterSession,
                                  AccountContext& accountContext,
                                  core::ILoadableRepositoryManager& loadableRepositoryManager,
                                  const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                                  items::IItemIdCollisionResolver& itemIdCollisionResolver,
                                  const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                  const items::IItemTemplatesRepository& itemTemplatesRepository);

// For raids that ended in no known way.
void GiveDefaultEquipment(AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager,
                          const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                          items::IItemIdCollisionResolver& itemIdCollisionResolver);

// --- What nobody can be without. Called before an equipment is shown.

void RestoreMissingBodyParts(AccountContext& accountContext, items::Equipment& equipment);
// In slots that the player neither sees nor fills.
void RestoreMissingRequiredItems(AccountContext& accountContext, items::Equipment& equipment,
                                 const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository);

// --- New loadouts, each with ids of its own. They may still clash with other items of the account.

// Drawn from the first collection that is unlocked for the account. Empty, and logged, when there is none.
items::EquipmentDto GenerateDefaultEquipmentDto(
    const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository, AccountContext& accountContext);
items::EquipmentDto GenerateDefaultEquipmentDto(
    const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
    std::span<items::Item* const> accountItems);
items::EquipmentDto GenerateStartEquipmentDto(const items::EquipmentData& startEquipment);
// To look at: its items belong to nobody.
std::unique_ptr<items::Equipment> CreateTemporaryEquipment(
    const items::EquipmentDto& equipmentDto, const items::IItemTemplatesRepository& itemTemplatesRepository,
    const items::IEquipmentSettingsRepository& equipmentSettingsRepository);

// --- The body repairs itself. Only four times are kept of that (AccountContext::GetAutoRepairData): each update plans
// the repair anew, and does what has become due since the last one.

// Makes parts that aren't broken as good as new, refills what is refilled after a raid, and begins to repair the rest.
void UpdateEquipmentAndEnableAutoRepair(AccountContext& accountContext,
                                        core::ILoadableRepositoryManager& loadableRepositoryManager,
                                        engine::UtcTime utcNow);
void UpdateAutoRepair(AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager,
                      engine::UtcTime utcNow);

// --- Answers for clients, with the repair brought up to date before

items::EquipmentDtoResult GetEquipmentDto(AccountContext& accountContext,
                                          core::ILoadableRepositoryManager& loadableRepositoryManager);
// Only the slots that the owner may know of.
items::EquipmentDtoResult GetEquipmentSlotsOnlyDto(AccountContext& accountContext,
                                                   core::ILoadableRepositoryManager& loadableRepositoryManager);

// In the name of the account's context. Once for each.
void SubscribeToEvents(core::MetaEventManager& eventManager, AccountContext& accountContext,
                       core::ILoadableRepositoryManager& loadableRepositoryManager);

}  // namespace EquipmentManagerUtils
}  // namespace meta
