#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/render/CanvasBatches.h"

namespace engine {

class FrameHost;

// Attaches the drawing to the frames of the process: camera brains, culling reports, pictures. There is one, made at
// start-up after the scene host; which renderer draws is up to IRenderer::Current.
class RenderHost {
 public:
  explicit RenderHost(FrameHost& frames);

  // All enabled cameras, then the overlay canvases, then shows it.
  void DrawFrame();

 private:
  CanvasBatches _overlay;
  std::vector<Subscription> _steps;
};

}  // namespace engine
