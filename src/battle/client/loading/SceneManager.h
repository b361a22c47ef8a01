#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/client/loading/SceneDescription.h"
#include "engine/assets/Asset.h"
#include "engine/scene/Ref.h"
#include "engine/scene/Scenes.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"

namespace core {
class ScreenSleepManager;
}

namespace battle {

class AnalyticManager;

// A loaded scene of the game.
struct Scene {
  int32_t Id = 0;
  std::string Name;
  bool IsLoaded = false;
};

// Knows the scenes of the game and switches between them, one switch at a time. All game loops of the process share it.
class SceneManager final : public engine::TaskOwner {
 public:
  static constexpr int kSceneProgressCheckDelay = 100;  // milliseconds
  static constexpr float kSceneLoadingProgressFinished = 0.9f;
  static constexpr double kMinLoadingTime = 3;  // in seconds, when the loading scene is shown

  SceneManager() = default;
  ~SceneManager();

  // Call it for clients: the manager uses their services. A dedicated server has none.
  void InitializeFrom(AnalyticManager& analyticManager, core::ScreenSleepManager& screenSleepManager);
  // Call it before the client's services end. Services of another client stay in use.
  void ReleaseFrom(const AnalyticManager& analyticManager);

  // Reads the list of scenes, and loads the assets for the first scene. Further calls return the same task.
  engine::Task<> InitAsync(std::string sceneDescriptionsContainerPath);
  // For clients: loads the loading screen. Further calls return the same task.
  engine::Task<> InitLoadingTransitionAsync();
  // Loads render features, such as outlines, for the whole process.
  engine::Task<> InitRenderFeaturesAsync();

  // Ends when the scene is loaded; only then the callback is called. Fails for an unknown scene, for one that can't be
  // loaded, and during another switch. The loading transition stays visible until SetLoadingTransitionVisible hides it.
  engine::Task<> LoadScene(std::string_view name, bool isServer, bool requireLoadingScene,
                           std::function<void()> onLoadingFinishedCallback = {});
  bool IsSceneLoaded(std::string_view name) const;
  bool IsSwitching() const { return _currentScene && !_currentScene->IsLoaded; }

  // These return null when there is no such scene, for example after a switch that has failed.
  const Scene* CurrentScene() const { return _currentScene ? &*_currentScene : nullptr; }
  std::string CurrentSceneName() const { return _currentScene ? _currentScene->Name : std::string(); }
  const SceneDescription* GetCurrentSceneDescription() const;
  const SceneDescription* GetLoadingScene() const;

  SceneType GetSceneType(const Scene& scene) const;
  // Throws when the content has no tutorial scene.
  const std::string& GetCoreTutorialSceneName() const;
  // Call it after InitAsync.
  const SceneDescriptionsContainer& Descriptions() const;

  bool IsLoadingTransitionActive() const;
  bool IsLoadingTransitionVisible() const;
  // While the transition is visible, the device's screen doesn't go to sleep.
  void SetLoadingTransitionVisible(bool visible, bool withAnimation, bool shouldUnlockInput);

 private:
  engine::Task<> Initialize(std::string sceneDescriptionsContainerPath);
  engine::Task<> CreateLoadingTransition();
  engine::Task<> LoadSceneInternal(const SceneDescription& description, bool isServer, bool requireLoadingScene,
                                   std::function<void()> onLoadingFinishedCallback);
  engine::Task<> LoadLoadingScene();
  engine::Task<> PerformLoadingAsync(const SceneDescription& description, bool withLoadingScene, bool isServer);
  engine::Task<> Load(const SceneDescription::SceneLoadingData& scene, bool activate);

  AnalyticManager* _analyticManager = nullptr;
  core::ScreenSleepManager* _screenSleepManager = nullptr;
  engine::AssetRef<SceneDescriptionsContainer> _sceneDescriptionsContainer;
  engine::Task<> _initializationTask;
  engine::Task<> _loadingTransitionTask;
  engine::Task<> _renderFeaturesTask;
  std::optional<Scene> _currentScene;
  std::vector<engine::SceneLoad> _operationToActivate;  // loaded, but not active yet
  engine::Ref<engine::SceneObject> _loadingTransition;
};

}  // namespace battle
