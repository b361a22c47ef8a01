#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/client/services/IUiManager.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tween/Tween.h"

namespace battle {
class ICameraManager;
}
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

// What the screens of a place stand on: the canvas of the ordinary ones and, in front of it, that of the modal ones and
// that of overlays. Of these only the latest is seen, a modal one before a dark background. One for each state of the
// client that has screens.
class UiManager final : public engine::Component, public engine::IInjectable, public battle::IUiManager {
 public:
  ENGINE_TYPE(UiManager)

  // From now on it hears of the client's events whether the player may do anything, and tells there when the last modal
  // screen is gone.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

  engine::Canvas& BaseCanvas() const;
  bool IsModalCanvasVisible() const;

  // The cameras of the place, as long as it has any: null before they go.
  void SetCameraManager(battle::ICameraManager* cameraManager);
  // While a screen covers everything, the world below it isn't drawn.
  void SetFullScreenViewIsVisible(bool fullScreen);

  // In front of all others until it becomes invisible; then it returns to its place. A configured opacity of the
  // background is used when none is given. Screens fill the canvas as they filled their parent, unless they keep their
  // place in the world.
  void ShowModal(AbstractController& controller, std::optional<float> backgroundOpacity = {},
                 bool keepWorldPosition = false);
  void ShowModalWithFade(AbstractController& controller, std::optional<float> backgroundOpacity = {},
                         bool keepWorldPosition = false);
  // The same without a background: the ordinary screens can still be used.
  void ShowOverlay(AbstractController& controller, bool keepWorldPosition = false);
  // Shows it beside the modal ones, for as long as there are any. Whoever asks for it puts it back.
  void ShowModalWithoutRegistration(AbstractController& controller, bool keepWorldPosition = false);
  // The player has to wait, and reads for what.
  void ShowLoading(const engine::LocalizedString& message);
  void HideLoading();
  // Whether nothing is in front that the player has to read first.
  bool IsAbleToDisplayMessage() const;

  using battle::IUiManager::ShowMessageBox;
  void ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                      bool showCancelButton = false, std::function<void()> cancel = {}) override {
    ShowMessageBox(messageConfiguration, std::move(confirm), showCancelButton, std::move(cancel), false, {});
  }
  // With a third button, which only closes it. The box is the caller's until it closes.
  MessageBox& ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                             bool showCancelButton, std::function<void()> cancel, bool showCloseButton,
                             std::function<void()> close);
  // The texts replace those of the configuration.
  MessageBox& ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration,
                             const std::optional<engine::LocalizedString>& confirmText, std::function<void()> confirm,
                             bool showCancelButton, const std::optional<engine::LocalizedString>& cancelText,
                             std::function<void()> cancel, bool showCloseButton, std::function<void()> close);
  // Without a configuration; the styles are numbers of the box's template.
  MessageBox& ShowMessageBox(const engine::LocalizedString& message, std::function<void()> confirm,
                             bool showCancelButton, std::function<void()> cancel, bool showCloseButton,
                             int32_t confirmButtonStyle, int32_t cancelButtonStyle);
  void ShowMessageBox(const std::string& message, std::function<void()> confirm, bool showCancelButton,
                      std::function<void()> cancel, bool showCloseButton, int32_t confirmButtonStyle,
                      int32_t cancelButtonStyle);

  // Whoever forbids input has to allow it again: all of them have to agree before the player can do anything. Only
  // scripts call it by events; screens take an InputLock.
  void SetInputEnabled(bool value);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Modal {
    engine::Ref<AbstractController> Controller;
    engine::Ref<engine::SceneObject> Parent;  // where it was before, and how it lay there
    engine::Vec2 SizeDelta;
    engine::Vec2 AnchoredPosition;
    engine::Quat LocalRotation;
    engine::Ref<engine::Canvas> TargetCanvas;
    float BackgroundOpacity;
    bool IsHidden = false;  // below another one
  };

  void Show(AbstractController& controller, const engine::Ref<engine::Canvas>& canvas, float backgroundOpacity,
            bool keepWorldPosition);
  static void Restore(const Modal& modal);
  MessageBox& TakeMessageBox();
  void ShowBackground(float opacity, bool fadeEnabled);
  void FinishModals();
  void UpdateInput() const;

  engine::Ref<engine::Canvas> _baseCanvas;
  engine::Ref<engine::Canvas> _overlayCanvas;
  engine::Ref<engine::Canvas> _modalCanvas;
  engine::Ref<AbstractController> _loadingOverlay;
  engine::Ref<engine::LocalizedText> _loadingLocalizedString;
  engine::Ref<engine::Image> _modalFade;
  engine::Ref<engine::SceneObject> _hiddenBuffer;  // inactive
  engine::AssetRef<engine::Template> _messageBoxTemplate;
  engine::Ref<engine::Camera> _uiCamera;  // shows nothing but the background of full screens
  bool _useCameraStack = true;            // the world is drawn below them all the same
  float _overlayBackgroundOpacity = 0.97f;
  float _fadeDuration = 0.3f;  // seconds

  engine::Scope* _container = nullptr;  // gives message boxes their services
  core::EventManager* _eventManager = nullptr;
  battle::ICameraManager* _cameraManager = nullptr;
  bool _isFullScreen = false;
  std::vector<Modal> _modals;  // the last one is in front
  std::vector<engine::Ref<MessageBox>> _freeMessageBoxes;
  engine::Tween _fadeAnimation;
  bool _fadeIsActivated = false;  // the background last changed slowly, so it goes slowly, too
  int _inputLocks = 0;
};

}  // namespace ui
