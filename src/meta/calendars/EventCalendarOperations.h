#pragma once

#include <vector>

#include "engine/log/Log.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "meta/quests/QuestOperations.h"

// The operations of clients on event calendars. Nothing changes on the client before the meta server's answer, which
// contains the whole module with the calendars.
namespace meta {

// Updates the client's calendars with the meta server's answer. Returns false, with an error in the log, if they don't
// fit.
bool ApplyEventCalendarModule(const items::ItemsOperationContext& context, const items::ItemWithContainerDto& module,
                              const engine::Logger& log);

// Updates all calendars to the current day.
class RefreshEventCalendarModuleOperationRequest final : public QuestOperationRequest {
 public:
  ENGINE_TYPE(RefreshEventCalendarModuleOperationRequest)
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class RefreshEventCalendarModuleOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(RefreshEventCalendarModuleOperationResponse)
  items::ItemWithContainerDto FreshEventCalendarModule;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// Takes the reward of the current event.
class TakeEventCalendarRewardOperationRequest final : public QuestOperationRequest {
 public:
  ENGINE_TYPE(TakeEventCalendarRewardOperationRequest)
  TakeEventCalendarRewardOperationRequest() = default;
  explicit TakeEventCalendarRewardOperationRequest(const core::UniqueId& eventCalendarId)
      : EventCalendarId(eventCalendarId) {}

  core::UniqueId EventCalendarId;  // the item that is the calendar

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class TakeEventCalendarRewardOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeEventCalendarRewardOperationResponse)
  core::UniqueId QuestDataId;
  std::vector<UpdateExperienceResult> UpdateExperienceResults;
  meta::AccountQuests AccountQuests;  // after the reward
  QuestReward Reward;
  items::ItemWithContainerDto FreshEventCalendarModule;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The premium part of a calendar, as a product of the store.
class PurchaseEventCalendar final : public IPurchase {
 public:
  ENGINE_TYPE(PurchaseEventCalendar)
  core::UniqueId EventCalendarTemplateId;
  items::LetterDescription LetterWithoutReward;
  items::LetterDescription LetterWithReward;  // contains the premium rewards of past days

  items::ItemOperationPtr CreateOperation(const core::UniqueId& trackingId) const override;
};

// Grants the premium part after the payment. Only the meta server runs it.
class PurchaseEventCalendarOperation final : public InAppOperation {
 public:
  ENGINE_TYPE(PurchaseEventCalendarOperation)
  core::UniqueId EventCalendarTemplateId;
  items::LetterDescription LetterWithoutReward;
  items::LetterDescription LetterWithReward;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  // Returns a PurchaseAcknowledgedOperation. The client requests the calendars afterwards.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

}  // namespace meta
