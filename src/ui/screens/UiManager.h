#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "battle/client/services/IUiManager.h"
#include "engine/assets/AssetService.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tween/Tween.h"

namespace core {
class EventManager;
}
namespace engine {
class Canvas;
class Image;
}  // namespace engine

namespace ui {

class AbstractController;
class MessageBox;

// What the screens of a place stand on: the canvas of the ordinary ones and, in front of it, that of the modal ones, of
// which only the latest is seen, before a dark background. One for each state of the client that has screens.
class UiManager final : public engine::Component, public engine::IInjectable, public battle::IUiManager {
 public:
  ENGINE_TYPE(UiManager)

  // From now on it hears of the client's events whether the player may do anything, and tells there when the last modal
  // screen is gone.
  void InjectFrom(engine::Scope& scope) override;
  void Shutdown();

  engine::Canvas& BaseCanvas() const;
  bool IsModalCanvasVisible() const;

  // In front of all others until it becomes invisible; then it returns to its place. A configured opacity of the
  // background is used when none is given.
  void ShowModal(AbstractController& controller, std::optional<float> backgroundOpacity = {});
  // Shows it there beside them, for as long as there are any. Whoever asks for it puts it back.
  void ShowModalWithoutRegistration(AbstractController& controller);
  // Whether nothing is in front that the player has to read first.
  bool IsAbleToDisplayMessage() const;

  using battle::IUiManager::ShowMessageBox;
  void ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                      bool showCancelButton = false, std::function<void()> cancel = {}) override {
    ShowMessageBox(messageConfiguration, std::move(confirm), showCancelButton, std::move(cancel), {});
  }
  // The same with a third button, which only closes it.
  void ShowMessageBox(const battle::MessageBoxConfiguration& messageConfiguration, std::function<void()> confirm,
                      bool showCancelButton, std::function<void()> cancel, std::function<void()> close);

  // Whoever forbids input has to allow it again: all of them have to agree before the player can do anything. Only
  // scripts call it by events; screens take an InputLock.
  void SetInputEnabled(bool value);

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;

 private:
  struct Modal {
    engine::Ref<AbstractController> Controller;
    engine::Ref<engine::SceneObject> Parent;  // where it was before
    float BackgroundOpacity;
    bool IsHidden = false;  // below another one
  };

  MessageBox& TakeMessageBox();
  void ShowBackground(float opacity);
  void FinishModals();
  void UpdateInput() const;

  engine::Ref<engine::Canvas> _baseCanvas;
  engine::Ref<engine::Canvas> _modalCanvas;
  engine::Ref<engine::Image> _modalFade;
  engine::Ref<engine::SceneObject> _hiddenBuffer;  // inactive
  engine::AssetRef<engine::Template> _messageBoxTemplate;
  float _overlayBackgroundOpacity = 0.97f;
  float _fadeDuration = 0.3f;  // seconds

  core::EventManager* _eventManager = nullptr;
  std::vector<Modal> _modals;  // the last one is in front
  std::vector<engine::Ref<MessageBox>> _freeMessageBoxes;
  engine::Tween _fadeAnimation;
  int _inputLocks = 0;
};

}  // namespace ui
