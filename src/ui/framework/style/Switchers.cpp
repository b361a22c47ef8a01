/*
 * Switches widgets between looks: one visible object, view or canvas group out of several, or one
 * of two colours. Flags, numbers and Switch lead to a SetState that returns early if the wanted
 * state is already active, and otherwise updates both the remembered state and the scene. Where
 * one of several things is shown, OnCreate selects a start state only if none was chosen before.
 * NumberedSwitcher holds the selection logic for lists and leaves showing and hiding to its
 * subclasses. A collection remembers nothing and only forwards calls.
 */
#include "ui/framework/style/Switchers.h"

#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void AbstractSwitcher::Describe(engine::TypeBuilder<AbstractSwitcher>& t) {
  t.Base<engine::Component>();
  t.Method("Switch", &AbstractSwitcher::Switch);
  // SetState is overloaded for a flag and a number; the cast picks the flag version, as the plain
  // name would be ambiguous.
  t.Method("SetState", static_cast<void (AbstractSwitcher::*)(bool)>(&AbstractSwitcher::SetState));
  t.Method("SetNormalState", &AbstractSwitcher::SetNormalState);
  t.Method("SetAltState", &AbstractSwitcher::SetAltState);
}

// --- Switchers with two states

void Switcher::Describe(engine::TypeBuilder<Switcher>& t) {
  t.Base<AbstractSwitcher>();
  t.Field("_normal", &Switcher::_normal);
  t.Field("_alternative", &Switcher::_alternative);
}

// While nothing is active yet, the comparison with an existing normal object is true, so the first
// switch shows that one. After that the two alternate.
void Switcher::Switch() {
  SetState(_active != _normal);
}

void Switcher::SetState(bool normal) {
  const engine::Ref<engine::SceneObject>& next = normal ? _normal : _alternative;
  if (_active == next) return;
  _active = next;
  // Sets both objects, not just the one that changed, so the first call also corrects whatever
  // visibility the template gave them.
  for (const auto& object : {_normal, _alternative})
    if (object) object->SetActive(object == _active);
}

// Both objects are required, so the references are checked before the start state is chosen.
void Switcher::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_normal, "_normal", Object().Name());
  core::CheckUtils::ReferenceExistOrThrow(_alternative, "_alternative", Object().Name());
  if (!_active) SetState(true);
}

void SwitcherBaseView::Describe(engine::TypeBuilder<SwitcherBaseView>& t) {
  t.Base<AbstractSwitcher>();
  t.Field("_normal", &SwitcherBaseView::_normal);
  t.Field("_alternative", &SwitcherBaseView::_alternative);
}

void SwitcherBaseView::Switch() {
  SetState(_active != _normal);
}

void SwitcherBaseView::SetState(bool normal) {
  const engine::Ref<BaseView>& next = normal ? _normal : _alternative;
  if (_active == next) return;
  _active = next;
  // Works through SetVisible of the views instead of the active flag of scene objects.
  for (const auto& view : {_normal, _alternative})
    if (view) view->SetVisible(view == _active);
}

void SwitcherBaseView::OnCreate() {
  if (!_active) SetState(true);
}

// --- Switchers with numbered states

void NumberedSwitcher::Describe(engine::TypeBuilder<NumberedSwitcher>& t) {
  t.Base<AbstractSwitcher>();
  t.Field("_defaultActiveId", &NumberedSwitcher::_defaultActiveId);
  t.Field("_normalStateId", &NumberedSwitcher::_normalStateId);
  t.Field("_alternativeStateId", &NumberedSwitcher::_alternativeStateId);
}

size_t NumberedSwitcher::FindEntry(int32_t id) const {
  for (size_t entry = 0; entry < EntryCount(); entry++)
    if (IdOf(entry) == id) return entry;
  return kNone;
}

// Compares numbers, not positions. The test for kNone must come first, since IdOf would otherwise
// read past the end of the list.
bool NumberedSwitcher::IsActive(int32_t id) const {
  return _activeEntry != kNone && IdOf(_activeEntry) == id;
}

void NumberedSwitcher::SetState(int32_t id) {
  if (IsActive(id)) return;
  size_t next = FindEntry(id);
  // With entries numbered 10 and 20 and a default of 10, asking for 99 selects the entry at
  // position 0.
  if (next == kNone) next = FindEntry(_defaultActiveId);
  if (next == kNone) return;
  // Hiding comes before showing. If the fallback leads to the entry that is already active, it is
  // turned off and on again and ends up visible; the reverse order would leave it hidden.
  if (_activeEntry != kNone) SetActive(_activeEntry, false);
  _activeEntry = next;
  SetActive(next, true);
}

// Steps by position, then selects by number. With three entries of different numbers, position 2
// leads to (2 + 1) % 3 = 0. The check of the count prevents a remainder by zero and a read from an
// empty list.
void NumberedSwitcher::Switch() {
  const size_t count = EntryCount();
  if (count > 0) SetState(IdOf(_activeEntry == kNone ? 0 : (_activeEntry + 1) % count));
}

// Hides every entry first, because SetState only hides the one it knows to be active, while the
// template may show several. If no entry has the default number either, all stay hidden.
void NumberedSwitcher::OnCreate() {
  for (size_t entry = 0; entry < EntryCount(); entry++) SetActive(entry, false);
  if (_activeEntry != kNone) {
    SetActive(_activeEntry, true);
  } else {
    SetState(_defaultActiveId);
  }
}

void MultiSwitcher::Entry::Describe(engine::TypeBuilder<Entry>& t) {
  t.Field("Id", &Entry::Id);
  t.Field("Object", &Entry::Object);
}

void MultiSwitcher::Describe(engine::TypeBuilder<MultiSwitcher>& t) {
  t.Base<NumberedSwitcher>();
  t.Field("_objects", &MultiSwitcher::_objects);
}

void MultiSwitcher::SetActive(size_t entry, bool active) {
  if (engine::SceneObject* object = _objects[entry].Object.Get()) object->SetActive(active);
}

// Has no fallback to the default entry: an unknown number gives null. The pointer leads into
// _objects and is valid only as long as that list isn't changed.
const MultiSwitcher::Entry* MultiSwitcher::FindObject(int32_t id) const {
  const size_t entry = FindEntry(id);
  return entry == kNone ? nullptr : &_objects[entry];
}

void MultiSwitcher::Disable() {
  if (_activeEntry != kNone) SetActive(_activeEntry, false);
  // Without this reset, setting the same number again would count as already active, and the
  // object would stay hidden.
  _activeEntry = kNone;
}

void CanvasGroupMultiSwitcher::Entry::Describe(engine::TypeBuilder<Entry>& t) {
  t.Field("Id", &Entry::Id);
  t.Field("Target", &Entry::Target);
}

void CanvasGroupMultiSwitcher::Describe(engine::TypeBuilder<CanvasGroupMultiSwitcher>& t) {
  t.Base<NumberedSwitcher>();
  t.Field("_objects", &CanvasGroupMultiSwitcher::_objects);
}

// Writes an opacity of exactly 1 or 0, so a partial opacity from the template is replaced.
void CanvasGroupMultiSwitcher::SetActive(size_t entry, bool active) {
  if (engine::CanvasGroup* group = _objects[entry].Target.Get()) group->SetAlpha(active ? 1 : 0);
}

// --- ColorSwitcher

void ColorSwitcher::Describe(engine::TypeBuilder<ColorSwitcher>& t) {
  t.Base<AbstractSwitcher>();
  t.Field("_graphics", &ColorSwitcher::_graphics);
  t.Field("_normalColor", &ColorSwitcher::_normalColor);
  t.Field("_altColor", &ColorSwitcher::_altColor);
  t.Field("_preserveAlpha", &ColorSwitcher::_preserveAlpha);
}

// The state starts as normal, so an early SetState(true) returns here and the colour is first
// applied by OnCreate.
void ColorSwitcher::SetState(bool normal) {
  if (_normalState == normal) return;
  _normalState = normal;
  Apply();
}

void ColorSwitcher::Apply() const {
  engine::Color color = _normalState ? _normalColor : _altColor;
  const float alpha = color.a;
  for (const engine::Ref<engine::Graphic>& target : _graphics) {
    engine::Graphic* graphic = target.Get();
    if (!graphic) continue;
    // A graphic at opacity 0.3 takes red, green and blue from the chosen colour and stays at 0.3.
    // Without _preserveAlpha it gets the opacity of that colour.
    color.a = _preserveAlpha ? graphic->Alpha() : alpha;
    graphic->SetColor(color);
  }
}

// --- SwitchersCollection

void SwitchersCollection::Describe(engine::TypeBuilder<SwitchersCollection>& t) {
  t.Base<AbstractSwitcher>();
  t.Field("_switchers", &SwitchersCollection::_switchers);
}

// Each switcher advances from its own state, so switchers that differ beforehand still differ
// afterwards.
void SwitchersCollection::Switch() {
  for (const auto& switcher : _switchers) switcher->Switch();
}
void SwitchersCollection::SetState(bool normal) {
  for (const auto& switcher : _switchers) switcher->SetState(normal);
}
// Each switcher interprets the number itself: 1 is the normal state of a ColorSwitcher, but the
// alternative of a Switcher.
void SwitchersCollection::SetState(int32_t id) {
  for (const auto& switcher : _switchers) switcher->SetState(id);
}

void ChangeVisibility::Describe(engine::TypeBuilder<ChangeVisibility>& t) {
  t.Base<engine::Component>();
  t.Field("_view", &ChangeVisibility::_view);
  t.Method("Show", &ChangeVisibility::Show);
  t.Method("Hide", &ChangeVisibility::Hide);
}

}  // namespace ui
