#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/client/services/IUiManager.h"
#include "engine/assets/AssetService.h"
#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tween/Tween.h"

namespace battle {
class ICameraManager;
class InputManager;
}  // namespace battle
namespace core {
class EventManager;
}
namespace engine {
class Camera;
class Canvas;
class Image;
class LocalizedText;
}  // namespace engine

namespace ui {

class AbstractController;
class MessageBox;

// The base of all screens of a place: a canvas for ordinary screens and, in front of it, canvases for modal screens and
// for overlays. Only the latest modal screen or overlay is visible; modal screens have a dark background. Each state of
// the client with screens has one UiManager.
class UiManager final : public engine::Component, public engine::IInjectable, public battle::IUiManager {
 public:
  ENGINE_TYPE(UiManager)

  // Also subscribes to the client's events that lock and unlock the player's input. Publishes an event there when the
  // last modal screen has closed.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

  engine::Canvas& BaseCanvas() const;
  // Whether a modal screen is in front, so that nothing else gets input.
  bool HasModal() const;
  // Whether a key has pressed a button in this frame, so that it does nothing else.
  bool HasPressedKeyButton() const { return _hasPressedKeyButton; }
  // Also true while the background of the last modal screen fades out.
  bool IsModalCanvasVisible() const;

  // Sets the cameras of the place. Call it with null before the cameras are destroyed.
  void SetCameraManager(battle::ICameraManager* cameraManager);
  // While a full screen is visible, the world behind it isn't drawn.
  void SetFullScreenViewIsVisible(bool fullScreen);

  // Shows the screen in front of all others until it becomes invisible; then the screen returns to its former place.
  // Without `backgroundOpacity`, uses the configured opacity. The screen keeps its layout relative to the canvas, or
  // its position in the world with `keepWorldPosition`.
  void ShowModal(AbstractController& controller, std::optional<float> backgroundOpacity = {},
                 bool keepWorldPosition = false);
  void ShowModalWithFade(AbstractController& controller, std::optional<float> backgroundOpacity = {},
                         bool keepWorldPosition = false);
  // Shows the screen in front without a background: the player can still use the ordinary screens.
  void ShowOverlay(AbstractController& controller, bool keepWorldPosition = false);
  // Shows the screen beside the modal screens, as long as there are any. The caller has to put it back to its place.
  void ShowModalWithoutRegistration(AbstractController& controller, bool keepWorldPosition = false);
  // Locks the screen while the player has to wait. The message tells the reason.
  void ShowLoading(const engine::LocalizedString& message);
  void HideLoading();
  // Closes all message boxes without calling back. Their questions and refusals are void once the raid is over.
  void CloseMessageBoxes() const;
  // Whether no screen is in front that the player has to read first.
  bool IsAbleToDisplayMessage() const;

  using battle::IUiManager::ShowMessageBox;
  void ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                      bool showCancelButton = false, std::function<void()> cancel = {}) override {
    ShowMessageBox(messageConfiguration, std::move(confirm), showCancelButton, std::move(cancel), false, {});
  }
  // Shows a message with a third button, which only closes it. The caller may change the box until it closes.
  MessageBox& ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                             bool showCancelButton, std::function<void()> cancel, bool showCloseButton,
                             std::function<void()> close);
  // Shows a message whose texts replace those of the configuration.
  MessageBox& ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration,
                             const std::optional<engine::LocalizedString>& confirmText, std::function<void()> confirm,
                             bool showCancelButton, const std::optional<engine::LocalizedString>& cancelText,
                             std::function<void()> cancel, bool showCloseButton, std::function<void()> close);
  // Shows a message without a configuration. The styles are numbers from the box's template.
  MessageBox& ShowMessageBox(const engine::LocalizedString& message, std::function<void()> confirm,
                             bool showCancelButton, std::function<void()> cancel, bool showCloseButton,
                             int32_t confirmButtonStyle, int32_t cancelButtonStyle);
  void ShowMessageBox(const std::string& message, std::function<void()> confirm, bool showCancelButton,
                      std::function<void()> cancel, bool showCloseButton, int32_t confirmButtonStyle,
                      int32_t cancelButtonStyle);

  // Each call with false needs a later call with true: the player's input is only unlocked when all callers have
  // unlocked it. Only scripts use it, through events; screens use an InputLock.
  void SetInputEnabled(bool value);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Modal {
    engine::Ref<AbstractController> Controller;
    engine::Ref<engine::SceneObject> Parent;  // the former parent, and the former layout there
    engine::Vec2 SizeDelta;
    engine::Vec2 AnchoredPosition;
    engine::Quat LocalRotation;
    engine::Ref<engine::Canvas> TargetCanvas;
    float BackgroundOpacity;
    bool IsHidden = false;  // another modal screen covers it
  };

  void Show(AbstractController& controller, const engine::Ref<engine::Canvas>& canvas, float backgroundOpacity,
            bool keepWorldPosition);
  static void Restore(const Modal& modal);
  MessageBox& TakeMessageBox();
  void ShowBackground(float opacity, bool fadeEnabled);
  void FinishModals();
  void UpdateModals();
  void PressKeyButtons();
  void UpdateInput() const;

  engine::Ref<engine::Canvas> _baseCanvas;
  engine::Ref<engine::Canvas> _overlayCanvas;
  engine::Ref<engine::Canvas> _modalCanvas;
  engine::Ref<AbstractController> _loadingOverlay;
  engine::Ref<engine::LocalizedText> _loadingLocalizedString;
  engine::Ref<engine::Image> _modalFade;
  engine::Ref<engine::SceneObject> _hiddenBuffer;  // an inactive object for hidden screens
  engine::AssetRef<engine::Template> _messageBoxTemplate;
  engine::Ref<engine::Camera> _uiCamera;  // only shows the background of full screens
  bool _useCameraStack = true;            // the world is still drawn behind all screens
  float _overlayBackgroundOpacity = 0.97f;
  float _fadeDuration = 0.3f;  // seconds

  engine::Scope* _container = nullptr;  // provides the services for message boxes
  core::EventManager* _eventManager = nullptr;
  battle::InputManager* _inputManager = nullptr;
  battle::ICameraManager* _cameraManager = nullptr;
  engine::Subscription _unopenedAddresses;
  bool _isFullScreen = false;
  bool _hasPressedKeyButton = false;
  std::vector<Modal> _modals;  // the last screen is in front
  std::vector<engine::Ref<MessageBox>> _freeMessageBoxes;
  engine::Tween _fadeAnimation;
  bool _fadeIsActivated = false;  // the background appeared with a fade, so it also fades out
  int _inputLocks = 0;
};

}  // namespace ui
