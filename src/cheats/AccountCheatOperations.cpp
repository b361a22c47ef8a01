/*
 * Applies testers' cheats to the sender's account on the server and brings the client in line with
 * the outcome. In the request and response pairs, ExecuteAuthoritative changes the state behind
 * the AccountContext and returns a response, whose ExecuteLocally then publishes the events that
 * make screens update. Refusals return Failed() before the first change to the account, so new
 * checks belong ahead of the writes. The two counter operations work differently: one class runs
 * the same ExecuteLocally on both sides and remembers old values for RevertLocally. Both mailbox
 * requests meet in SendLetter, which builds the letter and hands it to the mailbox.
 */
#include "cheats/AccountCheatOperations.h"

#include <algorithm>

#include "cheats/CheatUtils.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/GameEvents.h"
#include "core/time/DateTimeUtils.h"
#include "engine/log/Log.h"
#include "items/components/ShelterComponents.h"
#include "items/mailbox/ItemsReward.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/spawn/ItemPresets.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/crafting/CraftEvents.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/missions/MissionEvents.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/shelter/ShelterEvents.h"
#include "meta/shops/ShopEvents.h"
#include "meta/shops/ShopTemplateData.h"

namespace cheats {

using core::ConnectionIdPtr;
using core::UniqueId;
using engine::Duration;
using items::ItemOperationPtr;
using items::ItemsOperationContext;
using meta::AccountContext;

namespace {

// Takes the rewards by value, so a caller can move in a freshly built list that then travels on
// without another copy. The sender is a plain string, while the message is a localized reference.
void SendLetter(AccountContext& accountContext, const core::LocalizedReference& message,
                std::vector<items::ItemWithContainerDto> rewards) {
  // 24 * 60 * 60 seconds, so the letter expires one day after it is sent.
  constexpr int32_t kSecondsOfDay = 86400;
  auto reward = std::make_shared<items::ItemsReward>();
  reward->Items = std::move(rewards);
  auto from = std::make_shared<items::StringRewardText>();
  from->Text = "Cheat System";
  auto text = std::make_shared<items::LocalizedReferenceRewardText>();
  text->Text = message;
  items::LetterToSendDescription letter;
  // All items share one ItemsReward, so the letter has a single reward entry however many items it
  // brings. The pointer is moved away here, so the reward has to be filled in before this line.
  letter.Rewards = {std::move(reward)};
  letter.LetterDescription.From = std::move(from);
  letter.LetterDescription.Message = std::move(text);
  letter.LetterDescription.ExpiresAfterSending = kSecondsOfDay;
  items::MailboxUtils::AddLetter(accountContext.Mailbox(), std::move(letter));
}

}  // namespace

// --- Building, crafting and missions

ItemOperationPtr BoostBuildingCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                          const ConnectionIdPtr& sender) {
  // Stands for an absent selection. Being a named object, it lets the conditional below yield a
  // reference to either list instead of a copy. ApplyBoostBuildingCheat gets the same argument for
  // an absent selection and for an empty one, unlike the crafting cheat, where an empty list
  // selects no bench.
  static const std::vector<UniqueId> all;
  auto response = Answer<BoostBuildingCheatOperationResponse>(*this);
  response->UpdatedShelterModules = context.GetAccountContext(sender)->ApplyBoostBuildingCheat(
      SelectedShelterModuleFoundationIds ? *SelectedShelterModuleFoundationIds : all, DurationLeft);
  core::RemoveNotificationsEventArgs notifications;
  // The account returns changed items, but notifications are removed by foundation id, so each
  // item is looked up to read that id from its component.
  for (const items::ItemWithContainerDto& dto : response->UpdatedShelterModules) {
    const items::Item* module = context.FindItem(dto.Item.Id);
    const auto* component = module ? module->GetComponent<items::ShelterModuleComponent>() : nullptr;
    // An item that is not found or lacks the component adds no id, but it stays in the response.
    if (component) notifications.ShelterModuleFoundationIds.push_back(component->ShelterModuleFoundationId);
  }
  context.EventPublisher().Publish(std::move(notifications));
  return response;
}

// Hands the server's modules on as an event. They go out first, so a handler that runs at once has
// the new module data before notifications are refreshed.
bool BoostBuildingCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  meta::ApplyBoostBuildingCheatEventArgs modules;
  modules.UpdatedShelterModules = UpdatedShelterModules;
  context.EventPublisher().Publish(std::move(modules));
  context.EventPublisher().Publish(core::ForceUpdateNotificationsEventArgs());
  return true;
}

ItemOperationPtr BoostCraftingCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                          const ConnectionIdPtr& sender) {
  auto response = Answer<BoostCraftingCheatOperationResponse>(*this);
  core::RemoveNotificationsEventArgs notifications;
  // Iterates by reference, so the new time and status are written to the benches themselves.
  // Unselected benches are visited too, because they may still have to be reported as in progress.
  for (meta::CraftBenchDto& bench : context.GetAccountContext(sender)->CraftBenches()) {
    const bool isSelected =
        !SelectedCraftRecipeDataIds || std::ranges::count(*SelectedCraftRecipeDataIds, bench.CraftRecipeDataId) != 0;
    // A selected bench that is not Crafting keeps its values. With DurationLeft 30, a bench with
    // 600 seconds to go continues with 30; with 0 it becomes Done at once.
    if (isSelected && bench.Status == meta::CraftBenchStatus::Crafting) {
      bench.DurationLeft = DurationLeft;
      if (DurationLeft <= 0) bench.Status = meta::CraftBenchStatus::Done;
    }
    // Tested after the change above, so the new status decides whether the bench is reported.
    if (!bench.IsInProgress()) continue;
    response->BenchesInProgress.push_back(bench);
    notifications.CraftBenchesIds.push_back(bench.CraftRecipeDataId);
  }
  context.EventPublisher().Publish(std::move(notifications));
  return response;
}

// As with the building cheat, the data is published before the notification refresh that may
// depend on it.
bool BoostCraftingCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  meta::CraftBenchesChangedEventArgs benches;
  benches.BenchesInProgress = BenchesInProgress;
  context.EventPublisher().Publish(std::move(benches));
  context.EventPublisher().Publish(core::ForceUpdateNotificationsEventArgs());
  return true;
}

ItemOperationPtr BoostStartedMissionsCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                                 const ConnectionIdPtr& sender) {
  for (const auto& mission : context.GetAccountContext(sender)->GetMissions()) {
    // A mission lacking either time counts as not running and is left alone. The check also
    // protects the dereference of StartedAtUtc below.
    if (!mission->StartedAtUtc || !mission->WillBeDoneAtUtc) continue;
    // The cast gives null for other mission types, so only an insurance mission can count as being
    // in a raid.
    const auto* insurance = engine::As<meta::InsuranceMissionData>(mission.get());
    const bool isInRaid = insurance && !insurance->SessionFinished;
    // Outside a raid the remaining time counts from now. In a raid it counts from the expected end
    // of the session: started at 12:00:00 with SessionDuration 1800 and DurationLeft 60, the
    // mission is done at 12:31:00, whatever the time is now.
    mission->WillBeDoneAtUtc =
        isInRaid ? *mission->StartedAtUtc + Duration::FromSeconds(insurance->SessionDuration + DurationLeft)
                 : core::DateTimeUtils::UtcNow() + Duration::FromSeconds(DurationLeft);
  }
  return Answer<BoostStartedMissionsCheatOperationResponse>(*this);
}

bool BoostStartedMissionsCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                                const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestGlobalMapMissionsUpdateEventArgs());
  return true;
}

// --- Shops

ItemOperationPtr ForceUpdateShopsCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                             const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("ForceUpdateShopsCheatOperationRequest");
  const auto* templates = context.GetLoadableRepositoryManager().GetRepository<meta::IShopTemplateDataRepository>();
  // Without the repository no balance can be looked up, so the request is refused before the loop
  // touches a shop.
  if (!templates) {
    kLog.Error("Can't find shop template repository");
    return Failed();
  }
  for (meta::AccountShop& shop : context.GetAccountContext(sender)->GetAccountShops()) {
    const meta::ShopTemplateData* shopTemplate = templates->TryGetData(shop.ShopTemplateId);
    // One unknown template does not stop the others: this shop keeps its balance and price list,
    // and the request still gets its normal response.
    if (!shopTemplate) {
      kLog.Error("Can't find shop template data (ShopTemplateId={ShopTemplateId})", shop.ShopTemplateId);
      continue;
    }
    // The balance changes at once, while the price list is only marked here and waits for the next
    // shop request.
    shop.Balance = shopTemplate->ShopBalance;
    shop.UpdatePriceListOnNextRequest = true;
  }
  return Answer<ForceUpdateShopsCheatOperationResponse>(*this);
}

// Makes the client ask for its shops again, which is the request that UpdatePriceListOnNextRequest
// waits for on the server.
bool ForceUpdateShopsCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestUpdateShopsEventArgs());
  return true;
}

// --- Account

ItemOperationPtr InvokePartialWipeCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                              const ConnectionIdPtr& sender) {
  // The optional is dereferenced below, so its absence has to be ruled out first.
  if (!PartialWipeRequested) return Failed();
  AccountContext& accountContext = *context.GetAccountContext(sender);
  // Stored before the event is published, so a handler that runs at once already finds the wipe
  // request on the account context.
  accountContext.PartialWipeRequested = PartialWipeRequested;
  meta::RequestPartialWipeEventArgs wipe;
  wipe.MessageBeforeWipe = PartialWipeRequested->MessageBeforeWipe;
  accountContext.PublishEvent(std::move(wipe));
  auto response = Answer<InvokePartialWipeCheatOperationResponse>(*this);
  // The client raises its own wipe event from the response alone, so the message has to travel
  // with it.
  response->MessageBeforeWipe = PartialWipeRequested->MessageBeforeWipe;
  return response;
}

bool InvokePartialWipeCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  meta::RequestPartialWipeEventArgs wipe;
  wipe.MessageBeforeWipe = MessageBeforeWipe;
  context.EventPublisher().Publish(std::move(wipe));
  return true;
}

ItemOperationPtr LevelUpAccountCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                           const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("LevelUpAccountCheatOperationRequest");
  // Checked before the first level is added. The quest update at the end needs this data, and
  // refusing only there would leave the levels already granted.
  if (!HasQuestRepositories(context, kLog)) return Failed();
  AccountContext& accountContext = *context.GetAccountContext(sender);
  auto response = Answer<LevelUpAccountCheatOperationResponse>(*this);
  // One level is given regardless of AddLevelsCount, and the loop adds the rest: 3 makes four
  // calls, 0 or a negative number makes one. Each call overwrites the result, so the response
  // holds the state after the last level.
  response->UpdateExperienceResult = accountContext.ApplyLevelUpCheat();
  for (int32_t i = 0; i < AddLevelsCount; ++i) response->UpdateExperienceResult = accountContext.ApplyLevelUpCheat();
  // A copy, so the list passed on stays stable even if the update changes ActiveQuests. It is
  // taken after the last level, so quests are evaluated against the final one.
  const std::vector<meta::QuestStateCompressed> quests = accountContext.GetAccountQuests().ActiveQuests;
  meta::QuestManagerUtils::UpdateQuestsProgress(accountContext, quests, false);
  return response;
}

// Unlike the responses above, this one writes to the local account, and does so before publishing,
// so handlers read the new experience and skills. Quest progress is not part of the response and
// is requested separately.
bool LevelUpAccountCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context,
                                                          const ConnectionIdPtr& owner) {
  meta::Account& account = context.GetAccountContext(owner)->Account();
  account.UpdateExperience(UpdateExperienceResult.NewExperience);
  account.UpdateSkills(UpdateExperienceResult.NewSkills.value_or(meta::SkillsDto()));
  context.EventPublisher().Publish(meta::RequestGetQuestInfoEventArgs());
  return true;
}

// --- Letters

ItemOperationPtr SendItemsToMailboxCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                               const ConnectionIdPtr& sender) {
  // The whole list goes into one letter. Sending each item by its own call to SendLetter would
  // fill the mailbox with separate letters.
  SendLetter(*context.GetAccountContext(sender), LocalizedName,
             items::ItemWithOptionalContainerUtils::CreateRewardsDto(Items, context.ItemsManager()));
  return Answer<SendItemsToMailboxCheatOperationResponse>(*this);
}

// The response has no fields; the letter reaches the client through the mailbox refresh.
bool SendItemsToMailboxCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestMailboxRefreshEventArgs());
  return true;
}

ItemOperationPtr SendItemToMailboxCheatOperationRequest::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                              const ConnectionIdPtr& sender) {
  static const engine::Logger kLog = engine::Logger::Get("SendItemToMailboxCheatOperationRequest");
  std::vector<items::ItemWithContainerDto> rewards;
  if (!ItemTemplateId.IsEmpty()) {
    const items::ItemWithOptionalContainer item{.Count = Count, .ItemTemplateId = ItemTemplateId};
    // Passes the local item as a list of length 1 without building a vector. Count travels inside
    // the item here, whereas the preset branch repeats the id.
    rewards = items::ItemWithOptionalContainerUtils::CreateRewardsDto({&item, 1}, context.ItemsManager());
  } else if (!ItemPresetId.IsEmpty()) {
    const core::ILoadableRepositoryManager& repositories = context.GetLoadableRepositoryManager();
    const auto* presets = repositories.GetRepository<items::IItemPresetDataRepository>();
    const auto* templates = repositories.GetRepository<items::IItemTemplatesRepository>();
    // Building a preset's items takes both repositories, so either one missing refuses the request
    // before a letter exists.
    if (!presets || !templates) {
      kLog.Error("Can't find repository");
      return Failed();
    }
    // The preset call takes no count, so the id is repeated: Count 3 gives three equal ids. The
    // clamp has to come before the cast, because a negative Count converted to size_t would become
    // a huge length; with it, -2 gives an empty list.
    const std::vector<UniqueId> presetIds(static_cast<size_t>(std::max(Count, 0)), ItemPresetId);
    rewards = items::ItemPresetUtils::CreateRewardsDto(presetIds, *presets, *templates, context.ItemsManager());
  } else {
    // Reached when both ids are empty. Returning here keeps SendLetter from sending a letter that
    // has no source of items.
    kLog.Error("Rewards are empty");
    return Failed();
  }
  SendLetter(*context.GetAccountContext(sender), LocalizedName, std::move(rewards));
  return Answer<SendItemToMailboxCheatOperationResponse>(*this);
}

bool SendItemToMailboxCheatOperationResponse::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr&) {
  context.EventPublisher().Publish(meta::RequestMailboxRefreshEventArgs());
  return true;
}

// --- Counters

bool SetBattleSessionsFinishedCountCheatOperation::ExecuteLocally(ItemsOperationContext& context,
                                                                  const ConnectionIdPtr& owner) {
  items::AccountCounters& counters = context.GetAccountContext(owner)->Account().Counters();
  // Both old values are read before either counter is written, because RevertLocally has nothing
  // else to restore from. A second run on the same object would replace them with the values set
  // by the first.
  _finishedBefore = counters.GetValue(items::CounterType::SessionNumber);
  _survivedBefore = counters.GetValue(items::CounterType::SessionSurvivedCount);
  counters.SetValue(items::CounterType::SessionNumber, SessionsFinishedCount);
  counters.SetValue(items::CounterType::SessionSurvivedCount, SessionsSurvivedCount);
  return true;
}

// Needs an earlier ExecuteLocally on this object; without one, the saved values are still 0 and
// would be written. It restores absolute values, so changes made to these counters in between are
// lost.
bool SetBattleSessionsFinishedCountCheatOperation::RevertLocally(ItemsOperationContext& context,
                                                                 const ConnectionIdPtr& owner) {
  items::AccountCounters& counters = context.GetAccountContext(owner)->Account().Counters();
  counters.SetValue(items::CounterType::SessionNumber, _finishedBefore);
  counters.SetValue(items::CounterType::SessionSurvivedCount, _survivedBefore);
  return true;
}

ItemOperationPtr SetBattleSessionsFinishedCountCheatOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                                    const ConnectionIdPtr& sender) {
  // The server reuses the client's code path, so both sides set the same values, and Respond forms
  // the reply from the result. No response class of its own is needed.
  return Respond(ExecuteLocally(context, sender));
}

bool SetCounterValueCheatOperation::ExecuteLocally(ItemsOperationContext& context, const ConnectionIdPtr& owner) {
  items::AccountCounters& counters = context.GetAccountContext(owner)->Account().Counters();
  // Has to precede SetValue, which overwrites the only other copy of the old value.
  _valueBefore = counters.GetValue(Counter);
  counters.SetValue(Counter, CounterValue);
  return true;
}

bool SetCounterValueCheatOperation::RevertLocally(ItemsOperationContext& context, const ConnectionIdPtr& owner) {
  context.GetAccountContext(owner)->Account().Counters().SetValue(Counter, _valueBefore);
  return true;
}

ItemOperationPtr SetCounterValueCheatOperation::ExecuteAuthoritative(ItemsOperationContext& context,
                                                                     const ConnectionIdPtr& sender) {
  // Same scheme as the session counters: one implementation for both sides, with the reply made
  // from its result.
  return Respond(ExecuteLocally(context, sender));
}

}  // namespace cheats
