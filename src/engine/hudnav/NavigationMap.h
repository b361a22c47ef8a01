#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

namespace engine {

class CanvasGroup;
class RawImage;
class RectTransform;
class Texture;

// The map of a scene, as an asset of that scene: {"format": 1, "type": "NavigationSceneConfiguration", "picture":
// {"asset": "Maps/Quarry.texture"}, "area": [-60, -40, 120, 80]}.
class NavigationSceneConfiguration final : public SettingsAsset {
 public:
  ENGINE_TYPE(NavigationSceneConfiguration)

  const AssetRef<Texture>& Picture() const { return _picture; }
  // What the picture shows, in metres: x and z of the corner in the south-west, then the way to the east and north.
  const Rect& Area() const { return _area; }

 private:
  AssetRef<Texture> _picture;
  Rect _area;
};

// A map with north up in the rectangle of its object, which needs a mask: the surroundings of the player, or the whole
// map. Without a configuration it has no picture, and the whole map is a wider part of the surroundings.
class NavigationMap final : public Component {
 public:
  ENGINE_TYPE(NavigationMap)

  void Apply(AssetRef<NavigationSceneConfiguration> configuration);
  bool IsFull() const { return _isFull; }
  void SetFull(bool full) { _isFull = full; }
  // The parent for the icons of the map.
  SceneObject& Icons() const;

  // Call it first in each frame, then PlaceIcon for each icon.
  void Update(Vec3 playerPosition, float playerHeading);
  // What lies beyond the map stays at its edge.
  void PlaceIcon(const SceneObject& icon, Vec3 position) const;

 private:
  Vec2 PlaceOf(Vec3 position) const;

  Ref<RawImage> _pictureImage;
  Ref<RectTransform> _player;  // points up when the player looks to the north
  Ref<CanvasGroup> _icons;     // can be pressed only on the whole map
  float _range = 45;           // metres from the player to the nearer edges of the small map
  float _fullRange = 150;      // the same for the whole map of a scene without a configuration
  float _iconMargin = 16;      // from the middle of icons to the edges

  AssetRef<NavigationSceneConfiguration> _configuration;
  bool _isFull = false;
  Vec2 _center;      // the point of the world in the middle: x and z
  float _scale = 1;  // canvas units for each metre
};

}  // namespace engine
