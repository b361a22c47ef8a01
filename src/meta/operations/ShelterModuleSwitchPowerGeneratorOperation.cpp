/*
 * Toggles the connection between a shelter module and the account's power generator; the module's
 * own flag decides the direction. Find turns the player and the module id into a Plug, CanSwitch
 * judges it, and Switch changes the flag together with the generator. The client and the meta
 * server share Execute, while a revert uses only Find and Switch. A second switch undoes the
 * first, so each execution needs exactly one revert.
 */
#include "meta/operations/ShelterModuleSwitchPowerGeneratorOperation.h"

#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/AccountContext.h"

namespace meta {

using items::ErrorCodes;

static const engine::Logger kLog = engine::Logger::Get("ShelterModuleSwitchPowerGeneratorOperation");

// References to the components that one call works on. Find builds it only when all three exist,
// so its users need no null checks.
struct ShelterModuleSwitchPowerGeneratorOperation::Plug {
  items::ShelterModuleComponent& module;
  items::PowerGeneratorComponent& generator;
  const items::DurabilityComponent& tank;

  void Switch() const {
    // The generator has to be adjusted before the flag flips, because the flag still tells the old
    // state here: a connected module gives up its socket, another one takes one. Limits are not
    // checked at this point; Execute asks CanSwitch first.
    module.IsPowerGeneratorConnected ? generator.TryDecrease() : generator.TryIncrease();
    module.IsPowerGeneratorConnected = !module.IsPowerGeneratorConnected;
  }
};

void ShelterModuleSwitchPowerGeneratorOperation::Describe(
    engine::TypeBuilder<ShelterModuleSwitchPowerGeneratorOperation>& t) {
  t.TypeId("ShelterModuleSwitchPowerGeneratorOperation").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  // Only the module's id is described. _hadFuel is left out, as it matters just to the object that
  // was reverted.
  t.Field("ShelterModuleId", &ShelterModuleSwitchPowerGeneratorOperation::ShelterModuleId);
}

// An unknown player and a missing generator both set NoPowerGenerator. The later failures are
// logged and leave ErrorCode as it was.
std::optional<ShelterModuleSwitchPowerGeneratorOperation::Plug> ShelterModuleSwitchPowerGeneratorOperation::Find(
    const items::ItemsOperationContext& context, const core::ConnectionIdPtr& player) {
  const AccountContext* accountContext = context.GetAccountContext(player);
  items::Item* generator =
      accountContext ? accountContext->FindShelterModuleWithComponent<items::PowerGeneratorComponent>() : nullptr;
  if (!generator) {
    ErrorCode = ErrorCodes::NoPowerGenerator;
    return {};
  }
  const auto* tank = generator->GetComponent<items::DurabilityComponent>();
  if (!tank) {
    kLog.Error("Can't find power generator with durability");
    return {};
  }
  // accountContext can't be null any more, since the generator was found through it.
  items::Item* item = accountContext->ItemsManager().Find(ShelterModuleId);
  auto* module = item ? item->GetComponent<items::ShelterModuleComponent>() : nullptr;
  if (!module || !module->IsPowerGeneratorCompatible()) {
    kLog.Error("Can't find shelter module with component or it's unc");
    return {};
  }
  // The generator was looked up by its PowerGeneratorComponent, so that component can be
  // dereferenced without a check.
  return Plug{*module, *generator->GetComponent<items::PowerGeneratorComponent>(), *tank};
}

bool ShelterModuleSwitchPowerGeneratorOperation::CanSwitch(const Plug& plug) {
  if (plug.module.IsPowerGeneratorConnected) {
    if (plug.generator.CanDecrease()) return true;
    kLog.Error("Can't disconnect module from generator");
    return false;
  }
  // Fuel matters only for connecting. Say the client connects with a durability of 1, reverts, and
  // the tank is at 0 when it executes again: _hadFuel lets the connection pass, though a free
  // socket is still required.
  if (!(plug.tank.Durability() > 0) && !_hadFuel) {
    ErrorCode = ErrorCodes::NoFuelInPowerGenerator;
  } else if (!plug.generator.CanIncrease()) {
    ErrorCode = ErrorCodes::NotEnoughSocketsInPowerGenerator;
  } else {
    return true;
  }
  return false;
}

bool ShelterModuleSwitchPowerGeneratorOperation::CanExecute(items::ItemsOperationContext& context,
                                                            const core::ConnectionIdPtr& owner) {
  const std::optional<Plug> plug = Find(context, owner);
  return plug && CanSwitch(*plug);
}

bool ShelterModuleSwitchPowerGeneratorOperation::Execute(const items::ItemsOperationContext& context,
                                                         const core::ConnectionIdPtr& player) {
  const std::optional<Plug> plug = Find(context, player);
  if (!plug || !CanSwitch(*plug)) return false;
  plug->Switch();
  return true;
}

bool ShelterModuleSwitchPowerGeneratorOperation::ExecuteLocally(items::ItemsOperationContext& context,
                                                                const core::ConnectionIdPtr& owner) {
  return Execute(context, owner);
}

// Switches back without the checks of Execute, since the tank may have run empty meanwhile.
bool ShelterModuleSwitchPowerGeneratorOperation::RevertLocally(items::ItemsOperationContext& context,
                                                               const core::ConnectionIdPtr& owner) {
  const std::optional<Plug> plug = Find(context, owner);
  // When the module or the generator can no longer be found, nothing is switched and _hadFuel
  // stays unchanged.
  if (!plug) return false;
  plug->Switch();
  // Also set after reverting a disconnection, where it has no effect: the module is connected
  // again, so the next CanSwitch doesn't look at the fuel.
  _hadFuel = true;
  return true;
}

items::ItemOperationPtr ShelterModuleSwitchPowerGeneratorOperation::ExecuteAuthoritative(
    items::ItemsOperationContext& context, const core::ConnectionIdPtr& sender) {
  return Respond(Execute(context, sender));
}

}  // namespace meta
