/*
 * Turns the pieces of canvases into one list of vertices, one of indices and a list of draws that
 * refer to them. For each canvas, Add first lets Sort give every visible piece a look and a level,
 * then writes the pieces in that order and opens a new draw where the look changes. The sorting
 * data is rebuilt for each canvas, while vertices, indices and draws grow until Clear, so a canvas
 * added later lies on top.
 */
#include "engine/render/CanvasBatches.h"

#include <cfloat>

#include "engine/math/Matrix.h"
#include "engine/render/CanvasPicture.h"

namespace engine {

namespace {

constexpr int kGrid = 16;  // fields along each side of a canvas

// Starts with an inverted rectangle, so that the first vertex sets both corners.
Rect BoundsOf(const CanvasPiece& piece) {
  Vec2 min = {FLT_MAX, FLT_MAX}, max = -min;
  for (const CanvasVertex& vertex : piece.vertices) {
    min = {std::min(min.x, vertex.position.x), std::min(min.y, vertex.position.y)};
    max = {std::max(max.x, vertex.position.x), std::max(max.y, vertex.position.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// The tint isn't compared, because Write multiplies it into the vertex colours. Mask values of
// unmasked pieces are ignored, so leftovers there don't split a draw.
bool LookAlike(const CanvasPiece& a, const CanvasPiece& b) {
  return a.texture == b.texture && a.material == b.material && a.isMasked == b.isMasked &&
         (!a.isMasked || (a.mask == b.mask && a.maskSoftness == b.maskSoftness));
}

// Rounds to the nearest value: 255 * 0.5 = 127.5 becomes 128. Clamping comes before adding 0.5, so
// the sum is at most 255.5 and still fits after truncation.
uint8_t Multiply(uint8_t a, float b) {
  return static_cast<uint8_t>(std::clamp(static_cast<float>(a) * b, 0.0f, 255.0f) + 0.5f);
}

// The fields of the grid that a rectangle touches.
struct Fields {
  Fields(const Rect& whole, const Rect& part) {
    const auto place = [](float at, float start, float size) {
      // In a canvas area 800 wide, an offset of 400 falls into field 8. The far edge would give 16
      // and is clamped to 15; an area without extent uses field 0 instead of dividing by zero.
      return size > 0 ? std::clamp(static_cast<int>((at - start) / size * kGrid), 0, kGrid - 1) : 0;
    };
    x0 = place(part.x, whole.x, whole.width);
    x1 = place(part.x + part.width, whole.x, whole.width);
    y0 = place(part.y, whole.y, whole.height);
    y1 = place(part.y + part.height, whole.y, whole.height);
  }
  template <class F>
  void Each(F f) const {
    for (int y = y0; y <= y1; ++y)
      for (int x = x0; x <= x1; ++x) f(static_cast<size_t>(y * kGrid + x));
  }

  int x0, x1, y0, y1;
};

}  // namespace

std::string CanvasBatches::Draw::Shader() const {
  if (material) return material->Shader();
  return texture && texture->Format() == TextureFormat::Alpha ? "Text" : "Canvas";
}

void CanvasBatches::Clear() {
  vertices.clear();
  indices.clear();
  draws.clear();
}

// Gives each piece the lowest level at which nothing that it covers is drawn after it.
void CanvasBatches::Sort(const CanvasPicture& canvas) {
  _sorted.clear();
  _looks.clear();
  Vec2 min = {FLT_MAX, FLT_MAX}, max = -min;
  for (const auto& piece : canvas.pieces) {
    if (piece->indices.empty() || piece->tint.a <= 0) continue;
    const Rect bounds = BoundsOf(*piece);
    // A piece that lies completely outside its mask would show nothing.
    if (piece->isMasked && !bounds.Overlaps(piece->mask)) continue;
    min = {std::min(min.x, bounds.x), std::min(min.y, bounds.y)};
    max = {std::max(max.x, bounds.x + bounds.width), std::max(max.y, bounds.y + bounds.height)};
    // Looks are numbered in the order of their first appearance in this canvas. The result of
    // insert is needed because growing the vector invalidates the old iterator.
    auto look = std::ranges::find_if(_looks, [&](const CanvasPiece* other) { return LookAlike(*piece, *other); });
    if (look == _looks.end()) look = _looks.insert(look, piece.get());
    _sorted.push_back({piece.get(), bounds, static_cast<uint32_t>(look - _looks.begin()), 0});
  }

  const Rect whole = {min.x, min.y, max.x - min.x, max.y - min.y};
  _cells.resize(kGrid * kGrid);
  // Clears the cells one by one, which keeps their memory for the next canvas.
  for (auto& cell : _cells) cell.clear();
  for (uint32_t i = 0; i < _sorted.size(); ++i) {
    Sorted& piece = _sorted[i];
    const Fields fields(whole, piece.bounds);
    fields.Each([&](size_t cell) {
      for (uint32_t below : _cells[cell]) {
        const Sorted& other = _sorted[below];
        // A piece may share the level of an overlapped piece with the same look, but has to be one
        // above a different look. Example: A and C look alike, B differs and covers A. If C covers
        // B, the levels are 0, 1, 2 and need three draws; if C doesn't touch B, it gets level 0
        // and joins A's draw.
        const uint32_t level = other.level + (other.look != piece.look);
        if (level > piece.level && other.bounds.Overlaps(piece.bounds)) piece.level = level;
      }
    });
    // Added only after the comparison, so a piece meets just the pieces below it and not itself.
    fields.Each([&](size_t cell) { _cells[cell].push_back(i); });
  }
  // Has to be stable: overlapping pieces of the same look can share a level and must keep their
  // drawing order.
  std::ranges::stable_sort(_sorted, {}, [](const Sorted& piece) { return std::pair(piece.level, piece.look); });
}

void CanvasBatches::Add(const CanvasPicture& canvas) {
  Sort(canvas);
  const Sorted* last = nullptr;
  for (const Sorted& sorted : _sorted) {
    const CanvasPiece& piece = *sorted.piece;
    // Compares only looks, so a draw can continue from one level into the next. The first piece of
    // a canvas starts a new draw in any case, since look numbers are valid only within one canvas.
    if (!last || last->look != sorted.look)
      draws.push_back({piece.texture.Get(), piece.material.Get(), piece.isMasked, piece.mask, piece.maskSoftness,
                       static_cast<uint32_t>(indices.size()), 0});
    Write(piece, canvas.matrix);
    draws.back().indexCount = static_cast<uint32_t>(indices.size()) - draws.back().firstIndex;
    last = &sorted;
  }
}

// The canvas position is stored next to the transformed one, because masks are given in canvas
// coordinates.
void CanvasBatches::Write(const CanvasPiece& piece, const Mat4& matrix) {
  const auto first = static_cast<uint32_t>(vertices.size());
  const Color& tint = piece.tint;
  for (const CanvasVertex& vertex : piece.vertices) {
    const Color32 color = {Multiply(vertex.color.r, tint.r), Multiply(vertex.color.g, tint.g),
                           Multiply(vertex.color.b, tint.b), Multiply(vertex.color.a, tint.a)};
    vertices.push_back({TransformPoint(matrix, vertex.position),
                        vertex.uv,
                        color,
                        vertex.boldness,
                        {vertex.position.x, vertex.position.y}});
  }
  // Indices of a piece count from its own first vertex; the offset makes them valid in the shared
  // list.
  for (uint16_t index : piece.indices) indices.push_back(first + index);
}

}  // namespace engine
