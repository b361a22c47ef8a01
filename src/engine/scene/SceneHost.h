#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Newest.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/tasks/TaskOwner.h"

namespace engine {

class FrameHost;

// The active scenes of the process: runs the steps of their components, destroys objects at the end of frames, and
// loads scenes. There is one host, made at start-up after the frame host and the asset service; other code uses the
// functions of SceneObject.h, Template.h and Scenes.h.
class SceneHost {
 public:
  // The newest host. Throws when there is none.
  static SceneHost& Current();

  explicit SceneHost(FrameHost& frames);
  SceneHost(const SceneHost&) = delete;
  SceneHost& operator=(const SceneHost&) = delete;
  // Destroys all objects.
  ~SceneHost();

  // Blocks until the scene is active. Does nothing for an empty path.
  void LoadFirstScene(const std::string& path);
  // Calls OnQuit on all components.
  void Quit();
  bool IsQuitting() const { return _isQuitting; }

  ComponentLife& Life() { return _life; }
  TaskOwner& Routines() { return _routines; }

  SceneLoad Load(std::string_view path, SceneMode mode, bool holdActivation);
  // Activates all scenes that are loaded and allowed to be active, in the order of the calls.
  void ActivateLoaded();
  std::vector<Scene*> Scenes() const;
  Scene& ActiveScene() const { return *_active; }
  void Keep(SceneObject& root);
  std::vector<SceneObject*> Roots() const;

  SceneObject* Instantiate(const AssetRef<Template>& source, SceneObject* parent, const Place& place,
                           const Prepare& prepare);
  InstanceLoad Instantiate(std::string_view address, Ref<SceneObject> parent, const Place& place);
  bool ReleaseInstance(SceneObject& object);
  void ForgetInstance(const SceneObject& object) { _instances.erase(object.InstanceId()); }

 private:
  struct GlobalRoutines : TaskOwner {};

  void Activate(SceneLoad::State& load);
  void DestroyScenes();
  void Finish(InstanceLoad::State& load);

  ComponentLife _life;
  GlobalRoutines _routines;
  std::vector<std::unique_ptr<Scene>> _scenes;
  Scene* _active;
  Scene _kept;
  std::vector<std::shared_ptr<SceneLoad::State>> _loads;  // in the order of the calls
  std::unordered_map<int32_t, AssetRef<Template>> _instances;
  std::vector<Subscription> _steps;
  bool _isQuitting = false;
  Newest<SceneHost> _newest{this};
};

}  // namespace engine
