/*
 * Keeps the client's shelter modules in step with the meta server. InitializeFrom makes the
 * shelter, and SetAccountContext has to follow before Tick or StartBuildShelterModule do any work.
 * Tick looks for builds whose time is over and has UpdateShelter fetch them. Those modules, like
 * the ones from the building cheat, go through ApplyUpdatedModules, which changes the items,
 * rebuilds the attribute modifiers and then publishes one change event. Starting a build asks the
 * server first and changes the local module only after its answer, while items for a build go out
 * as an operation of the items processor.
 */
#include "meta/lobby/ShelterModulesManager.h"

#include <algorithm>
#include <utility>

#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/api/ServiceSenders.h"
#include "meta/api/ShelterApi.h"
#include "meta/shelter/InventoryManagerUtils.h"
#include "meta/shelter/SendItemsToModuleBuildOperation.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shelter/ShelterModuleUtils.h"

namespace meta {

using core::UniqueId;
using items::Item;
using items::ShelterModuleStatus;

static const engine::Logger kLog = engine::Logger::Get("ShelterModulesManager");
// The shortest time between two passes of Tick, so that the modules aren't searched on every call.
static const engine::Duration _updateTimeout = engine::Duration::FromSeconds(1);

ShelterModulesManager::ShelterModulesManager(const Services& services) : _services(services) {
  // The event doesn't name foundations, so each id is read from the item's additional data. A
  // module without one is logged and left out, and the others are still applied.
  _services.EventManager.Subscribe<ApplyBoostBuildingCheatEventArgs>(
      [this](const ApplyBoostBuildingCheatEventArgs& boost) {
        std::vector<UpdatedModule> updatedModules;
        for (const items::ItemWithContainerDto& dto : boost.UpdatedShelterModules) {
          const auto& state = dto.Item.AdditionalData;
          const UniqueId foundationId =
              state ? state->RetrieveId(Component::kOwnerId, Component::kShelterModuleFoundationId) : UniqueId::Empty;
          if (foundationId.IsEmpty())
            kLog.Error("Can't create new temporaty built shelter module (moduleId={0})", dto.Item.Id);
          else
            updatedModules.push_back({foundationId, dto});
        }
        // One batch for all modules, so that sockets and modifiers are worked out once and
        // listeners get a single event.
        ApplyUpdatedModules(updatedModules);
      },
      this);
}

ShelterModulesManager::~ShelterModulesManager() {
  // Both steps belong here, as the tasks and the handler use members that are gone once the
  // destructor is over.
  EndTasks();
  _services.EventManager.UnsubscribeByKey(this);
}

items::ItemPtr ShelterModulesManager::InitializeFrom(const Account& account,
                                                     const items::ItemWithContainerDto& shelterDto) {
  // Only the address is kept, so the account has to outlive the manager.
  _account = &account;
  items::ItemPtr shelter = items::ItemFactory::CreateOrUpdateInstance(_services.ItemsManager, shelterDto, true);
  if (shelter) {
    // The new shelter may already contain modules, so their modifiers have to count before any
    // update arrives.
    UpdateAttributeModificationSource(*shelter);
  } else {
    kLog.Error("Can't create shelter modules from DTO");
  }
  return shelter;
}

void ShelterModulesManager::SetAccountContext(std::shared_ptr<AccountContext> accountContext) {
  _accountContext = std::move(accountContext);
}

// Clears and refills the list, since adding to it would count the modifiers of unchanged modules
// again with each update. The source object itself stays, because GetAttributeModificationSource
// hands it out.
void ShelterModulesManager::UpdateAttributeModificationSource(const Item& shelter) {
  _attributeModificationsSource->AttributeModifiers.clear();
  for (const Item& module : items::ItemsEnumerable(shelter.Container(), false))
    ShelterModuleUtils::AddAttributeModifiers(module, _services.ShelterModuleFoundationDataRepository,
                                              _attributeModificationsSource->AttributeModifiers);
}

// Needs InitializeFrom first, as the account is dereferenced. The manager passes itself as the
// checker of shelter modules.
items::UnlockRequirementChecker ShelterModulesManager::GetUnlockRequirementChecker() const {
  return {*_account, _services.QuestChecker, *this};
}

// --- Updates of modules

void ShelterModulesManager::Tick() {
  if (!_accountContext) return;
  const engine::UtcTime now = core::DateTimeUtils::UtcNow();
  // After a pass at 10.0 s, calls at 10.4 s and 10.9 s return here, and one at 11.0 s goes on.
  if (now - _lastUpdateUtc < _updateTimeout) return;
  _lastUpdateUtc = now;
  for (const Item& item : GetAllShelterModules()) {
    // The insert has to stay last in the condition below. It marks a foundation only when its
    // request really goes out, and it fails while an earlier request is open, so a slow answer
    // doesn't cause another request with each pass.
    const auto* module = item.GetComponent<Component>();
    // A build never ends if newer design data doesn't have its level any more.
    if (module && module->Status == ShelterModuleStatus::Building && module->WillBeReadyAtUtc &&
        *module->WillBeReadyAtUtc < now && GetShelterModuleBuildRequirement(*module) &&
        _updatingFoundationIds.insert(module->ShelterModuleFoundationId).second)
      UpdateShelter(module->ShelterModuleFoundationId);
  }
}

// Takes the id by value: it is needed after the awaits, when the module that Tick read it from may
// have been replaced.
engine::Task<> ShelterModulesManager::UpdateShelter(UniqueId foundationId) {
  GetShelterModuleRequest request;
  request.ShelterModuleFoundationId = foundationId;
  const engine::Task<GetShelterModuleResponse> askedForModule = _services.MetaServiceSender.Send(std::move(request));
  // With this request, the meta side adds the inventory pages that the new level brings. Whatever it does next may put
  // things there, so the client has to know the pages before any later answer.
  const engine::Task<GetInventoryConfigurationUpdateResponse> askedForPages =
      _services.MetaServiceSender.Send(GetInventoryConfigurationUpdateRequest());
  GetShelterModuleResponse response = co_await askedForModule;
  const GetInventoryConfigurationUpdateResponse pages = co_await askedForPages;
  _updatingFoundationIds.erase(foundationId);  // after an error, the next pass tries again
  if (response.ErrorInfo) {
    kLog.Error("Can't get module from server (ShelterModuleFoundationId={ShelterModuleFoundationId})", foundationId);
    co_return;
  }
  if (const items::IItemsContainer* inventory = _account->GetInventory(); inventory && !pages.ErrorInfo)
    _services.ItemsOperationProcessor.ApplyState(
        [&] { InventoryManagerUtils::ApplyInventory(*inventory->Owner(), pages.Inventory, _services.ItemsManager); });
  const UpdatedModule updated{foundationId, std::move(response.ShelterModuleDto)};
  // The span points to a local object, which is fine because ApplyUpdatedModules isn't a coroutine
  // and is done with it on return.
  ApplyUpdatedModules({&updated, 1});
}

// A module that can't be applied is left out of the event but doesn't stop the others.
void ShelterModulesManager::ApplyUpdatedModules(std::span<const UpdatedModule> updatedModules) {
  ShelterModuleChangedEventArgs changed;
  _services.ItemsOperationProcessor.ApplyState([&] {
    for (const UpdatedModule& updated : updatedModules)
      if (ApplyUpdatedModule(updated)) changed.ShelterModuleDtos.push_back(updated.ItemDto);
    // Comes after the loop, when all modules have their final levels.
    ShelterModuleUtils::FreeUnusedSockets(_accountContext->Shelter());
  });
  // Done before the event, so that listeners who read the modifiers find those of the new modules.
  UpdateAttributeModificationSource(_accountContext->Shelter());
  _services.EventManager.Publish(std::move(changed));
}

// The server may send the module under its old item id or a new one. With the old id, the item is
// updated where it is. With a new id, the old item has to go first and comes back if the new one
// can't be made.
bool ShelterModulesManager::ApplyUpdatedModule(const UpdatedModule& updated) {
  const UniqueId& newId = updated.ItemDto.Item.Id;
  Item* known = TryGetShelterModuleByFoundationId(updated.FoundationId);
  if (!known) {
    kLog.Error("Can't find old module (FoundationId={FoundationId};ModuleId={ModuleId})", updated.FoundationId, newId);
    return false;
  }
  // Keeps the old item alive after its removal, as it may have to be put back.
  const items::ItemPtr oldModule = known->shared_from_this();
  // Has to be read before the update: with an unchanged id, the same object gets the new level,
  // and the comparison at the end would find no difference. From level 1 to 2, this stays 1 and
  // the upgrade is announced.
  const int32_t oldLevel = oldModule->GetComponent<Component>()->CurrentLevel;
  items::IItemsContainer& modules = *_accountContext->Shelter().Container();
  const bool isReplaced = oldModule->Id() != newId;
  if (isReplaced) {  // first, as the new module may lie in the same place
    modules.RemoveItem(*oldModule);
    _services.ItemsManager.Remove(oldModule->Id());
  }
  const items::ItemPtr newModule =
      items::ItemFactory::CreateOrUpdateInstance(_services.ItemsManager, updated.ItemDto, true);
  const auto* component = newModule ? newModule->GetComponent<Component>() : nullptr;
  if (!component) {
    kLog.Error("Can't create new module (FoundationId={FoundationId};ModuleId={ModuleId})", updated.FoundationId,
               newId);
    // Puts the old module back, so that the foundation isn't left empty. With an unchanged id
    // nothing was removed, so there is nothing to restore. The container gets the item only if the
    // items manager has taken it back.
    if (isReplaced && _services.ItemsManager.AddPreviouslyRemovedItem(*oldModule)) modules.AddItem(*oldModule);
    return false;
  }
  // A module that was updated in place still has its parent and must not be added twice.
  if (!newModule->HasParent()) modules.AddItem(*newModule);
  if (component->CurrentLevel > oldLevel)
    _services.EventManager.Publish(ShelterModuleUpgradeEventArgs(_account->GetId(), updated.FoundationId,
                                                                 component->CurrentLevel, component->Status));
  return true;
}

// --- Building

engine::Task<bool> ShelterModulesManager::StartBuildShelterModule(UniqueId foundationId) {
  if (!_accountContext) co_return false;
  StartBuildShelterModuleRequest request;
  request.ShelterModuleFoundationId = foundationId;
  const StartBuildShelterModuleResponse response = co_await _services.MetaServiceSender.Send(std::move(request));
  if (response.ErrorInfo || !response.StartBuildShelterModuleResultDto) {
    kLog.Error("Can't start build module (ShelterModuleFoundationId={ShelterModuleFoundationId})", foundationId);
    co_return false;
  }
  // Looked up only after the answer, as the item may have been replaced during the wait.
  Item* module = TryGetShelterModuleByFoundationId(foundationId);
  if (!module) {
    kLog.Error("Can't find module which building started (FoundationId={FoundationId})", foundationId);
    co_return false;
  }
  const items::ItemWithContainerDto& dto = response.StartBuildShelterModuleResultDto->ShelterModuleDto;
  _services.ItemsOperationProcessor.ApplyState(
      [&] { items::ItemFactory::ApplyDtoWithContainer(_services.ItemsManager, *module, dto); });
  const auto& component = *module->GetComponent<Component>();
  // Names the level that is being built, not the present one: a module of level 1 is announced
  // with 2. At the end of the build, ApplyUpdatedModule announces the level that was reached.
  _services.EventManager.Publish(
      ShelterModuleUpgradeEventArgs(_account->GetId(), foundationId, component.CurrentLevel + 1, component.Status));
  ShelterModuleChangedEventArgs changed;
  changed.ShelterModuleDtos.push_back(dto);
  _services.EventManager.Publish(std::move(changed));
  _services.EventManager.Publish(core::ForceUpdateNotificationsEventArgs());  // one comes at the end of the build
  co_return true;
}

engine::Task<ShelterModulesManager::OperationResult> ShelterModulesManager::SendResourcesToModule(
    UniqueId moduleItemId, std::vector<UniqueId> itemIds) {
  const Component* module = TryGetShelterModuleComponentByItemId(moduleItemId);
  if (!module) {
    kLog.Error("Can't find shelter module component for item with id {0}", moduleItemId);
    co_return OperationResult();
  }
  // The module pointer is used only up to here, before the await, because an update may replace
  // the module while the operation runs.
  std::vector<core::CountedUniqueId> itemsToGive =
      PickItemsToSendFromInventory(module->ShelterModuleFoundationId, module->CurrentLevel + 1, itemIds);
  // When no chosen item matches a missing resource, nothing is sent and the caller gets a default
  // result, the same as for an unknown module.
  if (itemsToGive.empty()) co_return OperationResult();
  const auto request = std::make_shared<SendItemsToModuleBuildRequest>(moduleItemId, std::move(itemsToGive));
  OperationResult result = co_await _services.ItemsOperationProcessor.ExecuteAsync(request);
  co_return result;
}

// Serves the ids in the given order, each from what the earlier ones have left open. If 6 are
// needed and the chosen stacks have 4 and 5, the result is 4 and 2, and a third stack of that
// template gets 0. Ids that aren't found and templates that aren't missing don't appear at all.
std::vector<core::CountedUniqueId> ShelterModulesManager::PickItemsToSendFromInventory(
    const UniqueId& foundationId, int32_t level, std::span<const UniqueId> itemIds) const {
  std::vector<items::ItemAsResource> needed = GetRequiredResourcesForModule(foundationId, level);
  std::vector<core::CountedUniqueId> itemsToGive;
  for (const UniqueId& itemId : itemIds) {
    const Item* item = _account->GetItemsProvider().FindItem(itemId, false, true);
    if (!item) continue;
    for (items::ItemAsResource& resource : needed) {
      if (resource.ItemTemplateId != item->TemplateId()) continue;
      const int32_t count = std::min(items::ItemUtils::GetQuantity(*item), resource.Count);
      resource.Count -= count;
      itemsToGive.push_back({itemId, count});
    }
  }
  return itemsToGive;
}

// Subtracts what the module has already received: of 10 required with 4 sent, 6 remain, and with
// 10 sent the row is left out. An empty result can also mean that the foundation, the module or
// the requirement wasn't found, so callers can't take it as proof that everything was sent.
std::vector<items::ItemAsResource> ShelterModulesManager::GetRequiredResourcesForModule(const UniqueId& foundationId,
                                                                                        int32_t level) const {
  std::vector<items::ItemAsResource> needed;
  const ShelterModuleFoundationData* foundation = TryGetShelterModuleFoundation(foundationId);
  const Component* module = TryGetShelterModuleComponent(foundationId);
  if (!foundation || !module) return needed;
  const ShelterModuleBuildRequirement* requirement = foundation->GetBuildRequirementsFor(level);
  // A level that requires no items counts as a mistake in the design data, not as a free build.
  if (!requirement || requirement->RequiredItems.empty()) {
    kLog.Error("Please check shelter configuration");
    return needed;
  }
  for (const auto& [itemTemplateId, count] : requirement->RequiredItems) {
    const int32_t missing = count - module->GetSentResourceCount(itemTemplateId);
    if (missing > 0) needed.push_back({itemTemplateId, missing});
  }
  return needed;
}

}  // namespace meta
