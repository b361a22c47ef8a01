#pragma once

#include <vector>

#include "items/operations/processing/ItemOperationResponses.h"
#include "meta/purchases/PurchaseItemsOperation.h"
#include "meta/quests/QuestOperations.h"

// How clients reach the event calendars. Nothing changes on the client before the meta side's answer, which brings the
// whole module of the calendars anew.
namespace meta {

// Brings the calendars to the present day.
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

  core::UniqueId EventCalendarId;  // the calendar's item

  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

class TakeEventCalendarRewardOperationResponse final : public items::AbstractItemOperationResponse {
 public:
  ENGINE_TYPE(TakeEventCalendarRewardOperationResponse)
  core::UniqueId QuestDataId;
  std::vector<UpdateExperienceResult> UpdateExperienceResults;
  meta::AccountQuests AccountQuests;  // as they are now
  QuestReward Reward;
  items::ItemWithContainerDto FreshEventCalendarModule;

  bool ExecuteLocally(items::ItemsOperationContext& context, const core::ConnectionIdPtr& owner) override;
};

// The premium part of a calendar, as a product.
class PurchaseEventCalendar final : public IPurchase {
 public:
  ENGINE_TYPE(PurchaseEventCalendar)
  core::UniqueId EventCalendarTemplateId;
  items::LetterDescription LetterWithoutReward;
  items::LetterDescription LetterWithReward;  // brings what the player has missed so far

  items::ItemOperationPtr CreateOperation(const core::UniqueId& trackingId) const override;
};

// Grants it after it was paid. Only the meta side runs it.
class PurchaseEventCalendarOperation final : public InAppOperation {
 public:
  ENGINE_TYPE(PurchaseEventCalendarOperation)
  core::UniqueId EventCalendarTemplateId;
  items::LetterDescription LetterWithoutReward;
  items::LetterDescription LetterWithReward;

  bool ExecuteLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  bool RevertLocally(items::ItemsOperationContext&, const core::ConnectionIdPtr&) override { return false; }
  // Gives a PurchaseAcknowledgedOperation. The client asks for the calendars afterwards.
  items::ItemOperationPtr ExecuteAuthoritative(items::ItemsOperationContext& context,
                                               const core::ConnectionIdPtr& sender) override;
};

}  // namespace meta
