/*
 * Replaces the equipment of an account after a raid, and fills required slots that are empty. A
 * replacement saves the old safe stash as a DTO and deletes the worn items, then applies the new
 * equipment, brings the stash and its contents back, and starts the repair of the body at the end.
 * After a death, the new equipment is first put together as a DTO, from a default one and the
 * items that are kept. Contents of a safe stash that fit nowhere are collected in a list and sent
 * in one letter.
 */
#include "meta/equipment/EquipmentManagerUtils.h"

#include <algorithm>
#include <unordered_set>

#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/components/BodyComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/data/GameplayConstantsData.h"
#include "items/dto/DtoIds.h"
#include "items/dto/ItemFactory.h"
#include "items/dto/ItemIdCollisionResolver.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/body/BodyPartInstallationsUtils.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"

namespace meta::EquipmentManagerUtils {

using items::Equipment;
using items::EquipmentDto;
using items::EquipmentSlotType;
using items::Item;
using items::ItemDto;
using items::ItemPtr;
using items::EquipmentDtoUtils::FindSlotInfoIndex;

namespace {

const engine::Logger kLog = engine::Logger::Get("EquipmentManagerUtils");

// Deletes everything that the account wears, and gives the new equipment ids that are free. Returns the old safe stash
// without its contents.
std::optional<ItemDto> PrepareOldEquipment(EquipmentDto& newEquipment, AccountContext& accountContext,
                                           items::IItemIdCollisionResolver& itemIdCollisionResolver) {
  Equipment& equipment = *accountContext.Account().GetEquipment();
  std::optional<ItemDto> safeStash;
  // The DTO has to be made before the deletion below, because the item is gone afterwards.
  if (const Item* item = equipment.GetItemFromSlot(EquipmentSlotType::SafeStash))
    safeStash = items::ItemFactory::CreateDtoFrom(*item);
  items::EquipmentUtils::Erase(equipment, accountContext.ItemsManager());
  for (int32_t slotIndex = 0; slotIndex < equipment.SlotsCount(); ++slotIndex) equipment.RemoveItemFromSlot(slotIndex);
  // Done after the deletion, so that the ids of the old equipment no longer count as taken. An
  // item that comes back from the raid can then keep its id, which CheckSafeStash compares.
  itemIdCollisionResolver.ReassignIdsIfNecessary(newEquipment);
  return safeStash;
}

bool CheckSafeStash(const std::optional<ItemDto>& expected, const Item* actual) {
  // Both missing is fine, and so are two stashes with the same id. A stash on one side only, or
  // two different ids, gives the warning. KeepSafeStash acts on the result, while LoseEquipment
  // only wants the message.
  if (expected ? actual && actual->Id() == expected->Id : !actual) return true;
  kLog.Warn(
      "Unexpected safe stash (expectedId={expectedId};expectedTemplateId={expectedTemplateId};"
      "actualId={actualId};actualTempateId={actualTempateId})",
      expected ? std::optional(expected->Id) : std::nullopt,
      expected ? std::optional(expected->TemplateId) : std::nullopt,
      actual ? std::optional(actual->Id()) : std::nullopt, actual ? std::optional(actual->TemplateId()) : std::nullopt);
  return false;
}

using HomelessItems = std::vector<items::ItemWithContainerDto>;

// Puts the item at its position in the safe stash (may be null), else anywhere in the stash, else into the inventory.
// Adds an item that fits nowhere to `homeless`.
void PutIntoSafeStash(Item& item, items::Cell position, const Item* safeStash, AccountContext& accountContext,
                      HomelessItems& homeless) {
  items::IItemsContainer* container = safeStash ? safeStash->Container() : nullptr;
  // The size depends on the rotation: an item of 1x3 cells that lies on its side needs 3x1 free
  // cells at the position.
  const bool isFree = container && container->CanFit(position, item.SizeWithRotation());
  // The old position comes first, so that the player finds the stash as it was. When it is taken,
  // the container chooses a place itself.
  if ((isFree && container->AddItem(item, position)) || (container && container->AddItem(item))) return;
  items::IItemsContainer* inventory = accountContext.Account().GetInventory();
  if (inventory && items::ItemsContainerUtils::AddItemInNestedContainer(*inventory, item)) return;
  kLog.Info("No place for item from safe stash (Item={Item})", item);
  // The DTO includes the contents of the item and has to be made before the item is erased. The
  // erasure leaves the letter as the one place of the item, so that it can't exist twice.
  homeless.push_back(items::ItemFactory::CreateDtoWithContainerFrom(item));
  accountContext.ItemsManager().Erase(item.Id());
}

// Takes all homeless items of one replacement at once, so that the player gets a single letter,
// and none when everything had a place.
void SendByLetter(HomelessItems homeless, AccountContext& accountContext) {
  if (homeless.empty()) return;
  auto reward = std::make_shared<items::ItemsReward>();
  reward->Items = std::move(homeless);
  const items::LetterDescription& letter =
      accountContext.GetRepositories().GameplayConstants.GetData().ItemSettings.LetterWithItemsAfterRebalance;
  items::MailboxUtils::AddLetter(
      accountContext.Mailbox(),
      {{std::move(reward)}, items::MailboxUtils::CreateEternalLetter(letter.From, letter.Message)});
}

// Returns a list of its own, so that KeepSafeStash can take items out of the container while it
// goes through them.
std::vector<Item*> GetContents(const Item& item) {
  return items::ItemsEnumerable(item.Container(), false).ToList();
}

// Runs after the new equipment was applied. If the stash in the slot isn't the account's own, it
// is taken out, the old one is created again from its DTO, and the contents of the wrong one move
// over. The DTO has no contents, so what the player gets is what the session's stash held.
void KeepSafeStash(const std::optional<ItemDto>& oldSafeStash, AccountContext& accountContext) {
  Equipment& equipment = *accountContext.Account().GetEquipment();
  const Item* actual = equipment.GetItemFromSlot(EquipmentSlotType::SafeStash);
  if (CheckSafeStash(oldSafeStash, actual)) return;
  const int32_t slotIndex = equipment.GetSlotTypeIndex(EquipmentSlotType::SafeStash);
  // The slot has to be empty before the old stash is equipped. The pointer keeps hold of the
  // removed stash while its contents are moved.
  const ItemPtr unexpected = actual ? equipment.RemoveItemFromSlot(slotIndex) : nullptr;
  if (oldSafeStash) {
    const ItemPtr safeStash = accountContext.ItemsManager().CreateOrUpdate(*oldSafeStash);
    if (safeStash) equipment.EquipItem(*safeStash, slotIndex);
    if (unexpected) {
      HomelessItems homeless;
      for (Item* item : GetContents(*unexpected)) {
        // Read before the removal, since the container knows the position only while the item is
        // inside.
        const items::Cell position = unexpected->Container()->GetItemPosition(*item);
        const ItemPtr kept = unexpected->Container()->RemoveItem(*item);
        // If the old stash couldn't be created, the pointer is null, and the item goes to the
        // inventory or into the letter.
        PutIntoSafeStash(*item, position, safeStash.get(), accountContext, homeless);
      }
      SendByLetter(std::move(homeless), accountContext);
    }
  }
  // Comes last, when the contents that move to the old stash have already been taken out.
  if (unexpected) accountContext.ItemsManager().Erase(unexpected->Id());
}

// Moves the contents of the session's safe stash into the account's.
void BringSafeStashContents(const Item& sessionStash, AccountContext& accountContext) {
  const Item* safeStash = accountContext.Account().GetEquipment()->GetItemFromSlot(EquipmentSlotType::SafeStash);
  // Only logged: with a null stash, the items below still go to the inventory or into the letter.
  if (!safeStash) kLog.Error("No safe stash in default equipment");
  std::vector<core::UniqueId> broughtIds;
  HomelessItems homeless;
  for (const Item* sessionItem : GetContents(sessionStash)) {
    items::ItemWithContainerDto dto = items::ItemFactory::CreateDtoWithContainerFrom(*sessionItem);
    // Position and parent belong to the session's stash, so both are taken out of the DTO. The
    // item is created without a place, and PutIntoSafeStash then tries the old position in the
    // account's stash.
    const items::Cell position = std::exchange(dto.Item.Position, items::Cell::None);
    dto.Item.ParentId = {};
    const ItemPtr item =
        items::ItemFactory::CreateOrUpdateInstance(accountContext.ItemsManager(), dto, /*registration=*/true);
    if (!item) continue;
    PutIntoSafeStash(*item, position, safeStash, accountContext, homeless);
    broughtIds.push_back(dto.Item.Id);
  }
  SendByLetter(std::move(homeless), accountContext);
  kLog.Info("Brought item from session in LooseEquipment inside container (ids={ids})", broughtIds);
}

// --- Changes of a new loadout

// Removes the item in the slot with all its contents.
void RemoveItemFromSlot(EquipmentDto& dto, int32_t slotIndex) {
  const int32_t place = FindSlotInfoIndex(dto, slotIndex);
  if (place == -1) return;
  const auto slot = dto.SlotsInfo->begin() + place;
  // The id is copied before the slot is erased, because `slot` is invalid after that.
  std::unordered_set<core::UniqueId> removedIds = {slot->ItemId};
  dto.SlotsInfo->erase(slot);
  // Works in one pass, as long as a container stands before its contents in the list. With A in
  // the slot, B inside A and C inside B, A is removed by its id, B because its parent is A, and C
  // because B's id was added just before.
  std::erase_if(*dto.Items, [&](const ItemDto& item) {
    if (removedIds.contains(item.ParentId)) removedIds.insert(item.Id);
    return removedIds.contains(item.Id);
  });
}

void PutItemIntoSlot(EquipmentDto& dto, int32_t slotIndex, const items::ItemWithContainerDto& item) {
  // Without this, the slot would have two entries, and the default item would stay in the list
  // with its contents.
  RemoveItemFromSlot(dto, slotIndex);
  if (!dto.SlotsInfo) dto.SlotsInfo.emplace();
  if (!dto.Items) dto.Items.emplace();
  dto.SlotsInfo->push_back({slotIndex, item.Item.Id});
  // The item goes in before its contents, which is the order that the single pass of
  // RemoveItemFromSlot needs.
  dto.Items->push_back(item.Item);
  if (item.Container && item.Container->Items)
    dto.Items->insert(dto.Items->end(), item.Container->Items->begin(), item.Container->Items->end());
}

void DamageBodyPart(Item& item, bool isLostSignal) {
  auto* bodyPart = item.GetComponent<items::BodyPartComponent>();
  if (!bodyPart) return;
  items::BodyPartState state = bodyPart->BodyPartState();
  // A lost signal sets a fixed health, whatever the part had before. A death scales the health
  // that is left: with a multiplier of 0.5, 60 becomes 30.
  state.Health = isLostSignal ? bodyPart->HealthForLostSignal() : bodyPart->HealthMultiplierForDead() * state.Health;
  // The flag is added to the others that the status already has. A part that is still at its
  // maximum doesn't get it.
  if (state.Health < state.MaxHealth) state.Status = state.Status | items::BodyPartStatus::Damaged;
  // A limb that was shot off comes home, too, and can be mended.
  state.IsDismembered = false;
  item.SetBroken(false);
  bodyPart->Set(state);
}

// Sets the durability to the maximum, but only in the slots that the settings name. Empty slots
// and items without durability are passed over.
void RefillItems(const Equipment& equipment) {
  for (const EquipmentSlotType slotType : equipment.Settings().ResetSlotsDurabilitySettings.SlotsForReset) {
    Item* item = equipment.GetItemFromSlot(slotType);
    if (auto* durability = item ? item->GetComponent<items::DurabilityComponent>() : nullptr)
      durability->SetDurability(durability->MaxDurability());
  }
}

}  // namespace

// --- After a raid

void UpdateEquipmentAfterMatch(EquipmentDto reported, AccountContext& accountContext,
                               items::IItemIdCollisionResolver& itemIdCollisionResolver,
                               core::ILoadableRepositoryManager& loadableRepositoryManager) {
  Equipment& equipment = *accountContext.Account().GetEquipment();
  const std::optional<ItemDto> oldSafeStash = PrepareOldEquipment(reported, accountContext, itemIdCollisionResolver);
  items::EquipmentFactory::ApplyChanges(accountContext.ItemsManager(), equipment, reported);
  // Needs the reported equipment in its slots, because it compares the stash that is there now
  // with the old one.
  KeepSafeStash(oldSafeStash, accountContext);
  RefillItems(equipment);
  kLog.Info("Updated equipment after match(itemIds={itemIds})", items::EquipmentDtoUtils::GetItemIds(reported));
  // Comes last, since the repair is planned for the body parts that the account wears at this
  // moment.
  UpdateEquipmentAndEnableAutoRepair(accountContext, loadableRepositoryManager, core::DateTimeUtils::UtcNow());
}

EquipmentDto LoseEquipment(bool isLostSignal, EquipmentDto equipmentAfterSession, AccountContext& accountContext,
                           core::ILoadableRepositoryManager& loadableRepositoryManager,
                           const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                           items::IItemIdCollisionResolver& itemIdCollisionResolver,
                           const items::IEquipmentSettingsRepository& equipmentSettingsRepository,
                           const items::IItemTemplatesRepository& itemTemplatesRepository) {
  // Generated while the account still wears its old equipment, which counts for unlock requirements.
  const EquipmentDto defaultEquipment = GenerateDefaultEquipmentDto(defaultEquipmentRepository, accountContext);
  Equipment& equipment = *accountContext.Account().GetEquipment();
  const std::optional<ItemDto> oldSafeStash =
      PrepareOldEquipment(equipmentAfterSession, accountContext, itemIdCollisionResolver);

  // The session's equipment is built as objects of its own, apart from the account's items, so
  // that its slots can be searched by type and its items copied into DTOs. It has to live until
  // the contents of its safe stash have been brought over.
  const std::unique_ptr<Equipment> sessionEquipment =
      CreateTemporaryEquipment(equipmentAfterSession, itemTemplatesRepository, equipmentSettingsRepository);
  const auto& unlosableSlots = sessionEquipment->Settings().UnlosableItemSlots;
  // Has to happen before the DTOs of these items are made in the loop, or the copies wouldn't have
  // the change.
  items::EquipmentUtils::SetNonMintForUnlosableSlots(*sessionEquipment, unlosableSlots);
  EquipmentDto newEquipment = defaultEquipment;
  // `slotIndex` counts the slots of the account's equipment. The session's equipment is asked by
  // slot type instead, so the two needn't have their slots in the same order.
  for (int32_t slotIndex = 0; slotIndex < equipment.SlotsCount(); ++slotIndex) {
    const EquipmentSlotType slotType = equipment.GetSlotType(slotIndex);
    if (slotType == EquipmentSlotType::SafeStash) {
      // Only the stash itself is put in here, without contents. These follow after ApplyChanges,
      // when the stash exists as an item with a container.
      if (oldSafeStash) PutItemIntoSlot(newEquipment, slotIndex, {*oldSafeStash, std::nullopt});
    } else if (sessionEquipment->GetSlotTypeIndex(slotType) == -1) {
      kLog.Error("SlotType {SlotType} not found in destination equipment", slotType);
    } else if (std::ranges::find(unlosableSlots, slotType) != unlosableSlots.end()) {
      const Item* item = sessionEquipment->GetItemFromSlot(slotType);
      // With nothing brought home for this slot, the item of the default equipment stays in it.
      if (!item) continue;
      PutItemIntoSlot(newEquipment, slotIndex, items::ItemFactory::CreateDtoWithContainerFrom(*item));
      kLog.Info("Brought item from session in LooseEquipment (createdItemId={createdItemId})", item->Id());
    }
  }
  if (!oldSafeStash) kLog.Error("No safe stash");
  items::EquipmentFactory::ApplyChanges(accountContext.ItemsManager(), equipment, newEquipment);
  kLog.Info("Generated default equipment in LooseEquipment (itemIds={itemIds})",
            items::EquipmentDtoUtils::GetItemIds(defaultEquipment));

  const Item* sessionStash = sessionEquipment->GetItemFromSlot(EquipmentSlotType::SafeStash);
  CheckSafeStash(oldSafeStash, sessionStash);
  if (sessionStash) BringSafeStashContents(*sessionStash, accountContext);
  // Damages the parts before missing ones are restored, so that parts added by
  // RestoreMissingBodyParts don't lose health. The repair is planned after both steps and so
  // covers the final body.
  for (const auto& [slotIndex, item] : equipment.GetEquippedItems()) DamageBodyPart(item, isLostSignal);
  kLog.Info("Lost equipment");
  RestoreMissingBodyParts(accountContext, equipment);
  kLog.Info("Body parts restored");
  UpdateEquipmentAndEnableAutoRepair(accountContext, loadableRepositoryManager, core::DateTimeUtils::UtcNow());
  // The changes were made to the copy `newEquipment`, so this one still has just the default
  // items.
  return defaultEquipment;
}

void GiveDefaultEquipment(AccountContext& accountContext, core::ILoadableRepositoryManager& loadableRepositoryManager,
                          const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository,
                          items::IItemIdCollisionResolver& itemIdCollisionResolver) {
  // The default equipment is generated before the call deletes the old one, whose items can still
  // count for unlock requirements. KeepSafeStash then swaps the default safe stash for the
  // account's own.
  UpdateEquipmentAfterMatch(GenerateDefaultEquipmentDto(defaultEquipmentRepository, accountContext), accountContext,
                            itemIdCollisionResolver, loadableRepositoryManager);
  kLog.Info("Equipment set to default");
}

// --- Missing body parts and required items

void RestoreMissingBodyParts(AccountContext& accountContext, Equipment& equipment) {
  const auto* defaultParts = items::BodyPartInstallationsUtils::FindDefaultBodyPartTemplateIds(
      accountContext.ItemsManager(), accountContext.Account());
  // Without known default parts, the body stays as it is.
  if (defaultParts)
    items::EquipmentUtils::RestoreMissingBodyParts(accountContext.ItemsManager(), equipment, *defaultParts);
}

static bool TryRestoreMissingItemInSlot(Equipment& equipment, items::IItemsManager& itemsManager,
                                        const EquipmentDto& defaultEquipment, int32_t slotIndex) {
  // Finds the item in two steps: the slot gives an item id, and the id gives the DTO. Either one
  // can be missing, and the caller then logs the slot.
  const int32_t place = FindSlotInfoIndex(defaultEquipment, slotIndex);
  if (place == -1 || !defaultEquipment.Items) return false;
  const core::UniqueId& itemId = (*defaultEquipment.SlotsInfo)[static_cast<size_t>(place)].ItemId;
  const auto dto = std::ranges::find(*defaultEquipment.Items, itemId, &ItemDto::Id);
  if (dto == defaultEquipment.Items->end()) return false;
  const ItemPtr item = itemsManager.CreateOrUpdate(*dto);
  if (!item) {
    kLog.Error("Can't create missing item from ItemDto (itemId={ItemId};itemTeplateId={TemplateId})", dto->Id,
               dto->TemplateId);
    return false;
  }
  // A restored part starts in the default state for its maximum health, whatever state the DTO
  // had.
  if (auto* bodyPart = item->GetComponent<items::BodyPartComponent>())
    bodyPart->Set(items::BodyPartState::CreateDefault(bodyPart->BodyPartState().MaxHealth));
  if (!equipment.EquipItem(*item, slotIndex)) {
    kLog.Error(
        "Can't equip missing item to equipment "
        "(itemId={ItemId};itemTeplateId={TemplateId};equipmentId={EquipmentId})",
        dto->Id, dto->TemplateId, equipment.Id());
    // The item was already created in the manager, so it is erased again; otherwise it would
    // remain there without a slot.
    itemsManager.Erase(item->Id());
    return false;
  }
  kLog.Info("Restored missing item (itemId={itemId};itemTemplateId={TemplateId})", dto->Id, dto->TemplateId);
  return true;
}

void RestoreMissingRequiredItems(AccountContext& accountContext, Equipment& equipment,
                                 const items::IDefaultEquipmentDataRepository& defaultEquipmentRepository) {
  constexpr auto kOwner = items::ItemSlotAccess::ForOwner;
  std::optional<EquipmentDto> defaultEquipment;
  for (const EquipmentSlotType slotType : equipment.Settings().UnlosableItemSlots) {
    const int32_t slotIndex = equipment.GetSlotTypeIndex(slotType);
    // Leaves out slot types that this equipment doesn't have, filled slots, and slots that the
    // owner can see, fill or empty, since an empty one may be the player's own choice there.
    if (slotIndex == -1 || equipment.IsSlotContainItem(slotIndex) || equipment.IsSlotPickable(slotIndex, kOwner) ||
        equipment.IsSlotEquippable(slotIndex, kOwner) || equipment.IsSlotVisible(slotIndex, kOwner))
      continue;
    // Generated when the first slot needs it, and then used for all others. As the generation
    // draws at random, a new one for each slot could mix items of different equipments.
    if (!defaultEquipment) defaultEquipment = GenerateDefaultEquipmentDto(defaultEquipmentRepository, accountContext);
    if (!TryRestoreMissingItemInSlot(equipment, accountContext.ItemsManager(), *defaultEquipment, slotIndex))
      kLog.Error("Can't restore missing item in slot (slotType={SlotType})", slotType);
  }
}

}  // namespace meta::EquipmentManagerUtils
