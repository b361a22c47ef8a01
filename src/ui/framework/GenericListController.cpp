/*
 * Keeps an ordered list of pooled objects and gives them the same order among their siblings.
 * Additions go through Insert, removals through RemoveAt, which hands the object back to the pool
 * for a later Insert. The list holds references, so an element whose object has gone still counts
 * until it is removed.
 */
#include "ui/framework/GenericListController.h"

#include <algorithm>

#include "core/utils/CheckUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"

namespace ui {

static const engine::Logger _logger = engine::Logger::Get("GenericListController");

void GenericListController::Describe(engine::TypeBuilder<GenericListController>& t) {
  t.Field("_pool", &GenericListController::_pool);
  t.Field("_listItemsRoot", &GenericListController::_listItemsRoot);
  t.Field("_growDown", &GenericListController::_growDown);
}

void GenericListController::InitializeFrom(engine::AssetRef<engine::Template> prototype) {
  // Clearing first hands the shown elements to the pool, where SetTemplate can destroy them with
  // the free ones. Otherwise copies of the former template would stay in the list.
  Clear();
  _pool.SetTemplate(std::move(prototype));
}

engine::SceneObject* GenericListController::Get(int32_t index) const {
  return index >= 0 && index < Count() ? _listItems[index].Get() : nullptr;
}

engine::SceneObject& GenericListController::Add(bool* isNew) {
  return Insert(_growDown ? Count() : 0, isNew);
}

engine::SceneObject& GenericListController::Add(int32_t index) {
  return Insert(index, nullptr);
}

engine::SceneObject& GenericListController::GetOrAdd(int32_t index, bool* isNew) {
  if (isNew) *isNew = false;
  engine::SceneObject* item = Get(index);
  return item ? *item : Add(isNew);
}

engine::SceneObject& GenericListController::Insert(int32_t index, bool* isNew) {
  core::CheckUtils::ReferenceExistOrThrow(_listItemsRoot, "_listItemsRoot", "GenericListController");
  // The pool gives a reused object as the last child, which is right for the end of the list.
  // Elsewhere it takes the sibling index of the element that it goes before; in a list that grows
  // upwards that is the former first one.
  engine::SceneObject& item = _pool.Instantiate(*_listItemsRoot.Get(), isNew);
  // Among its neighbours, wherever the free ones and other children are.
  if (const engine::SceneObject* next = Get(index))
    item.SetSiblingIndex(next->SiblingIndex());
  else
    index = Count();
  _listItems.insert(_listItems.begin() + index, engine::Ref(&item));
  item.GetTransform().SetLocalScale({1, 1, 1});
  return item;
}

void GenericListController::RemoveAt(int32_t index) {
  if (index < 0 || index >= Count()) return;
  engine::SceneObject* item = _listItems[index].Get();
  _listItems.erase(_listItems.begin() + index);
  if (item) _pool.Destroy(*item);
}

void GenericListController::Remove(const engine::SceneObject& item) {
  const auto found = std::ranges::find_if(_listItems, [&](const auto& other) { return other.Get() == &item; });
  if (found == _listItems.end())
    _logger.Error("Can't find {ListItem}", item.Path());
  else
    RemoveAt(static_cast<int32_t>(found - _listItems.begin()));
}

// Goes from the back: of 3 elements, 2, 1 and 0 are freed in turn. The pool hands out the last
// freed first, so refilling from the top gives position 0 its former object.
void GenericListController::ClearAfter(int32_t index) {
  while (Count() > std::max(index, 0)) RemoveAt(Count() - 1);
}

}  // namespace ui
