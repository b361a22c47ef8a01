#pragma once

#include <functional>

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "engine/scene/Ref.h"
#include "ui/framework/data/IndexCollectionMap.h"
#include "ui/framework/data/Property.h"

namespace ui {

// The view data of an element that a guideline can mark.
struct ICanShowGuideline {
  Property<bool> GuidelineVisible;
  engine::Ref<engine::SceneObject> ElementObject;  // the object that shows the element
};

// Marks the elements of a list that the player should use next, and represents the whole list as one element at the
// guideline manager. The screen decides which elements are marked.
template <class TId, class TData, class TView>
class GuidelineMapper final : public IController<TData, TView>, public battle::IQuestUiElementGuidelineController {
 public:
  using Notification = meta::AbstractQuestGuidelineNotificationData;
  struct Rules {
    std::function<std::optional<TId>(const Notification&)> GetElementIdFromNotification;  // nothing: not in this list
    std::function<bool(const TId&)> HasGuidelineCheck;  // whether an objective points at the element now
  };

  GuidelineMapper(engine::SceneObject& elementObject, const ICollectionMap<TId, TData, TView>& map, Rules rules)
      : _elementObject(&elementObject), _map(map), _rules(std::move(rules)) {}

  void InitializeFrom(const TData& data, TView& view) override {
    const std::optional<TId> id = _map.TryFindId(data);
    if (!id) return;
    const bool visible = _rules.HasGuidelineCheck(*id);
    view.GuidelineVisible.OnNext(visible);
    if (visible) _lastTargetView = &view;
  }
  void Clear(TView& view) override {
    view.GuidelineVisible.OnNext(false);
    if (_lastTargetView == &view) _lastTargetView = nullptr;
  }

  // This mapper lives in a chain, not on an object, so it is never created by its type.
  const engine::TypeInfo& GetType() const override { return IQuestUiElementGuidelineController::StaticType(); }
  void OnAddToGuidelineManager(battle::IQuestGuidelineManager*) override {}
  engine::SceneObject* GetElementObject() override { return _elementObject.Get(); }
  engine::SceneObject* GetElementObjectWithActiveGuidelineForFollowGuidelineSupport() override {
    return _lastTargetView ? _lastTargetView->ElementObject.Get() : nullptr;
  }
  // A notification that points at none of the elements hides all marks.
  void SetGuidelineVisible(bool visible, const Notification* notification) override {
    const auto id = notification ? _rules.GetElementIdFromNotification(*notification) : std::nullopt;
    if (!id) {
      for (const auto& entry : _map.GetAll()) entry.View->GuidelineVisible.OnNext(false);
      return;
    }
    _lastTargetView = _map.FindViewById(*id);
    if (_lastTargetView) _lastTargetView->GuidelineVisible.OnNext(visible);
  }

 private:
  const engine::Ref<engine::SceneObject> _elementObject;  // the object of the list itself
  const ICollectionMap<TId, TData, TView>& _map;
  const Rules _rules;
  TView* _lastTargetView = nullptr;
};

}  // namespace ui
