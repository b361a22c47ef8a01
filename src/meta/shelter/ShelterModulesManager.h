#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <unordered_set>
#include <vector>

#include "core/events/EventManager.h"
#include "core/values/DataRecords.h"
#include "engine/base/Time.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/containers/ItemsEnumerable.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/shelter/ShelterBlockData.h"
#include "meta/shelter/ShelterModuleFoundationData.h"

namespace meta {

class Account;
class AccountContext;
class IMetaServiceSender;

// The modules of the player's shelter, as long as the player is there: starts builds, sends items for them, fetches
// modules whose time has come, and answers what screens want to know. Modules are named by their foundations unless it
// says otherwise. Null is what doesn't exist.
class ShelterModulesManager final : public items::IShelterModuleChecker,
                                    public engine::ITickable,
                                    public engine::TaskOwner {
 public:
  using Component = items::ShelterModuleComponent;
  using OperationResult = items::IItemsOperationProcessor::OperationResult;

  // All of these outlive it.
  struct Services {
    IMetaServiceSender& MetaServiceSender;
    const IShelterModuleFoundationDataRepository& ShelterModuleFoundationDataRepository;
    const IShelterBlockDataRepository& ShelterBlockDataRepository;
    items::IItemsManager& ItemsManager;
    items::IItemsOperationProcessor& ItemsOperationProcessor;
    core::EventManager& EventManager;
    const items::IQuestChecker& QuestChecker;
  };
  explicit ShelterModulesManager(const Services& services);
  ~ShelterModulesManager() override;

  // Makes the shelter that came from the meta side. Null, and an Error in the log, when that fails. The rest works once
  // there is a context with it.
  items::ItemPtr InitializeFrom(const Account& account, const items::ItemWithContainerDto& shelterDto);
  void SetAccountContext(std::shared_ptr<AccountContext> accountContext);
  void Tick() override;

  // What the modules do for the account. The object stays the same.
  items::AttributeModificationSourcePtr GetAttributeModificationSource() const { return _attributeModificationsSource; }
  // As far as this client knows; says nothing of what is missing.
  items::UnlockRequirementChecker GetUnlockRequirementChecker() const;

  // --- Building

  // Whether the meta side agreed.
  engine::Task<bool> StartBuildShelterModule(core::UniqueId foundationId);
  // Of the chosen items what the next level needs. Fails when that is nothing.
  engine::Task<OperationResult> SendResourcesToModule(core::UniqueId moduleItemId, std::vector<core::UniqueId> itemIds);
  // How many of each. What isn't needed any more is in the list with 0.
  std::vector<core::CountedUniqueId> PickItemsToSendFromInventory(const core::UniqueId& foundationId, int32_t level,
                                                                  std::span<const core::UniqueId> itemIds) const;
  // What has to be sent yet.
  std::vector<items::ItemAsResource> GetRequiredResourcesForModule(const core::UniqueId& foundationId,
                                                                   int32_t level) const;
  // In seconds.
  float GetBuildDuration(const ShelterModuleBuildRequirement& requirement) const;

  // --- Modules

  const ShelterModuleFoundationData* TryGetShelterModuleFoundation(const core::UniqueId& foundationId) const;
  items::ItemsEnumerable GetAllShelterModules() const;
  items::Item* TryGetShelterModuleByFoundationId(const core::UniqueId& foundationId) const;
  Component* TryGetShelterModuleComponent(const core::UniqueId& foundationId) const;
  Component* TryGetShelterModuleComponentByItemId(const core::UniqueId& moduleItemId) const;
  // Of the next level.
  const ShelterModuleBuildRequirement* GetShelterModuleBuildRequirement(const Component& module) const;
  bool IsModuleBuilt(const core::UniqueId& foundationId) const;
  bool IsMaxLevelReached(const Component& module) const;

  // Unlike on the meta side, modules that aren't built at all fulfil nothing.
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required) const override;
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required,
                            items::ShelterModuleStatus status) const override;

  // --- What the player can do now

  // For the next level. Without one nothing is missing.
  bool CheckRequiredItems(const Component& module) const;
  bool CheckUnlockRequirement(const Component& module) const;
  bool CanStartBuild(const Component& module) const;
  bool CanStartBuild(const core::UniqueId& foundationId) const;
  bool CanStartBuild(const core::UniqueId& foundationId, int32_t level) const;
  bool CanStartAnyBuild(std::span<const core::UniqueId> foundationIds) const;
  bool CanStartBuildNoItemsCheck(const Component& module) const;
  // Whether the player has everything that is still to be sent, each in the full amount of the level.
  bool CanSendResourcesToModule(const Component& module, const ShelterModuleBuildRequirement& requirement) const;
  bool CanSendAllResourcesToModule(const core::UniqueId& foundationId) const;  // for the next level
  bool CanSendAllResourcesToModule(const core::UniqueId& foundationId, int32_t level) const;
  bool CanSendResourcesToModules(std::span<const core::UniqueId> foundationIds) const;

  // --- Blocks of the shelter's screen

  bool IsBlockBuilt(const ShelterBlockData& block) const;
  bool IsSpecialBlockType(const core::UniqueId& foundationId) const;
  std::optional<TabData> GetTabDataFromModuleId(const core::UniqueId& foundationId) const;

 private:
  // As the meta side has it now.
  struct UpdatedModule {
    core::UniqueId FoundationId;
    items::ItemWithContainerDto ItemDto;
  };

  engine::Task<> UpdateShelter(core::UniqueId foundationId);
  void ApplyUpdatedModules();
  bool ApplyUpdatedModule(const UpdatedModule& updated);
  void UpdateAttributeModificationSource(const items::Item& shelter);

  const Services _services;
  const Account* _account = nullptr;
  std::shared_ptr<AccountContext> _accountContext;
  const std::shared_ptr<items::AttributeModificationsSource> _attributeModificationsSource =
      std::make_shared<items::AttributeModificationsSource>();
  std::unordered_set<core::UniqueId> _updatingFoundationIds;  // asked for, and not applied yet
  std::vector<UpdatedModule> _updatedModules;                 // for the next pass
  engine::UtcTime _lastUpdateUtc = engine::UtcTime::Min();
};

}  // namespace meta
