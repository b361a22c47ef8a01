/*
 * Keeps one entry for each skill id and fills the displays of level, experience and waiting. An
 * entry is created at the first request for its id and found in the map from then on, so the
 * category matters just for that first call.
 */
#include "ui/skills/SkillHubView.h"

#include "engine/base/Error.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "meta/experience/ExperienceDto.h"
#include "meta/skills/SkillData.h"
#include "ui/controllers/progress/ProgressBarController.h"
#include "ui/rewards/PlayerLevelView.h"

namespace ui {

void SkillHubView::Describe(engine::TypeBuilder<SkillHubView>& t) {
  t.Base<BaseView>();
  t.Field("_utilitySkillsList", &SkillHubView::_utilitySkillsList);
  t.Field("_combatSkillsList", &SkillHubView::_combatSkillsList);
  t.Field("_combatSkills", &SkillHubView::_combatSkills);
  t.Field("_levelProgress", &SkillHubView::_levelProgress);
  t.Field("_currentLevelView", &SkillHubView::_currentLevelView);
  t.Field("_busyIndicatorView", &SkillHubView::_busyIndicatorView);
}

SkillView& SkillHubView::AddOrGetSkillView(int32_t skillId, meta::SkillCategory category) {
  // The index operator inserts an empty reference for an unknown id. As `view` refers to that
  // slot, assigning it below also stores the new entry.
  engine::Ref<SkillView>& view = _skillViews[skillId];
  if (view) return *view;
  switch (category) {
    case meta::SkillCategory::Utility:
      view = _utilitySkillsList.Add().Find<SkillView>();
      break;
    case meta::SkillCategory::Combat:
      // The first combat skill reveals the whole section; for later ones the call changes nothing.
      _combatSkills->SetActive(true);
      view = _combatSkillsList.Add().Find<SkillView>();
      break;
    default:
      throw engine::OutOfRange("category");
  }
  return *view;
}

void SkillHubView::SetCurrentLevel(int32_t level) const {
  _currentLevelView->SetLevel(level, false);
}

void SkillHubView::SetExperience(const meta::ExperienceDto& experience) const {
  // The maximum goes first, so that the new progress is measured against the new goal and not the
  // previous one.
  _levelProgress->SetMaxProgress(static_cast<float>(experience.NextLevelExperienceGoal));
  _levelProgress->SetProgress(static_cast<float>(experience.ExperiencePoints), false);
}

void SkillHubView::SetBusyIndicatorVisible(bool value) const {
  _busyIndicatorView->SetVisible(value);
}

}  // namespace ui
