#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "core/events/MetaEventManager.h"
#include "engine/base/Clock.h"
#include "items/attributes/AttributeHost.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/MetaAccountItemsProvider.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/SessionItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/OfflineAccountContextSource.h"
#include "meta/mailbox/DeathGiftEventHandler.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/ShelterModuleChecker.h"

namespace net {

// The context on which the offline meta server runs its rules.
class OfflineAccountContext final : public meta::AccountContext {
 public:
  OfflineAccountContext(Parts parts, const Repositories& repositories,
                        const meta::IExperienceCalculator& experienceCalculator, Options options,
                        core::MetaEventManager& eventManager);

  void ProcessEvents() override { _eventManager.ProcessEvents(); }
  std::vector<items::ItemWithContainerDto> ApplyBoostBuildingCheat(
      std::span<const core::UniqueId> selectedShelterModuleFoundationIds, float durationLeft) override;
  meta::UpdateExperienceResult ApplyLevelUpCheat() override;
  // Good until the next call.
  items::UnlockRequirementChecker GetUnlockRequirementChecker(const engine::Logger* logger) const override;

  // The answer to the last request, as text: who repeats the request gets it again.
  struct ProcessedRequest {
    std::string RequestId;
    std::string Response;
  };
  ProcessedRequest LastProcessedRequest;

 private:
  core::MetaEventManager& _eventManager;
  const meta::ShelterModuleChecker _shelterModuleChecker{*this};
  mutable std::optional<meta::QuestManagerUtils::QuestChecker> _questChecker;
};

// An account in use, with all that its context refers to.
struct OfflineAccount {
  // An empty one, to be filled in the order of the fields.
  OfflineAccount(const items::IItemTemplatesRepository& itemTemplates,
                 const items::IAttributeDataRepository& attributes)
      : ItemsManager(itemTemplates, IdProvider, true), AttributeHost(attributes) {}

  core::MetaEventManager EventManager;
  items::IdProvider IdProvider;
  items::SessionItemsManager ItemsManager;
  items::AttributeHost AttributeHost;
  items::EquipmentAutoRepairData AutoRepairData;
  // What was stored. The context works on the quests, shops, missions and notifications in here.
  meta::OfflineAccountContextSource Source;
  items::ItemPtr Shelter;
  items::ItemPtr Inventory;
  std::unique_ptr<items::Equipment> Equipment;
  items::MetaAccountItemStatusProvider ItemStatusProvider{ItemsManager};
  std::optional<items::MetaAccountItemsProvider> ItemsProvider;
  std::unique_ptr<meta::Account> Account;
  items::Mailbox Mailbox;
  std::optional<OfflineAccountContext> Context;
  std::optional<meta::DeathGiftEventHandler> DeathGifts;
  bool IsKept = false;   // in the file
  bool HasLeft = false;  // no client of this process plays it any more, or ever has
  engine::Stopwatch SinceLastUse;
};

}  // namespace net
