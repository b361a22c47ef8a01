/*
 * Keeps a vector of elements in step with their order below a root object. Additions end in
 * Insert, which takes an object from the pool, places it among its siblings and records it;
 * removals end in RemoveAt, which drops the entry and hands the object back. The scroll
 * calculation only reads the list and the sizes around its root.
 */
#include "ui/framework/lists/GenericListController.h"

#include <algorithm>
#include <utility>

#include "core/utils/CheckUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/RectTransform.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("GenericListController");

void GenericListController::Describe(engine::TypeBuilder<GenericListController>& t) {
  t.Field("_pool", &GenericListController::_pool);
  t.Field("_listItemsRoot", &GenericListController::_listItemsRoot);
  t.Field("_growDown", &GenericListController::_growDown);
  t.Field("_warmUpCount", &GenericListController::_warmUpCount);
}

// Clears first, so that the pool takes back the old elements before its template changes.
void GenericListController::InitializeFrom(engine::AssetRef<engine::Template> prototype) {
  Clear();
  _pool.SetTemplate(std::move(prototype));
}

engine::SceneObject* GenericListController::Get(int32_t index) const {
  return index >= 0 && index < Count() ? _listItems[index].Get() : nullptr;
}

engine::SceneObject& GenericListController::Root() const {
  core::CheckUtils::ReferenceExistOrThrow(_listItemsRoot, "_listItemsRoot", "GenericListController");
  return *_listItemsRoot;
}

engine::SceneObject& GenericListController::Add(bool* isNew) {
  return Add(Root(), isNew);
}

// In a list that grows upwards, each addition takes index 0 and moves the existing elements up by
// one index.
engine::SceneObject& GenericListController::Add(engine::SceneObject& root, bool* isNew) {
  return Insert(root, _growDown ? Count() : 0, isNew);
}

engine::SceneObject& GenericListController::Add(int32_t index) {
  return Insert(Root(), index, nullptr);
}

engine::SceneObject& GenericListController::GetOrAdd(int32_t index, bool* isNew) {
  // An element that is already in the list never reaches the pool, so the flag needs its value
  // here.
  if (isNew) *isNew = false;
  engine::SceneObject* item = Get(index);
  return item ? *item : Add(isNew);
}

engine::SceneObject& GenericListController::Insert(engine::SceneObject& root, int32_t index, bool* isNew) {
  // The exchange leaves 0 behind, so only the first insertion warms up the pool.
  _pool.WarmUp(root, std::exchange(_warmUpCount, 0));
  engine::SceneObject& item = _pool.Instantiate(root, isNew);
  // Puts the item right before the next one: unused items and other children may have the same parent.
  const engine::SceneObject* next = Get(index);
  // Without a next element, the index becomes the count: index 7 in a list of 3 turns into 3. If
  // the next element has another parent, its sibling index means nothing below this root, and the
  // item becomes the first child.
  if (!next)
    index = Count();
  else
    item.SetSiblingIndex(next->Parent() == &root ? next->SiblingIndex() : 0);
  _listItems.insert(_listItems.begin() + index, engine::Ref(&item));
  // An object from the pool may still have the scale and position of its last use.
  item.GetTransform().SetLocalScale({1, 1, 1});
  item.GetTransform().SetLocalPosition({});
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
    kLog.Error("Can't find {ListItem}", item.Path());
  else
    RemoveAt(static_cast<int32_t>(found - _listItems.begin()));
}

// Removes from the back, so that the remaining elements keep their indices. A negative index
// counts as 0.
void GenericListController::ClearAfter(int32_t index) {
  while (Count() > std::max(index, 0)) RemoveAt(Count() - 1);
}

float GenericListController::CalculateScrollBarValue(float currentValue, int32_t selectedIndex) const {
  if (_listItems.empty()) {
    kLog.Error("Element with index {0} selected but items list is empty!", selectedIndex);
    return 0;
  }
  const engine::RectTransform& content = *engine::RectTransform::Of(Root());
  const float height = content.Size().y, viewport = content.ParentRect()->Size().y;
  // Also keeps the divisor of the formulas below above zero.
  if (height <= viewport) return std::clamp(currentValue, 0.0f, 1.0f);
  const float row = height / static_cast<float>(Count());
  const float above = (height - viewport) * (1 - currentValue);  // height that is hidden above the viewport
  const float start = row * static_cast<float>(selectedIndex), end = start + row;
  float value = currentValue;
  if (start < above) value = 1 - start / (height - viewport);
  // Example: 10 rows of 100 in a viewport of 400 leave 600 to scroll. At value 1, row 5 ends at
  // 600, below the visible 400, so the value becomes 1 - 200 / 600, about 0.67, and the row
  // touches the lower edge.
  if (end > viewport + above) value = 1 - (end - viewport) / (height - viewport);
  return std::clamp(value, 0.0f, 1.0f);
}

}  // namespace ui
