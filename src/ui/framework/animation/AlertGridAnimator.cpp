/*
 * Fills a rect with hexagonal tiles in nested rings and lets an alert flare up and fade through
 * them. The first update that finds a usable size builds the grid, and the component then disables
 * itself until StartAlert. That gives each ring a velocity and a maximum, both scaled by drawn
 * factors from ring to ring, and enables updates and the canvas. OnUpdate moves the ring values
 * until all are back at 0, then disables the component, and OnDisable hides everything.
 */
#include "ui/framework/animation/AlertGridAnimator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Numeric.h"
#include "engine/base/Random.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"

namespace ui {

static float Draw(engine::Vec2 range) {
  return engine::PresentationRandom::Float(range.x, range.y);
}

// Returns how many tiles cover a length. The number is odd, so that one tile stands in the middle.
static int OddCount(float length, float step) {
  // A length of 1000 with a step of 75 needs 14 tiles, which becomes 15.
  const int count = engine::TruncToInt32(std::ceil(length / step));
  return count % 2 == 0 ? count + 1 : count;
}

void AlertGridAnimator::Describe(engine::TypeBuilder<AlertGridAnimator>& t) {
  using A = AlertGridAnimator;
  t.Base<engine::Component>().Mark(engine::Steps::kUpdate);
  t.Field("_damageTileTemplate", &A::_damageTileTemplate);
  t.Field("_gridRoot", &A::_gridRoot);
  t.Field("_canvas", &A::_canvas);
  t.Field("_gravity", &A::_gravity);
  t.Field("_initialImpulseRange", &A::_initialImpulseRange);
  t.Field("_initialImpulseMaxAmplitudeRange", &A::_initialImpulseMaxAmplitudeRange);
  t.Field("_propagationImpulseDecreaseRange", &A::_propagationImpulseDecreaseRange);
  t.Field("_propagationAmplitudeDecreaseRange", &A::_propagationAmplitudeDecreaseRange);
  t.Field("_disabledTileChance", &A::_disabledTileChance);
  t.Field("_bordersSize", &A::_bordersSize);
  t.Field("_hexTileSize", &A::_hexTileSize);
  t.Method("StartAlert", &A::StartAlert);
}

int AlertGridAnimator::GetRootIndex(int column, int row) const {
  // The distance to the nearest edge of the grid, 0 for the outermost ring. In 7 columns and 5
  // rows, column 3 of row 1 belongs to ring 1. The result is an index into _rings, so IsCenterTile
  // has to rule out tiles that lie deeper than there are rings.
  return std::min({column, row, _columnCount - 1 - column, _rowCount - 1 - row});
}

// The first child of the root serves as the outermost ring and as the pattern for the others. This
// has to run before tiles are added, or the copies would contain them too.
void AlertGridAnimator::MakeRings() {
  const engine::SceneObject& outermost = _gridRoot->Object().Child(0);
  _rings.resize(static_cast<size_t>(_bordersSize));
  for (Ring& ring : _rings) {
    const bool isFirst = &ring == &_rings.front();
    ring.group = isFirst ? outermost.Find<engine::CanvasGroup>()
                         : engine::Instantiate(outermost, &_gridRoot->Object())->Find<engine::CanvasGroup>();
  }
}

void AlertGridAnimator::TryGenerateGrid() {
  const engine::Vec2 size = _gridRoot->Size();
  // Waits for a rect with a diagonal of at least 10, and keeps the grid while the size is the
  // same.
  if (_hexTileSize <= 0 || _bordersSize <= 0 || size.x * size.x + size.y * size.y < 100 || size == _gridSize) return;
  _gridSize = size;
  if (_rings.empty()) MakeRings();
  for (Ring& ring : _rings)
    for (const auto& tile : std::exchange(ring.tiles, {})) engine::Destroy(&tile->Object());

  // Neighbouring columns interlock, so each takes only three quarters of a tile's width. Two more
  // rows keep the count odd and make up for the columns that are shifted by half a tile.
  const float height = HexTileHeight(), step = HexTileWidth() * 0.75f;
  _rowCount = OddCount(size.y, height) + 2;
  _columnCount = OddCount(size.x, step);
  const float gridWidth = step * static_cast<float>(_columnCount - 1) + HexTileWidth();
  engine::Vec2 start = {_hexTileSize + (size.x - gridWidth) / 2, (height * static_cast<float>(_rowCount) - size.y) / 2};
  // Puts the middle tile in the middle of the rect. Odd columns stand half a tile lower anyway, so
  // with 7 columns the middle one, 3, is right already; with 5 it is 2, and the whole grid moves
  // down instead.
  if (_columnCount / 2 % 2 == 0) start.y -= height / 2;
  for (int column = 0; column < _columnCount; ++column) {
    for (int row = 0; row < _rowCount; ++row) {
      if (IsCenterTile(column, row)) continue;
      Ring& ring = _rings[static_cast<size_t>(GetRootIndex(column, row))];
      auto* tile = engine::Instantiate(*_damageTileTemplate, &ring.group->Object())->Find<engine::Image>();
      tile->GetRect().SetAnchoredPosition(
          {start.x + step * static_cast<float>(column),
           start.y - (column % 2 != 0 ? height / 2 : 0) - height * static_cast<float>(row)});
      ring.tiles.emplace_back(tile);
    }
  }
}

void AlertGridAnimator::StartAlert() {
  // An alert that is still running isn't restarted, and before the first grid exists there is
  // nothing to show.
  if (_rings.empty() || std::ranges::any_of(_rings, &Ring::isActive)) return;
  TryGenerateGrid();  // anew, if the window has changed its shape
  float velocity = Draw(_initialImpulseRange), maximum = Draw(_initialImpulseMaxAmplitudeRange), darkChance = 0;
  for (Ring& ring : _rings) {
    ring.velocity = velocity;
    ring.maximum = maximum;
    ring.value = 0;
    ring.isActive = true;
    // The chance of a dark tile grows inwards: with a step of 0.2 it is 0, 0.2, 0.4. At 0 the
    // tiles keep the opacity they have.
    if (darkChance > 0)
      for (const auto& tile : ring.tiles) tile->SetAlpha(Draw({0, 1}) > darkChance ? 1.0f : 0.0f);
    velocity *= Draw(_propagationImpulseDecreaseRange);
    maximum *= Draw(_propagationAmplitudeDecreaseRange);
    darkChance += _disabledTileChance;
  }
  SetEnabled(true);
  _canvas->SetEnabled(true);
}

void AlertGridAnimator::OnUpdate() {
  if (_rings.empty()) TryGenerateGrid();
  if (_rings.empty()) return;
  const float delta = engine::FrameClock::Get().Delta();
  for (Ring& ring : _rings) {
    if (!ring.isActive) continue;
    // The value moves before gravity changes the velocity: from 0 with velocity 5, gravity -10 and
    // a delta of 0.1 it goes to 0.5, and the velocity to 4. A ring ends when its value is 0, so it
    // needs a positive velocity to start and a negative gravity to come back. At its maximum it
    // waits until the velocity turns.
    ring.value = std::clamp(ring.value + delta * ring.velocity, 0.0f, std::max(ring.maximum, 0.0f));
    ring.velocity += delta * _gravity;
    ring.isActive = ring.value > 0;
    ShowRing(ring);
  }
  if (std::ranges::none_of(_rings, &Ring::isActive)) SetEnabled(false);
}

void AlertGridAnimator::OnDisable() {
  if (_canvas) _canvas->SetEnabled(false);
  // Also clears an alert that was cut short; a ring left active would block the next StartAlert.
  for (Ring& ring : _rings) {
    ring.isActive = false;
    ring.value = 0;
    ShowRing(ring);
  }
}

void AlertGridAnimator::ShowRing(const Ring& ring) const {
  // Opacity is relative to the ring's own maximum: 0.5 of 2 gives 0.25. A value above 0 implies a
  // maximum above 0 because of the clamp in OnUpdate, so the division never meets a zero.
  if (ring.group) ring.group->SetAlpha(ring.value > 0 ? ring.value / ring.maximum : 0);
}

}  // namespace ui
