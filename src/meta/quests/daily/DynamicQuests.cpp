/*
 * Keeps an account's dynamic quests in step with its slots: slots get drawn quests, quests that no
 * slot holds any more are cleared out with their waiting rewards paid, and new ones are accepted.
 * ActualizeDynamicQuests runs these steps in a fixed order on the AccountQuests of the context,
 * while a refresh replaces the quest of a single slot outside that cycle. DynamicQuestDraw picks
 * the quests, and the code here turns its picks into accepted ones. The two sides are linked by
 * QuestSlot::CurrentQuestId, which is written on acceptance and searched for by the clean-up and
 * the refresh functions.
 */
#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/log/Log.h"
#include "items/attributes/IAttributeHost.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountItem.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/daily/DynamicQuestDraw.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/quests/messages/QuestNotification.h"

namespace meta::QuestManagerUtils {

static const engine::Logger kLog = engine::Logger::Get("QuestManagerUtils");

// Returns false, before the draw has touched any slot, if the account item needed for unlock
// requirements can't be built.
static bool RenewSlots(AccountContext& accountContext, engine::UtcTime now) {
  const AccountContext::Repositories& repositories = accountContext.GetRepositories();
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  items::ItemPtr accountItem;
  std::vector<items::Item*> accountItems;
  const auto hasRequirements = [](const QuestSlotSettingsData& slot) { return slot.UnlockRequirements != nullptr; };
  // The items are gathered only if some slot has unlock requirements. Otherwise the draw gets an
  // empty list.
  if (std::ranges::any_of(repositories.DynamicQuestsSettings.GetData().SlotsList, hasRequirements)) {
    accountItem = CreateFakeAccountItem(repositories.GameplayConstants.GetData(), accountContext.ItemsManager(),
                                        accountContext.Account(), accountQuests, accountContext.GetAttributeHost());
    if (!accountItem) {
      kLog.Error("Can't update quests progress due account item is not found");
      return false;
    }
    // The list holds plain pointers. `accountItem` keeps the ownership, so it must live until the
    // draw is done.
    accountItems.push_back(accountItem.get());
    accountContext.GatherItems(accountItems, true);
    accountContext.GatherShelterModules(accountItems);
  }
  DynamicQuestDraw draw(repositories.DynamicQuestsSettings, repositories.DynamicQuestsPool, accountQuests);
  draw.ActualizeDynamicQuestSlots(accountItems, now);
  draw.ChooseNewQuestsForDynamicQuestSlots(now);
  // A slot for which no quest could be drawn has the invalid type. It is dropped here, so the
  // later steps find a quest type in each slot that is left.
  std::erase_if(accountQuests.DynamicQuestSlots,
                [](const QuestSlot& slot) { return slot.CurrentQuestTypeId == QuestSlot::kInvalidQuestTypeId; });
  return true;
}

static void CleanObsoleteDynamicQuestsAndGiveRewards(AccountContext& accountContext) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  const IQuestDataRepository& quests = accountContext.GetRepositories().Quests;
  std::vector<core::UniqueId> readNotifications;
  // Has a side effect: it collects the notifications of an obsolete quest. A quest without design
  // data is kept, since nothing tells whether it is dynamic. This is also why GetData can be used
  // for the quests in `toPay`: their data has been found here.
  const auto isObsolete = [&](const core::UniqueId& questId, const core::UniqueId& questDataId) {
    const QuestData* data = quests.TryGetData(questDataId);
    if (!data || !data->DisplayInfo.IsDynamicQuest() ||
        std::ranges::find(accountQuests.DynamicQuestSlots, questId, &QuestSlot::CurrentQuestId) !=
            accountQuests.DynamicQuestSlots.end())
      return false;
    CollectActiveNotifications(accountContext.GetNotifications(), questId, readNotifications);
    return true;
  };
  std::erase_if(accountQuests.ActiveQuests,
                [&](const QuestStateCompressed& quest) { return isObsolete(quest.Id, quest.DataId); });
  std::erase_if(accountQuests.CompletedQuests,
                [&](const ReadyToGiveRewardQuestInfo& quest) { return isObsolete(quest.QuestId, quest.QuestDataId); });
  // Rewards are given after the pass, because RewardManager works on the whole account context and
  // erase_if must not have its list changed while it runs.
  std::vector<ReadyToGiveRewardQuestInfo> toPay;
  std::erase_if(accountQuests.ReadyToGiveRewardQuests, [&](const ReadyToGiveRewardQuestInfo& quest) {
    if (!isObsolete(quest.QuestId, quest.QuestDataId)) return false;
    toPay.push_back(quest);
    return true;
  });
  for (const ReadyToGiveRewardQuestInfo& quest : toPay)
    RewardManager(accountContext).TryGiveRewards(quest, quests.GetData(quest.QuestDataId));
  accountContext.MarkNotificationsAsRead(readNotifications);
}

// The slot must already hold the type, slot type and data ID of its new quest, as the pool is
// searched by all three. Storing the accepted ID is what keeps the quest from counting as obsolete
// on the next run.
static AcceptQuestResult AcceptForSlot(AccountContext& accountContext, QuestSlot& slot, const QuestData& data,
                                       IStageProgressChecker& progressChecker) {
  AcceptQuestResult result =
      HandleAcceptedQuest(accountContext, data, progressChecker,
                          accountContext.GetRepositories().DynamicQuestsPool.TryGetQuestDescription(
                              slot.CurrentQuestTypeId, slot.QuestSlotTypeId, slot.CurrentQuestDataId));
  slot.CurrentQuestId = result.AcceptedQuest.Id;
  return result;
}

// Accepts the quest of each slot once in its period, unless the account already has the same quest for another slot.
static void ActivateNewDynamicQuests(AccountContext& accountContext, engine::UtcTime now) {
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  std::unique_ptr<IStageProgressChecker> progressChecker;
  for (QuestSlot& slot : accountQuests.DynamicQuestSlots) {
    // A slot that is still due has no running period to accept a quest for. An ID that is already
    // set means that the quest was accepted before, even if it has been completed since.
    if (slot.IsDue(now) || !slot.CurrentQuestId.IsEmpty() ||
        AccountQuestsContain(accountQuests, slot.CurrentQuestDataId))
      continue;
    const QuestData* data = accountContext.GetRepositories().Quests.TryGetData(slot.CurrentQuestDataId);
    if (!data) {
      kLog.Error("Can't find dynamic quest (QuestDataId={QuestDataId})", slot.CurrentQuestDataId);
      continue;
    }
    // Created for the first quest that is accepted and then shared by the other slots, so a run
    // with nothing new doesn't need one.
    if (!progressChecker) progressChecker = CreateStageProgressChecker(accountContext);
    AcceptForSlot(accountContext, slot, *data, *progressChecker);
    // Has to come after AcceptForSlot, which sets the CurrentQuestId used here.
    accountContext.AddNotification(Notification::Create(
        std::make_shared<QuestNotification>(data->Id, slot.CurrentQuestId, QuestNotificationType::NewQuest), false));
    kLog.Info(
        "Automatically accept new dynamic quest for slot "
        "(SlotId={SlotId};QuestDataId={QuestDataId};QuestId={QuestId};accountLevel={accountLevel})",
        slot.SlotId, data->Id, slot.CurrentQuestId, accountContext.Account().GetLevel());
  }
}

// Moves dynamic quests behind all other active quests, those with the highest priority first.
static void PrioritizeActiveDynamicQuests(AccountQuests& accountQuests) {
  const std::vector<QuestSlot>& slots = accountQuests.DynamicQuestSlots;
  // A quest without a slot gets the largest 64-bit value, which no 32-bit slot priority reaches.
  // Quests with the priorities 2, none and 5 end up as none, 5, 2; equal ones keep their order
  // because the sort is stable.
  const auto priority = [&](const QuestStateCompressed& quest) {
    const auto slot = std::ranges::find(slots, quest.DataId, &QuestSlot::CurrentQuestDataId);
    return slot == slots.end() ? std::numeric_limits<int64_t>::max() : slot->Priority;
  };
  std::ranges::stable_sort(accountQuests.ActiveQuests, std::greater(), priority);
}

bool ActualizeDynamicQuests(AccountContext& accountContext) {
  if (!accountContext.IsAuthoritative()) return true;
  // One time serves all steps, so a slot can't fall due between its renewal and the acceptance of
  // its quest. The clean-up needs the renewed slots to see what is obsolete, and it comes before
  // the acceptance because an old quest with the same data would make AccountQuestsContain skip
  // the slot.
  const engine::UtcTime now = engine::UtcNow();
  if (!RenewSlots(accountContext, now)) return false;
  CleanObsoleteDynamicQuestsAndGiveRewards(accountContext);
  ActivateNewDynamicQuests(accountContext, now);
  PrioritizeActiveDynamicQuests(accountContext.GetAccountQuests());
  return true;
}

bool CanRefreshDynamicQuest(const core::UniqueId& currentQuestId, const AccountContext& accountContext) {
  const AccountContext::Repositories& repositories = accountContext.GetRepositories();
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  const auto slot = std::ranges::find(accountQuests.DynamicQuestSlots, currentQuestId, &QuestSlot::CurrentQuestId);
  // Without a slot for the quest the answer is false, and no draw is set up.
  return slot != accountQuests.DynamicQuestSlots.end() &&
         DynamicQuestDraw(repositories.DynamicQuestsSettings, repositories.DynamicQuestsPool, accountQuests)
             .CanRefreshQuest(*slot);
}

std::optional<QuestStateCompressed> RefreshDynamicQuest(const core::UniqueId& currentQuestId,
                                                        AccountContext& accountContext) {
  const AccountContext::Repositories& repositories = accountContext.GetRepositories();
  AccountQuests& accountQuests = accountContext.GetAccountQuests();
  const auto slot = std::ranges::find(accountQuests.DynamicQuestSlots, currentQuestId, &QuestSlot::CurrentQuestId);
  if (slot == accountQuests.DynamicQuestSlots.end()) {
    kLog.Error("Can't find slot for quest (QuestId={CurrentQuestId})", currentQuestId);
    return std::nullopt;
  }
  DynamicQuestDraw draw(repositories.DynamicQuestsSettings, repositories.DynamicQuestsPool, accountQuests);
  if (!draw.RefreshQuest(*slot)) {
    kLog.Error("Can't refresh daily in slot (questSlot={questSlot})", *slot);
    return std::nullopt;
  }
  // RefreshQuest has changed the slot, so this looks up the new quest, while `currentQuestId`
  // still names the old one.
  const QuestData* data = repositories.Quests.TryGetData(slot->CurrentQuestDataId);
  if (!data) {
    kLog.Error("Can't find dynamic quest (QuestDataId={QuestDataId})", slot->CurrentQuestDataId);
    return std::nullopt;
  }
  // The old quest is removed only once the data of its successor has been found.
  std::erase_if(accountQuests.ActiveQuests,
                [&](const QuestStateCompressed& quest) { return quest.Id == currentQuestId; });
  // The temporary checker lives until the end of this full expression, so the reference to it is
  // valid during the call.
  return AcceptForSlot(accountContext, *slot, *data, *CreateStageProgressChecker(accountContext)).AcceptedQuest;
}

}  // namespace meta::QuestManagerUtils
