/*
 * Moves the four corners of an image's mesh and leaves the rest of each vertex alone, so that the
 * picture turns while its object doesn't.
 */
#include "ui/framework/ImageRotation.h"

#include "engine/types/TypeBuilder.h"

namespace ui {

void ImageRotation::Describe(engine::TypeBuilder<ImageRotation>& t) {
  t.Base<engine::Component>().Implements<engine::IGraphicEffect>();
  t.Mark(engine::Requires::kSiblings, {&engine::Image::StaticType()});
}

void ImageRotation::Change(const engine::Graphic& graphic, std::span<engine::CanvasVertex> vertices) {
  const auto& sprite = static_cast<const engine::Image&>(graphic).GetSprite();
  if (!sprite || vertices.size() != 4) return;
  const engine::RectTransform& transform = graphic.GetRect();
  engine::Rect r = transform.LocalRect();
  if (r.width <= 0 || r.height <= 0) return;
  const engine::Vec2 pivot = transform.Pivot();
  // Turned, the picture is k times as high as it is wide. A 200 x 100 sprite has k = 2; in a 100 x
  // 100 rect 2 > 1, so the height is the limit and it becomes 50 wide and 100 high.
  const float k = sprite->PixelRect().width / sprite->PixelRect().height;
  if (k > r.height / r.width) {
    // The pivot divides the spare width: 0 keeps the left edge, 1 the right one, 0.5 centres the
    // picture.
    r.x += (r.width - r.height / k) * pivot.x;
    r.width = r.height / k;
  } else {
    r.y += (r.height - k * r.width) * pivot.y;
    r.height = k * r.width;
  }
  // The order makes the turn: vertices that run clockwise from the lower left each move on by one
  // corner.
  const engine::Vec2 corners[] = {
      {r.x, r.y + r.height}, {r.x + r.width, r.y + r.height}, {r.x + r.width, r.y}, {r.x, r.y}};
  for (size_t i = 0; i < 4; ++i) vertices[i].position = {corners[i].x, corners[i].y, 0};
}

}  // namespace ui
