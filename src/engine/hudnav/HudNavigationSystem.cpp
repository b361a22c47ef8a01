/*
 * Drives the navigation display once per frame, in the late update. It first updates the map for
 * the player, then goes through the enabled elements: each gets its parts if it has none, then its
 * distance, the place of its indicator and that of its map icon. The parts belong to the elements,
 * and this class only tells them when to make or release them.
 */
#include "engine/hudnav/HudNavigationSystem.h"

#include "engine/base/Numeric.h"
#include "engine/hudnav/SeenPoint.h"
#include "engine/math/Vector.h"
#include "engine/render/Camera.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"

namespace engine {

void HudNavigationSystem::Describe(TypeBuilder<HudNavigationSystem>& t) {
  t.Base<Component>().Mark(Steps::kLateUpdate);
  t.Field("compassEntries", &HudNavigationSystem::_compassEntries);
  t.Field("indicatorsArea", &HudNavigationSystem::_indicatorsArea);
  t.Field("map", &HudNavigationSystem::_map);
}

void HudNavigationSystem::SetCamera(const Camera* camera) {
  _camera = camera;
}
void HudNavigationSystem::Apply(AssetRef<NavigationSceneConfiguration> configuration) const {
  _map->Apply(std::move(configuration));
}
void HudNavigationSystem::SetMapVisible(bool visible) const {
  _map->Object().SetActive(visible);
}
void HudNavigationSystem::SetFullMap(bool full) const {
  _map->SetFull(full);
}

void HudNavigationSystem::OnLateUpdate() {
  const Transform* player = _player.Get();
  const Camera* camera = _camera.Get();
  if (!player || !camera) return;
  const Vec3 position = player->Position();
  const bool isMapVisible = _map->IsActiveAndEnabled();
  // Must come before PlaceIcon, which uses the center and scale that this sets for the frame.
  if (isMapVisible) _map->Update(position, camera->GetTransform().EulerDegrees().y);
  for (size_t i = 0; i < Elements().size(); ++i) {  // the handlers of a new element may change the list
    NavigationElement& element = *Elements()[i];
    // Does nothing once the parts exist. It comes first because the steps below use the parts.
    element.MakeParts(*_compassEntries, _indicatorsArea->Object(), _map->Icons());
    element.ShowDistance(TruncToInt32(Distance(element.Position(), position)));
    PlaceIndicator(element, *camera);
    const SceneObject* icon = element.MapIcon();
    if (icon && isMapVisible) _map->PlaceIcon(*icon, element.Position());
  }
}

void HudNavigationSystem::PlaceIndicator(const NavigationElement& element, const Camera& camera) const {
  const NavigationIndicator* indicator = element.Indicator();
  const Canvas* canvas = indicator ? RootCanvas(Object()) : nullptr;
  if (!canvas) return;
  // The bounds are in canvas coordinates, while the indicator is a child of the area and needs a
  // place relative to its middle. For an area of 800 x 600 at (0, 20), they run from (-400, -280)
  // to (400, 320), and a point at (100, 120) is placed at (100, 100). The distance for fading
  // still counts from the canvas origin, here about 156.
  const Vec2 middle = _indicatorsArea->AnchoredPosition(), half = _indicatorsArea->Size() * 0.5f;
  const Vec2 low = middle - half, high = middle + half;
  const SeenPoint seen = SeenPoint::Of(element.Position(), camera, *canvas);
  const Vec2 place = seen.Within(low, high);
  indicator->Place(place - middle, seen.IsWithin(low, high), Length(place));
}

// The elements stay in the list without parts, so the next late update after enabling makes them
// anew.
void HudNavigationSystem::OnDisable() {
  for (NavigationElement* element : Elements()) element->ReleaseParts();
}

}  // namespace engine
