/*
 * Keeps the objects of one canvas in a flat list and turns them into the pieces of a picture and
 * into areas for pointer hits. Draw and Hit both rely on Refresh, which gathers the list anew when
 * it is stale, then updates matrices, masks and alphas and notes in each visited node what has
 * changed. By these flags DrawGraphics redraws, shifts or only retints the visible graphics, and
 * Draw clears them afterwards. Nodes that were skipped out of view catch up when they return.
 */
#include "engine/ui/CanvasTree.h"

#include <cfloat>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/scene/ComponentLife.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Font.h"
#include "engine/ui/GraphicPainter.h"
#include "engine/ui/Graphics.h"

namespace engine {

namespace {

std::vector<CanvasTree*> all;

Rect Common(const Rect& a, const Rect& b) {
  const Vec2 min = {std::max(a.x, b.x), std::max(a.y, b.y)};
  const Vec2 max = {std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
  return {min.x, min.y, std::max(max.x - min.x, 0.0f), std::max(max.y - min.y, 0.0f)};
}

bool IsTurned(const Mat4& m) {
  return m.columns[0].y != 0 || m.columns[1].x != 0;
}

// Returns the part of the canvas that a rectangle covers, however the rectangle is turned.
Rect BoundsOf(const Rect& rect, const Mat4& matrix) {
  Vec2 min = {FLT_MAX, FLT_MAX}, max = -min;
  const auto add = [&](Vec2 corner) {
    min = {std::min(min.x, corner.x), std::min(min.y, corner.y)};
    max = {std::max(max.x, corner.x), std::max(max.y, corner.y)};
  };
  if (IsTurned(matrix)) {
    for (const Vec2 corner : {rect.Min(), rect.Max(), Vec2{rect.x, rect.Max().y}, Vec2{rect.Max().x, rect.y}}) {
      const Vec3 p = TransformPoint(matrix, {corner.x, corner.y, 0});
      add({p.x, p.y});
    }
  } else {
    const Vec2 scale = {matrix.columns[0].x, matrix.columns[1].y};
    const Vec2 origin = {matrix.columns[3].x, matrix.columns[3].y};
    // A negative scale swaps the corners, and add sorts them: x from 0 to 10 with a scale of -1
    // and an origin of 5 gives corners at 5 and -5, so x is -5 and the width 10.
    add(rect.Min() * scale + origin);
    add(rect.Max() * scale + origin);
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

Vec3 Translation(const Mat4& m) {
  return {m.columns[3].x, m.columns[3].y, m.columns[3].z};
}

// Returns the part of its rectangle that a mask leaves open, in the rectangle's space.
Rect OpenPart(const RectTransform& rect, const RectMask& mask) {
  // Padding on the left and bottom also moves the corner. A width of 100 with 10 on the left and
  // 20 on the right leaves 70; too much padding leaves 0, which closes the mask.
  const Rect local = rect.LocalRect();
  const Vec4 padding = mask.Padding();
  return {local.x + padding.x, local.y + padding.y, std::max(local.width - padding.x - padding.z, 0.0f),
          std::max(local.height - padding.y - padding.w, 0.0f)};
}

// Returns the matrix of an object below another one. Quick for most rectangles, which are neither turned nor scaled.
Mat4 Below(const Mat4& above, Vec3 position, const Quat& rotation, Vec3 scale) {
  if (rotation != Quat() || scale != Vec3::One()) return above * ToMatrix(position, rotation, scale);
  Mat4 matrix = above;
  matrix.columns[3] = above * Vec4{position.x, position.y, position.z, 1};
  return matrix;
}

// Returns whether two matrices differ only in position.
bool IsShifted(const Mat4& a, const Mat4& b) {
  return a.columns[0] == b.columns[0] && a.columns[1] == b.columns[1] && a.columns[2] == b.columns[2];
}

}  // namespace

CanvasTree::CanvasTree(Canvas& canvas) : _canvas(canvas) {
  all.push_back(this);
}

CanvasTree::~CanvasTree() {
  for (const Node& node : _nodes)
    if (node.rect) node.rect->_tree = nullptr;
  std::erase(all, this);
}

const std::vector<CanvasTree*>& CanvasTree::All() {
  return all;
}

std::vector<CanvasTree*> CanvasTree::InOrder() {
  std::vector<CanvasTree*> sorted = all;
  std::ranges::stable_sort(sorted, {}, [](const CanvasTree* tree) {
    // False sorts before true, so a camera canvas of order 5 still comes before an overlay of
    // order 0. The stable sort keeps the order of creation for equal pairs.
    return std::pair(tree->_canvas.Mode() == CanvasMode::Overlay, tree->_canvas.SortOrder());
  });
  return sorted;
}

// --- Nodes

void CanvasTree::Forget(RectTransform& rect) {
  // The node stays as an empty place, since erasing it would shift the indices that rectangles and
  // other nodes hold. The next Refresh gathers the list anew before Draw or Hit use it.
  _nodes[rect._node].rect = nullptr;
  rect._tree = nullptr;
  _isStale = true;
}

void CanvasTree::Gather() {
  // The old nodes and masks are kept aside while the new lists are built, so that known rectangles
  // can take over their values. The last call left _nodesBefore empty, so the swap also clears
  // _nodes.
  _nodes.swap(_nodesBefore);
  _masksBefore = _masks;
  _masks.resize(1);
  _runs.resize(1);
  if (_canvas.IsActiveAndEnabled()) Gather(_canvas.Object(), 0);
  const auto isListed = [this](const RectTransform& rect) {
    return rect._node < _nodes.size() && _nodes[rect._node].rect == &rect;
  };
  for (const Node& node : _nodesBefore)
    if (node.rect && !isListed(*node.rect)) node.rect->_tree = nullptr;
  _nodesBefore.clear();
  _isStale = false;
  _isLookStale = _isViewStale = true;
}

void CanvasTree::Gather(SceneObject& object, uint32_t above) {
  if (!object.IsActiveInHierarchy() || object.IsHeadlessSelf()) return;
  RectTransform* rect = RectTransform::Of(object);
  if (rect && rect->_canvas && !rect->_canvas->IsEnabled()) return;

  const auto place = static_cast<uint32_t>(_nodes.size());
  // A rectangle that is known already keeps its node, so that it isn't drawn again.
  const bool isKnown = rect && rect->_tree == this;
  // Here _node is still the index in the old list. The reference holds only until the children are
  // gathered, since growing _nodes may move the node; after that it is reached through
  // _nodes[place].
  Node& node = _nodes.emplace_back(isKnown ? _nodesBefore[rect->_node] : Node());
  const uint32_t maskBefore = node.mask;
  node.transform = &object.GetTransform();
  node.rect = rect;
  node.above = above;
  node.mask = place > 0 ? _nodes[above].mask : 0;
  node.run = 0;
  if (rect) {
    rect->_tree = this;
    rect->_node = place;
    if (rect->_mask) {
      node.mask = static_cast<uint32_t>(_masks.size());
      // Takes over the old area, so that RefreshMask reports a change only if the area really
      // differs.
      _masks.push_back(isKnown ? _masksBefore[maskBefore] : Mask());
    }
    node.isRelooked |=
        !isKnown || (node.mask == 0) != (maskBefore == 0) || !_masks[node.mask].IsLike(_masksBefore[maskBefore]);
  }
  for (size_t i = 0; i < object.ChildCount(); ++i) Gather(object.Child(i), place);
  // An object without a rectangle is only needed for the matrices of what lies below it, so it is
  // dropped when nothing there was kept.
  if (!rect && _nodes.size() == place + 1) return _nodes.pop_back();
  _nodes[place].end = static_cast<uint32_t>(_nodes.size());
  GatherRuns(place);
}

// Splits masked children that follow each other into runs of up to 12, stepping from sibling to
// sibling by their ends, which must be set before. 30 rows give runs of 12, 12 and 6; of 13 rows
// the last one stays alone, as a run of one saves nothing.
void CanvasTree::GatherRuns(uint32_t parent) {
  constexpr uint32_t kLongest = 12;
  if (_nodes[parent].mask == 0) return;  // no mask hides the nodes below
  const auto hasMask = [this](uint32_t node) { return _nodes[node].rect && _nodes[node].rect->_mask; };
  const uint32_t end = _nodes[parent].end;
  for (uint32_t first = parent + 1; first < end;) {
    uint32_t count = 0, next = first;
    for (; next < end && count < kLongest && hasMask(next); ++count) next = _nodes[next].end;
    if (count > 1) {
      _nodes[first].run = static_cast<uint32_t>(_runs.size());
      _runs.push_back({.end = next});
    }
    first = count > 0 ? next : _nodes[first].end;
  }
}

// --- Places

void CanvasTree::Refresh() {
  if (_isStale) {
    Gather();
  } else if (!_isLookStale && _seenChanges == Transform::Changes()) {
    return;
  }
  _seenChanges = Transform::Changes();
  _areAreasStale = true;
  uint32_t newsEnd = 0;  // the nodes before this index have come into view
  for (uint32_t i = 0; i < _nodes.size(); i = Next(i)) {
    Node& node = _nodes[i];
    const Node& above = _nodes[node.above];
    if (node.run != 0) {
      RefreshRun(i);
      if (_runs[node.run].isOutOfView) continue;
    }
    // The canvas itself is where its space begins, wherever the canvas goes.
    if (i > 0) {
      const Transform& now = *node.transform;
      // Below a mask that came back into view, or after its run was out of view, a node has missed
      // some passes. So its matrix is computed in full even if its local pose is the same.
      const bool isPlacedAnew = !node.isKnown || std::exchange(node.isLost, false) || i < newsEnd ||
                                now.LocalPosition() != node.position || now.LocalRotation() != node.rotation ||
                                now.LocalScale() != node.scale;
      node.isMoved = above.isMoved || isPlacedAnew;
      if (node.isMoved && (isPlacedAnew || above.isTurned)) {
        node.position = now.LocalPosition();
        node.rotation = now.LocalRotation();
        node.scale = now.LocalScale();
        const Mat4 before = node.matrix;
        node.matrix = Below(above.matrix, node.position, node.rotation, node.scale);
        node.isTurned = !node.isKnown || !IsShifted(before, node.matrix);
        node.isRedrawn |= node.isTurned;
        node.step = Translation(node.matrix) - Translation(before);
        // Adds up over several passes, since Hit may refresh more than once between two drawings;
        // Draw resets it.
        node.shift += node.step;
        node.isKnown = true;
      } else if (node.isMoved) {  // such as a row of a list that is scrolled
        // A parent that was only shifted moves its unchanged children by the same step, so adding
        // it to the matrix is enough and no product is needed.
        node.isTurned = false;
        node.step = above.step;
        node.shift += node.step;
        node.matrix.columns[3].x += node.step.x;
        node.matrix.columns[3].y += node.step.y;
        node.matrix.columns[3].z += node.step.z;
      }
    }
    const bool wasOutOfView = std::exchange(node.isOutOfView, false);
    if (node.rect && node.rect->_mask) {
      RefreshMask(node, i > 0 ? above.mask : 0);
      const Rect& area = _masks[node.mask].area;
      node.isOutOfView = area.width <= 0 || area.height <= 0;
    }
    _isViewStale |= node.isOutOfView != wasOutOfView;
    if (wasOutOfView && !node.isOutOfView) {
      // Next had left out everything up to this end, so those nodes need their place and look
      // worked out again.
      newsEnd = std::max(newsEnd, node.end);
      node.isMoved = true;  // so that all nodes below are looked at
    }
    node.isRelooked |= _masks[node.mask].isChanged || i < newsEnd;
    if (_isLookStale || i < newsEnd) RefreshLook(node, above);
    _hasNews |= node.isMoved || node.isRelooked;
  }
  _isLookStale = false;
  if (std::exchange(_isViewStale, false)) FindShown();
}

// Tests the whole run with one rectangle. The bounds are in the parent's space and don't depend on
// where the parent is, so scrolling it needs only one BoundsOf for a run that stays out of view.
void CanvasTree::RefreshRun(uint32_t first) {
  Run& run = _runs[_nodes[first].run];
  const Node& above = _nodes[_nodes[first].above];
  const uint32_t changes = above.transform->ChildChanges();
  if (_isLookStale || run.seenChanges != changes) {
    run.seenChanges = changes;
    Vec2 min = {FLT_MAX, FLT_MAX}, max = -min;
    for (uint32_t i = first; i < run.end; i = _nodes[i].end) {
      const RectTransform& rect = *_nodes[i].rect;
      const Rect bounds = BoundsOf(OpenPart(rect, *rect._mask),
                                   ToMatrix(rect.LocalPosition(), rect.LocalRotation(), rect.LocalScale()));
      min = {std::min(min.x, bounds.x), std::min(min.y, bounds.y)};
      max = {std::max(max.x, bounds.Max().x), std::max(max.y, bounds.Max().y)};
    }
    run.bounds = {min.x, min.y, max.x - min.x, max.y - min.y};
  }
  const Rect visible = Common(BoundsOf(run.bounds, above.matrix), _masks[above.mask].area);
  const bool isOutOfView = visible.width <= 0 || visible.height <= 0;
  // Goes on only when the run has just left the view. Its nodes are skipped from now on, so isLost
  // makes Refresh compute their matrices in full once the run is back.
  if (std::exchange(run.isOutOfView, isOutOfView) || !isOutOfView) return;
  for (uint32_t i = first; i < run.end; i = _nodes[i].end) {
    _isViewStale |= !std::exchange(_nodes[i].isOutOfView, true);
    _nodes[i].isLost = true;
  }
}

void CanvasTree::FindShown() {
  _shown.clear();
  for (uint32_t i = 0; i < _nodes.size(); i = Next(i))
    if (_nodes[i].rect && !_nodes[i].isOutOfView)
      for (Graphic* graphic : _nodes[i].rect->_graphics) _shown.push_back({graphic, i});
  _arePiecesStale = true;
}

void CanvasTree::RefreshMask(const Node& node, uint32_t above) {
  const RectMask& mask = *node.rect->_mask;
  Rect area = BoundsOf(OpenPart(*node.rect, mask), node.matrix);
  // The area shrinks with each mask above, but the softness is that of the innermost mask alone.
  if (above != 0) area = Common(area, _masks[above].area);
  const Vec2 softness = {static_cast<float>(mask.Softness().x), static_cast<float>(mask.Softness().y)};
  Mask& known = _masks[node.mask];
  known.isChanged = known.area != area || known.softness != softness;
  known.area = area;
  known.softness = softness;
}

void CanvasTree::RefreshLook(Node& node, const Node& above) {
  // The first node is its own parent, so without isTop its old alpha would be multiplied in again
  // on each pass.
  const bool isTop = &node == &above;
  const CanvasGroup* group = node.rect ? node.rect->_group : nullptr;
  const Canvas* canvas = node.rect ? node.rect->_canvas : nullptr;
  const float alpha = (isTop ? 1 : above.alpha) * (group ? group->Alpha() : 1);
  node.isRelooked |= alpha != node.alpha;
  node.alpha = alpha;
  node.blocksPointer = (isTop || above.blocksPointer) && (!group || group->BlocksPointer());
  // Alpha and blocksPointer combine with the values from above, but a nested canvas replaces
  // receivesInput, so it can take input even below a canvas that doesn't.
  node.receivesInput = canvas ? canvas->ReceivesInput() : isTop || above.receivesInput;
}

// --- Hits

void CanvasTree::FindAreas() {
  _areas.clear();
  for (uint32_t i = 0; i < _shown.size(); ++i) {
    const Node& node = _nodes[_shown[i].node];
    if (!node.blocksPointer || !node.receivesInput || !_shown[i].graphic->CanBeHit()) continue;
    Rect bounds = BoundsOf(node.rect->LocalRect(), node.matrix);
    if (node.mask != 0) bounds = Common(bounds, _masks[node.mask].area);
    if (bounds.width > 0 && bounds.height > 0) _areas.push_back({bounds, i});
  }
  _areAreasStale = false;
}

bool CanvasTree::Hit(Vec2 point, FunctionRef<bool(Graphic&)> f) {
  if (!_canvas.IsActiveAndEnabled()) return false;
  Refresh();
  if (_areAreasStale) FindAreas();
  const std::optional<Vec2> place = _canvas.GetRect().ScreenToLocal(point, _canvas.EventCamera());
  if (!place) return false;
  // The areas are in drawing order, so going backwards meets the topmost graphic first.
  for (size_t i = _areas.size(); i-- > 0;) {
    if (!_areas[i].bounds.Contains(*place)) continue;
    const Shown& shown = _shown[_areas[i].shown];
    const Node& node = _nodes[shown.node];
    // The bounds of a turned rectangle are larger than itself: a square of 10 turned by 45 degrees
    // has bounds about 14.1 wide. So the point is taken into the rectangle's space and tested
    // there.
    if (IsTurned(node.matrix)) {
      const Vec3 local = TransformPoint(Inverse(node.matrix), {place->x, place->y, 0});
      if (!node.rect->LocalRect().Contains({local.x, local.y})) continue;
    }
    if (f(*shown.graphic)) return true;
  }
  return false;
}

// --- Drawing

void CanvasTree::Draw() {
  Camera* camera = _canvas.GetCamera();
  _picture.isOverlay = _canvas.Mode() == CanvasMode::Overlay;
  _picture.isShown = _canvas.IsActiveAndEnabled() && !_canvas.Object().IsHeadless() && (_picture.isOverlay || camera);
  if (!_picture.isShown) return;
  _picture.camera = camera;
  _picture.layer = _canvas.Object().Layer();
  _picture.sortOrder = _canvas.SortOrder();
  _picture.matrix = _canvas.GetTransform().WorldMatrix();

  Refresh();
  // Drawing may need a larger atlas; then all has to be drawn again.
  while (DrawGraphics()) {
  }
  if (std::exchange(_hasNews, false))
    for (uint32_t i = 0; i < _nodes.size(); i = Next(i)) {
      // Nodes out of view weren't drawn, so they keep their flags and their shift until they are.
      if (_nodes[i].isOutOfView) continue;
      _nodes[i].isRedrawn = _nodes[i].isRelooked = false;
      _nodes[i].shift = {};
    }
  if (!_arePiecesStale) return;
  _arePiecesStale = false;
  // Most pieces are where they were, and needn't be copied.
  auto& pieces = _picture.pieces;
  size_t count = 0;
  for (const Shown& shown : _shown) {
    for (size_t i = 0; i < shown.graphic->_pieceCount; ++i, ++count) {
      const std::shared_ptr<CanvasPiece>& piece = shown.graphic->_pieces[i];
      if (count == pieces.size()) {
        pieces.push_back(piece);
      } else if (pieces[count] != piece) {
        pieces[count] = piece;
      }
    }
  }
  pieces.resize(count);
}

bool CanvasTree::DrawGraphics() {
  // Graphics out of view are marked as well, since they keep their pieces and would later show
  // them with the changed atlas.
  if (std::exchange(_seenAtlases, Font::AtlasChanges()) != Font::AtlasChanges())
    for (const Node& node : _nodes)
      if (node.rect)
        for (Graphic* graphic : node.rect->_graphics) graphic->MarkChanged();
  for (const Shown& shown : _shown) {
    Graphic& graphic = *shown.graphic;
    const Node& node = _nodes[shown.node];
    // Redraw applies the whole matrix and the look, so nothing else is left to do. This also keeps
    // a repeated DrawGraphics from shifting twice, since a changed atlas marks all graphics.
    if (graphic._isChanged || node.isRedrawn) {
      Redraw(graphic, node);
      continue;
    }
    // A list that is scrolled keeps the pictures of its rows.
    if (node.shift != Vec3()) Shift(graphic, node.shift);
    if (graphic._isTinted || node.isRelooked) Relook(graphic, node);
  }
  return _seenAtlases != Font::AtlasChanges();
}

void CanvasTree::Redraw(Graphic& graphic, const Node& node) {
  // Cleared before drawing, so that a change reported during Draw isn't lost.
  graphic._isChanged = false;
  GraphicPainter painter(graphic._pieces);
  ComponentLife::Call(graphic, "Draw", [&] { graphic.Draw(painter); });
  if (painter.Count() != graphic._pieceCount) _arePiecesStale = true;
  graphic._pieceCount = painter.Count();

  // Effects get the vertices in the graphic's own space, so they must run before the matrix is
  // applied below.
  for (const auto& component : graphic.Object().Components()) {
    auto* effect = As<IGraphicEffect>(component.get());
    if (!effect || !component->IsEnabled()) continue;
    ComponentLife::Call(*component, "Change", [&] {
      for (size_t i = 0; i < painter.Count(); ++i) effect->Change(graphic, graphic._pieces[i]->vertices);
    });
  }
  for (size_t i = 0; i < painter.Count(); ++i) {
    CanvasPiece& piece = *graphic._pieces[i];
    piece.material = graphic._material;
    for (CanvasVertex& vertex : piece.vertices) vertex.position = TransformPoint(node.matrix, vertex.position);
  }
  Relook(graphic, node);
}

void CanvasTree::Shift(Graphic& graphic, Vec3 way) {
  for (size_t i = 0; i < graphic._pieceCount; ++i)
    for (CanvasVertex& vertex : graphic._pieces[i]->vertices) vertex.position += way;
}

// Leaves the vertices alone, which keeps fading and changes of masks cheap. The alpha of the
// colour is multiplied by that of the node, so 0.8 and 0.5 give 0.4.
void CanvasTree::Relook(Graphic& graphic, const Node& node) const {
  graphic._isTinted = false;
  const Mask& mask = _masks[node.mask];
  for (size_t i = 0; i < graphic._pieceCount; ++i) {
    CanvasPiece& piece = *graphic._pieces[i];
    piece.tint = graphic._rendererColor;
    piece.tint.a *= node.alpha;
    piece.isMasked = node.mask != 0;
    piece.mask = mask.area;
    piece.maskSoftness = mask.softness;
  }
}

}  // namespace engine
