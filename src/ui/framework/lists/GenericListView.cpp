/*
 * Mirrors bound view data with one element per entry. Binding and additions at the end create
 * whatever is missing, at once or in bunches over several frames, while an addition among the
 * existing elements is inserted right away. Clearing stops the creation and the subscriptions
 * first, so that neither refills a list that is being emptied.
 */
#include "ui/framework/lists/GenericListView.h"

#include "engine/tasks/FrameWaits.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

void GenericListView::Describe(engine::TypeBuilder<GenericListView>& t) {
  t.Field("_list", &GenericListView::_list);
  t.Field("_gradualCreation", &GenericListView::_gradualCreation);
  t.Field("_createPerTickMax", &GenericListView::_createPerTickMax);
}

void GenericListView::Clear() {
  _creation.Stop();
  _added.End();
  _removed.End();
  while (_list.Count() > 0) RemoveItem(_list.Count() - 1);
  // Has to come last, because RemoveItem still clears each element through the cells.
  _cells.reset();
}

void GenericListView::AddItem(int32_t index) {
  if (index < _list.Count())
    CreateItem(index);
  else
    CreateMissing();
}

// Does nothing for an entry whose element hasn't been created yet.
void GenericListView::RemoveItem(int32_t index) {
  if (engine::SceneObject* item = _list.Get(index)) _cells->ClearCell(*item);
  _list.RemoveAt(index);
}

void GenericListView::CreateItem(int32_t index) {
  _cells->SetCell(_list.Add(index), index);
}

// A running gradual creation reads the count again in each round, so it also covers later
// additions.
void GenericListView::CreateMissing() {
  if (!_gradualCreation)
    CreateBunch(_cells->Count());
  else if (_creation.IsFinished())
    _creation = CreateGradually();
}

void GenericListView::CreateBunch(int32_t bunchSize) {
  for (; bunchSize > 0 && _list.Count() < _cells->Count(); --bunchSize) CreateItem(_list.Count());
}

engine::Task<> GenericListView::CreateGradually() {
  while (_list.Count() < _cells->Count()) {
    // The lower limit of 1 guarantees progress in each frame, even with a maximum of 0.
    CreateBunch(std::max(_createPerTickMax, 1));
    co_await engine::EndOfFrame();
  }
}

}  // namespace ui
