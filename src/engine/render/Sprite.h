#pragma once

#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/Texture.h"
#include "engine/scene/TemplateReader.h"

namespace engine {

// The widths of a sprite's edges in pixels. Nine-slice images don't stretch these edges.
struct SpriteBorder {
  ENGINE_RECORD(SpriteBorder)
  float left = 0, bottom = 0, right = 0, top = 0;

  friend bool operator==(const SpriteBorder&, const SpriteBorder&) = default;
};

// A part of a texture that is shown as a picture. Its address names a part of an atlas ("UI/Icons[Ammo]"), or a
// texture, which is then shown as a whole.
class Sprite final : public Asset {
 public:
  ENGINE_TYPE(Sprite)
  Sprite() = default;
  // The rectangle is in pixels from the bottom left; the pivot is a fraction of the rectangle.
  Sprite(AssetRef<engine::Texture> texture, const Rect& rect, Vec2 pivot = {0.5f, 0.5f}, float pixelsPerUnit = 100,
         const SpriteBorder& border = {});

  const AssetRef<engine::Texture>& Texture() const { return _texture; }
  const Rect& PixelRect() const { return _rect; }
  Rect TextureRect() const;  // the rectangle as fractions of the texture
  Vec2 Pivot() const { return _pivot; }
  float PixelsPerUnit() const { return _pixelsPerUnit; }
  const SpriteBorder& Border() const { return _border; }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  std::string _whole, _part;  // the parts of the address, while the asset is loaded
  AssetRef<engine::Texture> _texture;
  Rect _rect;
  Vec2 _pivot = {0.5f, 0.5f};
  float _pixelsPerUnit = 100;
  SpriteBorder _border;
};

struct AtlasSprite {
  ENGINE_RECORD(AtlasSprite)
  std::string name;
  Rect rect;  // in pixels from the bottom left
  Vec2 pivot = {0.5f, 0.5f};
  SpriteBorder border;
};

// An atlas: several sprites of one texture.
//
//   { "format": 1, "type": "SpriteAtlas", "texture": {"asset": "UI/Icons.texture"},
//     "sprites": [ {"name": "Ammo", "rect": [0, 0, 64, 64]} ] }
class SpriteAtlas final : public SettingsAsset {
 public:
  ENGINE_TYPE(SpriteAtlas)
  const AssetRef<engine::Texture>& Texture() const { return _texture; }
  float PixelsPerUnit() const { return _pixelsPerUnit; }
  const AtlasSprite* Find(std::string_view name) const;

 private:
  AssetRef<engine::Texture> _texture;
  float _pixelsPerUnit = 100;
  std::vector<AtlasSprite> _sprites;
};

}  // namespace engine
