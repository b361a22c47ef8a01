#include "battle/stage/sound/PlaySoundEvent.h"
#include "core/config/ConfigVarManager.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "ui/items/views/item/ItemView.h"

// What a press on a cell becomes: a click, a drag of the item, or a drag of the list around it.
namespace ui {

using engine::PointerKind;

namespace {

core::ConfigVar* _dragTimePreparing;

void Play(const engine::Ref<battle::PlaySoundEvent>& sound) {
  if (sound) sound->Play();
}

// Tells whether an event comes from a mouse, which drags items at once. A finger has to rest on an item first, since it
// also scrolls the list around it.
bool IsMouse(const engine::PointerEvent& e) {
  return e.id < 0;
}

}  // namespace

void ItemView::RegisterInputConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_dragTimePreparing, {"ui.drag_time_preparing", "0.12", "Pressed time for start dragging"});
}

engine::PointerKinds ItemView::Handles() const {
  return PointerKind::Press | PointerKind::Release | PointerKind::Click | engine::Pointer::AnyDrag;
}

void ItemView::OnPointer(PointerKind kind, engine::PointerEvent& e) {
  switch (kind) {
    case PointerKind::Press:
      _isDragging = false;
      if (!EventsHandler) return;
      _pressEventData = &e;
      _pressTime = engine::FrameClock::Get().Time();
      SetTicking(!IsMouse(e));
      return;
    case PointerKind::BeginDrag:
      if (_isDragging) return;
      if (_pressEventData && IsMouse(e)) return BeginItemDrag();
      EndHolding();
      return PassUp(kind, e);
    case PointerKind::Drag:
      if (!_isDragging) return PassUp(kind, e);
      if (EventsHandler) EventsHandler->OnItemDrag(e, *this, _enableClickInteraction);
      return;
    case PointerKind::EndDrag:
      if (!_isDragging) PassUp(kind, e);
      return;
    case PointerKind::Release:
      EndHolding();
      if (EventsHandler && _isDragging) EventsHandler->OnItemEndDrag(e, *this);
      return;
    case PointerKind::Click: {
      if (!ClickEventsHandler || e.isDragging || _isDragging) return;
      SelectCommand.OnNext();
      bool playSound = true;
      // A listener of SelectCommand may have removed the handler.
      if (ClickEventsHandler) ClickEventsHandler->OnItemClick(e, *this, _enableClickInteraction, playSound);
      if (playSound) PlayClickSound();
      return;
    }
    case PointerKind::PossibleDrag:
      return PassUp(kind, e);
  }
}

void ItemView::OnUpdate() {
  if (!_pressEventData || !EventsHandler) return EndHolding();
  if (engine::FrameClock::Get().Time() - _pressTime >= _dragTimePreparing->FloatValue()) BeginItemDrag();
}

void ItemView::BeginItemDrag() {
  engine::PointerEvent& e = *_pressEventData;
  EndHolding();
  _isDragging = true;
  PlayBeginDragSound();
  if (ClickEventsHandler) ClickEventsHandler->ResetClick(e, *this);
  if (EventsHandler) EventsHandler->OnItemBeginDrag(e, *this, _enableClickInteraction);
}

void ItemView::EndHolding() {
  _pressEventData = nullptr;
  SetTicking(false);
}

void ItemView::PassUp(PointerKind kind, engine::PointerEvent& e) const {
  if (engine::SceneObject* parent = Parent()) engine::SendUp(*parent, kind, e);
}

void ItemView::OnDisable() {
  EndHolding();
  if (EventsHandler) EventsHandler->OnDisabled(*this);
}

void ItemView::PlayClickSound() const {
  Play(_clickSoundEvent);
}
void ItemView::PlayBeginDragSound() const {
  Play(_beginDragSoundEvent);
}
void ItemView::PlayDropSound() const {
  Play(_dropSoundEvent);
}

}  // namespace ui
