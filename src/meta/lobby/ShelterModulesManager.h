#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <unordered_set>
#include <utility>
#include <vector>

#include "core/events/EventManager.h"
#include "core/values/DataRecords.h"
#include "engine/base/Time.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/dto/ItemDto.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemsEnumerable.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/shelter/IShelterBlock.h"
#include "meta/shelter/ShelterBlockData.h"
#include "meta/shelter/ShelterModuleFoundationData.h"

namespace items {
class NonAuthoritativeItemsOperationProcessor;
}

namespace meta {

class Account;
class AccountContext;
class IMetaServiceSender;

// The modules of the player's shelter, on the client: starts builds, sends items for them, requests modules whose build
// is over, and answers queries of screens. Modules are named by their foundation's id, unless a name says "item id".
// Null stands for missing modules.
class ShelterModulesManager final : public items::IShelterModuleChecker,
                                    public engine::ITickable,
                                    public engine::TaskOwner {
 public:
  using Component = items::ShelterModuleComponent;
  using OperationResult = items::IItemsOperationProcessor::OperationResult;

  // All services have to outlive the manager.
  struct Services {
    IMetaServiceSender& MetaServiceSender;
    const IShelterModuleFoundationDataRepository& ShelterModuleFoundationDataRepository;
    const IShelterBlockDataRepository& ShelterBlockDataRepository;
    items::IItemsManager& ItemsManager;
    items::NonAuthoritativeItemsOperationProcessor& ItemsOperationProcessor;
    core::EventManager& EventManager;
    const items::IQuestChecker& QuestChecker;
  };
  explicit ShelterModulesManager(const Services& services);
  ~ShelterModulesManager() override;

  // Makes the shelter from the meta server's data. Null, with an error in the log, if that fails. Other functions need
  // the account's context, which contains the shelter.
  items::ItemPtr InitializeFrom(const Account& account, const items::ItemWithContainerDto& shelterDto);
  void SetAccountContext(std::shared_ptr<AccountContext> accountContext);
  void Tick() override;

  // The modifiers of all modules for the account. It is always the same object.
  items::AttributeModificationSourcePtr GetAttributeModificationSource() const { return _attributeModificationsSource; }
  // Checks the client's data. Doesn't log which requirements are missing.
  items::UnlockRequirementChecker GetUnlockRequirementChecker() const;

  // --- Building

  // False when the meta server has refused.
  engine::Task<bool> StartBuildShelterModule(core::UniqueId foundationId);
  // Sends those of the chosen items that the next level needs. Fails when there are none.
  engine::Task<OperationResult> SendResourcesToModule(core::UniqueId moduleItemId, std::vector<core::UniqueId> itemIds);
  // The number to send of each item. Items that aren't needed have 0.
  std::vector<core::CountedUniqueId> PickItemsToSendFromInventory(const core::UniqueId& foundationId, int32_t level,
                                                                  std::span<const core::UniqueId> itemIds) const;
  // The items that still have to be sent.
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
  // The requirements of the next level.
  const ShelterModuleBuildRequirement* GetShelterModuleBuildRequirement(const Component& module) const;
  bool IsModuleBuilt(const core::UniqueId& foundationId) const;
  bool IsMaxLevelReached(const Component& module) const;

  // Other than on the meta server, false for all modules that aren't built at all.
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required) const override;
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule& required,
                            items::ShelterModuleStatus status) const override;

  // --- Actions that are possible now

  // Both are for the next level. At the highest level no items are missing, but the requirement isn't met.
  bool CheckRequiredItems(const Component& module) const;
  bool CheckUnlockRequirement(const Component& module) const;
  bool CanStartBuild(const Component& module) const;
  bool CanStartBuild(const core::UniqueId& foundationId) const;
  bool CanStartBuild(const core::UniqueId& foundationId, int32_t level) const;
  bool CanStartAnyBuild(std::span<const core::UniqueId> foundationIds) const;
  bool CanStartBuildNoItemsCheck(const Component& module) const;
  // Whether the player has all items that still have to be sent, each in the full amount of the level.
  bool CanSendResourcesToModule(const Component& module, const ShelterModuleBuildRequirement& requirement) const;
  // The same for a level whose other requirements are met.
  bool CanSendAllResourcesToModule(const core::UniqueId& foundationId) const;  // for the next level
  bool CanSendAllResourcesToModule(const core::UniqueId& foundationId, int32_t level) const;
  bool CanSendResourcesToModules(std::span<const core::UniqueId> foundationIds) const;

  // --- Blocks of the shelter's screen

  bool IsBlockBuilt(const ShelterBlockData& block) const;
  bool IsSpecialBlockType(const core::UniqueId& foundationId) const;
  std::optional<TabData> GetTabDataFromModuleId(const core::UniqueId& foundationId) const;

  // --- Blocks of the shelter's scene

  // The blocks have to stay valid until the next call.
  void SetShelterBlockMap(ShelterBlockMap shelterBlockMap) { _shelterBlockMap = std::move(shelterBlockMap); }
  const IShelterBlock* GetBlockFromModuleId(const core::UniqueId& foundationId) const;

 private:
  // A module that the meta server has sent.
  struct UpdatedModule {
    core::UniqueId FoundationId;
    items::ItemWithContainerDto ItemDto;
  };

  engine::Task<> UpdateShelter(core::UniqueId foundationId);
  void ApplyUpdatedModules(std::span<const UpdatedModule> updatedModules);
  bool ApplyUpdatedModule(const UpdatedModule& updated);
  void UpdateAttributeModificationSource(const items::Item& shelter);

  const Services _services;
  const Account* _account = nullptr;
  std::shared_ptr<AccountContext> _accountContext;
  const std::shared_ptr<items::AttributeModificationsSource> _attributeModificationsSource =
      std::make_shared<items::AttributeModificationsSource>();
  std::unordered_set<core::UniqueId> _updatingFoundationIds;  // requested, but not here yet
  ShelterBlockMap _shelterBlockMap;
  engine::UtcTime _lastUpdateUtc = engine::UtcTime::Min();
};

}  // namespace meta
