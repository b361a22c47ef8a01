#pragma once

#include <vector>

namespace engine {

class Camera;
class CameraBrain;
class CullingGroup;
class DetailGroup;
class Light;
class Renderer;
class RenderFeature;
class RendererGroup;
class VirtualCameraBase;

// The enabled render components of the scenes. Components add and remove themselves.
class RenderLists {
 public:
  static RenderLists& Get();

  void Add(Renderer& renderer);
  void Remove(Renderer& renderer);
  const std::vector<Renderer*>& Renderers() const { return _renderers; }  // in any order

  // In the order in which they were enabled or made.
  std::vector<Camera*> cameras;
  std::vector<VirtualCameraBase*> virtualCameras;
  std::vector<CameraBrain*> brains;
  std::vector<Light*> lights;
  std::vector<DetailGroup*> detailGroups;
  std::vector<RendererGroup*> rendererGroups;
  std::vector<CullingGroup*> cullingGroups;
  std::vector<RenderFeature*> features;  // includes disabled ones

 private:
  std::vector<Renderer*> _renderers;
};

}  // namespace engine
