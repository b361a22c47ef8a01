#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/lists/GenericListController.h"
#include "ui/framework/style/GenericSwitcher.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace items {
struct AttributeData;
}
namespace meta {
class SkillHubManager;
struct PerkData;
struct SkillData;
}  // namespace meta

namespace ui {

class AbstractSwitcher;
class ButtonController;
class SkillView;
class UpdatePointsView;

// The panel about one skill: its effects now and at the next level, its perks, and the button that raises the skill.
class SkillInformationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(SkillInformationController)

  enum class State { Normal = 0, Locked = 1, Busy = 2, Maxed = 3, NoUpdatePoints = 4 };

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnUpdateSkill(const meta::SkillData& skillData, int16_t newLevel) = 0;
  };

  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(IEventsHandler& eventsHandler, std::function<void()> onCloseCallback);

  void SetSkillData(const meta::SkillData& skillData, int16_t skillLevel, int32_t skillProgress,
                    int32_t skillMaxProgress);
  bool IsCurrentData(const meta::SkillData& skillData) const { return _skillData == &skillData; }
  // Shows a sign of the wait while the skill is being raised.
  void SetBusyIndicatorVisible(bool value);
  // Does nothing without a skill.
  void UpdateView();
  // The description of the skill itself. Empty for a skill without perks.
  engine::LocalizedString GetCurrentPerkDescription() const;

  void OnCreate() override;

 private:
  // The effect of a perk on a visible attribute.
  struct Change {
    const items::AttributeData& Attribute;
    std::string Value;
    std::string NextValue;  // the value at the next level
  };

  std::vector<Change> GetChanges(const meta::PerkData& perk, int32_t skillLevel) const;
  engine::LocalizedString GetPerkDescription(const meta::PerkData& perk, int32_t skillLevel) const;
  bool IsSkillDisabled() const;
  State GetState(int16_t points) const;
  void UpdateModifications();
  void UpdatePerks();

  engine::Ref<SkillView> _skillView;
  engine::Ref<UpdatePointsView> _skillPointsView;
  engine::LocalizedString _buttonLocalizedString;  // contains {version}
  engine::Ref<BaseView> _perksTitle;
  GenericListController _modifications;
  GenericListController _perks;
  engine::Ref<ButtonController> _updateButton;
  engine::Ref<ButtonController> _closeButton;
  engine::Ref<AbstractSwitcher> _modificationSwitcher;  // the normal state shows the changes of attributes
  UiStyleGroupConfig<State> _uiStyleGroupConfig;
  GenericSwitcher<State> _stateSwitcher;

  meta::SkillHubManager* _skillHubManager = nullptr;
  IEventsHandler* _eventsHandler = nullptr;
  std::function<void()> _onCloseCallback;
  const std::shared_ptr<engine::IntVariable> _nextVersionVariable = std::make_shared<engine::IntVariable>();
  const meta::SkillData* _skillData = nullptr;
  int16_t _skillCurrentLevel = 0;
  int32_t _skillProgress = 0;
  int32_t _skillMaxProgress = 0;
  bool _isBusy = false;
};
void Describe(engine::TypeBuilder<SkillInformationController::State>& t);

}  // namespace ui
