#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/lists/GenericListController.h"

namespace core {
struct LocalizedReference;
}
namespace engine {
class LocalizedText;
}
namespace meta {
struct SkillData;
}

namespace ui {

class AssetImageController;
class ButtonController;
class ProgressBarController;

// A skill: its icon, name and level, the progress to the next level, and a mark for each perk that works.
class SkillView final : public BaseView {
 public:
  ENGINE_TYPE(SkillView)

  class IEventsHandler {
   public:
    virtual ~IEventsHandler() = default;
    virtual void OnSkillSelect(const meta::SkillData& skillData, int16_t level, int32_t progress,
                               int32_t maxProgress) = 0;
  };

  // Without a handler, clicks do nothing. A skill at its highest level has a full bar.
  void InitializeFrom(const meta::SkillData& skillData, int16_t level, int32_t progress, int32_t maxProgress,
                      IEventsHandler* eventsHandler);
  void SetIcon(const std::string& spriteName, const std::string& spriteAtlasName) const;

  void OnCreate() override;

 private:
  void SetName(const core::LocalizedReference& localizedReference) const;
  void SetVersion(int16_t value) const;
  void SetProgress(int32_t progress, int32_t maxProgress) const;
  void SetLevel(const meta::SkillData& skillData, int16_t skillLevel);
  void OnSkillClicked() const;

  GenericListController _levelViewList;  // the marks of the perks
  engine::Ref<AssetImageController> _icon;
  engine::Ref<engine::LocalizedText> _nameLocalizeEvent;     // contains {skill-name} and {version}
  engine::Ref<engine::LocalizedText> _versionLocalizeEvent;  // contains {version}; may be null
  engine::Ref<ProgressBarController> _progressBar;
  engine::Ref<ButtonController> _buttonController;  // may be null

  const std::shared_ptr<engine::LocalizedString> _nameVariable = std::make_shared<engine::LocalizedString>();
  const std::shared_ptr<engine::IntVariable> _versionVariable = std::make_shared<engine::IntVariable>();
  IEventsHandler* _eventsHandler = nullptr;
  const meta::SkillData* _skillData = nullptr;
  int16_t _skillLevel = 0;
  int32_t _progress = 0;
  int32_t _maxProgress = 0;
};

}  // namespace ui
