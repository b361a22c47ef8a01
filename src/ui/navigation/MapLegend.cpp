/*
 * Keeps a legend of the map's markers, where a click on an entry hides or shows its marker. The
 * mapper turns a marker into observable entry data, the entry view follows that data on the
 * screen, and the controller decides on the members and their order. A click takes the way back
 * through the Toggle function that the mapper has stored in the data. The list is filled when the
 * legend opens, follows the manager's events while it is open, and is emptied when it closes.
 */
#include "ui/navigation/MapLegend.h"

#include <algorithm>

#include "core/locale/LocalizationUtils.h"
#include "engine/scene/Transform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "ui/controllers/ButtonController.h"
#include "ui/guidance/HighlightRequesterController.h"
#include "ui/guidance/HighlightSelectedMarkerManager.h"

namespace ui {

// --- MapLegendMapper and MapLegendEntryView

void MapLegendMapper::InitializeFrom(HighlightRequesterController* const& marker, MapLegendEntryViewData& entry) {
  entry.Visible.OnNext(marker->IsShown());
  // A marker may have no name, and the entry's name is then left untouched.
  if (marker->Name()) entry.Name.OnNext(*marker->Name());
  entry.Icon.OnNext(marker->CreateMinimapIcon());
  // Holds the marker's pointer and a reference to the entry, so both have to outlive it until
  // Clear drops it. The entry's value decides the direction: if it is true, the marker is hidden
  // and the value becomes false.
  entry.Toggle = [marker, &entry] {
    const bool isShown = !entry.Visible.Value();
    marker->SetVisible(isShown);
    entry.Visible.OnNext(isShown);
  };
}

void MapLegendMapper::Clear(MapLegendEntryViewData& entry) {
  entry.Visible.OnNext(false);
  // The icon was created for this entry in InitializeFrom, so it is destroyed here, while the
  // entry still refers to it.
  engine::Destroy(entry.Icon.Value().Get());
  entry.Icon.OnNext();
  entry.Toggle = {};
}

void MapLegendEntryView::Describe(engine::TypeBuilder<MapLegendEntryView>& t) {
  t.Base<BaseView>();
  t.Field("_imageAlpha", &MapLegendEntryView::_imageAlpha);
  t.Field("_buttonController", &MapLegendEntryView::_buttonController);
  t.Field("_name", &MapLegendEntryView::_name);
  t.Field("_disabledAlpha", &MapLegendEntryView::_disabledAlpha);
  t.Field("_iconPlacement", &MapLegendEntryView::_iconPlacement);
}

void MapLegendEntryView::Initialize(MapLegendEntryViewData& viewData) {
  // The subscriptions live in _changes, and Cleanup ends them by clearing it. The values that are
  // there already are shown by the direct calls below.
  _changes.push_back(viewData.Visible.Subscribe([this](bool visible) { ShowVisible(visible); }));
  _changes.push_back(viewData.Name.Subscribe([this](const auto& name) { ShowName(name); }));
  _changes.push_back(viewData.Icon.Subscribe([this](const auto& icon) { ShowIcon(icon); }));
  ShowVisible(viewData.Visible.Value());
  // A new entry is empty until the mapper has filled it.
  if (!viewData.Name.Value().IsEmpty()) ShowName(viewData.Name.Value());
  ShowIcon(viewData.Icon.Value());
  _buttonController->OnClick().Add(this, [&viewData] {
    // Read at the time of the click, because the mapper may set or empty it after the view was set
    // up.
    if (viewData.Toggle) viewData.Toggle();
  });
}

void MapLegendEntryView::Cleanup(MapLegendEntryViewData&) {
  _changes.clear();
  _buttonController->OnClick().Remove(this);
}

void MapLegendEntryView::ShowVisible(bool visible) const {
  _imageAlpha->SetAlpha(visible ? 1 : _disabledAlpha);
}

void MapLegendEntryView::ShowName(const core::LocalizedReference& name) const {
  _name->SetString(core::LocalizationUtils::CreateLocalizedString(name));
}

void MapLegendEntryView::ShowIcon(const engine::Ref<engine::SceneObject>& icon) const {
  // An empty icon is normal: Clear sends one, and a new entry has none yet.
  if (!icon) return;
  icon->SetParent(&_iconPlacement->Object(), false);
  // Whatever place and scale the icon had before, it now sits at the origin of its placement,
  // unscaled.
  icon->GetTransform().SetLocalPosition({});
  icon->GetTransform().SetLocalScale(engine::Vec3::One());
}

// --- MapLegendController

void MapLegendView::Describe(engine::TypeBuilder<MapLegendView>& t) {
  t.Base<BaseView>();
  t.Field("_entriesList", &MapLegendView::_entriesList);
}

void MapLegendController::Describe(engine::TypeBuilder<MapLegendController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &MapLegendController::_view);
}

void MapLegendController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_markerManager);
  // Has to be there before OnBeforeOpen fills the list, since the mapper is what fills each entry
  // from its marker.
  _mapViewData.EntriesList.AddController(std::make_shared<MapLegendMapper>());
}

void MapLegendController::OnBeforeOpen() {
  std::vector<HighlightRequesterController*> markers = _markerManager->Markers();
  // Markers of equal priority keep the manager's order. AddMarker relies on this sorting to find
  // its place.
  std::ranges::stable_sort(markers, {}, &HighlightRequesterController::LegendPriority);
  _mapViewData.EntriesList.InitializeFrom(markers);
  _markerAdded = _markerManager->MarkerAdded.Subscribe([this](auto& marker) { AddMarker(marker); });
  _markerRemoved = _markerManager->MarkerRemoved.Subscribe([this](auto& marker) { RemoveMarker(marker); });
}

void MapLegendController::OnBeforeClose() {
  // The events end first, so that no marker is added while the list is being emptied. The view
  // goes next, while the entry data that its click handlers refer to still exists.
  _markerAdded.End();
  _markerRemoved.End();
  View().Clear();
  _mapViewData.EntriesList.Clear();
}

// Adds the marker to the legend, behind the markers of the same priority.
void MapLegendController::AddMarker(HighlightRequesterController& marker) {
  const auto& entries = _mapViewData.EntriesList.GetAll();
  // With the priorities 1, 2, 2, 5 a new 2 goes to index 3. If no entry has a higher value, the
  // search ends behind the last one and the marker is appended.
  const auto later = std::ranges::find_if(
      entries, [&](const auto& entry) { return entry.Data->LegendPriority() > marker.LegendPriority(); });
  _mapViewData.EntriesList.Add(static_cast<int32_t>(later - entries.begin()), &marker);
}

}  // namespace ui
