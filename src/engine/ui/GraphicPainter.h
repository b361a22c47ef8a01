#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/render/CanvasPicture.h"

namespace engine {

// Collects what a graphic draws, in the graphic's own space: quads, with their corners in the order bottom left, top
// left, top right, bottom right. Two of them in the same place make a triangle.
class GraphicPainter {
 public:
  using Pieces = std::vector<std::shared_ptr<CanvasPiece>>;
  using Quad = std::array<CanvasVertex, 4>;

  // Pieces of earlier drawings are used again.
  explicit GraphicPainter(Pieces& pieces) : _pieces(pieces) {}

  void Add(const AssetRef<Texture>& texture, const Quad& quad);
  void AddRect(const AssetRef<Texture>& texture, const Rect& place, const Rect& uv, Color32 color);

  // How many pieces are in use.
  size_t Count() const { return _count; }

 private:
  CanvasPiece& Find(const AssetRef<Texture>& texture);

  Pieces& _pieces;
  size_t _count = 0;
};

}  // namespace engine
