/*
 * Turns the state of canvas graphics into quads. Setters don't draw: they raise flags on the
 * graphic or mark the layout or the canvas tree, and Draw later passes the current state to a
 * GraphicPainter. Enabling a graphic enters it into the list of its RectTransform, and disabling
 * removes it. Images map a rectangle and a part of a texture onto each other and then draw it
 * whole, in nine parts, or cut to the fill amount; lines become one quad for each segment.
 */
#include "engine/ui/Graphics.h"

#include <numbers>

#include "engine/base/Error.h"
#include "engine/math/Vector.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/CanvasTree.h"
#include "engine/ui/GraphicPainter.h"

namespace engine {

void Graphic::Describe(TypeBuilder<Graphic>& t) {
  // GetRect casts the object's transform to RectTransform without a check, so graphics need one.
  t.Base<Component>().Mark(Requires::kSiblings, {&RectTransform::StaticType()});
  t.Field("color", &Graphic::_color);
  t.Field("material", &Graphic::_material);
  t.Field("canBeHit", &Graphic::_canBeHit);
}

Graphic::~Graphic() = default;

void Graphic::SetColor(const Color& color) {
  if (std::exchange(_color, color) != color) MarkChanged();
}
void Graphic::SetAlpha(float alpha) {
  SetColor({_color.r, _color.g, _color.b, alpha});
}

void Graphic::SetRendererColor(const Color& color) {
  // Leaves _isChanged alone, because the tint doesn't alter the shapes that Draw makes.
  if (std::exchange(_rendererColor, color) != color) _isTinted = true;
}
void Graphic::SetRendererAlpha(float alpha) {
  SetRendererColor({_rendererColor.r, _rendererColor.g, _rendererColor.b, alpha});
}

void Graphic::SetMaterial(AssetRef<Material> material) {
  if (material == _material) return;
  _material = std::move(material);
  MarkChanged();
}

void Graphic::SetCanBeHit(bool canBeHit) {
  _canBeHit = canBeHit;
  const RectTransform* rect = RectTransform::Of(Object());
  // Hits don't depend on the shapes, so only the tree is told, if the rectangle is in one.
  if (rect && rect->_tree) rect->_tree->MarkLook();
}

void Graphic::OnEnable() {
  RectTransform* rect = RectTransform::Of(Object());
  if (!rect) throw InvalidOperation("a graphic needs an object with a rectangle");
  // Keeps graphics in the order of their components.
  auto place = rect->_graphics.begin();
  // Walks the components up to this one and steps over those already listed. With the components
  // A, this, C and the list A, C, the place ends before C. This works because the list is itself
  // in component order, which each insertion keeps.
  for (const auto& component : Object().Components()) {
    if (component.get() == this) break;
    if (place != rect->_graphics.end() && component.get() == *place) ++place;
  }
  rect->_graphics.insert(place, this);
  rect->MarkTree();
  MarkChanged();
}

void Graphic::OnDisable() {
  RectTransform* rect = RectTransform::Of(Object());
  // The rectangle can be missing here, unlike in OnEnable; then there is no list to leave.
  if (!rect) return;
  std::erase(rect->_graphics, this);
  rect->MarkTree();
}

void Graphic::OnAnimated() {
  MarkChanged();
}

// --- Images

void Describe(TypeBuilder<ImageKind>& t) {
  t.Value("Stretched", ImageKind::Stretched).Value("Sliced", ImageKind::Sliced).Value("Filled", ImageKind::Filled);
}
void Describe(TypeBuilder<FillMethod>& t) {
  t.Value("Horizontal", FillMethod::Horizontal).Value("Vertical", FillMethod::Vertical);
  t.Value("Radial", FillMethod::Radial);
}

void Image::Describe(TypeBuilder<Image>& t) {
  t.Base<Graphic>().Implements<ILayoutElement>();
  t.Field("sprite", &Image::_sprite);
  t.Field("kind", &Image::_kind);
  t.Field("fillMethod", &Image::_fillMethod);
  t.Field("fillReversed", &Image::_isFillReversed);
  t.Field("fillAmount", &Image::_fillAmount);
}

void Image::SetSprite(AssetRef<engine::Sprite> sprite) {
  if (sprite == _sprite) return;
  _sprite = std::move(sprite);
  MarkChanged();
  // Sizes depends on the sprite, so a new one can move other elements too.
  MarkLayout(Object());
}

void Image::SetKind(ImageKind kind) {
  if (std::exchange(_kind, kind) != kind) MarkChanged();
}

void Image::SetFillAmount(float amount) {
  // Clamps before comparing, so 1.5 on a full image changes nothing.
  amount = std::clamp(amount, 0.0f, 1.0f);
  if (std::exchange(_fillAmount, amount) != amount) MarkChanged();
}

void Image::SetFill(FillMethod method, bool isReversed) {
  if (method == _fillMethod && isReversed == _isFillReversed) return;
  _fillMethod = method;
  _isFillReversed = isReversed;
  MarkChanged();
}

namespace {

// Returns the canvas units for each pixel of the sprite.
float UnitsPerPixel(const Sprite& sprite) {
  // A sprite with 100 pixels per unit has one canvas unit for each pixel; one with 50 has two.
  return 100 / sprite.PixelsPerUnit();
}

// What an image is drawn with: its rectangle and the part of the texture that lies on it.
struct Cloth {
  AssetRef<Texture> texture;
  Rect place;
  Rect uv;
  Color32 color;

  // Returns the vertex at a point whose x and y are fractions of the place.
  CanvasVertex At(Vec2 p) const {
    // The same fractions apply to the place and the texture, so a partly drawn image is cut off,
    // not squeezed.
    const Vec2 position = place.Min() + place.Size() * p;
    return {{position.x, position.y, 0}, uv.Min() + uv.Size() * p, color};
  }
  void Draw(GraphicPainter& painter, Vec2 min, Vec2 max) const {
    painter.Add(texture, {At(min), At({min.x, max.y}), At(max), At({max.x, min.y})});
  }
};

// Part of a sprite along one axis, as texture coordinates.
struct Strip {
  float from;
  float to;

  // Returns the middle of the strip, at most that long.
  Strip Shortened(float length) const {
    // The strip from 0.2 to 0.8 shortened to 0.2 becomes 0.4 to 0.6. A length above 0.6 returns it
    // whole.
    const float center = (from + to) / 2, half = std::min(to - from, length) / 2;
    return {center - half, center + half};
  }
};

void DrawSliced(GraphicPainter& painter, const Cloth& cloth, const Sprite& sprite) {
  const SpriteBorder& border = sprite.Border();
  const Rect& pixels = sprite.PixelRect();
  // Borders shrink together when there is no room for them.
  const float units = UnitsPerPixel(sprite);
  // One factor serves both axes, so corners keep their proportions. Borders of 20 and 20 units in
  // a width of 30 give 0.75: each becomes 15 wide and nothing is left between them. The lower
  // limits avoid a division by zero for sprites without borders.
  const float fit = std::min({1.0f, cloth.place.width / std::max((border.left + border.right) * units, 1e-5f),
                              cloth.place.height / std::max((border.bottom + border.top) * units, 1e-5f)});
  const float scale = units * fit;
  const Rect& r = cloth.place;
  const Rect& uv = cloth.uv;
  // The four grid lines of each axis; neighbours enclose a column or a row.
  const std::array x = {r.x, r.x + border.left * scale, r.Max().x - border.right * scale, r.Max().x};
  const std::array y = {r.y, r.y + border.bottom * scale, r.Max().y - border.top * scale, r.Max().y};
  // The part between the borders is stretched but never squeezed: a smaller picture of it would have blurred edges.
  const Vec2 pixel = {uv.width / pixels.width, uv.height / pixels.height};
  const float left = uv.x + pixel.x * border.left, right = uv.Max().x - pixel.x * border.right;
  const float bottom = uv.y + pixel.y * border.bottom, top = uv.Max().y - pixel.y * border.top;
  // Dividing by the scale tells how many sprite pixels fit into the middle. If it is 60 units wide
  // at scale 1 and the sprite has 100 pixels there, only the central 60 are shown; at 200 units
  // all 100 are stretched.
  const std::array<Strip, 3> u = {
      {{uv.x, left}, Strip{left, right}.Shortened((x[2] - x[1]) / scale * pixel.x), {right, uv.Max().x}}};
  const std::array<Strip, 3> v = {
      {{uv.y, bottom}, Strip{bottom, top}.Shortened((y[2] - y[1]) / scale * pixel.y), {top, uv.Max().y}}};
  // Draws up to nine parts, and leaves out those without width or height, such as the borders that
  // a sprite doesn't have.
  for (size_t i = 0; i < 3; ++i)
    for (size_t j = 0; j < 3; ++j)
      if (x[i] < x[i + 1] && y[j] < y[j + 1])
        painter.AddRect(cloth.texture, {x[i], y[j], x[i + 1] - x[i], y[j + 1] - y[j]},
                        {u[i].from, v[j].from, u[i].to - u[i].from, v[j].to - v[j].from}, cloth.color);
}

// Returns where a ray from the middle leaves the unit square. `turn` is the ray's angle clockwise from the top, in
// whole turns.
Vec2 RimAt(float turn) {
  const float angle = turn * 2 * std::numbers::pi_v<float>;
  // Sine is x and cosine is y, because the angle starts at the top and goes clockwise. Dividing by
  // the larger of the two reaches the edge: a turn of 0.125 gives the corner (1, 1), and 0.25
  // gives (1, 0.5).
  const Vec2 way = {std::sin(angle), std::cos(angle)};
  return Vec2{0.5f, 0.5f} + way * (0.5f / std::max(std::abs(way.x), std::abs(way.y)));
}

void DrawRadial(GraphicPainter& painter, const Cloth& cloth, float amount, bool isReversed) {
  // Reversing mirrors the angle, so the fan opens counterclockwise from the same start.
  const auto at = [&](float turn) { return cloth.At(RimAt(isReversed ? 1 - turn : turn)); };
  const CanvasVertex middle = cloth.At({0.5f, 0.5f});
  // The middle of the upper edge, the four corners, and the middle again.
  constexpr std::array stops = {0.0f, 0.125f, 0.375f, 0.625f, 0.875f, 1.0f};
  // A triangle must end at each corner, or its outer side would cut the corner off. An amount of
  // 0.5 gives three: 0 to 0.125, 0.125 to 0.375 and 0.375 to 0.5.
  for (size_t i = 0; i + 1 < stops.size() && stops[i] < amount; ++i) {
    const CanvasVertex end = at(std::min(stops[i + 1], amount));
    // The repeated end makes the quad a triangle.
    painter.Add(cloth.texture, {middle, at(stops[i]), end, end});
  }
}

}  // namespace

void Image::Draw(GraphicPainter& painter) {
  const Sprite* sprite = _sprite.Get();
  const Cloth cloth = {sprite ? sprite->Texture() : AssetRef<engine::Texture>(), GetRect().LocalRect(),
                       sprite ? sprite->TextureRect() : Rect{0, 0, 1, 1}, ToColor32(GetColor())};
  // Slicing needs the border of a sprite; without a sprite, the image is drawn below as a plain
  // rectangle.
  if (_kind == ImageKind::Sliced && sprite) return DrawSliced(painter, cloth, *sprite);
  if (_kind != ImageKind::Filled) return cloth.Draw(painter, {0, 0}, {1, 1});
  if (_fillAmount <= 0) return;
  if (_fillMethod == FillMethod::Radial) return DrawRadial(painter, cloth, _fillAmount, _isFillReversed);
  Vec2 min, max = {1, 1};
  const Axis axis = _fillMethod == FillMethod::Horizontal ? Axis::X : Axis::Y;
  // A horizontal amount of 0.3 shows x from 0 to 0.3, or from 0.7 to 1 if reversed.
  if (_isFillReversed) {
    Along(min, axis) = 1 - _fillAmount;
  } else {
    Along(max, axis) = _fillAmount;
  }
  cloth.Draw(painter, min, max);
}

LayoutSizes Image::Sizes(Axis axis) const {
  if (!_sprite) return {};
  // A sprite 64 pixels wide with 50 pixels per unit gives 128 canvas units along X.
  return {0, Along(_sprite->PixelRect().Size(), axis) * UnitsPerPixel(*_sprite), -1};
}

void RawImage::Describe(TypeBuilder<RawImage>& t) {
  t.Base<Graphic>();
  t.Field("texture", &RawImage::_texture);
  t.Field("uvRect", &RawImage::_uvRect);
}

void RawImage::SetTexture(AssetRef<engine::Texture> texture) {
  if (texture == _texture) return;
  _texture = std::move(texture);
  MarkChanged();
}
void RawImage::SetUvRect(const Rect& rect) {
  if (std::exchange(_uvRect, rect) != rect) MarkChanged();
}

void RawImage::Draw(GraphicPainter& painter) {
  // The part of the texture is stretched over the whole rectangle, whatever its proportions.
  painter.AddRect(_texture, GetRect().LocalRect(), _uvRect, ToColor32(GetColor()));
}

// --- Lines

void Polyline::Describe(TypeBuilder<Polyline>& t) {
  t.Base<Graphic>();
  t.Field("points", &Polyline::_points);
  t.Field("thickness", &Polyline::_thickness);
}

void Polyline::SetPoints(std::vector<Vec2> points) {
  if (points == _points) return;
  _points = std::move(points);
  MarkChanged();
}
void Polyline::Draw(GraphicPainter& painter) {
  const Color32 color = ToColor32(GetColor());
  // Needs a point after i. Two equal points give a zero direction instead of a division by zero.
  const auto directionFrom = [&](size_t i) { return NormalizeOrZero(_points[i + 1] - _points[i]); };
  // Returns the way from a point of the line to its left side. At bends it is so long that both parts keep their
  // thickness.
  const auto sideAt = [&](size_t i) {
    // The first and last points have only one segment, which then counts as both, so the line ends
    // at a right angle.
    const Vec2 before = directionFrom(i > 0 ? i - 1 : 0);
    const Vec2 after = i + 1 < _points.size() ? directionFrom(i) : before;
    const Vec2 side = NormalizeOrZero(Vec2{-before.y - after.y, before.x + after.x});
    // The cosine of half the bend. A right angle gives 0.707, so with a thickness of 2 the side is
    // 1.41 long instead of 1. The limit of 0.35 stops sharp bends from growing long spikes: the
    // side is at most 2.86 times half the thickness.
    const float slant = Dot(side, Vec2{-after.y, after.x});
    return side * (_thickness / 2 / std::max(slant, 0.35f));
  };
  // Both segments at a bend use the same side there, so their quads meet without a gap. Fewer than
  // two points draw nothing.
  for (size_t i = 0; i + 1 < _points.size(); ++i) {
    const Vec2 from = _points[i], to = _points[i + 1], fromSide = sideAt(i), toSide = sideAt(i + 1);
    const auto vertex = [&](Vec2 p) { return CanvasVertex{{p.x, p.y, 0}, {}, color}; };
    painter.Add({}, {vertex(from - fromSide), vertex(from + fromSide), vertex(to + toSide), vertex(to - toSide)});
  }
}

void NonDrawingGraphic::Describe(TypeBuilder<NonDrawingGraphic>& t) {
  t.Base<Graphic>();
}

}  // namespace engine
