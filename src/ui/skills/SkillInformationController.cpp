/*
 * Fills the panel about one skill and forwards its button to the handler. SetSkillData stores the
 * skill and its numbers, and UpdateView derives everything else from them: the state of the
 * button, the rows of attributes and the rows of perks. The effects are found by applying a perk
 * to two attribute hosts, one at the given level and one at the next, and pairing the values.
 * Injection and InitializeFrom have to come before the first skill, as UpdateView uses the manager
 * and the button needs a handler.
 */
#include "ui/skills/SkillInformationController.h"

#include <algorithm>

#include "battle/client/localization/LocalizedTexts.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/skills/SkillUtils.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/framework/style/GenericSwitcherType.h"
#include "ui/framework/style/Switchers.h"
#include "ui/skills/SkillRows.h"
#include "ui/skills/SkillView.h"
#include "ui/skills/UpdatePointsView.h"

namespace ui {

static constexpr size_t kFirstPerkIndex = 1;  // the first entry of the perk list is the skill itself

void Describe(engine::TypeBuilder<SkillInformationController::State>& t) {
  using State = SkillInformationController::State;
  t.Value("Normal", State::Normal).Value("Locked", State::Locked).Value("Busy", State::Busy);
  t.Value("Maxed", State::Maxed).Value("NoUpdatePoints", State::NoUpdatePoints);
}

void SkillInformationController::Describe(engine::TypeBuilder<SkillInformationController>& t) {
  using C = SkillInformationController;
  t.Base<AbstractController>();
  t.Field("_view", &C::_view);
  t.Field("_skillView", &C::_skillView);
  t.Field("_skillPointsView", &C::_skillPointsView);
  t.Field("_buttonLocalizedString", &C::_buttonLocalizedString);
  t.Field("_perksTitle", &C::_perksTitle);
  t.Field("_modifications", &C::_modifications);
  t.Field("_perks", &C::_perks);
  t.Field("_updateButton", &C::_updateButton);
  t.Field("_closeButton", &C::_closeButton);
  t.Field("_modificationSwitcher", &C::_modificationSwitcher);
  t.Field("_uiStyleGroupConfig", &C::_uiStyleGroupConfig);
  t.Field("_stateSwitcher", &C::_stateSwitcher);
}

void SkillInformationController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_skillHubManager);
}

void SkillInformationController::OnCreate() {
  _closeButton->OnClick().Add(this, [this] {
    if (_onCloseCallback) _onCloseCallback();
  });
  const ButtonController& updateButton = *_updateButton;
  updateButton.OnClick().Add(this, [this] {
    // The level is read at the moment of the click, so it is the one last set by UpdateView: 4 for
    // a skill at level 3. Without a skill or a handler the click is ignored.
    if (_skillData && _eventsHandler)
      _eventsHandler->OnUpdateSkill(*_skillData, static_cast<int16_t>(_nextVersionVariable->Get()));
  });
  // The text shares the variable with this object, so UpdateView can change the number without
  // building the text again.
  _buttonLocalizedString.Variables().Set("version", _nextVersionVariable);
  _updateButton->SetName(_buttonLocalizedString);
}

// Keeps the address of the handler, which must therefore outlive this panel's clicks. An empty
// callback is allowed, and then the close button does nothing.
void SkillInformationController::InitializeFrom(IEventsHandler& eventsHandler, std::function<void()> onCloseCallback) {
  _eventsHandler = &eventsHandler;
  _onCloseCallback = std::move(onCloseCallback);
}

// Keeps a pointer to the skill and not a copy, so the data must live as long as the panel shows
// it. The level and progress are copied, and stay as they are until the next call.
void SkillInformationController::SetSkillData(const meta::SkillData& skillData, int16_t skillLevel,
                                              int32_t skillProgress, int32_t skillMaxProgress) {
  _skillData = &skillData;
  _skillCurrentLevel = skillLevel;
  _skillProgress = skillProgress;
  _skillMaxProgress = skillMaxProgress;
  _skillView->SetIcon(skillData.IconName, skillData.IconAtlasName);
  UpdateView();
}

void SkillInformationController::SetBusyIndicatorVisible(bool value) {
  // Set before UpdateView, because GetState reads it. Without a skill UpdateView returns early,
  // but the flag is kept and takes effect with the next skill.
  _isBusy = value;
  _updateButton->SetOperationInProgress(value);
  UpdateView();
}

void SkillInformationController::UpdateView() {
  if (!_skillData) return;
  // Without a handler the entry inside the panel ignores clicks, so it can't select the skill that
  // is already open.
  _skillView->InitializeFrom(*_skillData, _skillCurrentLevel, _skillProgress, _skillMaxProgress, nullptr);
  _nextVersionVariable->Set(_skillCurrentLevel + 1);
  const meta::Account* account = _skillHubManager->GetAccount();
  // A missing account counts as zero points, which leads to NoUpdatePoints unless a stronger state
  // applies.
  const int16_t points = account ? account->GetSkillPointsCount() : int16_t{0};
  _skillPointsView->SetUpdatePointsCount(points);
  const State state = GetState(points);
  _uiStyleGroupConfig.SetValue(state);
  _stateSwitcher.SetState(state);
  UpdateModifications();
  UpdatePerks();
}

bool SkillInformationController::IsSkillDisabled() const {
  // A skill without perks is disabled too, since all_of is true for an empty list.
  // UpdateModifications relies on this before it reads the first perk.
  return _skillData->IsDisabled || std::ranges::all_of(_skillData->PerkList, &meta::PerkData::IsDisabled);
}

// The first match wins. A disabled skill at its maximum level is Maxed, not Locked, and missing
// points matter just for a skill that could otherwise be raised: level 3 of 5 with 0 points gives
// NoUpdatePoints, with 1 point Normal.
SkillInformationController::State SkillInformationController::GetState(int16_t points) const {
  if (_isBusy) return State::Busy;
  if (_skillCurrentLevel >= _skillData->MaxVersion) return State::Maxed;
  if (IsSkillDisabled()) return State::Locked;
  return points < 1 ? State::NoUpdatePoints : State::Normal;
}

void SkillInformationController::UpdateModifications() {
  _modifications.Clear();
  const bool hasNextLevel = _skillCurrentLevel < _skillData->MaxVersion;
  // With a maximum of 5, level 0 gives 1, level 4 gives 5, and level 5 stays at 5.
  const int32_t bestLevel = _skillCurrentLevel + (hasNextLevel ? 1 : 0);  // level 0 shows what the first level brings
  // The test for a disabled skill has to stay on the left: it is what keeps front() from being
  // called on an empty list.
  const bool isShown = !IsSkillDisabled() && bestLevel >= _skillData->PerkList.front().Requirements.SkillLevel;
  _modificationSwitcher->SetState(isShown);
  if (!isShown) return;
  for (const Change& change : GetChanges(_skillData->PerkList.front(), _skillCurrentLevel)) {
    const auto name = core::LocalizationUtils::CreateLocalizedStringOrNullIfEmpty(change.Attribute.LocalizedName);
    // An attribute without a name or a readable value gets no row. At the maximum level the next
    // value is passed as empty, and the row then shows the current one alone.
    if (name && !change.Value.empty())
      _modifications.Add().Find<SkillModificationController>()->InitializeFrom(
          *name, change.Value, hasNextLevel ? change.NextValue : std::string());
  }
}

void SkillInformationController::UpdatePerks() {
  _perks.Clear();
  const std::vector<meta::PerkData>& perks = _skillData->PerkList;
  // The index is also the number of the perk, so the second entry of the list gets one mark, the
  // third two. Each description is made for the level the perk requires, not for the current level
  // of the skill.
  for (size_t i = kFirstPerkIndex; i < perks.size(); ++i)
    _perks.Add().Find<SkillPerkController>()->InitializeFrom(
        perks[i], static_cast<int32_t>(i), _skillCurrentLevel,
        GetPerkDescription(perks[i], perks[i].Requirements.SkillLevel));
  _perksTitle->SetVisible(_perks.Count() > 0);
}

// --- Effects of perks

static std::string ValueOf(const items::AttributeData& attribute, const items::AttributeHost& host) {
  // Attributes of other types give an empty text, which UpdateModifications takes as a reason to
  // leave out the row.
  if (attribute.AttributeType != items::AttributeType::Number) return {};
  const auto id = static_cast<items::AttributeId>(attribute.Id);
  const std::optional<float> value = host.TryGetFloatValue(id), baseValue = host.TryGetFloatBaseValue(id);
  return value && baseValue ? attribute.GetValueAsReadableString(*value, *baseValue) : std::string();
}

std::vector<SkillInformationController::Change> SkillInformationController::GetChanges(const meta::PerkData& perk,
                                                                                       int32_t skillLevel) const {
  // Both hosts start out equal, and each then receives the perk at its own level. One shared host
  // would mix the effects of the two levels.
  items::AttributeHost current = _skillHubManager->CreateAttributeHost(), next = current;
  std::vector<items::AttributeId> ids = meta::SkillUtils::CalculateAttributesForPerk(perk, skillLevel, current);
  meta::SkillUtils::CalculateAttributesForPerk(perk, skillLevel + 1, next);
  std::vector<Change> changes;
  for (size_t i = 0; i < ids.size(); ++i) {
    const items::AttributeData* attribute = _skillHubManager->GetAttribute(ids[i]);
    // Searches just the ids before this one, so the first occurrence is kept: in 5, 7, 5 the last
    // is found at the start and skipped.
    const bool isListed = std::find(ids.begin(), ids.begin() + i, ids[i]) != ids.begin() + i;
    // The change refers to the attribute and doesn't copy it, so the list shouldn't be kept longer
    // than the manager's attribute data. The values are copies.
    if (attribute && !attribute->IsHidden && !isListed)
      changes.push_back({*attribute, ValueOf(*attribute, current), ValueOf(*attribute, next)});
  }
  return changes;
}

// Returns the perk's description. Its arguments are the level and, for each attribute, the name, the value and the
// value at the next level.
engine::LocalizedString SkillInformationController::GetPerkDescription(const meta::PerkData& perk,
                                                                       int32_t skillLevel) const {
  engine::LocalizedString description = core::LocalizationUtils::CreateLocalizedString(perk.LocalizedDescription);
  // The order is fixed, because the arguments have no names. The level is at index 0, the first
  // attribute takes 1 to 3, the second 4 to 6.
  std::vector<engine::SmartValue> arguments = {skillLevel};
  for (const Change& change : GetChanges(perk, skillLevel)) {
    arguments.emplace_back(battle::TextOf(change.Attribute.LocalizedName));
    arguments.emplace_back(change.Value);
    arguments.emplace_back(change.NextValue);
  }
  description.SetArguments(std::move(arguments));
  return description;
}

// Uses the current level, unlike the rows of perks, and can be called before a skill is set.
engine::LocalizedString SkillInformationController::GetCurrentPerkDescription() const {
  if (!_skillData || _skillData->PerkList.empty()) return {};
  return GetPerkDescription(_skillData->PerkList.front(), _skillCurrentLevel);
}

}  // namespace ui
