#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "core/time/Progress.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

namespace battle {
class SceneManager;
}

namespace ui {

class StopwatchController;

// The first screen of the game. Shows the name of the game, and the progress of loading the content.
class LogoScreenController final : public engine::Component {
 public:
  ENGINE_TYPE(LogoScreenController)

  enum class UpdatingState : int32_t { GettingInfo, UpdatingCatalogs, DownloadingContent, ProcessingResources };
  // The tags of the animator's states, and Finished for the end of the animation.
  struct AnimationState {
    static const int32_t Intro;
    static const int32_t Idle;  // lasts until SetUpdateFinished
    static const int32_t Outro;
    static constexpr int32_t Finished = -1;
  };

  // Also starts the shown time.
  void SetSceneManager(battle::SceneManager& sceneManager);
  void SetUpdatingState(UpdatingState state);
  void SetUpdateProgress(const core::Progress& progress);
  void SetUpdateProgressInBytes(const std::optional<core::Progress>& progress);
  void SetUpdateFinished();

  int32_t CurrentState() const { return _currentState; }  // a value of AnimationState

  void OnUpdate() override;

 private:
  void SwitchTo(int32_t state);
  void ShowProgress(const core::Progress& progress, const std::string& current, const std::string& target) const;

  bool _showLoadingTransitionAfterFinish = false;
  engine::Ref<engine::SceneObject> _fallbackLoadingTransitionView;
  engine::Ref<engine::Image> _loadingProgressBar;
  engine::Ref<engine::SceneObject> _updateView;
  engine::Ref<engine::Animator> _logoAnimator;
  engine::Ref<StopwatchController> _stopwatchController;
  engine::Ref<engine::Label> _currentTitle;
  engine::Ref<engine::Label> _currentUpdatingStateLable;

  battle::SceneManager* _sceneManager = nullptr;  // the only one of the process
  UpdatingState _updatingState = UpdatingState::GettingInfo;
  int32_t _currentState = 0;
};

}  // namespace ui
