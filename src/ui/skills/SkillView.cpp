/*
 * Shows one skill with its name, level, progress and marks for perks, and reports clicks on it.
 * OnCreate connects the variables to the texts, and InitializeFrom sets them and keeps the values
 * that a click passes on. The icon is set apart from these, through SetIcon. The skill data is
 * kept by pointer and must outlive the clicks.
 */
#include "ui/skills/SkillView.h"

#include "core/locale/LocalizationUtils.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "meta/skills/SkillData.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/ProgressBarController.h"

namespace ui {

void SkillView::Describe(engine::TypeBuilder<SkillView>& t) {
  t.Base<BaseView>();
  t.Field("_levelViewList", &SkillView::_levelViewList);
  t.Field("_icon", &SkillView::_icon);
  t.Field("_nameLocalizeEvent", &SkillView::_nameLocalizeEvent);
  t.Field("_versionLocalizeEvent", &SkillView::_versionLocalizeEvent);
  t.Field("_progressBar", &SkillView::_progressBar);
  t.Field("_buttonController", &SkillView::_buttonController);
}

void SkillView::OnCreate() {
  _nameLocalizeEvent->GetString().Variables().Set("skill-name", _nameVariable);
  _nameLocalizeEvent->GetString().Variables().Set("version", _versionVariable);
  // The separate text for the level and the button are both optional, so an entry can do without
  // them.
  if (engine::LocalizedText* version = _versionLocalizeEvent.Get())
    version->GetString().Variables().Set("version", _versionVariable);
  if (const ButtonController* button = _buttonController.Get())
    button->OnClick().Add(this, [this] { OnSkillClicked(); });
}

void SkillView::InitializeFrom(const meta::SkillData& skillData, int16_t level, int32_t progress, int32_t maxProgress,
                               IEventsHandler* eventsHandler) {
  // May be null, and OnSkillClicked then does nothing. The panel about a skill uses this for its
  // own entry.
  _eventsHandler = eventsHandler;
  _skillData = &skillData;
  _skillLevel = level;
  const bool isMaxed = level >= skillData.MaxVersion;
  // A maxed skill gets a full bar whatever its progress is: 30 of 100 becomes 100 of 100, and 0 of
  // 0 becomes 1 of 1, so that the maximum isn't zero.
  _maxProgress = isMaxed && maxProgress == 0 ? 1 : maxProgress;
  _progress = isMaxed ? _maxProgress : progress;
  SetName(skillData.LocalizedName);
  SetVersion(level);
  SetProgress(_progress, _maxProgress);
  SetLevel(skillData, level);
}

void SkillView::SetName(const core::LocalizedReference& localizedReference) const {
  core::LocalizationUtils::CopyFrom(*_nameVariable, localizedReference);
}

void SkillView::SetVersion(int16_t value) const {
  _versionVariable->Set(value);
}

void SkillView::SetProgress(int32_t progress, int32_t maxProgress) const {
  _progressBar->SetMaxProgress(static_cast<float>(maxProgress));
  _progressBar->SetProgress(static_cast<float>(progress), false);
}

// Shows a mark for each perk up to the highest one reached. The first perk is the skill itself, and has no mark.
void SkillView::SetLevel(const meta::SkillData& skillData, int16_t skillLevel) {
  // The size is unsigned, so subtracting 1 from an empty list would wrap round to a huge count.
  size_t count = skillData.PerkList.empty() ? 0 : skillData.PerkList.size() - 1;
  // The search runs down from the last perk. With required levels 1, 3, 5 and 8 and a skill at
  // level 5, it passes over index 3 and stops at 2, which gives two marks. A disabled perk can't
  // end the search, but one below the perk found still counts.
  const auto isReached = [skillLevel](const meta::PerkData& perk) {
    return !perk.IsDisabled && perk.Requirements.SkillLevel <= skillLevel;
  };
  while (count > 0 && !isReached(skillData.PerkList[count])) --count;
  _levelViewList.Clear();
  for (size_t i = 0; i < count; ++i) _levelViewList.Add();
}

void SkillView::SetIcon(const std::string& spriteName, const std::string& spriteAtlasName) const {
  // The image takes the atlas first, the reverse of the order here. Both are strings, so the
  // compiler wouldn't notice a swap.
  _icon->InitializeFrom(spriteAtlasName, spriteName);
}

void SkillView::OnSkillClicked() const {
  // Passes the adjusted progress, so the receiver sees the same numbers as the bar.
  if (_skillData && _eventsHandler) _eventsHandler->OnSkillSelect(*_skillData, _skillLevel, _progress, _maxProgress);
}

}  // namespace ui
