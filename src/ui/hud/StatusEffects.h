#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "items/model/BodyPartState.h"
#include "ui/controllers/AbstractController.h"
#include "ui/repair/BodyPartIds.h"

namespace battle {
class IHudDataProvider;
}

namespace ui {

class BodyPartStatusEffectElementView;
class NpcMessageController;
class OverloadStatusEffectElementView;

// Something that may be wrong with the character: updates its marks, and tells the player once.
class AbstractStatusEffectController : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(AbstractStatusEffectController)

  // The provider has to be valid until Shutdown.
  virtual void InitializeFrom(battle::IHudDataProvider& dataProvider) = 0;
  virtual bool HasStatus() const = 0;
  virtual void UpdateStatus() = 0;
  virtual void HideMarks() = 0;
  virtual void Shutdown() = 0;

  void InjectFrom(engine::Scope& scope) override;

 protected:
  void Tell(const std::string& atlas, const std::string& icon, const engine::LocalizedString& text) const;
  // Call it when the text isn't true any more.
  void TakeBack(const engine::LocalizedString& text) const;

 private:
  NpcMessageController* _popupNotificationController = nullptr;
};

// Looks at all effects four times a second. Their controllers and marks lie below its object.
class CharacterStatusEffectController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(CharacterStatusEffectController)

  // The provider has to be valid until Shutdown.
  void InitializeFrom(battle::IHudDataProvider& dataProvider);
  void Shutdown();

  void OnUpdate() override;

 private:
  float _updatingDelay = 0.25f;  // seconds
  std::vector<engine::Ref<AbstractStatusEffectController>> _statusEffectControllers;
  battle::IHudDataProvider* _dataProvider = nullptr;
  float _time = 0;  // seconds until the next look
};

class BodyPartStatusEffectController final : public AbstractStatusEffectController {
 public:
  ENGINE_TYPE(BodyPartStatusEffectController)

  // How the player is told of a status.
  struct Notifications {
    ENGINE_RECORD(Notifications)
    std::string Atlas;
    std::string Image;
    items::BodyPartStatus Status{};
    engine::LocalizedString LocalizedString;  // with {body-part}
  };

  void InitializeFrom(battle::IHudDataProvider& dataProvider) override;
  // Whether the body part had one of these statuses at the last look.
  bool HasStatus(int32_t bodyPartId, items::BodyPartStatus status) const;
  bool HasStatus() const override;
  void UpdateStatus() override;
  void HideMarks() override;
  void Shutdown() override { _dataProvider = nullptr; }

 private:
  void OnStatusChanged(int32_t bodyPartId, items::BodyPartStatus before, items::BodyPartStatus now) const;
  bool IsIgnored(int32_t bodyPartId) const;

  std::vector<int32_t> _ignoredBodyPartIds = {6};
  std::vector<Notifications> _notifications;
  std::string _bodyPartDisabledPrefix = "BODY_PART_";
  engine::LocalizedString _bodyPartVariable;  // names the table with the names of body parts
  BodyPartIds _bodyPartIds;
  std::map<int32_t, items::BodyPartStatus> _bodyPartStates;
  std::vector<engine::Ref<BodyPartStatusEffectElementView>> _bodyPartStatusEffectViews;
  battle::IHudDataProvider* _dataProvider = nullptr;
};

class OverloadStatusEffectController final : public AbstractStatusEffectController {
 public:
  ENGINE_TYPE(OverloadStatusEffectController)

  struct OverloadStatusImage {
    ENGINE_RECORD(OverloadStatusImage)
    int32_t Level = 0;
    std::string AtlasName;
    std::string IconName;
  };

  void InitializeFrom(battle::IHudDataProvider& dataProvider) override;
  bool HasStatus() const override { return _lastOverweightLevel != 0; }
  void UpdateStatus() override;
  void HideMarks() override {}  // the weight stays
  void Shutdown() override;

 private:
  std::string _localizationTable = "UI status info";
  std::string _overweightPrefix = "OVERWEIGHT_";
  std::vector<OverloadStatusImage> _images;
  std::vector<engine::Ref<OverloadStatusEffectElementView>> _elements;
  battle::IHudDataProvider* _dataProvider = nullptr;
  int32_t _lastOverweightLevel = 0;
};

}  // namespace ui
