#include "items/operations/cartridges/UnloadCartridgesRequest.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/MagazineComponent.h"
#include "items/components/StackableComponent.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/Equipment.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/MagazineUtils.h"
#include "items/operations/moving/ItemAccess.h"
#include "items/operations/moving/ItemInteractions.h"
#include "items/operations/processing/ItemChanges.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/SanitizeClientRequest.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("UnloadCartridgesRequest");

void UnloadCartridgesRequest::Describe(engine::TypeBuilder<UnloadCartridgesRequest>& t) {
  t.TypeId("UnloadCartridgesRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients).Mark(kNotInBattles);
  t.Field("ItemId", &UnloadCartridgesRequest::ItemId).Key(2);
}

void UnloadCartridgesResponse::Describe(engine::TypeBuilder<UnloadCartridgesResponse>& t) {
  t.TypeId("UnloadCartridgesResponse").Base<AbstractItemOperationResponse>();
  t.Field("Cartridge", &UnloadCartridgesResponse::Cartridge).Key(2);
  t.Field("MagazineId", &UnloadCartridgesResponse::MagazineId).Key(3);
  t.Field("CartridgesLeft", &UnloadCartridgesResponse::CartridgesLeft).Key(4);
}

MagazineComponent* UnloadCartridgesRequest::FindMagazine(const ItemsOperationContext& context) {
  Item* item = context.FindItem(ItemId);
  if (!item) {
    kLog.Error("Invalid arguments: MagazineId {ItemId} Magazine {Item}", ItemId, item);
    return nullptr;
  }
  if (Utils::IsInteractingWithShop(*item, nullptr, &kLog)) return nullptr;
  const MagazineComponent* magazine = MagazineUtils::FindMagazine(*item);
  if (!magazine) {
    kLog.Error("Invalid arguments: Item {TemplateId} is not a magazine or firearm", item->TemplateId());
    return nullptr;
  }
  ItemId = magazine->Owner().Id();
  return magazine->Owner().GetComponent<MagazineComponent>();
}

Item* UnloadCartridgesRequest::FindPlace(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                         Item& magazine, const Item& cartridges) const {
  static constexpr EquipmentSlotType kSlots[] = {EquipmentSlotType::AssaultVest, EquipmentSlotType::Backpack,
                                                 EquipmentSlotType::SafeStash};
  const std::span slots(kSlots);
  return MagazineUtils::FindPlaceForCartridges(context, player, magazine, cartridges,
                                               context.IsBattleSession() ? slots.first(2) : slots.first(3));
}

// --- Filling up the player's stacks

void UnloadCartridgesRequest::FillStacks(ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                         Item& cartridges) {
  if (const Equipment* equipment = context.FindOwner(ItemId)) {
    for (const int32_t slotIndex : equipment->GetSlotsOrderForWeaponReload()) {
      const Item* slotItem = equipment->IsValidSlotIndex(slotIndex) ? equipment->GetItemFromSlot(slotIndex) : nullptr;
      if (slotItem && slotItem->IsContainer()) FillStacksIn(*slotItem->Container(), true, context, cartridges);
    }
  }
  const IAccount* account = context.IsBattleSession() ? nullptr : context.GetAccount(player);
  const IItemsContainer* inventory = account ? account->GetInventory() : nullptr;
  if (!inventory) return;
  for (const Item* item : ItemsContainerUtils::GetItemsRowByRow(*inventory))
    if (item->IsContainer()) FillStacksIn(*item->Container(), false, context, cartridges);
}

void UnloadCartridgesRequest::FillStacksIn(const IItemsContainer& container, bool recursively,
                                           ItemsOperationContext& context, Item& cartridges) {
  auto& from = *cartridges.GetComponent<StackableComponent>();
  for (Item* item : ItemsContainerUtils::GetItemsRowByRow(container)) {
    if (from.Quantity < 1) return;
    if (recursively && item->IsContainer()) FillStacksIn(*item->Container(), true, context, cartridges);
    if (!Utils::HasStackItemsOperation(cartridges, *item)) continue;
    auto& to = *item->GetComponent<StackableComponent>();
    const int32_t moved = std::min(to.StackCapacity() - to.Quantity, from.Quantity);
    if (moved < 1) continue;
    _filledStacks.emplace_back(item->shared_from_this(), to.Quantity);
    to.SetQuantity(to.Quantity + moved);
    from.SetQuantity(from.Quantity - moved);
    Utils::PublishItemChanged(context, item->Id());
  }
}

// --- On the client

bool UnloadCartridgesRequest::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr& owner) {
  MagazineComponent* magazine = FindMagazine(context);
  if (!magazine || !magazine->CanUnload(context.IsBattleSession())) return false;
  const MagazineComponent::Cartridge top = magazine->GetTopCartridgeDataIdAndCount();
  const ItemPtr fakeItem = context.ItemsManager().CreateWithoutRegistration(top.Id);
  auto* stack = fakeItem ? fakeItem->GetComponent<StackableComponent>() : nullptr;
  if (!stack) return false;
  stack->SetQuantity(top.Count);
  FillStacks(context, owner, *fakeItem);
  // In a battle, cartridges without a place can be dropped.
  if (stack->Quantity == 0 || context.IsBattleSession() || FindPlace(context, owner, magazine->Owner(), *fakeItem))
    return true;
  RevertLocally(context, owner);
  ErrorCode = ErrorCodes::NotEnoughSpace;
  return false;
}

bool UnloadCartridgesRequest::RevertLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  for (const auto& [stack, quantity] : std::exchange(_filledStacks, {})) {
    stack->GetComponent<StackableComponent>()->SetQuantity(quantity);
    Utils::PublishItemChanged(context, stack->Id());
  }
  return true;
}

// --- On the server

ItemOperationPtr UnloadCartridgesRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                               const core::ConnectionIdPtr& sender) {
  MagazineComponent* magazine = FindMagazine(context);
  if (!magazine) return Failed();
  Item& magazineItem = magazine->Owner();
  if (!magazine->CanUnload(context.IsBattleSession())) {
    const Item* parent = magazineItem.Parent();
    kLog.Error("Magazine {Item} can not be unload IsEmpty {IsEmpty}, Parent {ParentTemplateId}", magazineItem,
               magazine->IsEmpty(), parent ? parent->TemplateId() : core::UniqueId::Empty);
    return Failed();
  }
  const MagazineComponent::Cartridge top = magazine->GetTopCartridgeDataIdAndCount();
  const ItemPtr cartridges = context.ItemsManager().Create(top.Id);
  auto* stack = cartridges ? cartridges->GetComponent<StackableComponent>() : nullptr;
  if (!stack) {
    kLog.Error("Can't create cartridge item (ItemId={ItemId})", top.Id);
    return Failed();
  }
  stack->SetQuantity(top.Count);
  int32_t unloaded = stack->Quantity;
  FillStacks(context, sender, *cartridges);
  ItemUtils::SetStatusRecursively(*cartridges, top.Statuses, StatusMode::Replace);

  const Item* place = stack->Quantity > 0 ? FindPlace(context, sender, magazineItem, *cartridges) : nullptr;
  if (place && place->Container()->AddItem(*cartridges)) {
    ItemUtils::UpdateCompositeStatuses(cartridges->Parent());
  } else if (stack->Quantity < unloaded) {
    // Other stacks took some or all of the cartridges. The rest has no place and stays in the magazine.
    unloaded -= stack->Quantity;
    stack->SetQuantity(0);
    context.ItemsManager().Erase(cartridges->Id());
  } else if (context.IsBattleSession()) {
    Utils::PublishItemDropped(context, ItemId, cartridges->Id(), true, false);
  } else {
    kLog.Error("Can't add cartridge {Item} to the container {Container}", *cartridges, place);
    context.ItemsManager().Erase(cartridges->Id());
    return Failed();
  }
  magazine->SetCartridgesCountLeft(magazine->CartridgesLeft() - unloaded);

  MagazineUtils::PublishMagazineUnloaded(context, magazineItem);
  const core::UniqueId rootId = ItemUtils::GetRoot(magazineItem).Id();
  Utils::PublishContainerChanged(context, rootId);
  for (const core::UniqueId& containerId : MagazineUtils::GetContainersAround(*cartridges))
    if (containerId != rootId) Utils::PublishContainerChanged(context, containerId);

  auto response = std::make_shared<UnloadCartridgesResponse>();
  response->OperationId = OperationId;
  response->Cartridge = ItemFactory::CreateDtoFrom(*cartridges);
  response->MagazineId = ItemId;
  response->CartridgesLeft = magazine->CartridgesLeft();
  return response;
}

// --- The response

std::string UnloadCartridgesResponse::ToString() const {
  return AbstractItemOperationResponse::ToString() + " MagazineId=" + MagazineId.ToString() +
         ";CartridgeId=" + Cartridge.Id.ToString() + ";";
}

bool UnloadCartridgesResponse::ExecuteLocally(ItemsOperationContext& context, const core::ConnectionIdPtr&) {
  static const engine::Logger kLog = engine::Logger::Get("UnloadCartridgesResponse");
  Item* magazineItem = context.FindItem(MagazineId);
  auto* magazine = magazineItem ? magazineItem->GetComponent<MagazineComponent>() : nullptr;
  if (!magazine) {
    kLog.Error("Can't find magazine with id {MagazineId}", MagazineId);
    return false;
  }
  const int32_t loadedBefore = magazine->CartridgesLeft();
  magazine->SetCartridgesCountLeft(CartridgesLeft);
  const ItemPtr cartridges = context.ItemsManager().Create(Cartridge);
  if (!cartridges) {
    magazine->SetCartridgesCountLeft(loadedBefore);
    kLog.Error("Can't create cartridge from {TemplateId}", Cartridge.TemplateId);
    return false;
  }
  MagazineUtils::ForgetPrices(*magazineItem);
  if (magazineItem->HasParent()) Utils::PublishItemChanged(context, magazineItem->Parent()->Id());
  Utils::PublishItemChanged(context, MagazineId);
  const core::UniqueId rootId = ItemUtils::GetRoot(*magazineItem).Id();
  Utils::PublishContainerChanged(context, rootId);
  if (ItemUtils::GetQuantity(*cartridges) == 0) {
    context.ItemsManager().Erase(cartridges->Id());
    return true;
  }
  Utils::PublishItemChanged(context, cartridges->Id());
  for (const core::UniqueId& containerId : MagazineUtils::GetContainersAround(*cartridges))
    if (containerId != rootId) Utils::PublishContainerChanged(context, containerId);
  return true;
}

}  // namespace items
