/*
 * Links one point in the world to its icon on the map and to the manager of selectable marks.
 * OnCreate sets the fallback name and waits for the navigation element, while
 * InitializeDependencies registers the mark and may replace that name, so it has to come after
 * OnCreate. The number can arrive before or after the icon, and both paths store or pass on _index
 * so that the icon ends up with it. A click on the icon goes through Request to the manager, which
 * decides about the selection.
 */
#include "ui/guidance/HighlightRequesterController.h"

#include "engine/types/TypeBuilder.h"
#include "items/model/BaseComponent.h"
#include "items/model/Item.h"
#include "ui/guidance/HighlightSelectedMarkerManager.h"
#include "ui/guidance/NavigationElementParts.h"

namespace ui {

void HighlightRequesterController::Describe(engine::TypeBuilder<HighlightRequesterController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HighlightRequesterController::_view);
  t.Field("_element", &HighlightRequesterController::_element);
  t.Field("_name", &HighlightRequesterController::_name);
  t.Field("_legendPriority", &HighlightRequesterController::_legendPriority);
}

void HighlightRequesterController::OnCreate() {
  _shownName = _name;
  _element->Ready().Add(this, [this] { OnElementReady(); });
}

void HighlightRequesterController::InitializeDependencies(HighlightSelectedMarkerManager& selectedMarkerManager,
                                                          const items::Item* item, int32_t number) {
  // Until this is set, Request and OnDestroy do nothing with the manager.
  _selectedMarkerManager = &selectedMarkerManager;
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  // An item without a BaseComponent, or with an empty name, leaves the name from OnCreate in
  // place.
  if (base && !base->LocalizedName().IsEmpty()) _shownName = base->LocalizedName();
  // Markers of one template have the same object name, and are numbered together.
  _markerKindId = static_cast<int32_t>(std::hash<std::string>()(Object().Name()));
  selectedMarkerManager.Register(*this, number);
}

void HighlightRequesterController::OnElementReady() {
  const engine::SceneObject* icon = _element->MapIcon();
  _minimapMarker = icon ? icon->FindBelow<MinimapElement>() : nullptr;
  if (!_minimapMarker) return;
  // Register may have set the number before the icon existed; SetIndex could then only store it.
  _minimapMarker->SetIndex(_index);
  _minimapMarker->SetClickCallback([marker = engine::Ref(this)] { marker->Request(); });
}

void HighlightRequesterController::SetIndex(int32_t index) {
  _index = index;
  if (const MinimapElement* icon = _minimapMarker.Get()) icon->SetIndex(index);
}

engine::Vec3 HighlightRequesterController::Position() const {
  return GetTransform().Position();
}

void HighlightRequesterController::SetVisible(bool value) {
  _element->SetEnabled(value);
}
bool HighlightRequesterController::IsShown() const {
  return _element->IsEnabled();
}

engine::SceneObject* HighlightRequesterController::CreateMinimapIcon() const {
  const engine::AssetRef<engine::Template>& source = _element->MapIconTemplate();
  engine::SceneObject* icon = source ? engine::Instantiate(source, nullptr, engine::Place::Local) : nullptr;
  // The copy gets the number once; a later SetIndex reaches only the icon in _minimapMarker.
  if (const auto* element = icon ? icon->FindBelow<MinimapElement>() : nullptr) element->SetIndex(_index);
  return icon;
}

void HighlightRequesterController::Request() {
  if (_selectedMarkerManager) _selectedMarkerManager->ToggleMarkerSelection(*this);
}

void HighlightRequesterController::OnDestroy() {
  // The pointer is null if the manager was destroyed first, because its destructor calls
  // ForgetManager.
  if (_selectedMarkerManager) _selectedMarkerManager->Unregister(*this);
}

}  // namespace ui
