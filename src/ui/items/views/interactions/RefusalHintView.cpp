/*
 * Places a short message near the pointer, keeps it inside the parent's area and fades it out,
 * starting afresh with each call to Show.
 */
#include "ui/items/views/interactions/RefusalHintView.h"

#include "engine/tween/Sequence.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/UiTweens.h"
#include "ui/framework/layout/PlacementHelpers.h"

namespace ui {

void RefusalHintView::Describe(engine::TypeBuilder<RefusalHintView>& t) {
  t.Base<BaseView>();
  t.Field("_text", &RefusalHintView::_text);
  t.Field("_group", &RefusalHintView::_group);
  t.Field("_offset", &RefusalHintView::_offset);
  t.Field("_duration", &RefusalHintView::_duration);
}

void RefusalHintView::Show(const engine::LocalizedString& message, engine::Vec2 screenPosition) {
  constexpr float kFade = 0.3f;  // seconds
  engine::RectTransform& rect = *engine::RectTransform::Of(Object());
  const engine::RectTransform& area = *rect.ParentRect();
  const engine::Canvas* canvas = engine::RootCanvas(Object());
  // Without a canvas, or if the point can't be converted, nothing changes, and a message already
  // on screen runs on.
  const auto pointer = canvas ? area.ScreenToLocal(screenPosition, canvas->EventCamera()) : std::nullopt;
  if (!pointer) return;
  // Otherwise the end of the previous sequence would fade and hide the new message too early.
  _fading.Kill();
  SetVisible(true);
  _group->SetAlpha(1);
  _text->SetString(message);
  // The size must fit the new text before it is read below.
  engine::RebuildNow(rect);
  // In an area 1000 wide, a message 200 wide has room for 400 either way, so a position of 450
  // becomes 400.
  const engine::Vec2 room = (area.Size() - rect.Size()) / 2;
  rect.SetAnchoredPosition(KeepWithin(*pointer + _offset, room * -1, room));
  _fading = engine::Sequence(this)
                .Wait(_duration)
                .Append(FadeTo(*_group, 0, kFade))
                .Call([this] { SetVisible(false); })
                .Play();
}

}  // namespace ui
