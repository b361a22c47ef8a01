#include "engine/render/RenderHost.h"

#include "engine/process/FrameHost.h"
#include "engine/render/Camera.h"
#include "engine/render/CanvasPicture.h"
#include "engine/render/CullingGroup.h"
#include "engine/render/FrameDraws.h"
#include "engine/render/IRenderer.h"
#include "engine/render/RenderLists.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/SceneObject.h"

namespace engine {

RenderHost::RenderHost(FrameHost& frames) {
  _steps.push_back(frames.Attach(FrameStep::Cameras, "camera brains", [] {
    for (CameraBrain* brain : RenderLists::Get().brains) brain->Advance(FrameClock::Get().Delta());
  }));
  _steps.push_back(frames.Attach(FrameStep::Culling, "culling groups", [] {
    // By index, because handlers may make and end groups: a group that is passed over for that reports in the next
    // frame.
    const std::vector<CullingGroup*>& groups = RenderLists::Get().cullingGroups;
    for (size_t i = 0; i < groups.size(); ++i) groups[i]->Report();
  }));
  _steps.push_back(frames.Attach(FrameStep::Drawing, "drawing", [this] { DrawFrame(); }));
}

void RenderHost::DrawFrame() {
  IRenderer& renderer = IRenderer::Current();
  if (!renderer.IsDrawing()) return;
  std::vector<Ref<Camera>> cameras;
  for (Camera* camera : RenderLists::Get().cameras)
    if (camera->Kind() == CameraKind::Base && !camera->Object().IsHeadless()) cameras.emplace_back(camera);
  // Cameras with a target draw first, because surfaces of the scene may show their pictures.
  std::ranges::stable_partition(cameras, [](const Ref<Camera>& camera) { return !!camera->Target(); });
  for (const Ref<Camera>& camera : cameras)
    if (Camera* found = camera.Get()) found->Render();

  _overlay.Clear();
  for (const CanvasPicture* canvas : CanvasPicture::InOrder())
    if (canvas->isShown && canvas->isOverlay) _overlay.Add(*canvas);
  renderer.DrawOverlay(_overlay);
  renderer.Show();
  FrameDraws::Get().EndFrame();
}

}  // namespace engine
