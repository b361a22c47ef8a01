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
#include "meta/crafting/CraftBench.h"
#include "meta/experience/IExperienceCalculator.h"
#include "meta/quests/availability/PartialWipeParameter.h"

// What testers do to their account. The meta side does it; the client takes the result over and has its screens ask for
// what has changed. Refused ones change nothing unless told otherwise.
namespace cheats {

// Leaves modules that are built so many seconds.
class BoostBuildingCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(BoostBuildingCheatOperationRequest)
  std::optional<std::vector<core::UniqueId>> SelectedShelterModuleFoundationIds;  // absent for all
  float DurationLeft = 0;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class BoostBuildingCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostBuildingCheatOperationResponse)
  std::vector<items::ItemWithContainerDto> UpdatedShelterModules;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Leaves benches at work so many seconds.
class BoostCraftingCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(BoostCraftingCheatOperationRequest)
  float DurationLeft = 0;
  std::optional<std::vector<core::UniqueId>> SelectedCraftRecipeDataIds;  // absent for all

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class BoostCraftingCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostCraftingCheatOperationResponse)
  std::vector<meta::CraftBenchDto> BenchesInProgress;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Leaves missions under way so many seconds. One whose raid isn't over counts from there.
class BoostStartedMissionsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(BoostStartedMissionsCheatOperationRequest)
  float DurationLeft = 0;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class BoostStartedMissionsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(BoostStartedMissionsCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Shops have money again, and new goods when they are next asked for.
class ForceUpdateShopsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(ForceUpdateShopsCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class ForceUpdateShopsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(ForceUpdateShopsCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The account begins anew with the next login.
class InvokePartialWipeCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(InvokePartialWipeCheatOperationRequest)
  std::optional<meta::PartialWipeParameter> PartialWipeRequested;  // refused without

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class InvokePartialWipeCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(InvokePartialWipeCheatOperationResponse)
  core::LocalizedReference MessageBeforeWipe;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// One level, and so many more.
class LevelUpAccountCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(LevelUpAccountCheatOperationRequest)
  int32_t AddLevelsCount = 0;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class LevelUpAccountCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(LevelUpAccountCheatOperationResponse)
  meta::UpdateExperienceResult UpdateExperienceResult;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The highest level, of all skills and modules too. What is reached before something fails stays.
class MaxEverythingCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(MaxEverythingCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class MaxEverythingCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(MaxEverythingCheatOperationResponse)
  meta::UpdateExperienceResult UpdateExperienceResult;
  std::vector<items::ItemWithContainerDto> UpdatedShelterModules;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

class SendItemsToMailboxCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SendItemsToMailboxCheatOperationRequest)
  core::LocalizedReference LocalizedName;  // the text of the letter
  std::vector<items::ItemWithOptionalContainer> Items;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class SendItemsToMailboxCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemsToMailboxCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

class SendItemToMailboxCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SendItemToMailboxCheatOperationRequest)
  core::LocalizedReference LocalizedName;
  core::UniqueId ItemTemplateId;  // wins over the preset
  core::UniqueId ItemPresetId;
  int32_t Count = 0;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class SendItemToMailboxCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(SendItemToMailboxCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Completes the running quests of all slots.
class CompleteDynamicQuestsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(CompleteDynamicQuestsCheatOperationRequest)
  bool GetNewDynamicQuestInstantly = false;  // also in slots without a running one

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class CompleteActiveQuestsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(CompleteActiveQuestsCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Both sides do this and the next one by themselves.
class SetBattleSessionsFinishedCountCheatOperation final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(SetBattleSessionsFinishedCountCheatOperation)
  int32_t SessionsFinishedCount = 0;
  int32_t SessionsSurvivedCount = 0;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  bool RevertLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;

 private:
  int64_t _finishedBefore = 0;
  int64_t _survivedBefore = 0;
};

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
  int64_t _valueBefore = 0;
};

}  // namespace cheats
