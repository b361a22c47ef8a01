/*
 * Moves fuel from items that the player has picked into the tank of the shelter's generator.
 * Client and server run the same Prepare, which turns the ids into items of the account or refuses
 * the request, so both apply the same checks. Only the authoritative side then changes durability,
 * which serves as the fill level of both tank and cans. Its response carries the new state of the
 * touched items, and executing that response locally writes this state into the account's storage.
 */
#include "meta/operations/AddFuelToPowerGeneratorOperation.h"

#include <algorithm>
#include <unordered_map>

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/IAccount.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/components/UsageComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/dto/ItemFactory.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/AccountContext.h"

namespace meta {

using items::DurabilityComponent;
using items::Item;

static const engine::Logger kRequestLog = engine::Logger::Get("AddFuelToPowerGeneratorOperationRequest");
static const engine::Logger kResponseLog = engine::Logger::Get("AddFuelToPowerGeneratorOperationResponse");

void AddFuelToPowerGeneratorOperationRequest::Describe(
    engine::TypeBuilder<AddFuelToPowerGeneratorOperationRequest>& t) {
  t.TypeId("AddFuelToPowerGeneratorOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("SelectedItemIds", &AddFuelToPowerGeneratorOperationRequest::SelectedItemIds);
}

// Does all checks before anything is changed, so a refusal never leaves a half-filled tank. The
// pointers in the result refer to the account's own items and are meant for immediate use, not for
// keeping.
std::optional<AddFuelToPowerGeneratorOperationRequest::Refuelling> AddFuelToPowerGeneratorOperationRequest::Prepare(
    const items::ItemsOperationContext& context, const core::ConnectionIdPtr& player) const {
  const AccountContext* accountContext = context.GetAccountContext(player);
  Item* generator =
      accountContext ? accountContext->FindShelterModuleWithComponent<items::PowerGeneratorComponent>() : nullptr;
  auto* tank = generator ? generator->GetComponent<DurabilityComponent>() : nullptr;
  if (!tank) {
    kRequestLog.Error("Can't find power generator with fuel");
    return {};
  }

  std::vector<Item*> accountItems;
  accountContext->GatherItems(accountItems, true);
  std::unordered_map<core::UniqueId, Item*> notSelected;
  // Indexing by id makes each selected id a single lookup, and also limits the selection to items
  // of this account.
  for (Item* item : accountItems) notSelected.emplace(item->Id(), item);
  std::vector<Item*> fuel;
  for (const core::UniqueId& id : SelectedItemIds) {
    const auto selected = notSelected.extract(id);  // an item that is selected twice isn't found
    if (selected.empty()) {
      kRequestLog.Error("Can't find all selected items inside account");
      return {};
    }
    fuel.push_back(selected.mapped());
    // FuelComponent marks the item as fuel and DurabilityComponent holds the amount.
    // ExecuteAuthoritative dereferences the latter without a check, so it relies on this test.
    if (!fuel.back()->HasComponent<items::FuelComponent>() || !fuel.back()->HasComponent<DurabilityComponent>()) {
      kRequestLog.Error("No fuel or no durability");
      return {};
    }
  }
  return Refuelling{generator, tank, std::move(fuel)};
}

bool AddFuelToPowerGeneratorOperationRequest::ExecuteLocally(items::ItemsOperationContext& context,
                                                             const core::ConnectionIdPtr& owner) {
  return Prepare(context, owner).has_value();
}

items::ItemOperationPtr AddFuelToPowerGeneratorOperationRequest::ExecuteAuthoritative(
    items::ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  const std::optional<Refuelling> refuelling = Prepare(context, sender);
  if (!refuelling) return Failed();
  auto response = std::make_shared<AddFuelToPowerGeneratorOperationResponse>();
  response->OperationId = OperationId;
  DurabilityComponent& tank = *refuelling->tank;
  for (Item* item : refuelling->fuel) {
    // Measured again for each can, since the one before has raised the level. With a maximum of
    // 100 and a level of 70, cans of 20 and 25 give 20 and then 10: the second keeps 15, and a
    // third stays untouched and out of the response.
    const float freeSpace = tank.MaxDurability() - tank.Durability();
    // Written as a negation so that NaN stops the loop as well as a full tank.
    if (!(freeSpace > 0)) break;
    auto& fuel = *item->GetComponent<DurabilityComponent>();
    const float amount = std::min(freeSpace, fuel.Durability());
    tank.Increase(amount);
    fuel.Decrease(amount);
    // Has to follow Decrease, because the DTO is a snapshot that must show what is left in the
    // can.
    response->ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*item));
  }
  // The generator comes after the loop, when its level is final. It is sent even if no can was
  // used, for example when the tank was already full or nothing was selected.
  response->ChangedItems.push_back(items::ItemFactory::CreateDtoFrom(*refuelling->generator));
  return response;
}

void AddFuelToPowerGeneratorOperationResponse::Describe(
    engine::TypeBuilder<AddFuelToPowerGeneratorOperationResponse>& t) {
  t.TypeId("AddFuelToPowerGeneratorOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("DeletedItems", &AddFuelToPowerGeneratorOperationResponse::DeletedItems);
  t.Field("ChangedItems", &AddFuelToPowerGeneratorOperationResponse::ChangedItems);
}

// An unknown account fails the response. DeletedItems is empty in what ExecuteAuthoritative
// builds, as used-up cans are sent as changed items.
bool AddFuelToPowerGeneratorOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                              const core::ConnectionIdPtr& owner) {
  const items::IAccount* account = context.GetAccount(owner);
  return account && items::ItemsContainerUtils::ModifyItemsInStorage(DeletedItems, ChangedItems, context.ItemsManager(),
                                                                     *account, &context.EventPublisher(), kResponseLog);
}

}  // namespace meta
