#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "items/operations/processing/AbstractItemOperation.h"

namespace meta {

// Connects a module of the shelter to the generator, or disconnects it. Connecting needs a free socket and some fuel in
// the tank; disconnecting is always possible.
class ShelterModuleSwitchPowerGeneratorOperation final : public items::AbstractItemOperation {
 public:
  ENGINE_TYPE(ShelterModuleSwitchPowerGeneratorOperation)
  ShelterModuleSwitchPowerGeneratorOperation() = default;
  explicit ShelterModuleSwitchPowerGeneratorOperation(const core::UniqueId& shelterModuleId)
      : ShelterModuleId(shelterModuleId) {}

  core::UniqueId ShelterModuleId;

  bool CanExecute(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  struct Plug;  // the module and the generator

  std::optional<Plug> Find(const items::ItemsOperationContext& context, const core::ConnectionIdPtr& player);
  bool CanSwitch(const Plug& plug);
  bool Execute(const items::ItemsOperationContext& context, const core::ConnectionIdPtr& player);

  bool _hadFuel = false;  // when the player switched: the client does it again with an emptier tank
};

}  // namespace meta
