/*
 * Decides whether a quest can be offered to an account. IsQuestAvailable combines the checks:
 * tutorial quests can be left out, quests that the account already has are refused, and then the
 * unlock requirement and the availability condition must hold if present. IsUnlocked tests the
 * requirement against an account item that is built on first use and kept in `_accountItem`.
 * IsAvailable evaluates the condition by its type and calls itself for combinations.
 */
#include "meta/quests/availability/QuestAvailabilityChecker.h"

#include <algorithm>

#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "items/account/AccountComponent.h"
#include "items/attributes/IAttributeHost.h"
#include "items/components/ShelterComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/account/AccountItem.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/QuestManagerUtils.h"

namespace meta {

static const engine::Logger kLog = engine::Logger::Get("QuestAvailabilityChecker");

static bool Contains(const std::vector<ReadyToGiveRewardQuestInfo>& quests, const core::UniqueId& questDataId) {
  return std::ranges::find(quests, questDataId, &ReadyToGiveRewardQuestInfo::QuestDataId) != quests.end();
}

static bool IsStageCompleted(const AccountQuests& accountQuests, const QuestProgressCondition& condition) {
  // A quest that is completed or waits for its reward counts as having passed all its stages, so
  // the stage number isn't looked at.
  if (Contains(accountQuests.CompletedQuests, condition.QuestId) ||
      Contains(accountQuests.ReadyToGiveRewardQuests, condition.QuestId))
    return true;
  const auto active = std::ranges::find(accountQuests.ActiveQuests, condition.QuestId, &QuestStateCompressed::DataId);
  // A negative stage number becomes a huge size_t, so the range check below gives false for it as
  // well as for numbers past the end.
  const auto stage = static_cast<size_t>(condition.StageToComplete);
  return active != accountQuests.ActiveQuests.end() && stage < active->Stages.size() &&
         active->Stages[stage].IsCompleted;
}

// The && chain stops at the first failure, so the account item is built only for a quest that has
// an unlock requirement and passed the checks before it.
bool QuestAvailabilityChecker::IsQuestAvailable(const AccountQuests& accountQuests, const QuestData& questData) {
  const QuestAvailabilityInfo& info = questData.AvailabilityInfo;
  return !(info.IsTutorialQuest && _ignoreTutorial) &&
         !QuestManagerUtils::AccountQuestsContain(accountQuests, questData.Id) &&
         (!info.UnlockRequirement || IsUnlocked(accountQuests, questData)) &&
         (!info.AvailabilityCondition || IsAvailable(info.AvailabilityCondition.get(), accountQuests));
}

bool QuestAvailabilityChecker::IsUnlocked(const AccountQuests& accountQuests, const QuestData& questData) {
  // The item is built from the `accountQuests` of the first call that needs it and reused for
  // later quests, so one checker should serve one state of the account. After a failed creation
  // the pointer stays null, and the next call tries again.
  if (!_accountItem) {
    _accountItem = CreateFakeAccountItem(_accountContext.GetRepositories().GameplayConstants.GetData(),
                                         _accountContext.ItemsManager(), _accountContext.Account(), accountQuests,
                                         _accountContext.GetAttributeHost());
    if (!_accountItem) {
      kLog.Error("Can't create account item for questData.AvailabilityInfo.UnlockRequirement");
      return false;
    }
    // Active quests don't unlock other quests.
    _accountItem->GetComponent<items::AccountComponent>()->ActiveQuestIds.clear();
  }
  return questData.AvailabilityInfo.UnlockRequirement->IsCompatible(*_accountItem);
}

bool QuestAvailabilityChecker::IsAvailable(const IQuestAvailabilityCondition* condition,
                                           const AccountQuests& accountQuests) const {
  // Skips only the availability condition; IsQuestAvailable still applies its other checks.
  if (_alwaysAvailable) return true;
  if (const auto* level = engine::As<AccountLevelCondition>(condition))
    return _accountContext.Account().GetLevel() >= level->RequiredLevel;
  if (const auto* completed = engine::As<QuestCompletedCondition>(condition))
    return Contains(accountQuests.CompletedQuests, completed->QuestToComplete);
  if (const auto* progress = engine::As<QuestProgressCondition>(condition))
    return IsStageCompleted(accountQuests, *progress);
  if (const auto* module = engine::As<ShelterModuleLevelCondition>(condition)) {
    const items::Item* built = _accountContext.GetShelterModule(module->ShelterModuleFoundationId);
    // A module that isn't built, or has no ShelterModuleComponent, gives false whatever level is
    // required.
    const auto* component = built ? built->GetComponent<items::ShelterModuleComponent>() : nullptr;
    return component && component->CurrentLevel >= module->RequiredLevel;
  }
  if (const auto* sessions = engine::As<SessionsFinishedCountCondition>(condition)) {
    const auto counter =
        sessions->Survived ? items::CounterType::SessionSurvivedCount : items::CounterType::SessionNumber;
    return _accountContext.Account().GetCounters().GetValue(counter) == sessions->Count;
  }
  if (const auto* combination = engine::As<ConditionsCombination>(condition)) {
    const auto isAvailable = [&](const QuestAvailabilityConditionPtr& part) {
      return IsAvailable(part.get(), accountQuests);
    };
    // Parts can be combinations themselves, which the recursion resolves. Without parts, And gives
    // true and Or gives false. The throw after the switch is reached only with a policy that is
    // neither of the two.
    switch (combination->CombinationPolicy) {
      case CombinationPolicy::And:
        return std::ranges::all_of(combination->Conditions, isAvailable);
      case CombinationPolicy::Or:
        return std::ranges::any_of(combination->Conditions, isAvailable);
    }
    throw engine::Argument("CombinationPolicy");
  }
  // A condition type without a branch above raises an error instead of quietly counting as not
  // met.
  throw engine::Argument("condition");
}

}  // namespace meta
