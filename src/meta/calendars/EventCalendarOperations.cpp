/*
 * Runs the calendar requests of clients on the meta server and applies the answers on the client.
 * ExecuteAuthoritative calls the EventCalendarManager, then looks up the account's module and
 * copies it into a response; ExecuteLocally of that response puts the copy into the client's items
 * through ApplyEventCalendarModule. The purchase takes a shorter path: the product creates an
 * operation, and its answer carries only the tracking id. The copy must be made after the manager
 * has finished, because it shows the module as it is at that moment. The Describe functions at the
 * end list the fields by name for the type system.
 */
#include "meta/calendars/EventCalendarOperations.h"

#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/dto/ItemFactory.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "meta/account/AccountContext.h"
#include "meta/calendars/EventCalendarManager.h"
#include "meta/quests/QuestEvents.h"

namespace meta {

using items::ItemOperationPtr;
using items::ItemWithContainerDto;

// Finds the item by the id in the dto and updates it in place. An unknown id is an error and does
// not create an item, so the client must already own the module. The logger comes from the caller,
// so that an error appears under the name of the response that failed.
bool ApplyEventCalendarModule(const items::ItemsOperationContext& context, const ItemWithContainerDto& module,
                              const engine::Logger& log) {
  items::Item* item = context.FindItem(module.Item.Id);
  if (!item) {
    log.Error("Can not find event calendar module (TemplateId={TemplateId};ItemId={ItemId})", module.Item.TemplateId,
              module.Item.Id);
    return false;
  }
  if (items::ItemFactory::ApplyDtoWithContainer(context.ItemsManager(), *item, module)) return true;
  log.Error("Can not apply dto(TemplateId={TemplateId};ItemId={ItemId})", module.Item.TemplateId, module.Item.Id);
  return false;
}

// --- Refresh

ItemOperationPtr RefreshEventCalendarModuleOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                                  const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("RefreshEventCalendarModuleOperationRequest");
  // Without a manager there are no calendar rules to run, so the request ends here before the
  // account is touched.
  if (!context.EventCalendarManager()) {
    kLog.Error("Incorrect configuration, no EventCalendarManager");
    return Failed();
  }
  AccountContext& accountContext = *context.GetAccountContext(sender);
  context.EventCalendarManager()->Refresh(accountContext, core::DateTimeUtils::UtcNow());
  // Refresh returns nothing, so the result is read from the account. The lookup also finds out
  // whether the account has a module for calendars at all.
  const items::Item* module = accountContext.FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
  if (!module) {
    kLog.Error("Can not find event calendar module");
    return Failed();
  }
  auto response = std::make_shared<RefreshEventCalendarModuleOperationResponse>();
  // The response carries the id of the request it answers.
  response->OperationId = OperationId;
  response->FreshEventCalendarModule = items::ItemFactory::CreateDtoWithContainerFrom(*module);
  return response;
}

bool RefreshEventCalendarModuleOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                                 const core::ConnectionIdPtr&) {
  static const engine::Logger kLog = engine::Logger::Get("RefreshEventCalendarModuleOperationResponse");
  // The event is published only when the module was applied. After a failure, no quest info is
  // requested.
  if (!ApplyEventCalendarModule(context, FreshEventCalendarModule, kLog)) return false;
  context.EventPublisher().Publish(RequestGetQuestInfoEventArgs());  // the refresh may have added the quest of an event
  return true;
}

// --- The reward of the day

ItemOperationPtr TakeEventCalendarRewardOperationRequest::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                               const core::ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("TakeEventCalendarRewardOperationRequest");
  const EventCalendarManager* manager = context.EventCalendarManager();
  if (!manager) {
    kLog.Error("Incorrect configuration, no EventCalendarManager");
    return Failed();
  }
  AccountContext& accountContext = *context.GetAccountContext(sender);
  // TakeReward has no time parameter and works on the state that the last Refresh left. If the
  // last one ran on day 3 and this request arrives on day 4, the calendar moves to day 4 first,
  // and the reward is looked for there.
  manager->Refresh(accountContext, core::DateTimeUtils::UtcNow());
  std::optional<TakeQuestRewardResult> taken = manager->TakeReward(accountContext, EventCalendarId);
  // Empty when the manager refuses, for example on a second request for the same event. What
  // Refresh did above stays in the account even then.
  if (!taken) return Failed();
  const items::Item* module = accountContext.FindShelterModuleWithComponent<EventCalendarsModuleComponent>();
  if (!module) {
    kLog.Error("Can not get event calendar module");
    return Failed();
  }
  auto response = std::make_shared<TakeEventCalendarRewardOperationResponse>();
  response->OperationId = OperationId;
  response->QuestDataId = taken->QuestDataId;
  // `taken` is a local result that isn't read again after these lines, so its lists can be moved
  // instead of copied.
  response->UpdateExperienceResults = std::move(taken->UpdateExperienceResults);
  response->Reward = std::move(taken->Reward);
  // Read after TakeReward, so that the client receives the quests as they are once the reward is
  // taken.
  response->AccountQuests = accountContext.GetAccountQuests();
  response->FreshEventCalendarModule = items::ItemFactory::CreateDtoWithContainerFrom(*module);
  return response;
}

bool TakeEventCalendarRewardOperationResponse::ExecuteLocally(items::ItemsOperationContext& context,
                                                              const core::ConnectionIdPtr& owner) {
  static const engine::Logger kLog = engine::Logger::Get("TakeEventCalendarRewardOperationResponse");
  AccountContext* accountContext = context.GetAccountContext(owner);
  // Checked before the first change, so a missing account leaves the client as it was.
  if (!accountContext) {
    kLog.Error("Can't get account context");
    return false;
  }
  // The values in braces are matched by position, not by name, and their order differs from the
  // order of the fields in the response. The result of the method comes from the module step that
  // follows.
  ApplyTakenReward(*accountContext, context.EventPublisher(), AccountQuests,
                   {UpdateExperienceResults, QuestDataId, Reward});
  return ApplyEventCalendarModule(context, FreshEventCalendarModule, kLog);
}

// --- Purchase of the premium rewards

ItemOperationPtr PurchaseEventCalendar::CreateOperation(const core::UniqueId& trackingId) const {
  // The tracking id belongs to the single purchase, the other values to the product. The id
  // travels through the operation into the acknowledgement, which ties the answer to its purchase.
  auto operation = std::make_shared<PurchaseEventCalendarOperation>();
  operation->TrackingId = trackingId;
  operation->EventCalendarTemplateId = EventCalendarTemplateId;
  operation->LetterWithoutReward = LetterWithoutReward;
  operation->LetterWithReward = LetterWithReward;
  return operation;
}

ItemOperationPtr PurchaseEventCalendarOperation::ExecuteAuthoritative(items::ItemsOperationContext& context,
                                                                      const core::ConnectionIdPtr& sender) {
  const EventCalendarManager* manager = context.EventCalendarManager();
  // The check for null must come first: `||` stops there, and the manager is not used. A missing
  // manager and a refused purchase share the same error and the same Failed answer.
  if (!manager ||
      !manager->PurchaseEventCalendar(*context.GetAccountContext(sender), TrackingId, EventCalendarTemplateId,
                                      LetterWithoutReward, LetterWithReward, core::DateTimeUtils::UtcNow())) {
    // Being a static inside the branch, the logger is created at the first failure and then
    // reused.
    static const engine::Logger kLog = engine::Logger::Get("PurchaseEventCalendarOperation");
    kLog.Error("Purchase event calendar operation failed (EventCalendarTemplateId={EventCalendarTemplateId})",
               EventCalendarTemplateId);
    return Failed();
  }
  auto answer = std::make_shared<PurchaseAcknowledgedOperation>();
  answer->TrackingId = TrackingId;
  return answer;
}

// --- Descriptions

void RefreshEventCalendarModuleOperationRequest::Describe(
    engine::TypeBuilder<RefreshEventCalendarModuleOperationRequest>& t) {
  // The request declares no fields of its own. The mark is also set on the request for the reward,
  // but not on the purchase operation.
  t.TypeId("RefreshEventCalendarModuleOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
}
void RefreshEventCalendarModuleOperationResponse::Describe(
    engine::TypeBuilder<RefreshEventCalendarModuleOperationResponse>& t) {
  t.TypeId("RefreshEventCalendarModuleOperationResponse").Base<AbstractItemOperationResponse>();
  t.Field("FreshEventCalendarModule", &RefreshEventCalendarModuleOperationResponse::FreshEventCalendarModule);
}
void TakeEventCalendarRewardOperationRequest::Describe(
    engine::TypeBuilder<TakeEventCalendarRewardOperationRequest>& t) {
  t.TypeId("TakeEventCalendarRewardOperationRequest").Base<AbstractItemOperation>().Mark(core::kSentByClients);
  t.Field("EventCalendarId", &TakeEventCalendarRewardOperationRequest::EventCalendarId);
}
void TakeEventCalendarRewardOperationResponse::Describe(
    engine::TypeBuilder<TakeEventCalendarRewardOperationResponse>& t) {
  t.TypeId("TakeEventCalendarRewardOperationResponse").Base<AbstractItemOperationResponse>();
  // Each data field that the class declares has a line here, under the name of its member.
  // OperationId is missing because it is inherited.
  t.Field("QuestDataId", &TakeEventCalendarRewardOperationResponse::QuestDataId);
  t.Field("UpdateExperienceResults", &TakeEventCalendarRewardOperationResponse::UpdateExperienceResults);
  t.Field("AccountQuests", &TakeEventCalendarRewardOperationResponse::AccountQuests);
  t.Field("Reward", &TakeEventCalendarRewardOperationResponse::Reward);
  t.Field("FreshEventCalendarModule", &TakeEventCalendarRewardOperationResponse::FreshEventCalendarModule);
}
void PurchaseEventCalendar::Describe(engine::TypeBuilder<PurchaseEventCalendar>& t) {
  t.TypeId("PurchaseEventCalendar").Implements<IPurchase>();
  t.Field("EventCalendarTemplateId", &PurchaseEventCalendar::EventCalendarTemplateId);
  t.Field("LetterWithoutReward", &PurchaseEventCalendar::LetterWithoutReward);
  t.Field("LetterWithReward", &PurchaseEventCalendar::LetterWithReward);
}
void PurchaseEventCalendarOperation::Describe(engine::TypeBuilder<PurchaseEventCalendarOperation>& t) {
  t.TypeId("PurchaseEventCalendarOperation").Base<InAppOperation>();
  // The same three fields as in the product, since CreateOperation copies them one by one. A field
  // added to one of the two classes has to be added to the other and to that copy. TrackingId is
  // inherited, and so isn't listed.
  t.Field("EventCalendarTemplateId", &PurchaseEventCalendarOperation::EventCalendarTemplateId);
  t.Field("LetterWithoutReward", &PurchaseEventCalendarOperation::LetterWithoutReward);
  t.Field("LetterWithReward", &PurchaseEventCalendarOperation::LetterWithReward);
}

}  // namespace meta
