/*
 * Fills the magazine in a firearm from a list of cartridge stacks, on the server first and then
 * again on the client. ExecuteAuthoritative notes the magazine's count, lets Execute go through
 * the stacks and writes the difference into the operation's result. ExecuteLocally uses that
 * result to put the client's magazine back to the server's starting count, then runs the same
 * Execute. Each loaded stack adds a step to a RevertStack, which the client runs when the
 * repetition fails.
 */
#include "items/operations/cartridges/LoadCartridgesToWeaponOperation.h"

#include <algorithm>
#include <optional>

#include "core/utils/RevertStack.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/CartridgeComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "items/operations/moving/RemovedItem.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("LoadCartridgesToWeaponOperation");

void LoadCartridgesToWeaponOperation::CartridgeInfo::Describe(engine::TypeBuilder<CartridgeInfo>& t) {
  t.Field("ItemId", &CartridgeInfo::ItemId).Key(0);
  t.Field("CartridgesToLoadCount", &CartridgeInfo::CartridgesToLoadCount).Key(1);
}

void LoadCartridgesToWeaponOperation::Describe(engine::TypeBuilder<LoadCartridgesToWeaponOperation>& t) {
  t.TypeId("LoadCartridgesToWeaponOperation").Base<AbstractItemOperation>();
  t.Field("DestinationWeaponId", &LoadCartridgesToWeaponOperation::DestinationWeaponId).Key(2);
  // The two counts are results, yet they are described with the request, because ExecuteLocally
  // derives the server's starting count from them.
  t.Field("LoadedCartridgesCount", &LoadCartridgesToWeaponOperation::LoadedCartridgesCount).Key(3);
  t.Field("DestinationMagazineCartridgesCount", &LoadCartridgesToWeaponOperation::DestinationMagazineCartridgesCount)
      .Key(4);
  t.Field("CartridgesToLoad", &LoadCartridgesToWeaponOperation::CartridgesToLoad).Key(5);
}

std::string LoadCartridgesToWeaponOperation::ToString() const {
  return AbstractItemOperation::ToString() + " ItemsCount: " + std::to_string(CartridgesToLoad.size()) +
         " LoadedCount: " + std::to_string(LoadedCartridgesCount) + " WeaponId: " + DestinationWeaponId.ToString() +
         " InMagazineCount: " + std::to_string(DestinationMagazineCartridgesCount);
}

// Returns null when there is no such firearm, or no magazine in it.
static MagazineComponent* FindMagazine(const ItemsOperationContext& context, const core::UniqueId& firearmId) {
  // Each lookup passes null on, so callers get the same null for an unknown item, an item that is
  // no firearm, an empty slot and a slot item without a magazine component.
  const Item* item = context.FindItem(firearmId);
  const auto* firearm = item ? item->GetComponent<FirearmComponent>() : nullptr;
  Item* magazine = firearm ? firearm->GetItemInSlot(WeaponSlotType::Magazine) : nullptr;
  return magazine ? magazine->GetComponent<MagazineComponent>() : nullptr;
}

bool LoadCartridgesToWeaponOperation::Execute(ItemsOperationContext& context, core::RevertStack& undo) const {
  // Stops at the first stack that fails, so later stacks stay untouched. An empty list counts as
  // success.
  return std::ranges::all_of(CartridgesToLoad,
                             [&](const CartridgeInfo& info) { return ExecuteForItem(context, info, undo); });
}

bool LoadCartridgesToWeaponOperation::ExecuteForItem(ItemsOperationContext& context, const CartridgeInfo& info,
                                                     core::RevertStack& undo) const {
  Item* cartridges = context.FindItem(info.ItemId);
  const Item* destination = context.FindItem(DestinationWeaponId);
  if (!cartridges || !destination || !destination->HasComponent<FirearmComponent>()) {
    kLog.Error("Invalid arguments: ItemId {ItemId} Item {Item} Destination {Destination}", info.ItemId, cartridges,
               destination);
    return false;
  }
  if (!cartridges->HasComponent<CartridgeComponent>()) {
    kLog.Error("Item is not a cartridge {TemplateId}", cartridges->TemplateId());
    return false;
  }
  MagazineComponent* magazine = FindMagazine(context, DestinationWeaponId);
  if (!magazine) {
    kLog.Error("Firearm {ItemId} doesn't have magazine", DestinationWeaponId);
    return false;
  }
  const int32_t loadedBefore = magazine->CartridgesLeft();
  // Asks for at least one cartridge per stack: a count of 0, the default, or a negative one
  // becomes 1.
  if (!magazine->Load(*cartridges, std::max(info.CartridgesToLoadCount, 1))) return false;

  auto* stack = cartridges->GetComponent<StackableComponent>();
  std::optional<Utils::RemovedItem> removed;
  if (stack->Quantity == 0) removed = Utils::RemoveItemFromStorageAndPublishEvent(*cartridges, context);
  // The step works out the loaded number when it runs, so steps of later stacks must be undone
  // first. With a magazine going from 10 to 15 to 20, the second step returns 20 - 15 = 5 and sets
  // 15, then the first returns 15 - 10 = 5. The quantity is set before an emptied stack is
  // restored to its place.
  undo.Push([&context, magazine, stack, loadedBefore, removed] {
    stack->SetQuantity(stack->Quantity + magazine->CartridgesLeft() - loadedBefore);
    magazine->SetCartridgesCountLeft(loadedBefore);
    return !removed || removed->Restore(context);
  });
  MagazineUtils::ForgetPrices(magazine->Owner());
  Utils::PublishItemChanged(context, magazine->Owner().Id());
  return true;
}

ItemOperationPtr LoadCartridgesToWeaponOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                       const core::ConnectionIdPtr&) {
  const MagazineComponent* magazine = FindMagazine(context, DestinationWeaponId);
  const int32_t loadedBefore = magazine ? magazine->CartridgesLeft() : 0;
  core::RevertStack undo;
  const bool isLoaded = Execute(context, undo);
  // Also done after a failure, as earlier stacks may have been loaded. If 10 cartridges become 15
  // and the next stack fails, the result is 15 in the magazine and 5 loaded.
  if (magazine) {
    DestinationMagazineCartridgesCount = magazine->CartridgesLeft();
    LoadedCartridgesCount = DestinationMagazineCartridgesCount - loadedBefore;
  }
  return Respond(isLoaded);
}

bool LoadCartridgesToWeaponOperation::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  MagazineComponent* magazine = FindMagazine(context, DestinationWeaponId);
  if (!magazine) {
    kLog.Error("Can't find magazine in firearm (ItemId={ItemId})", DestinationWeaponId);
    return false;
  }
  core::RevertStack undo;
  // Pushed before any loading, so that undoing in reverse order ends with the count the client had
  // at first.
  undo.Push([magazine, count = magazine->CartridgesLeft()] { magazine->SetCartridgesCountLeft(count); });
  // Starts from the server's count before loading, whatever the client has now. For 18 in the
  // magazine and 5 loaded, that is 13.
  magazine->SetCartridgesCountLeft(DestinationMagazineCartridgesCount - LoadedCartridgesCount);
  if (Execute(context, undo)) return true;
  // The processor tries the operation again once it has taken back the player's own changes.
  undo.RevertAll();
  return false;
}

bool LoadCartridgesToWeaponOperation::RevertLocally(ItemsOperationContext&, const core::ConnectionIdPtr&) {
  throw engine::InvalidOperation("This operation can be initiated only from the server.");
}

}  // namespace items
