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

// The account context for the rules of the offline meta server.
class OfflineAccountContext final : public meta::AccountContext {
 public:
  OfflineAccountContext(Parts parts, const Repositories& repositories,
                        const meta::IExperienceCalculator& experienceCalculator, Options options,
                        core::MetaEventManager& eventManager);

  void ProcessEvents() override { _eventManager.ProcessEvents(); }
  std::vector<items::ItemWithContainerDto> ApplyBoostBuildingCheat(
      std::span<const core::UniqueId> selectedShelterModuleFoundationIds, float durationLeft) override;
  meta::UpdateExperienceResult ApplyLevelUpCheat() override;
  // The returned checker is valid until the next call.
  items::UnlockRequirementChecker GetUnlockRequirementChecker(const engine::Logger* logger) const override;

  // The response to the last request, as text: repeated requests get the same response.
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

// An account in use, with all objects to which its context refers.
struct OfflineAccount {
  // Makes an empty account. Fill its fields in their order.
  OfflineAccount(const items::IItemTemplatesRepository& itemTemplates,
                 const items::IAttributeDataRepository& attributes)
      : ItemsManager(itemTemplates, IdProvider, true), AttributeHost(attributes) {}

  core::MetaEventManager EventManager;
  items::IdProvider IdProvider;
  items::SessionItemsManager ItemsManager;
  items::AttributeHost AttributeHost;
  items::EquipmentAutoRepairData AutoRepairData;
  // The stored data. The context uses the quests, shops, missions and notifications in this field.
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
  bool IsKept = false;   // the account is stored in the file
  bool HasLeft = false;  // no client of this process plays the account now
  bool HasFinishedRaid = false;
  engine::Stopwatch SinceLastUse;
};

}  // namespace net
