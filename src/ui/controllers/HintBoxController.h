#pragma once

#include <functional>
#include <optional>

#include "engine/locale/LocalizedString.h"
#include "engine/tween/Tween.h"
#include "meta/quests/messages/QuestBoxConfigurations.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class CanvasGroup;
class Label;
class RectTransform;
}  // namespace engine

namespace ui {

class ButtonController;

// The speech box of tutorials and quests: a short text that closes with its button, or by itself after a while.
class HintBoxController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HintBoxController)
  using HideAnimationType = meta::QuestHintBoxConfiguration::HideAnimationType;
  using FontSize = meta::QuestHintBoxConfiguration::FontSize;

  struct Configuration {
    bool IsEmpty = false;  // shows nothing, as a pause
    HideAnimationType CloseAnimation = HideAnimationType::Default;
    float Duration = 0;  // seconds until a hint closes by itself if it is empty or has no button; 0: never
    float BackgroundOpacity = 0;
    bool ShowButton = false;
    std::optional<engine::LocalizedString> ButtonText;  // nothing: keeps the current text
    std::optional<FontSize> Font;                       // nothing: keeps the current font
    std::function<void()> CloseCallback;
  };
  void ShowHint(const engine::LocalizedString& message, const Configuration& configuration);
  // Only changes the text: everything else stays the same.
  void ShowHint(const engine::LocalizedString& message);

  // Sets the seconds until the box closes by itself, counted from the end of its opening. Nothing or 0 changes nothing.
  void SetTime(std::optional<float> seconds);
  // The box no longer closes by itself.
  void StopAnimation() { _autoHideSequence.Kill(); }
  void SetAnimation(HideAnimationType closeAnimation) { _closeAnimationType = closeAnimation; }
  void SetFontSize(std::optional<FontSize> fontSize) const;  // nothing: keeps the current size
  void SetButtonInteractable(bool interactable) const;

  // Opening and closing are animated.
  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Show();
  void Hide();

  engine::Ref<engine::Label> _label;
  engine::Ref<ButtonController> _button;
  engine::Ref<engine::CanvasGroup> _canvasGroup;
  engine::Ref<engine::CanvasGroup> _labelCanvasGroup;
  engine::Ref<engine::CanvasGroup> _buttonCanvasGroup;
  engine::Ref<engine::RectTransform> _contentRect;
  bool _useAnimation = true;
  float _animationTime = 0.25f;  // seconds of one step of the animation
  engine::Vec2 _hidePosition{0, -100};
  engine::Vec2 _showFromScale{0.5f, 1};
  float _smallFontSize = 25;
  float _mediumFontSize = 35;
  float _largeFontSize = 40;

  engine::Tween _sequence;
  engine::Tween _autoHideSequence;
  bool _isEmpty = false;
  bool _hasButton = false;
  HideAnimationType _closeAnimationType = HideAnimationType::Default;
  std::function<void()> _closeCallback;
};

}  // namespace ui
