/*
 * Recolours the vertices of a graphic by their position within a bounding box. Setters and
 * component events only mark the graphic on the same object as changed; the colours are computed
 * when Change receives the vertices. Change decides which vertices share a box, and Shade colours
 * one such group.
 */
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace engine {

void Describe(TypeBuilder<GradientMode>& t) {
  t.Value("Global", GradientMode::Global).Value("Local", GradientMode::Local);
}
void Describe(TypeBuilder<GradientDir>& t) {
  t.Value("Vertical", GradientDir::Vertical).Value("Horizontal", GradientDir::Horizontal);
  t.Value("DiagonalLeftToRight", GradientDir::DiagonalLeftToRight);
  t.Value("DiagonalRightToLeft", GradientDir::DiagonalRightToLeft);
}

void GradientEffect::Describe(TypeBuilder<GradientEffect>& t) {
  t.Base<Component>().Implements<IGraphicEffect>().Mark(Requires::kSiblings, {&Graphic::StaticType()});
  t.Field("mode", &GradientEffect::_mode);
  t.Field("direction", &GradientEffect::_direction);
  t.Field("overwritesColor", &GradientEffect::_overwritesColor);
  t.Field("vertex1", &GradientEffect::_vertex1);
  t.Field("vertex2", &GradientEffect::_vertex2);
}

void GradientEffect::SetMode(GradientMode mode) {
  // The exchange returns the old value, so setting the same mode again causes no redraw.
  if (std::exchange(_mode, mode) != mode) MarkGraphic();
}
void GradientEffect::SetDirection(GradientDir direction) {
  if (std::exchange(_direction, direction) != direction) MarkGraphic();
}
void GradientEffect::SetOverwritesColor(bool overwrites) {
  if (std::exchange(_overwritesColor, overwrites) != overwrites) MarkGraphic();
}
void GradientEffect::SetColors(const Color& vertex1, const Color& vertex2) {
  if (vertex1 == _vertex1 && vertex2 == _vertex2) return;
  _vertex1 = vertex1;
  _vertex2 = vertex2;
  MarkGraphic();
}

void GradientEffect::MarkGraphic() const {
  // The object may have no graphic at the moment; then there is nothing to mark.
  if (auto* graphic = Find<Graphic>()) graphic->MarkChanged();
}

void GradientEffect::Change(const Graphic&, std::span<CanvasVertex> vertices) {
  if (_mode == GradientMode::Global) return Shade(vertices);
  // Relies on four consecutive vertices for each quad, as GraphicPainter adds them. Eight vertices
  // give the groups 0 to 3 and 4 to 7.
  for (size_t i = 0; i + 4 <= vertices.size(); i += 4) Shade(vertices.subspan(i, 4));
}

void GradientEffect::Shade(std::span<CanvasVertex> vertices) const {
  // The minimum and maximum of an empty range are undefined.
  if (vertices.empty()) return;
  const auto [left, right] = std::ranges::minmax(vertices, {}, [](const CanvasVertex& v) { return v.position.x; });
  const auto [low, high] = std::ranges::minmax(vertices, {}, [](const CanvasVertex& v) { return v.position.y; });
  const Vec2 min = {left.position.x, low.position.y};
  // The lower limit prevents a division by zero when all vertices lie on one line.
  const Vec2 size = {std::max(right.position.x - min.x, 1e-5f), std::max(high.position.y - min.y, 1e-5f)};
  for (CanvasVertex& vertex : vertices) {
    const float x = (vertex.position.x - min.x) / size.x;
    // Positions go up but gradients start at the top, hence the reversal. The upper right corner
    // has down = 0 and x = 1, so its four ways are 0, 1, 0.5 and 0. A new direction needs an entry
    // here at its enum value.
    const float down = 1 - (vertex.position.y - min.y) / size.y;
    const std::array ways = {down, x, (x + down) / 2, (1 - x + down) / 2};  // indexed by GradientDir
    const Color shade = Lerp(_vertex1, _vertex2, ways[static_cast<size_t>(_direction)]);
    const Color32& old = vertex.color;
    const Color below = {static_cast<float>(old.r) / 255, static_cast<float>(old.g) / 255,
                         static_cast<float>(old.b) / 255, static_cast<float>(old.a) / 255};
    // Overwriting replaces the alpha too; multiplying keeps the graphic's own fading.
    vertex.color = ToColor32(_overwritesColor ? shade : shade * below);
  }
}

}  // namespace engine
