#pragma once

#include <vector>

#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/dto/ItemDto.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemOperationResponses.h"

// Operations by which testers complete their quests and move their event calendars. AccountCheatOperations.h has the
// rules for all cheats.
namespace cheats {

// Completes the running quests, except dynamic quests and those of event calendars.
class CompleteActiveQuestsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(CompleteActiveQuestsCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Completes the running dynamic quests.
class CompleteDynamicQuestsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(CompleteDynamicQuestsCheatOperationRequest)
  bool GetNewDynamicQuestInstantly = false;  // also for slots without a running quest

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

// Answers both requests above.
class CompleteActiveQuestsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(CompleteActiveQuestsCheatOperationResponse)
  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

struct CompletedQuest {
  ENGINE_RECORD(CompletedQuest)
  core::UniqueId QuestId;
  core::UniqueId QuestDataId;
};

// Like CompleteActiveQuestsCheatOperationRequest. Then takes all rewards that are ready, also those of quests that were
// finished before. After an error, earlier changes stay.
class CompleteActiveQuestsAndGetRewardsCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(CompleteActiveQuestsAndGetRewardsCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class CompleteActiveQuestsAndGetRewardsCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(CompleteActiveQuestsAndGetRewardsCheatOperationResponse)
  std::vector<CompletedQuest> CompletedQuests;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Completes today's quests of the running event calendars.
class CompleteActiveEventCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(CompleteActiveEventCheatOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class CompleteActiveEventCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(CompleteActiveEventCheatOperationResponse)
  std::vector<CompletedQuest> CompletedQuests;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Moves the time of the running event calendars forward.
class StepForwardActiveCalendarCheatOperationRequest final : public items::AbstractCheatOperation {
 public:
  ENGINE_TYPE(StepForwardActiveCalendarCheatOperationRequest)
  engine::Duration StepForwardDelta;

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class StepForwardActiveCalendarCheatOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(StepForwardActiveCalendarCheatOperationResponse)
  items::ItemWithContainerDto FreshEventCalendarModule;  // with all calendars

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

}  // namespace cheats
