/*
 * Copies values of the player's account into the variables of the "global" group, from which
 * localized texts read them. Start subscribes to the account events and fills the variables once;
 * after that each event refreshes the values it concerns. The data is read from the AccountManager
 * each time, not from the event. Dispose ends the subscriptions.
 */
#include "battle/client/localization/GlobalVariableManager.h"

#include <string_view>

#include "core/events/EventManager.h"
#include "engine/locale/StringTables.h"
#include "engine/log/Log.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "net/account/AccountManager.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("GlobalVariableManager");

// A missing group or variable is logged and doesn't stop the caller, so the other variables are
// still set. The name has to exist in the string tables already, as nothing is created here.
template <class Variable, class T>
void SetVariable(std::string_view name, const T& value) {
  constexpr std::string_view kGroup = "global";
  const engine::VariableList* group = engine::StringTables::Shared().Group(kGroup);
  const auto variable = group ? group->Find<Variable>(name) : nullptr;
  if (variable) return variable->Set(value);
  kLog.Error("Can't find persistent variable (variableGroupName={variableGroupName};variableName={variableName})",
             kGroup, name);
}

}  // namespace

void GlobalVariableManager::Start() {
  _eventManager.Subscribe<meta::AccountInitializedEventArgs>([this](const auto&) { UpdateAll(); }, this);
  _eventManager.Subscribe<meta::AccountExperienceChangedEventArgs>(
      [this](const auto&) {
        UpdateExperience();
        UpdateSkillPoints();
      },
      this);
  _eventManager.Subscribe<meta::AccountSkillUpdatedEventArgs>([this](const auto&) { UpdateSkillPoints(); }, this);
  _eventManager.Subscribe<meta::AccountNicknameChangedEventArgs>([this](const auto&) { UpdateNickname(); }, this);
  // An account may exist before the subscriptions do, and its initialization event would then be
  // missed. Without an account the call does nothing, and the event fills the variables later.
  UpdateAll();
}

void GlobalVariableManager::Dispose() {
  // Start passes the same key with each subscription, so this removes them all. The handlers
  // capture this object and must not be called after its end.
  _eventManager.UnsubscribeByKey(this);
}

void GlobalVariableManager::UpdateAll() const {
  const meta::Account* account = _accountManager.GetAccount();
  // Without an account the variables keep their last values; they aren't cleared.
  if (!account) return;
  SetVariable<engine::StringVariable>("account-id", account->GetId().ToString());
  UpdateNickname();
  UpdateExperience();
  UpdateSkillPoints();
}

void GlobalVariableManager::UpdateNickname() const {
  if (const meta::Account* account = _accountManager.GetAccount())
    SetVariable<engine::StringVariable>("account-nickname", account->GetNickname());
}

void GlobalVariableManager::UpdateExperience() const {
  const meta::Account* account = _accountManager.GetAccount();
  if (!account) return;
  const meta::ExperienceDto& experience = account->GetExperience();
  SetVariable<engine::IntVariable>("account-level", experience.Level);
  SetVariable<engine::IntVariable>("account-current-experience", experience.ExperiencePoints);
  SetVariable<engine::IntVariable>("account-goal-experience", experience.NextLevelExperienceGoal);
}

void GlobalVariableManager::UpdateSkillPoints() const {
  // The braces let the compiler refuse a count type that might not fit into int32_t.
  if (const meta::Account* account = _accountManager.GetAccount())
    SetVariable<engine::IntVariable>("account-update-points", int32_t{account->GetSkillPointsCount()});
}

}  // namespace battle
