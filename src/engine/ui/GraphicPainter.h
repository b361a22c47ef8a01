#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/CanvasPicture.h"

namespace engine {

// Collects the shapes of a graphic, in the graphic's own space: quads with their corners in the order bottom left, top
// left, top right, bottom right. Two equal corners make a triangle.
class GraphicPainter {
 public:
  using Pieces = std::vector<std::shared_ptr<CanvasPiece>>;
  using Quad = std::array<CanvasVertex, 4>;

  // Reuses the pieces of earlier drawings.
  explicit GraphicPainter(Pieces& pieces) : _pieces(pieces) {}

  void Add(const AssetRef<Texture>& texture, const Quad& quad);
  void AddRect(const AssetRef<Texture>& texture, const Rect& place, const Rect& uv, Color32 color);

  // The number of used pieces.
  size_t Count() const { return _count; }

 private:
  CanvasPiece& Find(const AssetRef<Texture>& texture);

  Pieces& _pieces;
  size_t _count = 0;
};

}  // namespace engine
