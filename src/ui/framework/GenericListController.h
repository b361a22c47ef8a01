#pragma once

#include <cstdint>
#include <vector>

#include "ui/framework/GrowOnlyBehaviourPool.h"

namespace ui {

// The elements that a view puts below one another, copies of one template, which are kept for the next time. Views fill
// it by hand, or have a GenericListView do so:
//
//   for (int32_t i = 0; i < count; ++i) _rewards.GetOrAdd(i).Find<RewardView>()->Show(rewards[i]);
//   _rewards.ClearAfter(count);
//
// In a template: "_rewards": {"_pool": {"_template": {"asset": "UI/Reward"}}, "_listItemsRoot": {"ref": "content"}}
class GenericListController final {
 public:
  ENGINE_RECORD(GenericListController)

  int32_t Count() const { return static_cast<int32_t>(_listItems.size()); }
  engine::SceneObject* Get(int32_t index) const;  // null outside of the list
  engine::SceneObject* ItemsRoot() const { return _listItemsRoot.Get(); }

  void SetRoot(engine::SceneObject& root) { _listItemsRoot = &root; }

  // Gives new elements their services. Without it they get none.
  void SetContainer(engine::Scope& container) { _pool.SetContainer(container); }
  // Clears the list. In place of the template that it was described with.
  void InitializeFrom(engine::AssetRef<engine::Template> prototype);

  // At the end, or at the start of a list that grows upwards. New ones may need to be set up once.
  engine::SceneObject& Add(bool* isNew = nullptr);
  // The same below another object than the others.
  engine::SceneObject& Add(engine::SceneObject& root, bool* isNew = nullptr);
  // At this position; at the end when the list doesn't have it.
  engine::SceneObject& Add(int32_t index);
  // Adds one, wherever the list grows, when there is none.
  engine::SceneObject& GetOrAdd(int32_t index, bool* isNew = nullptr);

  void RemoveAt(int32_t index);
  // One that isn't in the list is an error in the log.
  void Remove(const engine::SceneObject& item);
  // That position and all behind it.
  void ClearAfter(int32_t index);
  void Clear() { ClearAfter(0); }

  // Where a scroll view has to stand for an element to be seen whole, when it stands at `currentValue` now: 1 at the
  // top, 0 at the bottom. The elements are of one height, and the parent of their root is the viewport.
  float CalculateScrollBarValue(float currentValue, int32_t selectedIndex) const;

 private:
  engine::SceneObject& Insert(engine::SceneObject& root, int32_t index, bool* isNew);
  engine::SceneObject& Root() const;

  GrowOnlyBehaviourPool _pool;
  engine::Ref<engine::SceneObject> _listItemsRoot;
  bool _growDown = true;
  int32_t _warmUpCount = 0;  // elements that are made with the first one, for later
  std::vector<engine::Ref<engine::SceneObject>> _listItems;
};

}  // namespace ui
