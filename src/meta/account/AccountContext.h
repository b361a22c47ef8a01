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
#include "items/containers/ItemsEnumerable.h"
#include "items/dto/ItemDto.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/model/IItemsManager.h"
#include "items/model/ItemTemplatesRepository.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/crafting/CraftBench.h"
#include "meta/crafting/CraftRecipeData.h"
#include "meta/notifications/AccountNotifications.h"
#include "meta/quests/availability/PartialWipeParameter.h"
#include "meta/session/SessionInformation.h"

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

// One account with everything that the rules of the meta game work on: its items, shelter, craft benches, letters,
// notifications, quests and shops. The meta side has one that decides, for each account in use; the client has one that
// shows what the meta side sent. Both are ticked, by the same rules.
//
// Whoever makes it owns its parts, which have to outlive it. Shared by those who wait for something on its behalf. One
// caller at a time; on the client that is the main thread.
class AccountContext {
 public:
  using MissionList = std::vector<std::shared_ptr<BaseMissionData>>;
  // Null for a check that says nothing of what is missing.
  using UnlockRequirementCheckerGetter = std::function<items::UnlockRequirementChecker(const engine::Logger*)>;

  struct Repositories {
    core::ILoadableRepositoryManager& LoadableRepositoryManager;  // for the rules of other features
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
    items::Item& Shelter;  // holds the modules
    items::EquipmentAutoRepairData& AutoRepairData;
    items::IItemsManager& ItemsManager;  // of all items of the account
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
    bool IsAuthoritative = false;  // whether this is the meta side's own
    // For the availability of quests.
    bool DisableTutorialQuests = false;
    bool AlwaysAvailableQuests = false;
  };

  struct AutoRepairCountdown {
    float Duration = 0;  // seconds, as it was promised at first
    float TimeLeft = 0;  // seconds; negative when it is overdue
    std::optional<engine::UtcTime> AutoRepairLastUpdatedAtUtc;
  };

  // The repositories and the calculator have to outlive it, too.
  AccountContext(Parts parts, const Repositories& repositories, const IExperienceCalculator& experienceCalculator,
                 Options options);
  AccountContext(const AccountContext&) = delete;
  AccountContext& operator=(const AccountContext&) = delete;
  virtual ~AccountContext() = default;

  // --- Its parts

  meta::Account& Account() const { return _parts.Account; }
  const core::UniqueId& GetAccountId() const;
  items::IItemsManager& ItemsManager() const { return _parts.ItemsManager; }
  items::IItemsContainer* GetInventoryContainer() const;  // may be null
  core::IEventPublisher& GetEventPublisher() const { return _parts.EventPublisher; }
  items::IAttributeHost& GetAttributeHost() const { return _parts.AttributeHost; }
  void RefreshAttributeHost();  // after changes to items, shelter, skills or quests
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
  const Options& GetOptions() const { return _options; }
  bool IsAuthoritative() const { return _options.IsAuthoritative; }

  // --- State that the rules of other features keep here

  // The player's local time less UTC, at login. Whoever makes the context sets it.
  engine::Duration LastLoginLocalDateTimeDelta;
  engine::UtcTime ShopTemplateRepositoryUpdatedAtUtc;
  bool RefreshActiveQuestsProgress = false;  // asks the next refresh of the quests for it
  std::optional<PartialWipeParameter> PartialWipeRequested;
  std::optional<SessionInformation> CurrentSession;  // absent outside of raids
  // When the daily counters were last looked at. Stored with the account: those of another day begin anew.
  std::optional<engine::UtcTime> DailyCountersCheckedAtUtc;

  // Items that may go to the inventory after the raid. Absent when there are none.
  const std::optional<std::vector<core::UniqueId>>& GetMoveItemsToInventoryAfterSessionIds() const {
    return _moveItemsToInventoryAfterSessionIds;
  }
  void SetMoveItemsToInventoryAfterSessionIds(std::optional<std::vector<core::UniqueId>> ids);

  // --- Events

  template <core::GameEvent T>
  void PublishEvent(T eventArgs) {
    _parts.EventPublisher.Publish(std::move(eventArgs));
  }
  // Has the account's rules hear of what was published since the last call. Only the meta side's own contexts do so.
  virtual void ProcessEvents() {}

  // --- Cheats, which only the meta side carries out

  // Cuts the time that modules on these foundations are still built. Gives those that have changed.
  virtual std::vector<items::ItemWithContainerDto> ApplyBoostBuildingCheat(
      std::span<const core::UniqueId> selectedShelterModuleFoundationIds, float durationLeft);
  virtual UpdateExperienceResult ApplyLevelUpCheat();

  // --- Items that requirements are asked of

  // A new item that stands for the account. Null, and an Error in the log, when it can't be made.
  items::ItemPtr CreateAccountItem();
  // Makes one item between two ticks, so it may not know of what has happened since.
  items::Item* GetOrCreateAccountItemCachedOneFrameMightHaveConsequencesOrNot();
  // A new account item, the shelter's modules, and all that is in the equipment.
  struct UnlockItems {
    std::vector<items::Item*> Items;
    items::ItemPtr AccountItem;  // kept alive for the list
  };
  UnlockItems GetAccountItemsForUnlockRequirementsCheck();
  void GatherItems(std::vector<items::Item*>& items, bool recursively) const;
  virtual items::UnlockRequirementChecker GetUnlockRequirementChecker(const engine::Logger* logger) const {
    return _parts.UnlockRequirementChecker(logger);
  }

  // --- Shelter modules

  items::ItemsEnumerable GetShelterModules() const;
  void GatherShelterModules(std::vector<items::Item*>& modules) const { GetShelterModules().AppendToList(modules); }
  // Null without one.
  items::Item* GetShelterModule(const core::UniqueId& shelterModuleFoundationId) const;
  template <class T>
  items::Item* FindShelterModuleWithComponent() const {
    for (items::Item& module : GetShelterModules())
      if (module.HasComponent<T>()) return &module;
    return nullptr;
  }
  // The new one takes the place of the old one, which need not be there.
  void UpdateShelterModule(const core::UniqueId& oldModuleId, items::Item& newModule);

  // --- Craft benches, one for each recipe

  std::vector<CraftBenchDto>& CraftBenches() { return _craftBenches; }
  void SetCraftBenches(std::vector<CraftBenchDto> benches) { _craftBenches = std::move(benches); }
  // With what was stored of them.
  void InitializeCraftBenches(std::span<const CraftBenchData> stored);
  std::vector<CraftBenchData> GetCraftBenchesData() const;  // to be stored
  // On the client: takes over what the meta side says.
  void UpdateCraftBenches(std::span<const CraftBenchDto> benches);
  void UpdateCraftBench(const CraftBenchDto& bench);

  // Locks idle benches whose recipe asks for more than the account has, and unlocks the others.
  void UpdateLockedStatusForAllBenches();
  // The status that the bench should have. Without the answer for its recipe it is looked for.
  CraftBenchStatus UpdateLockedStatus(const CraftBenchDto& bench, std::optional<bool> hasEnoughNonItemResources);
  bool HasEnoughNonItemResourcesExpensive(const CraftRecipeData& recipe);
  // One answer for each recipe, cheaper than one after the other.
  std::vector<bool> HasEnoughNonItemResourcesBatchedExpensive(std::span<const CraftRecipeData* const> recipes);

  // A new one for each pass over the quests.
  QuestAvailabilityChecker GetQuestAvailabilityChecker();

  // --- Shops

  AccountPricelist* GetPricelistData(const core::UniqueId& pricelistId) const;  // null without one
  AccountPricelist& CreatePricelist(const core::UniqueId& pricelistId);

  // --- Notifications

  // Also resets the counters that it is about.
  void AddNotification(const Notification& notification);
  void AddNotifications(std::span<const Notification> notifications) {
    _parts.Notifications.AddNotifications(notifications);
  }
  void ResetCounters(const std::optional<std::vector<items::CounterType>>& counters);
  // On the client: takes over what the meta side says. Resets nothing.
  void UpdateNotifications(const AccountNotifications& notifications,
                           std::span<const core::UniqueId> removedNotifications);
  void MarkNotificationsAsRead(std::span<const core::UniqueId> notificationIds) {
    _parts.Notifications.MarkNotificationsAsRead(notificationIds);
  }

  // --- DTOs for clients and for storage. Empty without an inventory or equipment.

  AccountDto GetAccountDto() const;
  items::InventoryDto GetInventoryDto() const;
  items::InventoryDto GetInventoryConfigurationUpdateDto() const;  // without what lies in the pages
  items::ItemWithContainerDto GetShelterDto() const;
  // Ends operations that are over, and restores what the equipment can't be without. Either all items, or the slots
  // that the owner may know.
  items::EquipmentDto GetEquipmentDto(bool slotsOnly);

  // --- Time

  // Runs the generator, the daily counters, the benches, and between raids the repair of the body. `deltaTime` are the
  // seconds since the last tick, `utcNow` the meta game's clock. Whether anything still runs.
  bool Tick(float deltaTime, engine::UtcTime utcNow);
  bool AnyNonZeroDailyCounter() const;
  std::optional<AutoRepairCountdown> GetAutoRepairCountdown(engine::UtcTime utcNow) const;
  bool IsCompleteAutoRepair(engine::UtcTime utcNow) const;

 private:
  // The shelter's modules and the cached account item.
  std::vector<items::Item*> GetCraftUnlockItems();

  void ResetCountersOf(const Notification& notification);

  // Whether the generator feeds the module there, as long as it runs.
  bool HasPower(const core::UniqueId& shelterModuleFoundationId) const;

  const items::PowerGeneratorComponent* GetPowerGenerator();  // null without one

  // The steps of a tick. They append what the player is to be told, and say whether something was running.
  bool CheckCountersReset(float deltaTime, engine::UtcTime utcNow, std::vector<Notification>& notifications);
  bool TickCraftBench(CraftBenchDto& bench, float deltaTime, engine::UtcTime utcNow, float boostCoefficient,
                      std::vector<Notification>& notifications);
  bool TickRepair(engine::UtcTime utcNow);

  // What each tick needs stands together: a server has many accounts, and the processor's cache is small.
  std::optional<items::ItemPtr> _accountItem;  // until the next tick; null when it couldn't be made
  std::vector<CraftBenchDto> _craftBenches;
  const items::PowerGeneratorComponent* _powerGenerator = nullptr;  // as of this version of the shelter's content
  std::optional<uint32_t> _powerGeneratorVersion;
  const Repositories& _repositories;
  Parts _parts;
  const IExperienceCalculator& _experienceCalculator;
  const Options _options;
  std::optional<std::vector<core::UniqueId>> _moveItemsToInventoryAfterSessionIds;
};

}  // namespace meta
