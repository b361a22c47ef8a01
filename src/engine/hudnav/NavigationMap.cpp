/*
 * Shows a map by converting world positions in metres to canvas units around a center. Update
 * chooses that center and the scale for the frame, then places the player's mark and the picture;
 * PlaceIcon uses the same two values for the icons. The small map follows the player, while the
 * full map fits the configured area if there is one.
 */
#include "engine/hudnav/NavigationMap.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphics.h"

namespace engine {

void NavigationSceneConfiguration::Describe(TypeBuilder<NavigationSceneConfiguration>& t) {
  t.Base<SettingsAsset>();
  t.Field("picture", &NavigationSceneConfiguration::_picture);
  t.Field("area", &NavigationSceneConfiguration::_area);
}

void NavigationMap::Describe(TypeBuilder<NavigationMap>& t) {
  t.Base<Component>();
  t.Field("picture", &NavigationMap::_pictureImage);
  t.Field("player", &NavigationMap::_player);
  t.Field("icons", &NavigationMap::_icons);
  t.Field("range", &NavigationMap::_range);
  t.Field("fullRange", &NavigationMap::_fullRange);
  t.Field("iconMargin", &NavigationMap::_iconMargin);
}

void NavigationMap::Apply(AssetRef<NavigationSceneConfiguration> configuration) {
  _configuration = std::move(configuration);
  // Without a configuration the old texture stays set, but Update disables the image.
  if (_configuration) _pictureImage->SetTexture(_configuration->Picture());
}

SceneObject& NavigationMap::Icons() const {
  return _icons->Object();
}

void NavigationMap::Update(Vec3 playerPosition, float playerHeading) {
  const Rect window = static_cast<RectTransform&>(GetTransform()).LocalRect();
  const Rect area = _configuration ? _configuration->Area() : Rect();
  const bool hasArea = area.width > 0 && area.height > 0;
  if (_isFull && hasArea) {
    _center = area.Center();
    // The smaller ratio makes the whole area fit: 120 x 80 metres in a 200 x 200 window give
    // min(1.67, 2.5) = 1.67.
    _scale = std::min(window.width / area.width, window.height / area.height);
  } else {
    _center = {playerPosition.x, playerPosition.z};
    // The range reaches from the middle to an edge, hence the 2: a 180-unit window with a range of
    // 45 gives 2 units per metre.
    _scale = std::min(window.width, window.height) / (2 * (_isFull ? _fullRange : _range));
  }
  if (_icons->BlocksPointer() != _isFull) _icons->SetBlocksPointer(_isFull);
  _player->SetAnchoredPosition(PlaceOf(playerPosition));
  _player->SetLocalRotation(Quat::Euler(0, 0, -playerHeading));

  if (_pictureImage->IsEnabled() != hasArea) _pictureImage->SetEnabled(hasArea);
  if (!hasArea) return;
  RectTransform& picture = _pictureImage->GetRect();
  picture.SetSizeDelta(area.Size() * _scale);
  // The picture moves against the player: with the area's center at (0, 0), the player at (10, 0)
  // and a scale of 2, it lies at (-20, 0).
  picture.SetAnchoredPosition((area.Center() - _center) * _scale);
}

// World x runs right and z runs up; height is ignored.
Vec2 NavigationMap::PlaceOf(Vec3 position) const {
  return (Vec2{position.x, position.z} - _center) * _scale;
}

void NavigationMap::PlaceIcon(const SceneObject& icon, Vec3 position) const {
  const Vec2 size = static_cast<RectTransform&>(GetTransform()).Size();
  const Vec2 place = PlaceOf(position);
  // For a size of 200 and a margin of 16 the limit is 84, so an icon at 130 stays at 84. On a map
  // narrower than two margins the limit would be negative and clamp would get its bounds in the
  // wrong order, so it is held at 0.
  const float x = std::max(size.x / 2 - _iconMargin, 0.0f), y = std::max(size.y / 2 - _iconMargin, 0.0f);
  RectTransform::Of(icon)->SetAnchoredPosition({std::clamp(place.x, -x, x), std::clamp(place.y, -y, y)});
}

}  // namespace engine
