#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/events/EventBus.h"
#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"
#include "items/dto/ItemDto.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/model/ItemsEnumerable.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/state/AccountNotifications.h"
#include "meta/state/CraftBench.h"
#include "meta/state/CraftRecipeData.h"
#include "meta/state/PartialWipeParameter.h"
#include "meta/state/SessionInformation.h"

namespace core {
class ILoadableRepositoryManager;
}
namespace items {
class IAttributeHost;
class Mailbox;
class PowerGeneratorComponent;
struct GameplayConstantsData;
struct RepairSettingsData;
}  // namespace items

namespace meta {

class Account;
class AttributeHostRefresher;
class BaseMissionData;
class IDynamicQuestsPoolDataRepository;
class IDynamicQuestsSettingsDataRepository;
class IExperienceCalculator;
class IQuestDataRepository;
class QuestAvailabilityChecker;
struct AccountDto;
struct AccountPricelist;
struct AccountQuests;
struct AccountShop;
struct UpdateExperienceResult;

// An account with all data that the rules of the meta game need: items, shelter, craft benches, letters, notifications,
// quests and shops. The meta server has an authoritative context for each account in use; the client has a context that
// shows the data from the meta server. Both are ticked by the same rules.
//
// The creator owns the parts, which have to outlive the context. Tasks that wait for something for the account share
// the context. Only one thread at a time; on the client, the main thread.
class AccountContext {
 public:
  using MissionList = std::vector<std::shared_ptr<BaseMissionData>>;
  // With a null logger, the checker doesn't log which requirements are missing.
  using UnlockRequirementCheckerGetter = std::function<items::UnlockRequirementChecker(const engine::Logger*)>;

  struct Repositories {
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // for rules of other features
    const IQuestDataRepository& Quests;
    const IDynamicQuestsSettingsDataRepository& DynamicQuestsSettings;
    const IDynamicQuestsPoolDataRepository& DynamicQuestsPool;
    const items::IItemTemplatesRepository& ItemTemplates;
    const ICraftRecipeDataRepository& CraftRecipes;
    const core::ISingleObjectDataRepository<items::GameplayConstantsData>& GameplayConstants;
    const items::IDefaultEquipmentDataRepository& DefaultEquipment;
    const meta::AttributeHostRefresher& AttributeHostRefresher;
  };

  struct Parts {
    meta::Account& Account;
    items::IAttributeHost& AttributeHost;
    items::Item& Shelter;  // contains the modules
    items::EquipmentAutoRepairData& AutoRepairData;
    items::IItemsManager& ItemsManager;  // has all items of the account
    core::IEventPublisher& EventPublisher;
    items::Mailbox& Mailbox;
    AccountNotifications& Notifications;
    AccountQuests& Quests;
    std::vector<AccountShop>& Shops;
    std::vector<AccountPricelist>& Pricelists;
    MissionList& Missions;
    UnlockRequirementCheckerGetter UnlockRequirementChecker;
  };

  struct Options {
    bool IsAuthoritative = false;  // true on the meta server
    // These two change which quests are available.
    bool DisableTutorialQuests = false;
    bool AlwaysAvailableQuests = false;
  };

  struct AutoRepairCountdown {
    float Duration = 0;  // seconds; the duration when the repair began
    float TimeLeft = 0;  // seconds; negative: overdue
    std::optional<engine::UtcTime> AutoRepairLastUpdatedAtUtc;
  };

  // The repositories and the calculator have to outlive the context, too.
  AccountContext(Parts parts, const Repositories& repositories, const IExperienceCalculator& experienceCalculator,
                 Options options);
  AccountContext(const AccountContext&) = delete;
  AccountContext& operator=(const AccountContext&) = delete;
  virtual ~AccountContext() = default;

  // --- Parts

  meta::Account& Account() const { return _parts.Account; }
  const core::UniqueId& GetAccountId() const;
  items::IItemsManager& ItemsManager() const { return _parts.ItemsManager; }
  items::IItemsContainer* GetInventoryContainer() const;  // may be null
  core::IEventPublisher& GetEventPublisher() const { return _parts.EventPublisher; }
  items::IAttributeHost& GetAttributeHost() const { return _parts.AttributeHost; }
  void RefreshAttributeHost();  // call it after changes to items, shelter, skills or quests
  items::Item& Shelter() const { return _parts.Shelter; }
  items::Mailbox& Mailbox() const { return _parts.Mailbox; }
  items::EquipmentAutoRepairData& GetAutoRepairData() const { return _parts.AutoRepairData; }
  AccountNotifications& GetNotifications() const { return _parts.Notifications; }
  AccountQuests& GetAccountQuests() const { return _parts.Quests; }
  std::vector<AccountShop>& GetAccountShops() const { return _parts.Shops; }
  std::vector<AccountPricelist>& GetAccountPricelists() const { return _parts.Pricelists; }
  MissionList& GetMissions() const { return _parts.Missions; }
  const items::RepairSettingsData& GetRepairSettingsData() const;
  const IExperienceCalculator& ExperienceCalculator() const { return _experienceCalculator; }
  const Repositories& GetRepositories() const { return _repositories; }
  bool IsAuthoritative() const { return _options.IsAuthoritative; }

  // --- State for the rules of other features

  // The player's local time minus UTC, at the last login. Set by the creator of the context.
  engine::Duration LastLoginLocalDateTimeDelta;
  engine::UtcTime ShopTemplateRepositoryUpdatedAtUtc;
  bool RefreshActiveQuestsProgress = false;  // requests it from the next refresh of the quests
  std::optional<PartialWipeParameter> PartialWipeRequested;
  std::optional<SessionInformation> CurrentSession;  // absent outside of raids
  // The time of the last tick. Stored with the account: counters of an earlier day are reset, and crafts go on.
  std::optional<engine::UtcTime> DailyCountersCheckedAtUtc;

  // Items that the player may move to the inventory after the raid. Absent when there are none.
  const std::optional<std::vector<core::UniqueId>>& GetMoveItemsToInventoryAfterSessionIds() const {
    return _moveItemsToInventoryAfterSessionIds;
  }
  void SetMoveItemsToInventoryAfterSessionIds(std::optional<std::vector<core::UniqueId>> ids);

  // --- Events

  template <core::GameEvent T>
  void PublishEvent(T eventArgs) {
    _parts.EventPublisher.Publish(std::move(eventArgs));
  }
  // Passes events that were published since the last call to the account's rules. For contexts of the meta server.
  virtual void ProcessEvents() {}

  // --- Cheats, which only the meta server carries out

  // Shortens the time for building the modules on these foundations. Returns the changed modules.
  virtual std::vector<items::ItemWithContainerDto> ApplyBoostBuildingCheat(
      std::span<const core::UniqueId> selectedShelterModuleFoundationIds, float durationLeft);
  virtual UpdateExperienceResult ApplyLevelUpCheat();

  // --- Items against which requirements are checked

  // Makes an item that represents the account. Null, with an error in the log, when that fails.
  items::ItemPtr CreateAccountItem();
  // Makes the item only once between two ticks, so it may lack the latest changes of the account.
  items::Item* GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot();
  // A new account item, the shelter's modules, and all items of the equipment.
  struct UnlockItems {
    std::vector<items::Item*> Items;
    items::ItemPtr AccountItem;  // also in Items; owned here
  };
  UnlockItems GetAccountItemsForUnlockRequirementsCheck();
  void GatherItems(std::vector<items::Item*>& items, bool recursively) const;
  virtual items::UnlockRequirementChecker GetUnlockRequirementChecker(const engine::Logger* logger) const {
    return _parts.UnlockRequirementChecker(logger);
  }

  // --- Shelter modules

  items::ItemsEnumerable GetShelterModules() const;
  void GatherShelterModules(std::vector<items::Item*>& modules) const { GetShelterModules().AppendToList(modules); }
  // Null for a foundation without a module.
  items::Item* GetShelterModule(const core::UniqueId& shelterModuleFoundationId) const;
  template <class T>
  items::Item* FindShelterModuleWithComponent() const {
    for (items::Item& module : GetShelterModules())
      if (module.HasComponent<T>()) return &module;
    return nullptr;
  }
  // Replaces the old module, if there is one, by the new one.
  void UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule);

  // --- Craft benches, one for each recipe

  std::vector<CraftBenchDto>& CraftBenches() { return _craftBenches; }
  void SetCraftBenches(std::vector<CraftBenchDto> benches) { _craftBenches = std::move(benches); }
  // `stored` is the saved data of the benches.
  void InitializeCraftBenches(std::span<const CraftBenchData> stored);
  std::vector<CraftBenchData> GetCraftBenchesData() const;  // for saving
  // For clients: applies the data from the meta server.
  void UpdateCraftBenches(std::span<const CraftBenchDto> benches);
  void UpdateCraftBench(const CraftBenchDto& bench);

  // Locks idle benches whose recipe has requirements that the account doesn't meet, and unlocks the others.
  void UpdateLockedStatusForAllBenches();
  // The status that the bench should have. Checks the recipe's requirement, unless the caller passes the result.
  CraftBenchStatus UpdateLockedStatus(const CraftBenchDto& bench, std::optional<bool> hasEnoughNonItemResources);
  bool HasEnoughNonItemResourcesExpensive(const CraftRecipeData& recipe);
  // Checks all recipes together, which is cheaper than one after the other. Returns a result for each recipe.
  std::vector<bool> HasEnoughNonItemResourcesBatchedExpensive(std::span<const CraftRecipeData* const> recipes);

  // Make a new checker for each pass over the quests.
  QuestAvailabilityChecker GetQuestAvailabilityChecker();

  // --- Shops

  AccountPricelist* GetPricelistData(const core::UniqueId& pricelistId) const;  // null for an unknown id
  AccountPricelist& CreatePricelist(const core::UniqueId& pricelistId);

  // --- Notifications

  // Also resets the counters that the notification names.
  void AddNotification(const Notification& notification);
  void AddNotifications(std::span<const Notification> notifications) {
    _parts.Notifications.AddNotifications(notifications);
  }
  void ResetCounters(const std::optional<std::vector<items::CounterType>>& counters);
  // For clients: applies the data from the meta server. Resets no counters.
  void UpdateNotifications(const AccountNotifications& notifications,
                           std::span<const core::UniqueId> removedNotifications);
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) {
    _parts.Notifications.MarkNotificationsAsRead(notificationIds);
  }

  // --- DTOs for clients and for saving. Empty without an inventory or equipment.

  AccountDto GetAccountDto() const;
  items::InventoryDto GetInventoryDto() const;
  items::InventoryDto GetInventoryConfigurationUpdateDto() const;  // without the items in the inventory's pages
  items::ItemWithContainerDto GetShelterDto() const;
  // Ends operations that are over, and restores required items of the equipment. Contains all items, or only the slots
  // that the owner may see.
  items::EquipmentDto GetEquipmentDto(bool slotsOnly);

  // --- Time

  // Updates the generator, the daily counters, the benches, and between raids the repair of the body. `deltaTime` is in
  // seconds, `utcNow` the clock of the meta game. Returns whether any of these is still running.
  bool Tick(float deltaTime, engine::UtcTime utcNow);
  bool AnyNonZeroDailyCounter() const;
  std::optional<AutoRepairCountdown> GetAutoRepairCountdown(engine::UtcTime utcNow) const;
  bool IsCompleteAutoRepair(engine::UtcTime utcNow) const;

 private:
  // The shelter's modules and the cached account item, against which recipes are checked.
  std::vector<items::Item*> GetCraftUnlockItems();

  void ResetCountersOf(const Notification& notification);

  // Whether the generator, while it runs, powers the module on that foundation.
  bool HasPower(const core::UniqueId& shelterModuleFoundationId) const;

  const items::PowerGeneratorComponent* GetPowerGenerator();  // null when the shelter has none

  // The steps of Tick. They append notifications for the player, and return whether something was running.
  bool CheckCountersReset(float deltaTime, engine::UtcTime utcNow, std::vector<Notification>& notifications);
  bool TickCraftBench(CraftBenchDto& bench, float deltaTime, engine::UtcTime utcNow, float boostCoefficient,
                      std::vector<Notification>& notifications);
  bool TickRepair(engine::UtcTime utcNow);

  // The fields for each tick are side by side, since a server has many accounts and the processor's cache is small.
  std::optional<items::ItemPtr> _accountItem;  // until the next tick; null if making it has failed
  std::vector<CraftBenchDto> _craftBenches;
  const items::PowerGeneratorComponent* _powerGenerator = nullptr;  // found for _powerGeneratorVersion of the shelter
  std::optional<uint32_t> _powerGeneratorVersion;
  const Repositories& _repositories;
  Parts _parts;
  const IExperienceCalculator& _experienceCalculator;
  const Options _options;
  std::optional<std::vector<core::UniqueId>> _moveItemsToInventoryAfterSessionIds;
};

}  // namespace meta
