/*
 * Declares the data that cheats carry between client and server, together with the two halves of
 * their execution. A request holds the tester's input and overrides ExecuteAuthoritative; its
 * matching response holds what the server worked out and overrides ExecuteLocally. Responses
 * without fields merely make the client ask again for what has changed. The counter cheats are the
 * exception: a single class overrides both methods plus RevertLocally, and keeps the earlier
 * values in private members for the way back.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/account/AccountCounters.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/state/CraftBench.h"
#include "meta/state/PartialWipeParameter.h"

// Operations by which testers change their account. The meta server executes them; the client applies the result and
// updates its screens. A refused operation changes nothing, unless its comment says otherwise.
namespace cheats {

// Reduces the remaining time of modules under construction to that many seconds.
class BoostBuildingCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(BoostBuildingCheatOperationRequest)
  std::optional<std::vector<core::UniqueId>> SelectedShelterModuleFoundationIds;  // absent for all
  float DurationLeft = 0;

  // Leaves the time change to the account, then puts the changed modules into the response and
  // removes the notifications of their foundations.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Carries the changed modules as full DTOs, so the client can show their new state without
// requesting them again.
class BoostBuildingCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostBuildingCheatOperationResponse)
  std::vector<items::ItemWithContainerDto> UpdatedShelterModules;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Reduces the remaining time of running crafting processes to that many seconds.
class BoostCraftingCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(BoostCraftingCheatOperationRequest)
  float DurationLeft = 0;
  // A present but empty list selects no bench, and an id that matches no bench has no effect.
  std::optional<std::vector<core::UniqueId>> SelectedCraftRecipeDataIds;  // absent for all

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// BenchesInProgress includes unselected benches, so read it as the list of running benches and not
// as a list of changes.
class BoostCraftingCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostCraftingCheatOperationResponse)
  std::vector<meta::CraftBenchDto> BenchesInProgress;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Reduces the remaining time of running missions to that many seconds. During a mission's raid, counts from its end.
class BoostStartedMissionsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(BoostStartedMissionsCheatOperationRequest)
  float DurationLeft = 0;

  // There is no selection here: each mission of the account that has both a start and an end time
  // gets a new end time.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Has no fields. The new end times stay on the server until the client requests its global map
// missions again.
class BoostStartedMissionsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostStartedMissionsCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Refills the money of shops, and renews their goods at the next request.
class ForceUpdateShopsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  // Takes no input, as it covers all shops of the account whose template can be found.
  ENGINE_TYPE(ForceUpdateShopsCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Carries neither balances nor goods. It prompts the client's next shop request, which is when the
// marked price lists are due for renewal.
class ForceUpdateShopsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(ForceUpdateShopsCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The account is wiped at the next login.
class InvokePartialWipeCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(InvokePartialWipeCheatOperationRequest)
  std::optional<meta::PartialWipeParameter> PartialWipeRequested;  // required

  // Records the wipe parameter on the account context and announces the message, but does not wipe
  // anything itself. Returns Failed() if PartialWipeRequested is absent.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Brings over just the message, since the client's event takes nothing else from the request.
class InvokePartialWipeCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(InvokePartialWipeCheatOperationResponse)
  core::LocalizedReference MessageBeforeWipe;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Raises the account by one level and `AddLevelsCount` more.
class LevelUpAccountCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(LevelUpAccountCheatOperationRequest)
  int32_t AddLevelsCount = 0;

  // Requires the quest repositories, because active quests are updated once the levels are in, and
  // refuses without them before giving a level. A negative AddLevelsCount works like 0.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Holds the result of the last level only; the steps in between are not reported.
class LevelUpAccountCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(LevelUpAccountCheatOperationResponse)
  meta::UpdateExperienceResult UpdateExperienceResult;

  // Overwrites experience and skills of the owner's account with the server's values, then asks
  // for fresh quest info.
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Sets the account, all skills and all modules to their highest level. After an error, earlier changes stay.
class MaxEverythingCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(MaxEverythingCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Combines what the level-up and building responses carry: an experience result and a list of
// modules.
class MaxEverythingCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(MaxEverythingCheatOperationResponse)
  meta::UpdateExperienceResult UpdateExperienceResult;
  std::vector<items::ItemWithContainerDto> UpdatedShelterModules;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Puts a list of items into one letter. For a single template or for a preset, use
// SendItemToMailboxCheatOperationRequest.
class SendItemsToMailboxCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SendItemsToMailboxCheatOperationRequest)
  core::LocalizedReference LocalizedName;  // the text of the letter
  std::vector<items::ItemWithOptionalContainer> Items;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Has no fields; the client learns of the letter by refreshing its mailbox.
class SendItemsToMailboxCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemsToMailboxCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Sends one letter with items made from a template or, failing that, from a preset. The request is
// refused if both ids are empty.
class SendItemToMailboxCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SendItemToMailboxCheatOperationRequest)
  core::LocalizedReference LocalizedName;
  core::UniqueId ItemTemplateId;  // replaces the preset, if set
  // Read only if ItemTemplateId is empty.
  core::UniqueId ItemPresetId;
  // For a template, this is passed on unchanged with the item. For a preset, it is the number of
  // copies, and a negative value works like 0. The default therefore yields no preset items, so
  // set it explicitly.
  int32_t Count = 0;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Empty like the response for several items, and handled the same way.
class SendItemToMailboxCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemToMailboxCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Client and server both execute this operation and SetCounterValueCheatOperation.
class SetBattleSessionsFinishedCountCheatOperation final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SetBattleSessionsFinishedCountCheatOperation)
  int32_t SessionsFinishedCount = 0;
  int32_t SessionsSurvivedCount = 0;

  // Saves both current counters and then sets the new ones. It does the server's work as well,
  // because ExecuteAuthoritative calls it.
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  // Puts back what the last ExecuteLocally on this same object saved, so call it only after that.
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  // Both saved values are written by ExecuteLocally and read by RevertLocally. They are wider than
  // the int32_t counts of the request, so a large old value is not cut off when it is stored here.
  int64_t _finishedBefore = 0;
  int64_t _survivedBefore = 0;
};

// The general form of the operation above: it sets one chosen counter, with the same way of saving
// and reverting. With Counter left at SessionNumber, it changes the counter that
// SessionsFinishedCount sets.
class SetCounterValueCheatOperation final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SetCounterValueCheatOperation)
  items::CounterType Counter = items::CounterType::SessionNumber;
  int32_t CounterValue = 0;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  // Belongs to the Counter that was chosen when ExecuteLocally ran. Counter must stay the same
  // until a revert, or the old value would go to a different counter.
  int64_t _valueBefore = 0;
};

}  // namespace cheats
