/*
 * Moves the four vertices of an image so that the picture keeps its proportions inside the
 * rectangle, turned by a quarter if wanted. SetRotated only marks the image as changed; the new
 * corners are computed in Change.
 */
#include "ui/framework/layout/ImageRotation.h"

#include <algorithm>
#include <array>

#include "engine/types/TypeBuilder.h"

namespace ui {

void ImageRotation::Describe(engine::TypeBuilder<ImageRotation>& t) {
  t.Base<engine::Component>().Implements<engine::IGraphicEffect>();
  t.Mark(engine::Requires::kSiblings, {&engine::Image::StaticType()});
}

void ImageRotation::SetRotated(bool rotated) {
  if (std::exchange(_rotated, rotated) != rotated) Find<engine::Image>()->MarkChanged();
}

void ImageRotation::Change(const engine::Graphic& graphic, std::span<engine::CanvasVertex> vertices) {
  const auto& sprite = static_cast<const engine::Image&>(graphic).GetSprite();
  if (!sprite || vertices.size() != 4) return;
  const engine::Vec2 picture = sprite->PixelRect().Size();
  const engine::Vec2 turned = _rotated ? engine::Vec2(picture.y, picture.x) : picture;
  const engine::RectTransform& rect = graphic.GetRect();
  // A turned picture of 200 by 100 counts as 100 by 200; in a rectangle of 100 by 100 the factor
  // is 0.5, and it is shown as 50 by 100.
  const engine::Vec2 size = turned * std::min(rect.Size().x / turned.x, rect.Size().y / turned.y);
  // The pivot divides the free space: at 0.5, the picture is centered.
  const engine::Vec2 min = rect.LocalRect().Min() + (rect.Size() - size) * rect.Pivot();
  const engine::Vec2 max = min + size;

  const std::array<engine::Vec2, 4> corners = {min, {min.x, max.y}, max, {max.x, min.y}};
  // Each vertex takes the corner this many steps further on, so three steps clockwise equal one to
  // the left. Square pictures turn clockwise.
  const size_t quarters = !_rotated ? 0 : picture.x >= picture.y ? 1 : 3;  // clockwise
  for (size_t i = 0; i < corners.size(); ++i) {
    const engine::Vec2 corner = corners[(i + quarters) % corners.size()];
    vertices[i].position = {corner.x, corner.y, 0};
  }
}

}  // namespace ui
