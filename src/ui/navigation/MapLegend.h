/*
 * Keeps the legend of the map in step with its marks. The controller owns one MapViewData, whose
 * list knows the markers by raw pointer; the mapper turns a marker into the name, icon and toggle
 * of an entry, and an entry view displays them. OnAfterOpen binds the view to the controller's
 * data, and the view hands the mapped list on to its list widget.
 */
#pragma once

#include "core/values/LocalizedReference.h"
#include "engine/scene/SceneObject.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/data/ListViewData.h"
#include "ui/framework/data/Property.h"
#include "ui/framework/lists/GenericListView.h"

namespace engine {
class CanvasGroup;
class LocalizedText;
}  // namespace engine

namespace ui {

class ButtonController;
class HighlightRequesterController;
class HighlightSelectedMarkerManager;

struct MapLegendEntryViewData {
  Property<core::LocalizedReference> Name;
  Property<bool> Visible;
  Property<engine::Ref<engine::SceneObject>> Icon;  // belongs to the entry
  // Test it before the call: calling an empty std::function throws std::bad_function_call.
  std::function<void()> Toggle;                     // shows or hides the mark; may be empty
};

struct MapViewData {
  ListViewData<int32_t, HighlightRequesterController*, MapLegendEntryViewData> EntriesList;
};

// Fills the legend's entry of a mark.
class MapLegendMapper final : public IController<HighlightRequesterController*, MapLegendEntryViewData> {
 public:
  // The pointer is const here, the marker behind it isn't.
  void InitializeFrom(HighlightRequesterController* const& marker, MapLegendEntryViewData& entry) override;
  void Clear(MapLegendEntryViewData& entry) override;
};

class MapLegendEntryView final : public BoundView<MapLegendEntryViewData> {
 public:
  ENGINE_TYPE(MapLegendEntryView)

 private:
  void Initialize(MapLegendEntryViewData& viewData) override;
  void Cleanup(MapLegendEntryViewData& viewData) override;
  // This and the next two can be const because they change widgets behind the refs, not the view's
  // own fields.
  void ShowVisible(bool visible) const;
  void ShowName(const core::LocalizedReference& name) const;
  void ShowIcon(const engine::Ref<engine::SceneObject>& icon) const;

  engine::Ref<engine::CanvasGroup> _imageAlpha;
  engine::Ref<ButtonController> _buttonController;
  engine::Ref<engine::LocalizedText> _name;
  // On a scale from 0 to 1, so 0.2 is faint but can still be seen.
  float _disabledAlpha = 0.2f;
  engine::Ref<engine::Transform> _iconPlacement;
  std::vector<engine::Subscription> _changes;
};

class MapLegendView final : public BoundView<MapViewData> {
 public:
  ENGINE_TYPE(MapLegendView)

 private:
  void Initialize(MapViewData& viewData) override { _entriesList.Bind(viewData.EntriesList.Map().AsIndexed()); }
  void Cleanup(MapViewData&) override { _entriesList.Clear(); }

  GenericListView _entriesList;
};

// Lists the marks on the map while it is open: a tap on an entry hides the mark, or shows it again.
class MapLegendController final : public GenericController<MapLegendView> {
 public:
  ENGINE_TYPE(MapLegendController)

  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnBeforeOpen() override;
  void OnAfterOpen() override { View().Bind(_mapViewData); }
  void OnBeforeClose() override;
  void AddMarker(HighlightRequesterController& marker);
  // The address finds the entry, so pass the very object that was added.
  void RemoveMarker(HighlightRequesterController& marker) { _mapViewData.EntriesList.Remove(&marker); }

  MapViewData _mapViewData;
  HighlightSelectedMarkerManager* _markerManager = nullptr;
  // Members are destroyed in reverse order, so both subscriptions go before _mapViewData, which
  // RemoveMarker changes.
  engine::Subscription _markerAdded;
  engine::Subscription _markerRemoved;
};

}  // namespace ui
