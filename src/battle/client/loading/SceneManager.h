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

// The place where the game is.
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
  static constexpr double kMinLoadingTime = 3;  // seconds; of a switch that shows the loading scene

  SceneManager() = default;
  ~SceneManager();

  // A client lends its services. A dedicated server has none.
  void InitializeFrom(AnalyticManager& analyticManager, core::ScreenSleepManager& screenSleepManager);
  // Before they end. Those of another client stay.
  void ReleaseFrom(const AnalyticManager& analyticManager);

  // Reads the list of scenes, and loads what belongs to the first one. Once: later calls get the same task.
  engine::Task<> InitAsync(std::string sceneDescriptionsContainerPath);
  // The same for the loading screen, which only clients have.
  engine::Task<> InitLoadingTransitionAsync();
  // Outlines and the like, which every picture of the process may have.
  engine::Task<> InitRenderFeaturesAsync();

  // Done when the scene is there; the callback comes only then, too. Fails for an unknown scene, for one that can't be
  // loaded, and while another switch is under way. The player sees the loading transition until somebody hides it.
  engine::Task<> LoadScene(std::string_view name, bool isServer, bool requireLoadingScene,
                           std::function<void()> onLoadingFinishedCallback = {});
  bool IsSceneLoaded(std::string_view name) const;
  bool IsSwitching() const { return _currentScene && !_currentScene->IsLoaded; }

  // These give null when there is none, as after a switch that has failed.
  const Scene* CurrentScene() const { return _currentScene ? &*_currentScene : nullptr; }
  const SceneDescription* GetCurrentSceneDescription() const;
  const SceneDescription* GetLoadingScene() const;

  SceneType GetSceneType(const Scene& scene) const;
  // The content has to have one.
  const std::string& GetCoreTutorialSceneName() const;
  // After InitAsync.
  const SceneDescriptionsContainer& Descriptions() const;

  bool IsLoadingTransitionActive() const;
  bool IsLoadingTransitionVisible() const;
  // The screen never sleeps while it is visible.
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
  std::vector<engine::SceneLoad> _operationToActivate;  // loaded, and held back
  engine::Ref<engine::SceneObject> _loadingTransition;
};

}  // namespace battle
