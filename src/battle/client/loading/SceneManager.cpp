/*
 * Loads the list of scenes and switches from one scene to another, with a loading scene and a
 * transition view in between if asked. LoadScene finds the description, LoadSceneInternal guards
 * the state of the switch, PerformLoadingAsync orders the steps, and Load handles a single engine
 * scene. Scenes that may not appear yet wait in _operationToActivate until the whole set is
 * loaded. _currentScene names the target from the start of a switch, and its IsLoaded flag tells
 * whether the switch is over. InitAsync has to finish first, because the searches need the
 * container.
 */
#include "battle/client/loading/SceneManager.h"

#include <algorithm>

#include "battle/client/loading/ILoadingTransitionController.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/stage/scene/AssetLoadUtils.h"
#include "core/time/ScreenSleepManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/tasks/FrameWaits.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("SceneManager");

constexpr std::string_view kLoadingTransitionAddress = "UI/Screens/LoadingScreenTransitionView";

// A value outside the two enumerators ends in the exception instead of a silent default.
engine::SceneMode AsLoadSceneMode(SceneDescription::LoadingMode loadingMode) {
  switch (loadingMode) {
    case SceneDescription::LoadingMode::Single:
      return engine::SceneMode::Single;
    case SceneDescription::LoadingMode::Additive:
      return engine::SceneMode::Additive;
  }
  throw engine::OutOfRange("loadingMode");
}

// Compares paths, as SceneLoadingData::Name holds a path and not the short name of a scene.
bool IsLoadedInEngine(std::string_view path) {
  return std::ranges::any_of(engine::LoadedScenes(), [&](engine::Scene* scene) { return scene->Path() == path; });
}

}  // namespace

// The tasks use members of this object, so they end before the members go. The transition view is
// kept across scene loads, so it is released here explicitly.
SceneManager::~SceneManager() {
  EndTasks();
  if (_loadingTransition) engine::ReleaseInstance(_loadingTransition);
}

void SceneManager::InitializeFrom(AnalyticManager& analyticManager, core::ScreenSleepManager& screenSleepManager) {
  _analyticManager = &analyticManager;
  _screenSleepManager = &screenSleepManager;
}

// The analytic manager tells which client is calling. If a second client has called InitializeFrom
// since, the pointers belong to that one, and the call of the first changes nothing.
void SceneManager::ReleaseFrom(const AnalyticManager& analyticManager) {
  if (_analyticManager != &analyticManager) return;
  _analyticManager = nullptr;
  _screenSleepManager = nullptr;
}

// The first call decides the path; the path of a later call is ignored.
engine::Task<> SceneManager::InitAsync(std::string sceneDescriptionsContainerPath) {
  if (!_initializationTask) _initializationTask = Initialize(std::move(sceneDescriptionsContainerPath));
  return _initializationTask;
}

engine::Task<> SceneManager::Initialize(std::string sceneDescriptionsContainerPath) {
  // The callback has to store the container before the task goes on, since Descriptions() throws
  // without it.
  engine::Task<> load = AssetLoadUtils::LoadAssetWithCallback<SceneDescriptionsContainer>(
      *this, std::move(sceneDescriptionsContainerPath),
      [this](auto container) { _sceneDescriptionsContainer = container; });
  co_await load;

  // The scene that is active at the start counts as loaded, so IsSwitching() is false and a first
  // LoadScene is accepted. If the list doesn't know it, it keeps its name and the default Id.
  _currentScene = Scene{.Name = engine::ActiveScene().Name(), .IsLoaded = true};
  const SceneDescription* description = Descriptions().Find(_currentScene->Name);
  if (!description) co_return;
  _currentScene->Id = description->Id;
  for (const SceneDescription::SceneLoadingData& scene : description->AdditionalScenes) co_await Load(scene, true);
}

engine::Task<> SceneManager::InitLoadingTransitionAsync() {
  if (!_loadingTransitionTask) _loadingTransitionTask = CreateLoadingTransition();
  return _loadingTransitionTask;
}

// The instance is kept across loads, so one creation lasts through later scene switches.
engine::Task<> SceneManager::InitRenderFeaturesAsync() {
  if (!_renderFeaturesTask)
    _renderFeaturesTask = AssetLoadUtils::InstantiateWithCallback(*this, "Rendering/Features", engine::KeepAcrossLoads);
  return _renderFeaturesTask;
}

engine::Task<> SceneManager::CreateLoadingTransition() {
  engine::InstanceLoad load = engine::InstantiateAsync(kLoadingTransitionAddress);
  while (!load.IsDone()) co_await engine::NextFrame();
  // The exception fails the stored task, so whoever awaits InitLoadingTransitionAsync learns of
  // it.
  if (!load.Result().succeeded) throw engine::Error("Failed to load " + std::string(kLoadingTransitionAddress));
  _loadingTransition = load.Result().object;
  // The view starts hidden; SetLoadingTransitionVisible shows it when a switch needs it.
  _loadingTransition->SetActive(false);
  engine::KeepAcrossLoads(*_loadingTransition);
}

// An unknown name comes back as a failed task, so the caller sees it when awaiting. If the list
// isn't loaded yet, Descriptions() throws directly from this call instead.
engine::Task<> SceneManager::LoadScene(std::string_view name, bool isServer, bool requireLoadingScene,
                                       std::function<void()> onLoadingFinishedCallback) {
  if (const SceneDescription* description = Descriptions().Find(name))
    return LoadSceneInternal(*description, isServer, requireLoadingScene, std::move(onLoadingFinishedCallback));
  engine::TaskSource<> unknown;
  unknown.Fail(std::make_exception_ptr(engine::Error("Can't find scene " + std::string(name))));
  return unknown.GetTask();
}

engine::Task<> SceneManager::LoadSceneInternal(const SceneDescription& description, bool isServer,
                                               bool requireLoadingScene,
                                               std::function<void()> onLoadingFinishedCallback) {
  // This check stands before the guard below. A refused call thus leaves the state of the running
  // switch alone; with the guard already set, it would reset the other switch's scene.
  if (IsSwitching()) throw engine::NotImplemented("Not implemented");
  // IsLoaded starts as false, which makes IsSwitching() true until the end of the loading.
  _currentScene = Scene{description.Id, description.Name};
  // After a failure there is no current scene, and another one can be loaded.
  engine::ScopeGuard onFailure([this] {
    _currentScene.reset();
    // Drops the held loads of the failed switch, so the next one doesn't activate them.
    _operationToActivate.clear();
  });
  if (_analyticManager) _analyticManager->SceneLoadingStarted(description.Name);
  const engine::Stopwatch stopwatch;
  kLog.Info("Start loading current scene {SceneName}", description.Name);
  if (requireLoadingScene) co_await LoadLoadingScene();
  co_await PerformLoadingAsync(description, requireLoadingScene, isServer);
  // From here on the scene counts as loaded, even if the callback throws. The flag is set before
  // the callback, which can therefore already rely on IsSceneLoaded or ask for another scene.
  onFailure.Dismiss();
  _currentScene->IsLoaded = true;
  if (onLoadingFinishedCallback) onLoadingFinishedCallback();
  kLog.Info("Loading finished {SceneName}", description.Name);
  // The pointer is tested again, because ReleaseFrom may have cleared it while the scene was
  // loading.
  if (_analyticManager) _analyticManager->SceneLoaded(description.Name, stopwatch.Seconds());
}

// Covers the picture before the loading scene replaces the old one. Activation isn't immediate, so
// the loop waits until the loading scene really is the active one.
engine::Task<> SceneManager::LoadLoadingScene() {
  SetLoadingTransitionVisible(true, false, false);
  const SceneDescription* loadingScene = GetLoadingScene();
  if (!loadingScene) throw engine::InvalidOperation("There is no loading scene");
  co_await Load(loadingScene->MainScene, true);
  while (engine::ActiveScene().Path() != loadingScene->MainScene.Name) co_await engine::NextFrame();
  engine::UnloadUnusedAssets();  // the old scene is unloaded now
}

// There are three cases. Without a loading scene, each load is activated at once. With one and no
// additional scenes, the main scene is held back until the minimum time is over. With one and
// additional scenes, the main scene is activated first and only the additional ones are held.
engine::Task<> SceneManager::PerformLoadingAsync(const SceneDescription& description, bool withLoadingScene,
                                                 bool isServer) {
  const engine::Stopwatch stopwatch;
  const bool activateAdditional = !withLoadingScene;
  const bool activateMain = !withLoadingScene || description.HasAdditionalScenes();

  co_await Load(description.MainScene, activateMain);
  if (activateMain) SetLoadingTransitionVisible(true, false, false);
  for (const SceneDescription::SceneLoadingData& scene : description.AdditionalScenes) {
    if (scene.IsServerOnly && !isServer) continue;
    co_await Load(scene, activateAdditional);
  }

  // The time counts from the start of this method, so loading the loading scene isn't included. If
  // the scenes took 1.2 seconds, the rest is 1.8 and the delay 1800 milliseconds; after 4 seconds
  // the rest is -1 and nothing is added.
  const double rest = kMinLoadingTime - stopwatch.Seconds();
  if (withLoadingScene && rest > 0) {
    co_await engine::Delay(rest * 1000);
  }
  // The held main scene appears with the next line, so the transition has to cover the screen
  // before that.
  if (!activateMain) SetLoadingTransitionVisible(true, false, false);
  // Lifts the hold in the order of loading. The list is emptied for the next switch, and the loop
  // below polls until the main scene is active, so the task doesn't end early.
  for (engine::SceneLoad& operation : _operationToActivate) operation.AllowActivation();
  _operationToActivate.clear();

  while (engine::ActiveScene().Path() != description.MainScene.Name) co_await engine::Delay(kSceneProgressCheckDelay);
}

// Ends when the scene is loaded and its activation is either allowed or left to
// _operationToActivate.
engine::Task<> SceneManager::Load(const SceneDescription::SceneLoadingData& scene, bool activate) {
  const engine::SceneMode mode = AsLoadSceneMode(scene.LoadingMode);
  if (scene.LoadingSourceType == SceneDescription::LoadingSourceType::ByAddress) throw engine::NotImplemented();
  if (scene.LoadingSourceType != SceneDescription::LoadingSourceType::InBuild)
    throw engine::OutOfRange("LoadingSourceType");
  // A scene that is loaded already isn't loaded a second time, and nothing is added to the held
  // loads.
  if (IsLoadedInEngine(scene.Name)) co_return;

  kLog.Info("Loading built in scene {SceneName} mode {Mode}", scene.Name, scene.LoadingMode);
  // The operation waits for AllowActivation, so a progress of 0.9 counts as finished here: at 0.85
  // the loop sleeps another 100 milliseconds, at 0.9 it ends.
  engine::SceneLoad operation = engine::LoadScene(scene.Name, mode, true);
  while (operation.Progress() < kSceneLoadingProgressFinished) co_await engine::Delay(kSceneProgressCheckDelay);
  if (operation.HasFailed()) throw engine::Error("Failed to load " + scene.Name);
  if (activate) {
    operation.AllowActivation();
  } else {
    _operationToActivate.push_back(operation);
  }
}

// During a switch _currentScene already carries the name of the target, so the name alone isn't
// enough.
bool SceneManager::IsSceneLoaded(std::string_view name) const {
  return _currentScene && _currentScene->IsLoaded && _currentScene->Name == name;
}

const SceneDescription* SceneManager::GetCurrentSceneDescription() const {
  return _currentScene ? Descriptions().Find(_currentScene->Id) : nullptr;
}

const SceneDescription* SceneManager::GetLoadingScene() const {
  return Descriptions().FindFirstOf(SceneType::Loading);
}

// A scene that the list doesn't contain counts as Generic.
SceneType SceneManager::GetSceneType(const Scene& scene) const {
  const SceneDescription* description = Descriptions().Find(scene.Id);
  return description ? description->Type : SceneType::Generic;
}

// The reference points into the container, so copy the name if it has to outlive the container.
const std::string& SceneManager::GetCoreTutorialSceneName() const {
  const SceneDescription* description = Descriptions().FindFirstOf(SceneType::CoreTutorial);
  if (!description) throw engine::InvalidOperation("There is no tutorial scene");
  return description->Name;
}

const SceneDescriptionsContainer& SceneManager::Descriptions() const {
  if (!_sceneDescriptionsContainer) throw engine::InvalidOperation("The scenes are not known yet");
  return *_sceneDescriptionsContainer;
}

// Also requires the parents of the view to be active, while IsLoadingTransitionVisible looks at
// the view's own flag.
bool SceneManager::IsLoadingTransitionActive() const {
  const engine::SceneObject* view = _loadingTransition.Get();
  return view && view->IsActiveInHierarchy();
}

// Either sign is enough: the controller reports visible, or the view itself is switched on.
// Without a controller the view's flag decides alone.
bool SceneManager::IsLoadingTransitionVisible() const {
  const engine::SceneObject* view = _loadingTransition.Get();
  if (!view) return false;
  const auto* controller = view->FindBelow<ILoadingTransitionController>();
  return (controller && controller->IsVisible()) || view->IsActiveSelf();
}

// Each part is optional. Without a view, the sleep setting still changes; without a controller,
// the view is switched on or off directly, and the animation and input arguments have no effect.
void SceneManager::SetLoadingTransitionVisible(bool visible, bool withAnimation, bool shouldUnlockInput) {
  kLog.Debug("SetLoadingTransitionVisible {0}", visible);
  if (engine::SceneObject* view = _loadingTransition.Get()) {
    if (auto* controller = view->FindBelow<ILoadingTransitionController>()) {
      controller->SetVisible(visible, withAnimation, shouldUnlockInput);
    } else {
      view->SetActive(visible);
    }
  }
  if (_screenSleepManager) _screenSleepManager->ForceNoSleep(visible);
}

}  // namespace battle
