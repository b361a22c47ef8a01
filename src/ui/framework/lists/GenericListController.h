#pragma once

#include <cstdint>
#include <vector>

#include "ui/framework/data/GrowOnlyBehaviourPool.h"

namespace ui {

// A list of elements in a view. The elements are copies of one template, and are kept for the next time. Views fill the
// list by hand, or let a GenericListView do so:
//
//   for (int32_t i = 0; i < count; ++i) _rewards.GetOrAdd(i).Find<RewardView>()->Show(rewards[i]);
//   _rewards.ClearAfter(count);
//
// In a template: "_rewards": {"_pool": {"_template": {"asset": "UI/Reward"}}, "_listItemsRoot": {"ref": "content"}}
class GenericListController final {
 public:
  ENGINE_RECORD(GenericListController)

  int32_t Count() const { return static_cast<int32_t>(_listItems.size()); }
  engine::SceneObject* Get(int32_t index) const;  // null if the list has no such position
  engine::SceneObject* ItemsRoot() const { return _listItemsRoot.Get(); }

  void SetRoot(engine::SceneObject& root) { _listItemsRoot = &root; }

  // Provides the services for new elements. Without this call, elements get no services.
  void SetContainer(engine::Scope& container) { _pool.SetContainer(container); }
  // Clears the list, and replaces the template from the list's description.
  void InitializeFrom(engine::AssetRef<engine::Template> prototype);

  // Adds an element at the end, or at the start of a list that grows upwards. Sets `isNew` if the element is new.
  engine::SceneObject& Add(bool* isNew = nullptr);
  // Adds an element below another object than the list's root.
  engine::SceneObject& Add(engine::SceneObject& root, bool* isNew = nullptr);
  // Adds an element at this position; at the end if the list is shorter.
  engine::SceneObject& Add(int32_t index);
  // If the position has no element, adds one at the end where the list grows.
  engine::SceneObject& GetOrAdd(int32_t index, bool* isNew = nullptr);

  void RemoveAt(int32_t index);
  // Logs an error if the element isn't in the list.
  void Remove(const engine::SceneObject& item);
  // Removes the element at this position and all later elements.
  void ClearAfter(int32_t index);
  void Clear() { ClearAfter(0); }

  // The scroll position, from 1 at the top to 0 at the bottom, at which the element is entirely visible, starting at
  // `currentValue`. All elements have to have the same height, and the parent of their root has to be the viewport.
  float CalculateScrollBarValue(float currentValue, int32_t selectedIndex) const;

 private:
  engine::SceneObject& Insert(engine::SceneObject& root, int32_t index, bool* isNew);
  engine::SceneObject& Root() const;

  GrowOnlyBehaviourPool _pool;
  engine::Ref<engine::SceneObject> _listItemsRoot;
  bool _growDown = true;
  int32_t _warmUpCount = 0;  // the number of elements that are made ahead, together with the first element
  std::vector<engine::Ref<engine::SceneObject>> _listItems;
};

}  // namespace ui
