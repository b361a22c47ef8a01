/*
 * Shows a module's name and level next to either a countdown or a built/not built toggle. The two
 * InitializeFrom overloads choose between these modes, and each sets the style value and the
 * switcher that go with it. The level variable is connected in OnCreate, and SetLevel then changes
 * its value.
 */
#include "ui/construction/ShelterModuleInfoView.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/controllers/progress/CountdownWithProgressController.h"
#include "ui/framework/style/Switchers.h"
#include "ui/framework/style/ToggleView.h"

namespace ui {

void Describe(engine::TypeBuilder<ShelterModuleInfoView::State>& t) {
  using State = ShelterModuleInfoView::State;
  t.Value("NotBuild", State::NotBuild).Value("IsBuild", State::IsBuild).Value("Building", State::Building);
}

void ShelterModuleInfoView::Describe(engine::TypeBuilder<ShelterModuleInfoView>& t) {
  using Self = ShelterModuleInfoView;
  t.Base<BaseView>();
  t.Field("_buildSwitcher", &Self::_buildSwitcher);
  t.Field("_toggleView", &Self::_toggleView);
  t.Field("_countdownWithProgress", &Self::_countdownWithProgress);
  t.Field("_nameLocalizeString", &Self::_nameLocalizeString);
  t.Field("_levelLocalizeString", &Self::_levelLocalizeString);
  t.Field("_uiStyleConfig", &Self::_uiStyleConfig);
}

void ShelterModuleInfoView::OnCreate() {
  // The label keeps a pointer to _level, so SetLevel can update the number without touching the
  // list again.
  _levelLocalizeString->GetString().Variables().Set("module-level", _level);
}

void ShelterModuleInfoView::InitializeFrom(const core::LocalizedReference& moduleName, int32_t level, float duration,
                                           float timeLeft) const {
  SetNameAndLevel(moduleName, level);
  // No finish callback is set, so the line keeps its Building style after the time runs out, until
  // the other overload is called.
  _countdownWithProgress->StartCountdown(duration, timeLeft);
  _uiStyleConfig.SetValue(State::Building);
  // False selects the countdown side, true the toggle side.
  _buildSwitcher->SetState(false);
}

void ShelterModuleInfoView::InitializeFrom(const core::LocalizedReference& moduleName, int32_t level,
                                           bool isBuilt) const {
  SetNameAndLevel(moduleName, level);
  _uiStyleConfig.SetValue(isBuilt ? State::IsBuild : State::NotBuild);
  // The toggle is set before its side is switched on below.
  _toggleView->SetOn(isBuilt);
  _buildSwitcher->SetState(true);
}

void ShelterModuleInfoView::SetNameAndLevel(const core::LocalizedReference& moduleName, int32_t level) const {
  SetName(moduleName);
  SetLevel(level);
}

void ShelterModuleInfoView::SetName(const core::LocalizedReference& moduleName) const {
  core::LocalizationUtils::CopyFrom(_nameLocalizeString->GetString(), moduleName);
}

void ShelterModuleInfoView::SetLevel(int32_t level) const {
  // Zero hides the label's object; the variable is still updated, so a hidden label has no old
  // number.
  _levelLocalizeString->Object().SetActive(level != 0);
  _level->Set(level);
}

}  // namespace ui
