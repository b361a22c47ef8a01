/*
 * Gathers quads into pieces with one texture each, reusing the vertex and index storage of earlier
 * drawings.
 */
#include "engine/ui/GraphicPainter.h"

namespace engine {

CanvasPiece& GraphicPainter::Find(const AssetRef<Texture>& texture) {
  // Indices have 16 bits.
  constexpr size_t kMostVertices = 65532;
  // Quads with the textures A, B, A fill two pieces: the third joins the first, so order is kept
  // only within a piece. A piece takes its last quad at 65528 vertices, which keeps indices below
  // 65532.
  for (size_t i = _count; i-- > 0;)
    if (_pieces[i]->texture == texture && _pieces[i]->vertices.size() < kMostVertices) return *_pieces[i];
  if (_count == _pieces.size()) _pieces.push_back(std::make_shared<CanvasPiece>());
  CanvasPiece& piece = *_pieces[_count++];
  piece.vertices.clear();
  piece.indices.clear();
  piece.texture = texture;
  return piece;
}

void GraphicPainter::Add(const AssetRef<Texture>& texture, const Quad& quad) {
  CanvasPiece& piece = Find(texture);
  const auto first = static_cast<uint16_t>(piece.vertices.size());
  piece.vertices.insert(piece.vertices.end(), quad.begin(), quad.end());
  // Two triangles share the diagonal from bottom left to top right. If two neighbouring corners
  // are equal, one triangle has no area.
  for (const int corner : {0, 1, 2, 0, 2, 3}) piece.indices.push_back(static_cast<uint16_t>(first + corner));
}

void GraphicPainter::AddRect(const AssetRef<Texture>& texture, const Rect& place, const Rect& uv, Color32 color) {
  const Vec2 min = place.Min(), max = place.Max(), from = uv.Min(), to = uv.Max();
  Add(texture, {{{{min.x, min.y, 0}, {from.x, from.y}, color},
                 {{min.x, max.y, 0}, {from.x, to.y}, color},
                 {{max.x, max.y, 0}, {to.x, to.y}, color},
                 {{max.x, min.y, 0}, {to.x, from.y}, color}}});
}

}  // namespace engine
