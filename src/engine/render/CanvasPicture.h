#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/Material.h"
#include "engine/render/Texture.h"
#include "engine/scene/Ref.h"

// What the user interface hands to the renderer.

namespace engine {

class Camera;

struct CanvasVertex {
  Vec3 position;  // in the canvas
  Vec2 uv;
  Color32 color;
  float boldness = 0;  // of text: widens a glyph by that part of its distance field
};

// What one graphic shows with one texture. A graphic keeps its pieces and changes them when it changes; a label with
// pictures among its words has several.
struct CanvasPiece {
  std::vector<CanvasVertex> vertices;
  std::vector<uint16_t> indices;  // three a triangle, either way round
  AssetRef<Texture> texture;      // none: plain colours
  AssetRef<Material> material;    // none: the usual look, for textures of the format Alpha that of text
  Color tint;                     // multiplies the vertices' colours
  bool isMasked = false;
  Rect mask;          // in the canvas; nothing is shown outside
  Vec2 maskSoftness;  // how far inside the mask's edges a piece fades in
};

// One canvas. It is shown from the moment it is made until it ends.
class CanvasPicture {
 public:
  CanvasPicture();
  CanvasPicture(const CanvasPicture&) = delete;
  CanvasPicture& operator=(const CanvasPicture&) = delete;
  ~CanvasPicture();

  // All there are, the lowest first.
  static const std::vector<CanvasPicture*>& InOrder();

  bool isShown = true;
  // Overlays are drawn over everything, when all cameras are done; others by their camera, behind what stands nearer.
  bool isOverlay = true;
  Ref<Camera> camera;
  int layer = 0;      // cameras show only the layers of their mask
  int sortOrder = 0;  // higher ones lie on top; of equals the one made last
  // From the canvas to the world, of overlays to the screen's pixels from the bottom left.
  Mat4 matrix;
  // In drawing order. The renderer may draw pieces together that look alike and have nothing between them.
  std::vector<std::shared_ptr<const CanvasPiece>> pieces;
};

}  // namespace engine
