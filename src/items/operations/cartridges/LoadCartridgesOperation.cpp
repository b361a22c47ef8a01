/*
 * Moves cartridges from a stack into a magazine in one go, and can take that back on a client.
 * CanExecute turns the two ids into the stack, the magazine and the item that holds it; Execute
 * does the change for client and server alike. Execute also records the items, the number loaded
 * and the removed stack, which is what RevertLocally works from. Whether _items is set tells if
 * the operation counts as executed.
 */
#include "items/operations/cartridges/LoadCartridgesOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("LoadCartridgesOperation");

void LoadCartridgesOperation::Describe(engine::TypeBuilder<LoadCartridgesOperation>& t) {
  t.TypeId("LoadCartridgesOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients).Mark(kNotInBattles);
  t.Field("CartridgesToLoad", &LoadCartridgesOperation::CartridgesToLoad).Key(2).Dropped();
  t.Field("ItemId", &LoadCartridgesOperation::ItemId).Key(3);
  t.Field("DestinationId", &LoadCartridgesOperation::DestinationId).Key(4);
}

std::string LoadCartridgesOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemId: " + ItemId.ToString() +
         " MagazineId: " + DestinationId.ToString();
}

bool LoadCartridgesOperation::CanExecute(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  return CanExecute(context, owner, false).has_value();
}

// Returns the resolved items, or nothing if a rule is broken. `logError` affects only logging,
// never the result. For a loose magazine, Destination and Magazine are the same item.
std::optional<LoadCartridgesOperation::Items> LoadCartridgesOperation::CanExecute(ItemsOperationContext& context,
                                                                                  const core::ConnectionIdPtr& sender,
                                                                                  bool logError) {
  Item* cartridges = context.FindItem(ItemId);
  if (!cartridges) {
    if (logError) kLog.Error("Can't find cartridge item (itemId={ItemId})", ItemId);
    return {};
  }
  Item* destination = context.FindItem(DestinationId);
  if (!destination) {
    if (logError) kLog.Error("Can't find destination item (itemId={ItemId})", DestinationId);
    return {};
  }
  if (Utils::IsInteractingWithShop(*cartridges, destination, logError ? &kLog : nullptr)) return {};
  const std::optional<int32_t> playerId = context.FindPlayerIdByConnectionId(sender);
  if (!Utils::IsPlayerInRangeOfItem(context, playerId, cartridges, 0) ||
      !Utils::IsPlayerInRangeOfItem(context, playerId, destination, 0)) {
    if (logError) kLog.Error("Item is out of looting range");
    return {};
  }

  // Accepts a magazine itself or a firearm that contains one; a firearm without a magazine ends in
  // the first error below.
  const MagazineComponent* magazine = MagazineUtils::FindMagazine(*destination);
  if (!magazine) {
    if (logError && destination->HasComponent<FirearmComponent>()) {
      kLog.Error("Firearm item does is not contains magazine (itemId={ItemId};templateId={TemplateId})", DestinationId,
                 destination->TemplateId());
    } else if (logError) {
      kLog.Error("The item is not a magazine or firearm (itemId={ItemId};templateId={TemplateId})", DestinationId,
                 destination->TemplateId());
    }
    return {};
  }
  if (!cartridges->HasComponent<CartridgeComponent>()) {
    if (logError) {
      kLog.Error("The item is not a cartridge (itemId={ItemId};templateId={TemplateId})", ItemId,
                 cartridges->TemplateId());
    }
    return {};
  }
  // Only a full magazine sets an error code; other reasons why the cartridges can't be loaded
  // refuse without one.
  if (!magazine->CanLoad(cartridges)) {
    if (magazine->IsFull()) ErrorCode = ErrorCodes::MagazineIsFull;
    return {};
  }
  // Goes from the component back to its item and from there to the firearm, if any, whichever of
  // the two the request named. The shared pointers keep the stack alive after it leaves storage,
  // which undoing relies on.
  Item& magazineItem = magazine->Owner();
  return Items{cartridges->shared_from_this(), MagazineUtils::GetFirearmOrMagazine(magazineItem).shared_from_this(),
               magazineItem.shared_from_this()};
}

bool LoadCartridgesOperation::Execute(ItemsOperationContext& context, const core::ConnectionIdPtr& sender,
                                      bool isAuthority) {
  // A refusal leaves _items empty, so the operation still counts as not executed and may be tried
  // again.
  _items = CanExecute(context, sender, isAuthority);
  if (!_items) return false;
  Item& cartridges = *_items->Cartridges;
  auto& magazine = *_items->Magazine->GetComponent<MagazineComponent>();
  const int32_t loadedBefore = magazine.CartridgesLeft();
  if (CartridgesToLoad == kAsManyAsFit) {
    magazine.Load(cartridges);
  } else {
    magazine.Load(cartridges, CartridgesToLoad);
  }
  // Measured rather than taken from the request, since kAsManyAsFit names no number: with 28 of 30
  // loaded and a stack of 10, the result is 2.
  _loadedCartridgesCount = magazine.CartridgesLeft() - loadedBefore;
  MagazineUtils::ForgetPrices(*_items->Magazine);
  // Must come before the removal below, because the events refer to the stack by its id while it
  // is still in storage.
  PublishEvents(context);
  // The removed item is kept so that RevertLocally can put it back. With cartridges left over,
  // _removedItem stays empty.
  if (ItemUtils::GetQuantity(cartridges) == 0)
    _removedItem = Utils::RemoveItemFromStorageAndPublishEvent(cartridges, context);
  return true;
}

void LoadCartridgesOperation::PublishEvents(ItemsOperationContext& context) const {
  Utils::PublishItemChanged(context, ItemId);
  Utils::PublishItemChanged(context, _items->Magazine->Id());
  // For a loose magazine this would publish the same item twice.
  if (_items->Destination != _items->Magazine) Utils::PublishItemChanged(context, _items->Destination->Id());
  Utils::PublishItemAdded(context, ItemUtils::GetRoot(*_items->Magazine).Id(), ItemId);
}

// May run again only after RevertLocally has reset _items or after a refused attempt.
bool LoadCartridgesOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  CheckNotExecuted(_items.has_value());
  return Execute(context, owner, false);
}

// The stack has to be back in storage before its quantity is raised and the events go out.
// Example: after loading 3, a stack of 7 and a magazine of 12 return to 10 and 9.
bool LoadCartridgesOperation::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  CheckExecuted(_items.has_value());
  if (_removedItem && !_removedItem->Restore(context)) {
    kLog.Error("Can't restore removed item");
    return false;
  }
  // Execute sets this only when it empties the stack, so an old value would otherwise survive into
  // the next execution.
  _removedItem.reset();

  const Item& cartridges = *_items->Cartridges;
  auto& stack = *_items->Cartridges->GetComponent<StackableComponent>();
  auto& magazine = *_items->Magazine->GetComponent<MagazineComponent>();
  const MagazineComponent::Cartridge top = magazine.GetTopCartridgeDataIdAndCount();
  // The cartridges are taken off the top, so the top group must be of this type and hold at least
  // the number loaded. It may hold more, when cartridges of the same type were already there.
  // Later loads of another type must be undone first.
  if (top.Id != cartridges.TemplateId() || top.Count < _loadedCartridgesCount) {
    kLog.Error(
        "Mismatch cartridge data or count. In magazine {MagazineDataId}, {TopCartridgesCount}. "
        "Requires {RequiresDataId} loaded {LoadedCartridgesCount}",
        top.Id, top.Count, cartridges.TemplateId(), _loadedCartridgesCount);
    return false;
  }
  stack.SetQuantity(stack.Quantity + _loadedCartridgesCount);
  magazine.SetCartridgesCountLeft(magazine.CartridgesLeft() - _loadedCartridgesCount);
  PublishEvents(context);
  // Marks the operation as not executed, so ExecuteLocally accepts it again.
  _items.reset();
  return true;
}

// Takes the same path as a client but with errors logged; the outcome of Execute decides the
// response, which the continuous operation tests with IsRefusal.
ItemOperationPtr LoadCartridgesOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                               const core::ConnectionIdPtr& sender) {
  return Respond(Execute(context, sender, true));
}

}  // namespace items
