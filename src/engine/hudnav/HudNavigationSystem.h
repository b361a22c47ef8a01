#pragma once

#include "engine/hudnav/NavigationElement.h"
#include "engine/hudnav/NavigationMap.h"

namespace engine {

class Camera;

// Shows all navigation elements of the scenes: with indicators over the picture, and with icons on a map. It also makes
// the entries of the compass and tells them the distances, but doesn't place them. Does nothing without a player and a
// camera. Disabling the component hides all that it shows.
class HudNavigationSystem final : public Component {
 public:
  ENGINE_TYPE(HudNavigationSystem)

  void SetPlayer(const Transform* player) { _player = player; }
  void SetCamera(const Camera* camera);
  void Apply(AssetRef<NavigationSceneConfiguration> configuration) const;
  void SetMapVisible(bool visible) const;
  void SetFullMap(bool full) const;

  const std::vector<NavigationElement*>& Elements() const { return NavigationElement::Enabled(); }

  void OnLateUpdate() override;
  void OnDisable() override;

 private:
  void PlaceIndicator(const NavigationElement& element, const Camera& camera) const;

  Ref<SceneObject> _compassEntries;    // the first parent of the entries
  Ref<RectTransform> _indicatorsArea;  // indicators stay within; anchored to all four edges of the canvas
  Ref<NavigationMap> _map;
  Ref<const Transform> _player;
  Ref<const Camera> _camera;
};

}  // namespace engine
