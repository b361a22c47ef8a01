#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/Ref.h"

// The output of the user interface, for the renderer.

namespace engine {

class Camera;

struct CanvasVertex {
  Vec3 position;  // in the canvas
  Vec2 uv;
  Color32 color;
  float boldness = 0;  // for text: makes glyphs bolder by that part of their distance field
};

// The part of a graphic with a single texture. A graphic keeps its pieces and updates them; a label with pictures
// between its words has several pieces.
struct CanvasPiece {
  std::vector<CanvasVertex> vertices;
  std::vector<uint16_t> indices;  // three per triangle, in any orientation
  AssetRef<Texture> texture;      // none: only colours
  AssetRef<Material> material;    // none: the default material; for textures of the format Alpha, that of text
  Color tint;                     // multiplied by the vertices' colours
  bool isMasked = false;
  Rect mask;          // in the canvas; the parts outside are hidden
  Vec2 maskSoftness;  // the width of the soft border inside the mask's edges
};

// One canvas. It is visible as long as the object exists.
class CanvasPicture {
 public:
  CanvasPicture();
  CanvasPicture(const CanvasPicture&) = delete;
  CanvasPicture& operator=(const CanvasPicture&) = delete;
  ~CanvasPicture();

  // All canvases, the lowest first.
  static const std::vector<CanvasPicture*>& InOrder();

  bool isShown = true;
  // Overlays are drawn last, over everything; other canvases are drawn by their camera, behind nearer objects.
  bool isOverlay = true;
  Ref<Camera> camera;
  int layer = 0;      // cameras only show the layers of their mask
  int sortOrder = 0;  // higher ones are on top; for equal values, the newest canvas is on top
  // From the canvas to world space; for overlays, to the screen's pixels from the bottom left.
  Mat4 matrix;
  // In drawing order. The renderer may combine pieces of the same look if no other piece is between them.
  std::vector<std::shared_ptr<const CanvasPiece>> pieces;
};

}  // namespace engine
