#pragma once

#include <vector>

#include "engine/base/Event.h"
#include "engine/render/CanvasBatches.h"

namespace engine {

class FrameHost;

// Attaches drawing to the frames of the process: camera brains, culling reports and pictures. There is one host, made
// at start-up after the scene host; IRenderer::Current does the drawing.
class RenderHost {
 public:
  explicit RenderHost(FrameHost& frames);

  // Draws all enabled cameras, then the overlay canvases, and shows the frame.
  void DrawFrame();

 private:
  CanvasBatches _overlay;
  std::vector<Subscription> _steps;
};

}  // namespace engine
