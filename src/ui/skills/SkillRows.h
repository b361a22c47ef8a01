#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}
namespace meta {
struct PerkData;
}

// The rows of the panel about a skill.
namespace ui {

// The effect of the skill on an attribute, now and at the next level.
class SkillModificationController final : public BaseView {
 public:
  ENGINE_TYPE(SkillModificationController)
  // An empty next value is hidden.
  void InitializeFrom(const engine::LocalizedString& localizedName, const std::string& value,
                      const std::string& nextValue) const;

 private:
  engine::Ref<engine::LocalizedText> _nameLocalizeStringEvent;
  engine::Ref<engine::LocalizedText> _valueStringEvent;
  engine::LocalizedString _onlyCurrentValue;      // contains {value}
  engine::LocalizedString _currentWithNextValue;  // contains {value} and {next-value}
};

// A perk, and the level at which it begins to work.
class SkillPerkController final : public BaseView {
 public:
  ENGINE_TYPE(SkillPerkController)
  enum class State { Normal = 0, Updated = 1, Disabled = 2 };

  // `perkLevel` is the number of the perk, and of its marks.
  void InitializeFrom(const meta::PerkData& perk, int32_t perkLevel, int32_t skillLevel,
                      const engine::LocalizedString& description);
  void OnCreate() override;

 private:
  GenericListController _levelView;  // its elements have a GraphicStyleController
  engine::Ref<engine::LocalizedText> _descriptionStringEvent;
  engine::Ref<engine::LocalizedText> _requiredVersionStringEvent;  // contains {version}
  UiStyleGroupConfig<State> _uiStyleGroupConfig;
  UiStyleConfig<State, ColorPresetAsset> _levelViewStyleConfig;
  const std::shared_ptr<engine::IntVariable> _versionVariable = std::make_shared<engine::IntVariable>();
};
void Describe(engine::TypeBuilder<SkillPerkController::State>& t);

}  // namespace ui
