#pragma once

#include <unordered_map>

#include "ui/framework/data/BaseView.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/skills/SkillView.h"

namespace meta {
enum class SkillCategory : uint8_t;
struct ExperienceDto;
}  // namespace meta

namespace ui {

class PlayerLevelView;

// The lists of skills, and the points that the player can spend.
class SkillHubView final : public BaseView {
 public:
  ENGINE_TYPE(SkillHubView)

  // Returns the entry of the skill. A new entry is the last one in the list of its category.
  SkillView& AddOrGetSkillView(int32_t skillId, meta::SkillCategory category);
  void SetCurrentLevel(int32_t level) const;
  void SetExperience(const meta::ExperienceDto& experience) const;
  void SetBusyIndicatorVisible(bool value) const;

 private:
  GenericListController _utilitySkillsList;
  GenericListController _combatSkillsList;
  engine::Ref<engine::SceneObject> _combatSkills;  // hidden as long as there are none
  engine::Ref<ProgressBarController> _levelProgress;
  engine::Ref<PlayerLevelView> _currentLevelView;
  engine::Ref<BaseView> _busyIndicatorView;
  std::unordered_map<int32_t, engine::Ref<SkillView>> _skillViews;  // by the id of the skill
};

}  // namespace ui
