/*
 * Answers the client's questions about the shelter's generator from the account's items, and
 * passes changes on as operations. The queries keep no copy of their own: each call looks up the
 * generator or the module again through the account context, so the answers follow the items. Fuel
 * is the durability of the generator's item. Without a context, a generator or a module, the
 * queries return zeros, false or a factor of 1.
 */
#include "meta/shelter/PowerGeneratorManager.h"

#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/base/Numeric.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/ShelterComponents.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/AddFuelToPowerGeneratorOperation.h"
#include "meta/operations/ShelterModuleSwitchPowerGeneratorOperation.h"

namespace meta {

using items::ShelterModuleComponent;

// Recognises the generator by its PowerGeneratorComponent. Null before InitializeFrom as well as
// when no such module is found.
const items::Item* PowerGeneratorManager::FindGenerator() const {
  return _accountContext ? _accountContext->FindShelterModuleWithComponent<items::PowerGeneratorComponent>() : nullptr;
}

engine::Task<IPowerGenerator::OperationResult> PowerGeneratorManager::TryConnectModule(
    const core::UniqueId& shelterModuleId) {
  return _itemsOperationProcessor.ExecuteAsync(
      std::make_shared<ShelterModuleSwitchPowerGeneratorOperation>(shelterModuleId));
}

IPowerGenerator::FuelAmount PowerGeneratorManager::GetFuelAmount() const {
  const items::Item* generator = FindGenerator();
  const auto* tank = generator ? generator->GetComponent<items::DurabilityComponent>() : nullptr;
  // Without a tank both amounts are 0, so a caller that computes a fill level has to check
  // MaxDurability before dividing.
  return tank ? FuelAmount{tank->Durability(), tank->MaxDurability()} : FuelAmount{};
}

IPowerGenerator::SocketsCount PowerGeneratorManager::GetSocketsCount() const {
  const items::Item* generator = FindGenerator();
  if (!generator) return {};
  // Needs no null check, since FindGenerator searches for a module with this very component.
  const auto& sockets = *generator->GetComponent<items::PowerGeneratorComponent>();
  return {sockets.ModulesCount(), sockets.MaxModulesCount()};
}

engine::Task<IPowerGenerator::OperationResult> PowerGeneratorManager::AddFuelToPowerGenerator(
    std::vector<core::UniqueId> itemIds) {
  const auto request = std::make_shared<AddFuelToPowerGeneratorOperationRequest>(std::move(itemIds));
  OperationResult result = co_await _itemsOperationProcessor.ExecuteAsync(request);
  // Published only after the processor has reported success, so listeners don't hear of refused
  // fuel.
  if (result.Success) _eventManager.Publish(core::AddFuelToPowerGeneratorEventArgs());
  co_return result;
}

// Takes the id of the module's item, whereas IsModuleConnected takes the id of its foundation.
IPowerGenerator::ModuleConnectionStatus PowerGeneratorManager::GetModuleConnectionStatus(
    const core::UniqueId& moduleItemId) const {
  const items::Item* module = _accountContext ? _accountContext->ItemsManager().Find(moduleItemId) : nullptr;
  const auto* component = module ? module->GetComponent<ShelterModuleComponent>() : nullptr;
  return component
             ? ModuleConnectionStatus{component->IsPowerGeneratorCompatible(), component->IsPowerGeneratorConnected}
             : ModuleConnectionStatus{};
}

bool PowerGeneratorManager::IsModuleConnected(const core::UniqueId& foundationId) const {
  const items::Item* module = _accountContext ? _accountContext->GetShelterModule(foundationId) : nullptr;
  return module && module->GetComponent<ShelterModuleComponent>()->IsPowerGeneratorConnected;
}

float PowerGeneratorManager::GetBoostCoefficient(const core::UniqueId& foundationId) const {
  // IsModuleConnected is false without an account context, so this test also guards the
  // dereference below. For example, a connected module with an attribute value of 1.5 gets 1.5
  // while there is fuel, and 1 once the tank is at 0.
  if (!IsModuleConnected(foundationId) || GetFuelAmount().Durability < engine::kSmallestFloat) return 1;
  return _accountContext->GetAttributeHost()
      .TryGetFloatValue(items::AttributeId::PowerGenerator_BoostCoeficient)
      .value_or(1);
}

}  // namespace meta
