/*
 * Answers whether a player may reach, loot or move an item, before an operation goes ahead. The
 * range check finds the equipment or outermost item behind an id, compares the distance with a
 * limit and then asks the looting rule, so both have to agree. The access functions go from the
 * connection to the account and from there to the equipment. The shop and template checks look
 * only at the items they are given. Nothing here moves an item; the results are plain answers or
 * an error for the caller to act on.
 */
#include "items/operations/moving/ItemAccess.h"

#include "engine/log/Log.h"
#include "items/account/IAccount.h"
#include "items/components/AccessComponents.h"
#include "items/components/ShopTemplateComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/model/ItemUtils.h"
#include "items/model/Requirement.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"

namespace items::Utils {

static bool IsInShop(Item& item) {
  // The component is looked up on the outermost item, so an item nested at any depth in a shop
  // counts as being in it.
  return ItemUtils::GetRoot(item).HasComponent<ShopTemplateComponent>();
}

bool IsInUse(const ItemsOperationContext& context, const Item& item) {
  return item.IsLocked() && !context.IsRepeating();
}

bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId, const Item* item,
                           float maxDistance) {
  // A null item is out of range even between raids, because this test comes before the one for the
  // session.
  return item && IsPlayerInRangeOfItem(context, playerId, item->Id(), maxDistance);
}

bool IsPlayerInRangeOfItem(const ItemsOperationContext& context, std::optional<int32_t> playerId,
                           const core::UniqueId& itemId, float maxDistance) {
  // This has to come first: between raids and in a repeat, even a missing player or an empty id
  // counts as in range.
  if (!context.IsBattleSession() || context.IsRepeating()) return true;
  if (!playerId || itemId.IsEmpty()) return false;
  Item* item = context.FindItem(itemId);
  // The id may name an item or an equipment. For an item this is the equipment that owns it, if
  // there is one; otherwise the id itself is tried as an equipment.
  const Equipment* equipment = item ? context.FindOwner(itemId) : context.FindEquipment(itemId);
  if (!item && !equipment) return false;

  // The distance is measured to the equipment if there is one, otherwise to the outermost item, so
  // a round in a box in a crate is as far away as the crate.
  const core::UniqueId& target = equipment ? equipment->Id() : ItemUtils::GetRoot(*item).Id();
  float limit = maxDistance;
  // Written as a negation so that NaN also falls back to the configured range.
  if (!(limit > 0)) {
    const InteractionSettingsData* settings = GetInteractionSettings(context);
    if (!settings) return false;
    const bool isOnCharacter = equipment || dynamic_cast<const EquipmentContainerAdapter*>(item->Container());
    limit = isOnCharacter ? settings->CharacterLootingMaxRange : settings->ItemsLootingMaxRange;
  }
  const float distance = context.CalculateDistanceToItem(*playerId, target);
  // A negative distance counts as out of range, and the limit itself is excluded: with a limit of
  // 3, a distance of 2.9 passes and 3 doesn't.
  return distance >= 0 && distance < limit && CanPlayerLootContainer(context, *playerId, itemId);
}

bool CanPlayerLootContainer(const ItemsOperationContext& context, int32_t playerId, const core::UniqueId& itemId) {
  if (itemId.IsEmpty()) return false;
  const Equipment* equipment = context.FindEquipment(itemId);
  if (!equipment) return true;
  const std::optional<int32_t> owner = context.FindPlayerIdByEquipment(equipment);
  // An equipment that belongs to no player can't be looted.
  return owner && context.CanPlayerLootVictim(playerId, *owner);
}

Equipment* GetEquipment(const ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  const IAccount* account = context.GetAccount(player);
  return account ? account->GetEquipment() : nullptr;
}

ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const core::UniqueId& itemId) {
  return GetSlotsAccess(context, player, context.FindOwner(itemId));
}

ItemSlotAccess GetSlotsAccess(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                              const Equipment* equipment) {
  const IAccount* account = context.GetAccount(player);
  return account ? account->GetEquipmentAccess(equipment) : ItemSlotAccess::ForOwner;
}

bool IsInteractingWithShop(Item& source, Item* target, const engine::Logger* logger) {
  if (!IsInShop(source) && !(target && IsInShop(*target))) return false;
  if (logger) {
    logger->Error("Can't execute operation inside shop (SourceItemId={SourceItemId};TragetItemId={TragetItemId}",
                  source.Id(), target ? std::optional(target->Id()) : std::nullopt);
  }
  return true;
}

ErrorInfo AddItemInteractionCheck(const Item* item, Item* destination, Item* attributeHostItem) {
  // A broken destination is refused first, even when the item is null or its template has no
  // requirements.
  if (destination && ItemUtils::IsOutOfOrder(*destination)) return ErrorCodes::ContainerIsBroken;
  const auto* component = item ? item->GetComponent<InteractionRequirementsComponent>() : nullptr;
  if (!component) return {};
  const InteractionRequirementsComponentData& data = component->GetData();

  // Checks a container that the filter accepts: it has to fulfil `ofPlace`, and it or the player `ofAny`.
  const auto check = [&](Item* place, const ItemsFilterPtr& filter, const ItemsFilterPtr& ofPlace,
                         const ItemsFilterPtr& ofAny, const core::LocalizedReference& placeMessage,
                         const core::LocalizedReference& anyMessage, ErrorCodes errorCode) -> ErrorInfo {
    // Without a place or a filter, or with a filter that doesn't match the place, this half of the
    // check has nothing to demand and passes.
    if (!place || !filter || !filter->IsCompatible(*place)) return {};
    if (!IsNullOrCompatible(ofPlace, *place)) return ErrorInfo::Create(errorCode, placeMessage);
    Item* const candidates[] = {place, attributeHostItem};
    // The span leaves out the second entry when there is no host item, so the requirements never
    // get a null candidate.
    const std::span<Item* const> items(candidates, attributeHostItem ? 2 : 1);
    if (!IsMet(ofAny, items)) return ErrorInfo::Create(errorCode, anyMessage);
    return {};
  };
  // An item without a parent passes this half. If both halves fail, the caller gets the error for
  // leaving, as the destination is checked only afterwards.
  const ErrorInfo leaving =
      check(item->Parent(), data.SourceFilter, data.SourceParentRequirements, data.SourceRequirements,
            data.SourceParentErrorMessage, data.SourceErrorMessage, ErrorCodes::NotMetConditionsForRemove);
  if (leaving.ErrorCode != ErrorCodes::None) return leaving;
  return check(destination, data.DestinationFilter, data.DestinationRequiredCondition, data.DestinationRequirements,
               data.DestinationParentErrorMessage, data.DestinationErrorMessage, ErrorCodes::NotMetConditionsForAdd);
}

}  // namespace items::Utils
