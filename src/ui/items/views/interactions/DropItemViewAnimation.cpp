/*
 * Plays an item's drop as a pooled cell that moves to a target while it shrinks and fades out. The
 * other overloads convert their inputs to this view's local coordinates and end in the last Play,
 * which starts the tween. _playingSequences holds at most one flight for each item id; when a
 * flight is done, its entry is removed and its cell goes back to the pool. InjectFrom has to run
 * first, since Play uses the photo studio.
 */
#include "ui/items/views/interactions/DropItemViewAnimation.h"

#include <algorithm>

#include "battle/client/photostudio/IPhotoStudio.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/model/Item.h"
#include "ui/items/views/item/ItemView.h"

namespace ui {

using engine::Vec2;
using engine::Vec3;

namespace {

// Returns the position of a rectangle or, when it is scrolled out of its list, the nearest edge of the list.
Vec3 VisiblePosition(const engine::RectTransform& target) {
  Vec3 position = target.Position();
  const auto* mask = target.Object().FindAbove<engine::RectMask>();
  const engine::RectTransform* area = mask ? engine::RectTransform::Of(mask->Object()) : nullptr;
  if (!area) return position;
  const auto corners = area->WorldCorners();
  // Only y is limited: in a list from 100 to 500, a target at 620 gives 500 and one at 300 stays.
  position.y = std::clamp(position.y, corners[0].y, corners[1].y);
  return position;
}

}  // namespace

void DropItemViewAnimation::Describe(engine::TypeBuilder<DropItemViewAnimation>& t) {
  t.Base<BaseView>().Implements<engine::IInjectable>();
  t.Field("_animationDuration", &DropItemViewAnimation::_animationDuration);
  t.Field("_pool", &DropItemViewAnimation::_pool);
}

void DropItemViewAnimation::InjectFrom(engine::Scope& scope) {
  scope.Get(_photoStudioManager);
}

void DropItemViewAnimation::Play(const items::Item& item, const ItemView& targetView) {
  if (const auto* target = engine::RectTransform::Of(targetView.Object())) Play(item, *target);
}

void DropItemViewAnimation::Play(const items::Item& item, const engine::RectTransform& target) {
  // For a target in view both points are the same, so the cell fades in place; for one scrolled
  // out above or below, it moves to the list's edge.
  const Vec3 from = GetTransform().ToLocal(target.Position()), to = GetTransform().ToLocal(VisiblePosition(target));
  Play(item, Vec2{from.x, from.y}, Vec2{to.x, to.y});
}

void DropItemViewAnimation::Play(const items::Item& item, Vec2 screenPosition, const ItemView& targetView) {
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  const auto* rect = engine::RectTransform::Of(Object());
  const auto* target = engine::RectTransform::Of(targetView.Object());
  if (!canvas || !rect || !target) return;
  const auto from = rect->ScreenToLocal(screenPosition, canvas->EventCamera());
  const Vec3 to = GetTransform().ToLocal(VisiblePosition(*target));
  if (from) Play(item, *from, Vec2{to.x, to.y});
}

void DropItemViewAnimation::Play(const items::Item& item, Vec2 from, Vec2 to) {
  const core::UniqueId itemId = item.Id();
  // The OnDone handler of a flight erases its map entry, so Complete is called on a copy of the
  // handle.
  if (const auto running = _playingSequences.find(itemId); running != _playingSequences.end())
    engine::Tween(running->second).Complete();

  SetVisible(true);  // screens hide this view when they open
  auto& cell = _pool.Instantiate<ItemView>(Object());
  cell.InitializeFrom(&item, true, false);
  cell.SetRotated(item.IsRotated());
  _photoStudioManager->SetItemIcon(&item, cell, true);
  // At progress 0.25 from (0, 0) to (200, 100), the cell is at (50, 25) with scale and alpha 0.75.
  const auto fly = [&cell, &group = *cell.Find<engine::CanvasGroup>(), from, to](float progress) {
    const Vec2 place = from + (to - from) * progress;
    cell.GetTransform().SetLocalPosition({place.x, place.y, 0});
    cell.GetTransform().SetLocalScale(Vec3::One() * (1 - progress));
    group.SetAlpha(1 - progress);
  };
  // A flight ends with scale and alpha 0, so the start state is set at once for a cell that is
  // reused.
  fly(0);
  cell.PlayDropSound();
  auto flight = engine::TweenTo<float>(
      &cell, [] { return 0.0f; }, fly, 1, _animationDuration);
  // The id is captured by value, so the handler doesn't depend on the item still existing.
  flight.OnDone([this, &cell, itemId] {
    _playingSequences.erase(itemId);
    _pool.Destroy(cell.Object());
  });
  _playingSequences[itemId] = flight;
}

}  // namespace ui
