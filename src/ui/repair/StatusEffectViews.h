#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/tween/Tween.h"
#include "items/model/BodyPartState.h"
#include "ui/framework/data/BaseView.h"

namespace engine {
class CanvasGroup;
class Graphic;
class Label;
class SequencePlayer;
}  // namespace engine
namespace items {
class IHealthDataProvider;
}

namespace ui {

class AbstractProgressBarView;
class SecondsTimerLocalizedView;

// A small mark for something that is wrong with the character.
class AbstractStatusEffectElementView : public BaseView {
 public:
  ENGINE_TYPE(AbstractStatusEffectElementView)

  void SetVisible(bool value) override;
  void Shutdown() { OnShutdown(); }

 protected:
  virtual void OnShutdown() {}

 private:
  bool _inverseVisible = false;  // the mark tells that nothing is wrong
  engine::Ref<engine::SceneObject> _view;
  bool _setSibling = false;  // moves the mark when it is shown: to the end of its row, or else to the start
  bool _asLastSibling = true;
};

// Shows that a body part is jammed, leaks, or is disabled.
class BodyPartStatusEffectElementView final : public AbstractStatusEffectElementView {
 public:
  ENGINE_TYPE(BodyPartStatusEffectElementView)

  // Whether the mark stands for one of these statuses of the body part.
  bool ContainsStatus(int32_t bodyPartId, items::BodyPartStatus status) const;
  void UpdateView(const items::IHealthDataProvider& healthDataProvider, std::span<const int32_t> bodyPartIds);
  // The mark stands for this body part only; by default for any.
  void SetBodyPartId(int32_t id);
  void SetAnyBodyPartId();

  void SetDim(bool value) const;
  void PlayFadeAnimation() const;
  void StopFadeAnimation() const;
  void UpdateTimer(float seconds) const;

 private:
  engine::Ref<engine::SceneObject> _dimOverlay;
  std::vector<int32_t> _ignoredBodyPartIds = {6};
  items::BodyPartStatus _status{};
  bool _anyBodyPart = true;
  int32_t _bodyPartId = 0;
  engine::Ref<SecondsTimerLocalizedView> _timer;
  engine::Ref<engine::SequencePlayer> _fadeAnimation;
  engine::Ref<engine::CanvasGroup> _fadeCanvas;
};

// Shows how much the character carries, and how heavily that weighs on it.
class OverloadStatusEffectElementView final : public AbstractStatusEffectElementView {
 public:
  ENGINE_TYPE(OverloadStatusEffectElementView)

  struct Colors {
    ENGINE_RECORD(Colors)
    engine::Color Normal = {0.6f, 0.6f, 0.6f, 1};
    engine::Color Level1 = {1, 0.8392158f, 0.09803922f, 1};
    engine::Color Level2 = {1, 0.8392158f, 0.09803922f, 1};
    engine::Color Level3 = {1, 0.345098f, 0, 1};
  };

  // Level 0 means that the weight doesn't matter.
  void UpdateView(int32_t weight, int32_t limit, int32_t level);

 private:
  void OnShutdown() override;
  const engine::Color& GetColor(int32_t level) const;

  std::vector<engine::Ref<engine::Graphic>> _colorGraphics;
  Colors _colors;
  std::vector<engine::Ref<engine::SceneObject>> _notificationAnimations;  // restarted when the level rises
  std::string _format = "{0}/{1}";
  engine::Ref<engine::Label> _overallWeight;
  engine::Ref<AbstractProgressBarView> _progressBar;
  int32_t _lastWeight = -1;
  int32_t _lastLevel = -1;
  engine::Tween _counting;
};

}  // namespace ui
