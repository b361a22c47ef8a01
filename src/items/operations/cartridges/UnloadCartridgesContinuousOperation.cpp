/*
 * Unloads a magazine one cartridge at a time into a new stack, as a continuous operation that
 * client and server both carry out. BeforeStart has to come first: it stores the items found by
 * CanExecute and a snapshot of the magazine, on which the later steps rely. ExecuteOneTime creates
 * the stack with the first cartridge and then moves one per call. At the end,
 * CreateFinishConfirmation reports the number unloaded, and ApplyFinishConfirmation corrects the
 * client's stack and magazine to match it. RevertLocally removes the stack and restores the
 * snapshot.
 */
#include "items/operations/cartridges/UnloadCartridgesContinuousOperation.h"

#include <algorithm>
#include <utility>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/dto/ItemFactory.h"
#include "items/events/ContinuousOperationEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/OperationRules.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("UnloadCartridgesContinuousOperation");
// Searched in this order, and just in battle; between raids CanExecute passes an empty list.
static constexpr EquipmentSlotType kSlotsForCartridges[] = {
    EquipmentSlotType::InvisibleStorage, EquipmentSlotType::AssaultVest, EquipmentSlotType::Backpack};

void UnloadCartridgesContinuousOperation::Describe(engine::TypeBuilder<UnloadCartridgesContinuousOperation>& t) {
  t.TypeId("UnloadCartridgesContinuousOperation").Base<BaseContinuousOperation>().Mark(core::kSentByClients);
  t.Field("ItemId", &UnloadCartridgesContinuousOperation::ItemId).Key(3);
  t.Field("NewCartridgeId", &UnloadCartridgesContinuousOperation::NewCartridgeId).Key(4);
}

void UnloadCartridgesContinuousOperation::FinishConfirmation::Describe(engine::TypeBuilder<FinishConfirmation>& t) {
  t.TypeId("UnloadCartridgesContinuousOperation.FinishConfirmation").Base<AbstractFinishConfirmation>();
  // The two ids let the client check that the confirmation belongs to its own operation before it
  // uses the count.
  t.Field("ItemId", &FinishConfirmation::ItemId).Key(2);
  t.Field("NewCartridgeId", &FinishConfirmation::NewCartridgeId).Key(3);
  t.Field("UnloadedCartridgesCount", &FinishConfirmation::UnloadedCartridgesCount).Key(4);
}

std::string UnloadCartridgesContinuousOperation::FinishConfirmation::ToString() const {
  return AbstractFinishConfirmation::ToString() + " ItemId: " + ItemId.ToString() + " NewCartridgeId " +
         NewCartridgeId.ToString() + " UnloadedCartridgesCount: " + std::to_string(UnloadedCartridgesCount);
}

// --- Starting to unload

bool UnloadCartridgesContinuousOperation::CanExecute(ItemsOperationContext& context,
                                                     const core::ConnectionIdPtr& owner) {
  // Writes no log lines of its own, but a lack of space still sets ErrorCode.
  return CanExecute(context, owner, false).has_value();
}

std::optional<UnloadCartridgesContinuousOperation::Items> UnloadCartridgesContinuousOperation::CanExecute(
    ItemsOperationContext& context, const core::ConnectionIdPtr& sender, bool logError) {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    if (logError) kLog.Error("Can't find item (itemId={ItemId})", ItemId);
    return {};
  }
  if (!Utils::IsPlayerInRangeOfItem(context, context.FindPlayerIdByConnectionId(sender), item, 0)) {
    if (logError) kLog.Error("Item is out of looting range (itemId={ItemId})", ItemId);
    return {};
  }
  if (Utils::IsInteractingWithShop(*item, nullptr, logError ? &kLog : nullptr)) return {};
  const MagazineComponent* magazine = MagazineUtils::FindMagazine(*item);
  if (!magazine) {
    if (logError && item->HasComponent<FirearmComponent>()) {
      kLog.Error("Firearm item does is not contains magazine (itemId={ItemId};templateId={TemplateId})", ItemId,
                 item->TemplateId());
    } else if (logError) {
      kLog.Error("Item is not a magazine or firearm (itemId={ItemId};templateId={TemplateId})", ItemId,
                 item->TemplateId());
    }
    return {};
  }
  if (!magazine->CanUnload(context.IsBattleSession())) return {};

  // One operation unloads cartridges of the top kind alone, since they all go into one stack.
  const MagazineComponent::Cartridge top = magazine->GetTopCartridgeDataIdAndCount();
  // A temporary item outside the items manager, made to learn the stack capacity and to look for
  // room. It goes away when the check ends.
  const ItemPtr fakeItem = context.ItemsManager().CreateWithoutRegistration(top.Id);
  const auto* stack = fakeItem ? fakeItem->GetComponent<StackableComponent>() : nullptr;
  if (!stack) return {};
  Item& magazineItem = magazine->Owner();
  Item* destination = MagazineUtils::FindPlaceForCartridges(
      context, sender, magazineItem, *fakeItem,
      context.IsBattleSession() ? std::span(kSlotsForCartridges) : std::span<const EquipmentSlotType>());
  if (!destination) {
    ErrorCode = ErrorCodes::NotEnoughSpace;
    return {};
  }
  // The number is limited by what one stack can hold: 45 cartridges on top and a capacity of 20
  // give 20. A count of 0 is raised to 1 here, and CreateStack then refuses it. The shared
  // pointers keep the items alive while the operation runs.
  return Items{MagazineUtils::GetFirearmOrMagazine(magazineItem).shared_from_this(), magazineItem.shared_from_this(),
               destination->shared_from_this(), std::max(std::min(top.Count, stack->StackCapacity()), 1)};
}

bool UnloadCartridgesContinuousOperation::BeforeStart(ItemsOperationContext& context,
                                                      const core::ConnectionIdPtr& player, bool isAuthority) {
  // Checked before anything is changed, so a player without this attribute leaves no traces of a
  // started operation.
  const std::optional<float> duration = GetActionDuration(context, player);
  if (!duration) return false;
  _items = CanExecute(context, player, isAuthority);
  // A locked item stops the authority alone; a client starts anyway and depends on the server's
  // answer.
  if (!_items || (isAuthority && _items->ActiveItem->IsLocked())) return false;
  // The request may name a magazine inside a firearm. From here on the id is the firearm's, on
  // both sides, which the comparison in ApplyFinishConfirmation needs.
  ItemId = _items->ActiveItem->Id();
  // Must be taken before the first cartridge leaves. RevertLocally restores it, and treats its
  // absence as an operation that wasn't started.
  _unloadFromInitialState = ItemFactory::CreateDtoFrom(*_items->Magazine);

  // One action for each cartridge.
  SetActionsToDo(_items->CartridgesCount);
  const ContinuousOperationDto mark = CreateMark(*duration, true, ItemId);
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _items->ActiveItem.get(), mark);
  PublishStarted(context, player, mark, InteractionId::UnloadCartridges, ItemId, NewCartridgeId);
  return true;
}

// --- Unloading

std::optional<float> UnloadCartridgesContinuousOperation::GetActionDuration(ItemsOperationContext& context,
                                                                            const core::ConnectionIdPtr& sender) {
  // Unloading takes its time per cartridge from an attribute named for loading.
  return Utils::GetAttributeValue(context, sender, AttributeId::LoadCartridgeToMagazine_InEquipment_Duration);
}

bool UnloadCartridgesContinuousOperation::ExecuteOneTime(ItemsOperationContext& context, const core::ConnectionIdPtr&,
                                                         bool) {
  // The missing stack marks the first step. Read it before CreateStack, which sets the field.
  const bool isFirst = !_unloadedCartridges;
  if (isFirst && !CreateStack(context)) return false;
  auto& magazine = *_items->Magazine->GetComponent<MagazineComponent>();
  // The firearm may have been fired meanwhile.
  if (magazine.GetTopCartridgeDataIdAndCount().Id != _unloadedCartridges->TemplateId()) return false;
  // One cartridge changes sides, so the sum stays the same: 30 in the magazine and 0 in the stack
  // become 29 and 1.
  auto& stack = *_unloadedCartridges->GetComponent<StackableComponent>();
  stack.SetQuantity(stack.Quantity + 1);
  magazine.SetCartridgesCountLeft(magazine.CartridgesLeft() - 1);
  MagazineUtils::ForgetPrices(*_items->Magazine);

  MagazineUtils::PublishMagazineUnloaded(context, *_items->Magazine);
  Utils::PublishItemChanged(context, NewCartridgeId);
  // Collected here and published by CreateFinishConfirmation, so that the containers are announced
  // together at the end and not with each cartridge.
  _changedContainerIds.Add(ItemUtils::GetRoot(*_items->Magazine).Id());
  // Add stands first in the condition, so that ids are collected at later steps too. At the first
  // step, newly added containers are published at once because the stack has just appeared in
  // them. The magazine's outermost item was added above and so waits for the end.
  for (const core::UniqueId& containerId : MagazineUtils::GetContainersAround(*_unloadedCartridges))
    if (_changedContainerIds.Add(containerId) && isFirst) Utils::PublishContainerChanged(context, containerId);
  return true;
}

bool UnloadCartridgesContinuousOperation::CreateStack(ItemsOperationContext& context) {
  const MagazineComponent::Cartridge top =
      _items->Magazine->GetComponent<MagazineComponent>()->GetTopCartridgeDataIdAndCount();
  if (top.Count == 0) return false;
  IItemsManager& itemsManager = context.ItemsManager();
  // The client has chosen the new stack's id, so another item may already have it.
  const bool isFree = !NewCartridgeId.IsEmpty() && !itemsManager.Has(NewCartridgeId);
  const ItemPtr stack = isFree ? itemsManager.Create(NewCartridgeId, top.Id) : nullptr;
  if (!stack) {
    kLog.Error("Can't create cartridge item caused by Guid collision (templateId={ItemId}))", top.Id);
    return false;
  }
  // Starts at 0, as ExecuteOneTime adds the first cartridge just like the others.
  stack->GetComponent<StackableComponent>()->SetQuantity(0);
  // The new stack takes over the statuses of the cartridges on top of the magazine.
  ItemUtils::SetStatusRecursively(*stack, top.Statuses, StatusMode::Replace);
  const core::UniqueId& destinationId = _items->Destination->Id();
  // The room was found when the operation started and may have been filled since.
  if (!_items->Destination->Container()->AddItem(*stack)) {
    ErrorCode = ErrorCodes::NotEnoughSpace;
    kLog.Error("Can't add cartridge to container (cartridgreItemId={Item};containerItemId={Container})", NewCartridgeId,
               destinationId);
    // The stack is already registered, so without this its id would stay taken.
    itemsManager.Erase(NewCartridgeId);
    return false;
  }
  // Marks the stack as in use, so that no player takes it before it is complete.
  stack->GetComponent<BaseComponent>()->SetParticipateInContinuousOperation(
      _items->ActiveItem->GetComponent<BaseComponent>()->ParticipateInOperation());
  // Set once the stack is in its container. After any earlier failure the field stays null, and
  // the next step counts as the first again.
  _unloadedCartridges = stack;
  Utils::PublishItemSplitOff(context, destinationId, NewCartridgeId, _items->Magazine->Id());
  ItemUtils::UpdateCompositeStatuses(stack->Parent());
  return true;
}

// --- Finishing

bool UnloadCartridgesContinuousOperation::RemoveStack(ItemsOperationContext& context) {
  // Clears the field first, so a second call finds no stack and succeeds without doing anything.
  const ItemPtr stack = std::exchange(_unloadedCartridges, nullptr);
  return !stack || Utils::RemoveItemFromStorageAndPublishEvent(*stack, context);
}

void UnloadCartridgesContinuousOperation::ReleaseItems(ItemsOperationContext& context) {
  if (_items) Utils::MarkItemAsParticipatingInContinuousOperation(context, _items->ActiveItem.get(), std::nullopt);
  // Has to run before RemoveStack, which clears this field.
  Utils::MarkItemAsParticipatingInContinuousOperation(context, _unloadedCartridges.get(), std::nullopt);
}

ItemOperationPtr UnloadCartridgesContinuousOperation::CreateFinishConfirmation(ItemsOperationContext& context,
                                                                               const core::ConnectionIdPtr&) {
  for (const core::UniqueId& containerId : _changedContainerIds) Utils::PublishContainerChanged(context, containerId);
  auto confirmation = std::make_shared<FinishConfirmation>();
  confirmation->ItemId = ItemId;
  confirmation->NewCartridgeId = NewCartridgeId;
  // Reports 0 if the operation ended before the first cartridge.
  confirmation->UnloadedCartridgesCount = _unloadedCartridges ? ItemUtils::GetQuantity(*_unloadedCartridges) : 0;
  return confirmation;
}

bool UnloadCartridgesContinuousOperation::ApplyFinishConfirmation(ItemsOperationContext& context,
                                                                  const AbstractFinishConfirmation& confirmation,
                                                                  const core::ConnectionIdPtr& owner) {
  const auto* result = engine::As<FinishConfirmation>(&confirmation);
  if (!result) return false;
  if (ItemId != result->ItemId || NewCartridgeId != result->NewCartridgeId) {
    kLog.Error(
        "Local information doesn't match confirmation (mainItemId={ItemId};newCartirgeId={NewCartridgeId};"
        "confirmationMainItemId={ConfirmedItemId};confirmationNewCartirgeId={ConfirmedNewCartridgeId})",
        ItemId, NewCartridgeId, result->ItemId, result->NewCartridgeId);
    return false;
  }
  // A negative count is treated as 0.
  const int32_t unloaded = std::max(result->UnloadedCartridgesCount, 0);
  if (!_unloadedCartridges) {
    if (unloaded == 0) return true;
    // The server has unloaded the first cartridge before this client did.
    if (!ExecuteOneTime(context, owner, false)) return false;
  }
  // Brings the client to the server's count in either direction. With 3 unloaded here and 5 on the
  // server, 2 more leave the magazine; with 2 on the server, one goes back.
  MagazineUtils::SetQuantityInStack(*_items->Magazine->GetComponent<MagazineComponent>(), *_unloadedCartridges,
                                    unloaded);
  // When the server unloaded nothing, the cartridges are back in the magazine and the empty stack
  // is removed.
  return unloaded > 0 || RemoveStack(context);
}

bool UnloadCartridgesContinuousOperation::RevertLocally(ItemsOperationContext& context,
                                                        const core::ConnectionIdPtr& owner) {
  if (!_unloadFromInitialState)
    throw engine::InvalidOperation("Can't revert not executed operation. Call BeforeStart first.");
  ReleaseItems(context);
  PublishFinished(context, owner);
  // Takes the snapshot out, so a second revert throws instead of restoring an old state over newer
  // changes.
  const ItemDto initialState = *std::exchange(_unloadFromInitialState, std::nullopt);
  // The stack goes first, and the magazine is restored only if that worked; otherwise the same
  // cartridges would exist twice. After 4 of 30 were unloaded, the stack of 4 disappears and the
  // magazine has 30 again.
  return RemoveStack(context) && context.ItemsManager().TryUpdate(initialState);
}

}  // namespace items
