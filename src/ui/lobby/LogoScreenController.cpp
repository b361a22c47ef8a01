/*
 * Shows the progress of the content update on the logo screen and follows the logo animation to
 * its end. SetUpdatingState comes first, since the progress setters use the text of the state that
 * was set last, and SetUpdateFinished hides the progress and sets a flag on the animator.
 * Independently of that, OnUpdate compares the tag of the animator's current state with the last
 * one it saw. SwitchTo stores each change and, if configured, brings up the loading transition
 * when the animation is over.
 */
#include "ui/lobby/LogoScreenController.h"

#include "battle/client/loading/SceneManager.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "engine/anim/Animator.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "engine/ui/Label.h"
#include "ui/controllers/progress/StopwatchController.h"

namespace ui {

using battle::TextOf;

namespace {

const engine::Logger kLog = engine::Logger::Get("LogoScreenController");

// Returns the part of the text's key that stands for the state.
std::string_view KeyOf(LogoScreenController::UpdatingState state) {
  using enum LogoScreenController::UpdatingState;
  switch (state) {
    case UpdatingCatalogs:
      return "updating-catalogs";
    case DownloadingContent:
      return "downloading-content";
    case ProcessingResources:
      return "processing-resources";
    case GettingInfo:
      break;
  }
  // Reached for GettingInfo, and also for a value that matches no case.
  return "getting-info";
}

std::string ToText(core::Progress::Amount amount) {
  constexpr const char* kUnits[] = {"B", "KB", "MB", "GB"};
  char text[32];
  // The unit is used as an index, so its enumeration has to run from bytes to gigabytes in the
  // order of kUnits. An amount of 1.5 in megabytes becomes 1.5MB. Text that doesn't fit the buffer
  // is cut off.
  std::snprintf(text, sizeof text, "%.1f%s", double{amount.Value}, kUnits[static_cast<size_t>(amount.Unit)]);
  return text;
}

}  // namespace

// These are hashes of tags: OnUpdate compares them with the tag of the animator's state, not with
// its name.
const int32_t LogoScreenController::AnimationState::Intro = battle::Utils::StringToHash("Intro");
const int32_t LogoScreenController::AnimationState::Idle = battle::Utils::StringToHash("Idle");
const int32_t LogoScreenController::AnimationState::Outro = battle::Utils::StringToHash("Outro");

void LogoScreenController::Describe(engine::TypeBuilder<LogoScreenController>& t) {
  using Self = LogoScreenController;
  t.Base<Component>().Mark(engine::Steps::kUpdate);
  t.Field("_showLoadingTransitionAfterFinish", &Self::_showLoadingTransitionAfterFinish);
  t.Field("_fallbackLoadingTransitionView", &Self::_fallbackLoadingTransitionView);
  t.Field("_loadingProgressBar", &Self::_loadingProgressBar);
  t.Field("_updateView", &Self::_updateView);
  t.Field("_logoAnimator", &Self::_logoAnimator);
  t.Field("_stopwatchController", &Self::_stopwatchController);
  t.Field("_currentTitle", &Self::_currentTitle);
  t.Field("_currentUpdatingStateLable", &Self::_currentUpdatingStateLable);
}

// Until this has been called, SwitchTo uses the fallback view for the loading transition.
void LogoScreenController::SetSceneManager(battle::SceneManager& sceneManager) {
  _sceneManager = &sceneManager;
  if (StopwatchController* stopwatch = _stopwatchController.Get()) stopwatch->StartStopwatch();
}

// --- Progress of the content update

void LogoScreenController::SetUpdatingState(UpdatingState state) {
  _updatingState = state;
  // Just the processing of resources counts as loading; the other states share the title of a
  // download.
  const bool isLoading = state == UpdatingState::ProcessingResources;
  SetText(_currentTitle, TextOf("Logo", isLoading ? "loading-resources" : "downloading-update"));
  // Replaces the amounts of the previous state. ShowProgress picks its text by _updatingState,
  // which is why that is set first.
  ShowProgress({}, "0", "0");
  if (engine::SceneObject* view = _updateView.Get()) view->SetActive(true);
}

void LogoScreenController::SetUpdateProgress(const core::Progress& progress) {
  // Cuts the fraction off instead of rounding: 7.9 is shown as 7.
  const auto toText = [](float value) { return std::to_string(static_cast<int64_t>(value)); };
  ShowProgress(progress, toText(progress.Current), toText(progress.Target));
}

void LogoScreenController::SetUpdateProgressInBytes(const std::optional<core::Progress>& progress) {
  // Without a progress, the text and the bar stay as they are.
  if (progress) ShowProgress(*progress, ToText(progress->ConvertCurretBytes()), ToText(progress->ConvertTargetBytes()));
}

void LogoScreenController::ShowProgress(const core::Progress& progress, const std::string& current,
                                        const std::string& target) const {
  SetText(_currentUpdatingStateLable, TextOf("Logo", KeyOf(_updatingState), {current, target}));
  // The bar takes a fraction: 45 percent fill 0.45 of it.
  if (engine::Image* bar = _loadingProgressBar.Get()) bar->SetFillAmount(progress.GetPercent() / 100);
}

void LogoScreenController::SetUpdateFinished() {
  if (engine::SceneObject* view = _updateView.Get()) view->SetActive(false);
  // The end of the update isn't the end of the screen: OnUpdate still waits until the animation is
  // over.
  if (engine::Animator* animator = _logoAnimator.Get())
    animator->SetBool(battle::Utils::StringToHash("LoadingFinished"), true);
}

// --- The animation

void LogoScreenController::OnUpdate() {
  const engine::Animator* animator = _logoAnimator.Get();
  // Finished is final. The animator isn't read again after it, so the transition is brought up
  // just once.
  if (_currentState == AnimationState::Finished || !animator) return;
  const int32_t state = animator->CurrentState(0).tag;
  if (state == _currentState) return;
  // The animation's last state has no tag. After a slow frame, it can follow without the outro in between.
  const bool isOver = _currentState == AnimationState::Outro || (state == 0 && _currentState != 0);
  // A change from Idle to tag 0 is the end, and so is any change after Outro. A 0 before the first
  // tag is not: the step from 0 to Intro just stores Intro.
  SwitchTo(isOver ? AnimationState::Finished : state);
}

void LogoScreenController::SwitchTo(int32_t state) {
  // Stored even if no transition is wanted, because OnUpdate stops by this value.
  _currentState = state;
  if (state != AnimationState::Finished || !_showLoadingTransitionAfterFinish) return;
  kLog.Info("Finished logo animation");
  if (_sceneManager) {
    _sceneManager->SetLoadingTransitionVisible(true, false, false);
  } else if (engine::SceneObject* view = _fallbackLoadingTransitionView.Get()) {
    view->SetActive(true);
  }
}

}  // namespace ui
