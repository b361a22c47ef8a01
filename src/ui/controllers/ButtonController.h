#pragma once

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "engine/locale/LocalizedString.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/FadeAnimation.h"
#include "ui/framework/UiStyleConfig.h"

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
  // For buttons that tell why they can't be used.
  engine::EventList& NotInteractableClick() const { return _notInteractableClick; }
  // As if the player did.
  void Click() const { Button().Click(); }
  bool IsInteractable() const { return Button().IsInteractable(); }
  void SetInteractable(bool interactable) const { Button().SetInteractable(interactable); }

  // What a click begins, besides raising its event. The button is busy until the task has ended, however it does.
  void SetAsyncOnClickHandler(std::function<engine::Task<>()> handler) { _onClickAsyncHandler = std::move(handler); }

  // Animated, the former name makes way for another one. An empty name changes nothing.
  void SetName(const engine::LocalizedString& name, bool animate = false);
  // Until the next name is set.
  void SetNameVisible(bool visible) const;
  // Not to be clicked, and showing instead of its name that something is under way.
  void SetOperationInProgress(bool inProgress) const;
  void SetAlertVisible(bool visible);
  void SetDisableOverlayVisible(bool visible) const;
  // The icon; without an atlas it is a file of its own.
  void SetSprite(const std::string& spriteName, const std::string& atlasName) const;

  // One of the looks that its template has for it; templates may call it, too.
  void SetStyle(UiStyle style) { _styleController.SetValue(style); }
  // Any other look. None without a style controller on the button.
  engine::AssetRef<ColorButtonStylePresetAsset> GetStylePreset() const;
  void SetStylePreset(const engine::AssetRef<ColorButtonStylePresetAsset>& preset) const;

  void OnAddToGuidelineManager(battle::IQuestGuidelineManager* manager) override { _guidelineManager = manager; }
  engine::SceneObject* GetElementObject() override { return &Object(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override { return &Object(); }
  bool GetGuidelineVisible() const;
  // The mark goes when the button does.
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

  engine::LocalizedString _name;  // the first one, unless code was faster
  std::vector<engine::Ref<engine::LocalizedText>> _nameLabels;
  FadeAnimation _fadeAnimation;  // of the name
  uint32_t _nameHash = 0;        // of the one that was set last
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

  // The button takes part in drags then, and passes them on to the list that it is in.
  bool _preventClickWhenDragged = false;
  bool _dragged = false;

  std::function<engine::Task<>()> _onClickAsyncHandler;
  bool _isTaskInProgress = false;
};

}  // namespace ui
