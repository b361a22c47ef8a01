#include "items/operations/processing/SanitizeClientRequest.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <string_view>

#include "engine/base/FunctionRef.h"
#include "engine/log/Log.h"
#include "engine/types/FieldInfo.h"
#include "items/components/LockComponent.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/PickupPredictedItemOperation.h"
#include "items/operations/moving/SearchContinuousOperation.h"
#include "items/operations/processing/AbstractItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

namespace {

const engine::Logger kLog = engine::Logger::Get("SanitizeClientRequest");

// Fields that let servers and composite operations skip a rule. Clients may not set them, in whichever operation.
constexpr std::array<std::string_view, 4> kTrustedFields = {"SkipCanExecute", "IgnoreBusyCheck", "AccessOverride",
                                                            "SkipParentChange"};

void ResetTrustedFields(AbstractItemOperation& request) {
  void* object = dynamic_cast<void*>(&request);
  for (const engine::FieldInfo& field : request.GetType().Fields()) {
    if (std::ranges::find(kTrustedFields, field.name) == kTrustedFields.end()) continue;
    if (field.kind->form == engine::ValueKind::Form::Optional) {
      field.kind->optional->reset(field.In(object));
    } else {
      std::memset(field.In(object), 0, field.kind->size);
    }
  }
}

using IdPredicate = engine::FunctionRef<bool(const core::UniqueId&)>;

// Returns whether the predicate holds for every id in the value, also for ids in records, lists and optionals.
bool AllIds(const engine::ValueKind& kind, const void* value, IdPredicate predicate);

bool AllIdsInFields(const engine::TypeInfo& type, const void* object, IdPredicate predicate) {
  return std::ranges::all_of(
      type.Fields(), [&](const engine::FieldInfo& field) { return AllIds(*field.kind, field.In(object), predicate); });
}

bool AllIds(const engine::ValueKind& kind, const void* value, IdPredicate predicate) {
  using Form = engine::ValueKind::Form;
  if (&kind == &engine::valueKind<core::UniqueId>) return predicate(*static_cast<const core::UniqueId*>(value));
  if (kind.form == Form::Record) return AllIdsInFields(kind.type(), value, predicate);
  if (kind.form == Form::Optional) {
    const void* content = kind.optional->get(value);
    return !content || AllIds(*kind.element, content, predicate);
  }
  if (kind.form == Form::List) {
    size_t count = 0;
    const auto* elements = static_cast<const std::byte*>(kind.list->data(value, count));
    for (size_t i = 0; i < count; ++i)
      if (!AllIds(*kind.element, elements + i * kind.element->size, predicate)) return false;
  }
  return true;
}

// Returns whether the container is searched by the player, or open to everybody. True for other items.
bool IsSearched(const Item& item, const IItemStatusProvider* statuses) {
  return ItemUtils::IsInspected(item, nullptr) || ItemUtils::IsInspected(item, statuses);
}

// Returns whether a container around the item is locked or not searched.
bool IsShutAway(const Item& item, const IItemStatusProvider* statuses) {
  for (const Item* box = item.Parent(); box; box = box->Parent())
    if (LockComponent::IsClosedOn(*box) || !IsSearched(*box, statuses)) return true;
  return false;
}

// Returns whether the item is in a slot that other players can't see, such as the safe stash of a dead player.
bool IsHiddenFromOthers(Item& item, const Equipment& equipment) {
  const int32_t slotIndex = equipment.GetSlotIndexForItem(ItemUtils::GetRoot(item).Id());
  return slotIndex != -1 && !equipment.IsSlotSendable(slotIndex, ItemSlotAccess::ForOthers);
}

// Returns whether the player may use the item or equipment with the id. Unknown ids are allowed: they are for new
// items. Bags stay on a body until they are searched. Sets the reason only when another player has the item.
bool MayTouch(const core::UniqueId& id, const ItemsOperationContext& context, int32_t playerId, bool isSearch,
              ErrorCodes& reason) {
  Item* item = context.FindItem(id);
  const Equipment* equipment = item ? context.FindOwner(id) : context.FindEquipment(id);
  if (!item && !equipment) return true;
  const std::optional<int32_t> owner = context.FindPlayerIdByEquipment(equipment);
  if (owner == playerId) return true;
  if (owner && !context.CanPlayerLootVictim(playerId, *owner)) {
    reason = ErrorCodes::IsInUse;
    return false;
  }
  if (item && equipment && IsHiddenFromOthers(*item, *equipment)) return false;
  const IItemStatusProvider* statuses = context.GetItemStatusProvider(playerId);
  if (item && IsShutAway(*item, statuses)) return false;
  const bool isWorn = item && equipment && !item->HasParent();
  if (isWorn && !isSearch && !IsSearched(*item, statuses)) return false;
  return Utils::IsPlayerInRangeOfItem(context, playerId, id, PickupPredictedItemOperation::GetReach(context, id));
}

}  // namespace

bool SanitizeClientRequest(AbstractItemOperation& request, const ItemsOperationContext& context,
                           const core::ConnectionIdPtr& sender) {
  if (!core::CanBeSentByClients(request)) {
    kLog.Error("Operation is not for clients to send (Operation={Operation})", request);
    return false;
  }
  if (!context.GetAccount(sender)) {
    kLog.Error("Sender of operation has no account (Operation={Operation})", request);
    return false;
  }
  ResetTrustedFields(request);
  if (!context.IsBattleSession()) return true;

  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(sender);
  if (context.IsPlayerDead(playerId)) {
    kLog.Warn("The dead can't do anything (PlayerId={PlayerId};Operation={Operation})", playerId, request);
    return false;
  }
  if (request.GetType().HasMark(kNotInBattles)) {
    kLog.Error("Operation is not for battles (PlayerId={PlayerId};Operation={Operation})", playerId, request);
    return false;
  }
  if (request.GetType().HasMark(kUsedOnPlayers)) return true;
  const void* object = dynamic_cast<const void*>(&request);
  const bool isSearch = engine::As<SearchContinuousOperation>(&request) != nullptr;
  request.ErrorCode = ErrorCodes::None;
  const auto mayTouch = [&](const core::UniqueId& id) {
    return MayTouch(id, context, *playerId, isSearch, request.ErrorCode);
  };
  if (playerId && AllIdsInFields(request.GetType(), object, mayTouch)) return true;
  // No error: a player who takes something a moment after another one has no right to it, either.
  kLog.Warn("Player may not use what the operation names (PlayerId={PlayerId};Operation={Operation})", playerId,
            request);
  return false;
}

}  // namespace items
