/*
 * Lets a player search containers and sends their content to the client. In a battle,
 * ExecuteOneTime marks the containers on the server, CreateFinishConfirmation packs them, and
 * ApplyFinishConfirmation creates the items on the client. Between raids,
 * InspectItemsContainerRequest marks and packs a single container in one call, and the response
 * fills it on the client. Both ways keep a status for each player in IItemStatusProvider, beside
 * the container's own inspected flag, and both use SetInspected on the server.
 */
#include "items/operations/moving/InspectItemsContainerOperations.h"

#include <utility>

#include "core/events/EventBus.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/attributes/AttributeId.h"
#include "items/components/UsageComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

namespace {

// Marks the container as searched by the player, and publishes that the first time.
void SetInspected(ItemsOperationContext& context, const Item& item, std::optional<int32_t> playerId,
                  IItemStatusProvider& statuses) {
  // Read before the status is set, because afterwards it would always be true. A second search by
  // the same player therefore publishes nothing.
  const bool wasInspected = statuses.IsInspected(item.Id());
  statuses.SetIsInspected(item.Id(), true);
  if (wasInspected) return;
  ItemInspectedEventArgs eventArgs;
  eventArgs.PlayerId = playerId;
  eventArgs.ItemId = item.Id();
  context.EventPublisher().Publish(std::move(eventArgs));
}

// Returns the containers that a player searches on a character: those in the slots. For slots that others can't take as
// a whole, the containers inside come first.
std::vector<Item*> GetInspectableItems(const Equipment& equipment) {
  std::vector<Item*> items;
  for (const auto& [slotIndex, slotItem] : equipment.GetEquippedItems()) {
    // A slot item that isn't inspectable is skipped together with everything in it.
    if (!slotItem.IsInspectable()) continue;
    // For example, an unpickable slot whose item holds two inspectable containers adds three
    // entries: the two inner ones, then the slot item. A pickable slot adds just its own item.
    if (!equipment.IsSlotPickable(slotIndex, ItemSlotAccess::ForOthers)) {
      for (Item& inside : slotItem.Container()->GetItems(false))
        if (inside.IsInspectable()) items.push_back(&inside);
    }
    items.push_back(&slotItem);
  }
  return items;
}

}  // namespace

// --- InspectItemsContainerContinuousOperation: searching in a battle

static const engine::Logger kLog = engine::Logger::Get("InspectItemsContainerContinuousOperation");

InspectItemsContainerContinuousOperation::InspectItemsContainerContinuousOperation()
    : SearchContinuousOperation(kLog, "Item is out of looting range for player (ItemId={ItemId};PlayerId={PlayerId})") {
}

void InspectItemsContainerContinuousOperation::Describe(
    engine::TypeBuilder<InspectItemsContainerContinuousOperation>& t) {
  t.TypeId("InspectItemsContainerContinuousOperation").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &InspectItemsContainerContinuousOperation::ItemId).Key(3);
}

void InspectItemsContainerContinuousOperation::FinishConfirmation::Describe(
    engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("InspectItemsContainerContinuousOperation.FinishConfirmation").Base<AbstractFinishConfirmation>();
  t.Field("ChangedItems", &FinishConfirmation::ChangedItems).Key(2);
}

bool InspectItemsContainerContinuousOperation::ExecuteOneTime(ItemsOperationContext& context,
                                                              const core::ConnectionIdPtr& player, bool isAuthority) {
  // The local run succeeds without effect and leaves _isInspected false.
  if (!isAuthority) return true;  // the client learns what is inside only at the end
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(player);
  const IAccount* account = context.GetAccount(player);
  if (!playerId || !account) return false;
  IItemStatusProvider& statuses = account->GetItemsProvider().ItemStatusProvider();
  // Set only once the player and the account are known, so a run that fails above produces a
  // confirmation without items.
  _isInspected = true;

  // ItemId may name an equipment or a single container. The same lookup tells them apart when the
  // confirmation is made and when it is applied.
  const Equipment* equipment = context.FindEquipment(ItemId);
  if (!equipment) {
    ItemToInspect()->Container()->SetInspected(true);
    SetInspected(context, *ItemToInspect(), playerId, statuses);
    return true;
  }
  // Each container found on the character gets its own event on the first search. The equipment id
  // is set directly in the statuses below, so it gets none.
  for (const Item* item : GetInspectableItems(*equipment)) SetInspected(context, *item, playerId, statuses);
  statuses.SetIsInspected(ItemId, true);
  // The character item of the wearer is marked as well; an equipment that no player wears has none
  // to mark.
  if (const std::optional<int32_t> wearer = context.FindPlayerIdByEquipment(equipment))
    statuses.SetIsInspected(context.GetCharacterItemId(*wearer), true);
  return true;
}

ItemOperationPtr InspectItemsContainerContinuousOperation::CreateFinishConfirmation(ItemsOperationContext& context,
                                                                                    const core::ConnectionIdPtr&) {
  auto confirmation = std::make_shared<FinishConfirmation>();
  // ChangedItems without a value means that nothing was inspected. That differs from an empty
  // list, which results from searching an equipment without inspectable containers.
  if (!_isInspected) return confirmation;
  std::vector<ItemWithContainerDto>& changedItems = confirmation->ChangedItems.emplace();
  if (const Equipment* equipment = context.FindEquipment(ItemId)) {
    // Uses the same selection as ExecuteOneTime, so the containers sent are chosen by the rule
    // that chose those to mark.
    for (const Item* item : GetInspectableItems(*equipment))
      changedItems.push_back(ItemFactory::CreateDtoWithContainerFrom(*item));
  } else {
    changedItems.push_back(ItemFactory::CreateDtoWithContainerFrom(*ItemToInspect()));
  }
  return confirmation;
}

bool InspectItemsContainerContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                                       const AbstractFinishConfirmation& confirmation,
                                                                       const core::ConnectionIdPtr& owner) {
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  // Covers two cases in one line: a confirmation of another type fails, while one without
  // ChangedItems succeeds with nothing to apply.
  if (!result || !result->ChangedItems) return result != nullptr;
  IItemStatusProvider* statuses = context.GetItemStatusProvider(owner);
  for (const ItemWithContainerDto& dto : *result->ChangedItems) {
    // Without a status provider for the owner, the items are still created or updated.
    if (statuses) statuses->SetIsInspected(dto.Item.Id, true);
    ItemFactory::CreateOrUpdateInstance(context.ItemsManager(), dto, true);
  }
  // Published only after all the items are applied, so a listener doesn't see a half-filled
  // character. An equipment gets one event for the whole, a single container gets one for its own
  // id.
  if (context.FindEquipment(ItemId)) {
    Utils::PublishContainerChanged(context, ItemId);
  } else {
    for (const ItemWithContainerDto& dto : *result->ChangedItems) Utils::PublishContainerChanged(context, dto.Item.Id);
  }
  return true;
}

// --- InspectItemsContainerRequest: searching between raids

void InspectItemsContainerRequest::Describe(engine::TypeBuilder<InspectItemsContainerRequest>& t) {
  t.TypeId("InspectItemsContainerRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients).Mark(kNotInBattles);
  t.Field("ItemId", &InspectItemsContainerRequest::ItemId).Key(2);
}

void InspectItemsContainerResponse::Describe(engine::TypeBuilder<InspectItemsContainerResponse>& t) {
  t.TypeId("InspectItemsContainerResponse").Base<AbstractItemOperationResponse>();
  t.Field("ItemsContainerDto", &InspectItemsContainerResponse::ItemsContainerDto).Key(2);
}

std::string InspectItemsContainerRequest::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString();
}

ItemOperationPtr InspectItemsContainerRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                    const core::ConnectionIdPtr& sender) {
  const Item* item = context.FindItem(ItemId);
  const IAccount* account = context.GetAccount(sender);
  // This and the range check come before any mark is set, so a failed request leaves the container
  // and the statuses unchanged.
  if (!item || !item->IsContainer() || !account) return Failed();
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(sender);
  if (!Utils::IsPlayerInRangeOfItem(context, playerId, ItemId, 0)) {
    static const engine::Logger kLog = engine::Logger::Get("InspectItemsContainerRequest");
    kLog.Error("{ItemId} is out of looting range", ItemId);
    return Failed();
  }
  IItemStatusProvider& statuses = account->GetItemsProvider().ItemStatusProvider();
  // The marks are set before the DTO is built, because CreateDtoFrom reads the container and
  // receives the same statuses.
  item->Container()->SetInspected(true);
  SetInspected(context, *item, playerId, statuses);
  Utils::PublishItemChanged(context, ItemId);

  auto response = std::make_shared<InspectItemsContainerResponse>();
  response->OperationId = OperationId;
  response->ItemsContainerDto = ItemsContainerFactory::CreateDtoFrom(*item->Container(), &statuses);
  return response;
}

bool InspectItemsContainerResponse::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("InspectItemsContainerResponse");
  // The target comes from the DTO itself, so the response needs nothing from the request. The item
  // is looked up again, and an id that is unknown here or isn't a container ends in an error.
  const core::UniqueId& itemId = ItemsContainerDto.OwnerItemId;
  const Item* item = context.FindItem(itemId);
  if (!item) {
    kLog.Error("Can't find items container owner with id {ItemId}", itemId);
    return false;
  }
  if (!item->IsContainer()) {
    kLog.Error("Items container owner with id {ItemId} not a container", itemId);
    return false;
  }
  kLog.Info("Got data for {ItemId}", itemId);
  item->Container()->SetInspected(true);
  // The account is optional here: without it the player's status isn't set, but the container is
  // still filled.
  if (const IAccount* account = context.GetAccount(owner))
    account->GetItemsProvider().ItemStatusProvider().SetIsInspected(itemId, true);
  ItemsContainerFactory::ApplyChanges(context.ItemsManager(), *item->Container(), ItemsContainerDto);
  // Comes after ApplyChanges, so that listeners find the new content in place.
  Utils::PublishContainerChanged(context, itemId);
  return true;
}

}  // namespace items
