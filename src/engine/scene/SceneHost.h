#pragma once

#include <memory>

namespace engine {

class FrameHost;

// The live scenes of the process: runs the steps of their components, the deferred destruction and the loading of
// scenes. There is one, made at start-up beside the frame host and the asset service; everybody else uses Scenes.h and
// SceneObject.h.
class SceneHost {
 public:
  // Attaches itself to the frames.
  explicit SceneHost(FrameHost& frames);
  SceneHost(const SceneHost&) = delete;
  SceneHost& operator=(const SceneHost&) = delete;
  // Destroys all objects.
  ~SceneHost();

  // Loads the project's first scene and waits until it is active.
  void LoadFirstScene();
  // Tells all components that the process ends, once.
  void Quit();

 private:
  struct Parts;
  std::unique_ptr<Parts> _parts;
};

}  // namespace engine
