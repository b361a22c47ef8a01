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

// The meta server's rules for the equipment of accounts: new equipments, the return from raids, the replacement after a
// death, and the automatic repair of bodies. The accounts must have an equipment.
//
// These functions never fail: they log problems and go on, so that players always have an equipment to play with. Each
// item keeps a place.
namespace EquipmentManagerUtils {

// --- After a raid. All three functions start the repair of the body: sound parts are fully restored at once, broken
// parts take their time.

// Replaces the equipment by the one that the battle server has reported. The account always keeps its own safe stash.
void UpdateEquipmentAfterMatch(items::EquipmentDto reported, AccountContext& accountContext,
                               items::IItemIdCollisionResolver& itemIdCollisionResolver,
                               core::ILoadableRepositoryManager& loadableRepositoryManager);

// After a death or a lost signal. Replaces the equipment by a default one, and returns the items of slots that are kept
// after a death, and the contents of the safe stash, to the player. Returns the default equipment without these items.
items::EquipmentDto LoseEquipment(bool isLostSignal, items::EquipmentDto equipmentAfterSession,
                                  AccountContext& accountContext,
                                  core::ILoadableRepositoryManager& loadableRepositoryManager,
                                  const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                                  items::IItemIdCollisionResolver& itemIdCollisionResolver,
                                  const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                                  const items::IItemTemplatesRepository& itemTemplatesRepository);

// For raids without a known result.
void GiveDefaultEquipment(AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager,
                          const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                          items::IItemIdCollisionResolver& itemIdCollisionResolver);

// --- Required items. Call these before an equipment is shown

void RestoreMissingBodyParts(AccountContext& accountContext, items::Equipment& equipment);
// Restores items in slots that the player neither sees nor fills.
void RestoreMissingRequiredItems(AccountContext& accountContext, items::Equipment& equipment,
                                 const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository);

// --- New equipments. Their items have new ids, which may still be the same as those of other items of the account

// Uses the first collection that the account has unlocked. Empty, with a message in the log, when there is none.
items::EquipmentDto GenerateDefaultEquipmentDto(
    const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository, AccountContext& accountContext);
items::EquipmentDto GenerateDefaultEquipmentDto(
    const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
    std::span<items::Item* const> accountItems);
items::EquipmentDto GenerateStartEquipmentDto(const items::EquipmentData& startEquipment);
// Only for display: its items are in no manager of the account.
std::unique_ptr<items::Equipment> CreateTemporaryEquipment(
    const items::EquipmentDto& equipmentDto, const items::IItemTemplatesRepository& itemTemplatesRepository,
    const items::IEquipmentSettingsRepository& equipmentSettingsRepository);

// --- The automatic repair of the body. Only four times are stored for it (AccountContext::GetAutoRepairData): each
// update plans the repair again, and does the repairs that are due since the last update.

// Restores body parts that aren't broken, and starts the other repairs.
void UpdateEquipmentAndEnableAutoRepair(AccountContext& accountContext,
                                        core::ILoadableRepositoryManager& loadableRepositoryManager,
                                        engine::UtcTime utcNow);
void UpdateAutoRepair(AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager,
                      engine::UtcTime utcNow);

// --- Answers for clients, after an update of the repair

items::EquipmentDtoResult GetEquipmentDto(AccountContext& accountContext,
                                          core::ILoadableRepositoryManager& loadableRepositoryManager);
// Contains only the slots that the owner may see.
items::EquipmentDtoResult GetEquipmentSlotsOnlyDto(AccountContext& accountContext,
                                                   core::ILoadableRepositoryManager& loadableRepositoryManager);

// Subscribes in the name of the account's context. Call it once for each context.
void SubscribeToEvents(core::MetaEventManager& eventManager, AccountContext& accountContext,
                       core::ILoadableRepositoryManager& loadableRepositoryManager);

}  // namespace EquipmentManagerUtils
}  // namespace meta
