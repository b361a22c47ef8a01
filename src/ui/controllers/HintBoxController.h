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

// The speech box of tutorials and quests: a short text that goes with its button, or by itself after a while.
class HintBoxController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(HintBoxController)
  using HideAnimationType = meta::QuestHintBoxConfiguration::HideAnimationType;
  using FontSize = meta::QuestHintBoxConfiguration::FontSize;

  struct Configuration {
    bool IsEmpty = false;  // nothing is seen: a pause
    HideAnimationType CloseAnimation = HideAnimationType::Default;
    float Duration = 0;  // seconds until it goes by itself, if it is empty or has no button; 0: never
    float BackgroundOpacity = 0;
    bool ShowButton = false;
    std::optional<engine::LocalizedString> ButtonText;  // none: as it was
    std::optional<FontSize> Font;                       // the same
    std::function<void()> CloseCallback;
  };
  void ShowHint(const engine::LocalizedString& message, const Configuration& configuration);
  // Only another text: all else stays as it was.
  void ShowHint(const engine::LocalizedString& message);

  // Seconds until it goes by itself, which begin once it is shown whole; none or 0 changes nothing.
  void SetTime(std::optional<float> seconds);
  // It stays.
  void StopAnimation() { _autoHideSequence.Kill(); }
  void SetAnimation(HideAnimationType closeAnimation) { _closeAnimationType = closeAnimation; }
  void SetFontSize(std::optional<FontSize> fontSize) const;  // none: as it was
  void SetButtonInteractable(bool interactable) const;

  // Both take their time.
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
  float _animationTime = 0.25f;  // seconds of a step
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
