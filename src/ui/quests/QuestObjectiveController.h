#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/values/UniqueId.h"
#include "engine/locale/LocalizedString.h"
#include "engine/scope/EntryPoints.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/items/views/item/ItemView.h"

namespace battle {
class AnalyticManager;
class IPhotoStudio;
class SceneManager;
}  // namespace battle
namespace engine {
class LayoutElement;
class LocalizedText;
}  // namespace engine
namespace items {
enum class ItemStatusId : int32_t;
}
namespace meta {
class QuestObjective;
}

namespace ui {

class AssetImageController;
class ButtonController;
class ImageInformationController;
class LocalizationHelper;
class ToggleView;
enum class UiStyle;

// A row in a quest's details: an objective and its progress. Beside it are a picture that helps to find the place, the
// items of the objective, and buttons to hand items over or to take them. The surrounding panel decides which of these
// parts are shown.
class QuestObjectiveController final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(QuestObjectiveController)
  enum class ObjectiveState { Normal = 0, Hidden = 1, Complete = 2 };  // Hidden: its stage isn't reached yet
  using HasItemChecker = std::function<bool(const core::UniqueId& itemTemplateId)>;

  // Call it once.
  void InjectFrom(engine::Scope& scope) override;
  void InitializeFrom(ItemView::IClickEventsHandler& itemViewClickEventsHandler, HasItemChecker hasItemChecker);

  // Shows another objective, without buttons and items. The caller has to keep the objective.
  void InitializeFrom(const meta::QuestObjective& questObjective, bool isHidden, bool showAsCompleted,
                      std::string questAlias, const core::UniqueId& questId);
  bool IsCompletedState() const { return _currentState == ObjectiveState::Complete; }

  // --- Buttons
  void ShowButtonsRoot(bool visible) const;
  void SetSendItemsButtonVisible(bool visible) const;
  void SetSendItemsButtonStyle(UiStyle style) const;
  void SetSendItemsButtonClickCallback(std::function<void()> callback) {
    _sendItemsClickCallback = std::move(callback);
  }
  void SetSendButtonGuidelineVisible(bool visible) const;
  void SetTakeItemsButtonVisible(bool visible) const;
  void SetTakeItemsButtonStyle(UiStyle style) const;
  // The button is busy until the task has ended.
  void SetTakeItemsButtonClickCallback(std::function<engine::Task<>()> callback) const;

  // --- Items. Without a quantity, the item's cell shows no number.
  void AddItemView(const items::Item& item, items::ItemStatusId statuses, std::optional<int32_t> quantity);
  // Shows or hides the objective's items, and outlines the items that the player has.
  void SetItemsVisible(bool visible);
  void SetItemsRootVisible(bool visible) const;
  void ClearItems();

  void OnCreate() override;

 private:
  void SetObjectiveState(ObjectiveState state);
  void SetImage(const std::string& atlasName, const std::string& spriteName) const;
  void OnObjectiveSpriteLoaded(const engine::Sprite& sprite) const;
  void OnObjectiveIconClick() const;

  engine::LocalizedString _objectiveWithProgressString;  // contains {progress}, {target-progress} and {description}
  engine::Ref<engine::LocalizedText> _objectiveText;
  engine::Ref<ToggleView> _objectiveCompleteToggle;
  engine::Ref<engine::SceneObject> _buttonsRoot;
  engine::Ref<ButtonController> _sendItemsButton;
  engine::Ref<ButtonController> _takeItemsButton;
  engine::Ref<ButtonController> _objectiveIconButton;
  engine::Ref<BaseView> _sendButtonGuideline;
  engine::Ref<BaseView> _objectiveIconRoot;
  engine::Ref<AssetImageController> _objectiveIcon;
  engine::Ref<engine::LayoutElement> _objectiveIconLayoutElement;  // its width is computed from its height
  engine::Ref<engine::SceneObject> _itemsRoot;
  engine::Ref<engine::SceneObject> _itemsIconsRoot;
  GrowOnlyBehaviourPool _itemViewPool;
  UiStyleGroupConfig<ObjectiveState> _uiStyleGroupConfig;

  std::vector<engine::Ref<ItemView>> _itemViews;
  ItemView::IClickEventsHandler* _itemViewClickEventsHandler = nullptr;
  HasItemChecker _hasItemChecker;
  std::function<void()> _sendItemsClickCallback;
  const meta::QuestObjective* _questObjective = nullptr;
  ObjectiveState _currentState = ObjectiveState::Normal;
  std::string _questAlias;
  core::UniqueId _questId;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  battle::AnalyticManager* _analyticManager = nullptr;
  const battle::SceneManager* _sceneManager = nullptr;
  ImageInformationController* _imageInformationController = nullptr;
  const LocalizationHelper* _localizationHelper = nullptr;
};
void Describe(engine::TypeBuilder<QuestObjectiveController::ObjectiveState>& t);

}  // namespace ui
