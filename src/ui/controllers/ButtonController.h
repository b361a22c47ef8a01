#pragma once

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "engine/locale/LocalizedString.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/animation/FadeAnimation.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class ClipPlayer;
class LocalizedText;
}  // namespace engine

namespace ui {

class AssetImageController;

// The button of all screens. Belongs on the object that receives the click. While a mandatory guideline is shown, only
// the element that it marks reacts. All parts except the engine's button are optional.
class ButtonController final : public GenericController<BaseView>,
                               public engine::IPointerHandler,
                               public battle::IQuestUiElementGuidelineController {
 public:
  ENGINE_TYPE(ButtonController)

  // Raised for each click, except for clicks that a guideline refuses.
  engine::EventList& OnClick() const { return _onClick; }
  // Raised for clicks while the button can't be used, so that it can tell why.
  engine::EventList& NotInteractableClick() const { return _notInteractableClick; }
  // Acts like a click of the player.
  void Click() const { Button().Click(); }
  bool IsInteractable() const { return Button().IsInteractable(); }
  // Counts after the operation that is in progress.
  void SetInteractable(bool interactable) const;

  // A click also starts this task. The button is busy until the task has ended or failed.
  void SetAsyncOnClickHandler(std::function<engine::Task<>()> handler) { _onClickAsyncHandler = std::move(handler); }

  // With `animate`, the old name fades into the new one. An empty name changes nothing.
  void SetName(const engine::LocalizedString& name, bool animate = false);
  // Shows or hides the name, until the next name is set.
  void SetNameVisible(bool visible) const;
  // While in progress, the button can't be clicked, and shows a sign of the wait instead of its name.
  void SetOperationInProgress(bool inProgress) const;
  void SetAlertVisible(bool visible);
  void SetDisableOverlayVisible(bool visible) const;
  // Sets the icon. Without an atlas name, the sprite has its own file.
  void SetSprite(const std::string& spriteName, const std::string& atlasName) const;

  // Selects one of the looks that the button's template defines. Templates may call it, too.
  void SetStyle(UiStyle style) { _styleController.SetValue(style); }
  // The colours of the current look. Null if the button has no style controller.
  engine::AssetRef<ColorButtonStylePresetAsset> GetStylePreset() const;
  void SetStylePreset(const engine::AssetRef<ColorButtonStylePresetAsset>& preset) const;

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager* manager) override { _guidelineManager = manager; }
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override { return &Object(); }
  bool GetGuidelineVisible() const;
  // The guideline's mark is hidden together with the button.
  void SetGuidelineVisible(bool visible, const meta::AbstractQuestGuidelineNotificationData* notification) override;

  engine::PointerKinds Handles() const override;
  void OnPointer(engine::PointerKind kind, engine::PointerEvent& e) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Button& Button() const { return *Find<engine::Button>(); }
  void OnButtonClicked();
  void StartOperation();
  void UpdateAlertAnimation() const;
  void UpdateGuidelineAnimation() const;

  mutable engine::EventList _onClick;
  mutable engine::EventList _notInteractableClick;
  uint64_t _clickedFrame = 0;

  engine::LocalizedString _name;  // the template's name, unless code has set a name earlier
  std::vector<engine::Ref<engine::LocalizedText>> _nameLabels;
  FadeAnimation _fadeAnimation;  // fades the name
  uint32_t _nameHash = 0;        // the hash of the name that was set last
  engine::Ref<BaseView> _busyIndicator;
  engine::Ref<BaseView> _disableOverlay;
  engine::Ref<AssetImageController> _assetImageController;
  UiStyleConfig<UiStyle, ColorButtonStylePresetAsset> _styleController;

  engine::Ref<BaseView> _alertView;
  engine::Ref<engine::ClipPlayer> _alertAnimation;
  bool _playAlertAnimation = false;

  engine::Ref<BaseView> _guidelineView;
  std::vector<engine::Ref<engine::ClipPlayer>> _additionalGuidelineAnimations;
  battle::IQuestGuidelineManager* _guidelineManager = nullptr;

  // With true, the button takes part in drags, and passes them on to the list that contains it.
  bool _preventClickWhenDragged = false;
  bool _dragged = false;

  std::function<engine::Task<>()> _onClickAsyncHandler;
  bool _isTaskInProgress = false;
  mutable bool _isInteractable = true;  // apart from operations
  mutable bool _isOperationInProgress = false;
};

}  // namespace ui
