/*
 * Fills the two kinds of rows in the panel about a skill. A modification row puts one or two
 * values into a matching text, and a perk row turns the perk and the skill's level into a state
 * that decides both its style and the look of its marks. The values arrive ready for display, so
 * nothing is calculated here about attributes.
 */
#include "ui/skills/SkillRows.h"

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "meta/skills/SkillData.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void SkillModificationController::Describe(engine::TypeBuilder<SkillModificationController>& t) {
  t.Base<BaseView>();
  t.Field("_nameLocalizeStringEvent", &SkillModificationController::_nameLocalizeStringEvent);
  t.Field("_valueStringEvent", &SkillModificationController::_valueStringEvent);
  t.Field("_onlyCurrentValue", &SkillModificationController::_onlyCurrentValue);
  t.Field("_currentWithNextValue", &SkillModificationController::_currentWithNextValue);
}

void SkillModificationController::InitializeFrom(const engine::LocalizedString& localizedName, const std::string& value,
                                                 const std::string& nextValue) const {
  // An empty next value selects the text that has no place for it. With "10" and "12" both
  // variables are set; with "10" and an empty text just the first is.
  engine::LocalizedString text = nextValue.empty() ? _onlyCurrentValue : _currentWithNextValue;
  text.Variables().Set("value", std::make_shared<engine::StringVariable>(value));
  if (!nextValue.empty()) text.Variables().Set("next-value", std::make_shared<engine::StringVariable>(nextValue));
  _nameLocalizeStringEvent->SetString(localizedName);
  _valueStringEvent->SetString(text);
}

void Describe(engine::TypeBuilder<SkillPerkController::State>& t) {
  t.Value("Normal", SkillPerkController::State::Normal);
  t.Value("Updated", SkillPerkController::State::Updated);
  t.Value("Disabled", SkillPerkController::State::Disabled);
}

void SkillPerkController::Describe(engine::TypeBuilder<SkillPerkController>& t) {
  t.Base<BaseView>();
  t.Field("_levelView", &SkillPerkController::_levelView);
  t.Field("_descriptionStringEvent", &SkillPerkController::_descriptionStringEvent);
  t.Field("_requiredVersionStringEvent", &SkillPerkController::_requiredVersionStringEvent);
  t.Field("_uiStyleGroupConfig", &SkillPerkController::_uiStyleGroupConfig);
  t.Field("_levelViewStyleConfig", &SkillPerkController::_levelViewStyleConfig);
}

void SkillPerkController::OnCreate() {
  // Connected once, at creation. InitializeFrom then changes the number through the shared
  // variable.
  _requiredVersionStringEvent->GetString().Variables().Set("version", _versionVariable);
}

void SkillPerkController::InitializeFrom(const meta::PerkData& perk, int32_t perkLevel, int32_t skillLevel,
                                         const engine::LocalizedString& description) {
  _descriptionStringEvent->SetString(description);
  _versionVariable->Set(perk.Requirements.SkillLevel);
  State state = State::Normal;
  // Checked first, so a disabled perk never counts as reached: with a required level of 3 and a
  // skill at level 5 it is Disabled, while an enabled one is Updated.
  if (perk.IsDisabled)
    state = State::Disabled;
  else if (skillLevel >= perk.Requirements.SkillLevel)
    state = State::Updated;
  _uiStyleGroupConfig.SetValue(state);
  // Removes the marks of an earlier call, which would otherwise add up when a row is filled again.
  _levelView.Clear();
  // Perk number 3 gets three marks, all in the style of the same state. Zero gives none.
  for (int32_t i = 0; i < perkLevel; ++i)
    _levelView.Add().Find<GraphicStyleController>()->SetPreset(_levelViewStyleConfig.GetValue(state), false);
}

}  // namespace ui
