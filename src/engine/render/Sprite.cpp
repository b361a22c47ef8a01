/*
 * Resolves sprites from a whole texture or from a named entry of an atlas. Read splits the
 * address, and Finish then uses these parts to fetch the asset and to fill in texture and
 * rectangle, from an atlas also pivot, border and scale.
 */
#include "engine/render/Sprite.h"

#include "engine/types/TypeBuilder.h"

namespace engine {

void SpriteBorder::Describe(TypeBuilder<SpriteBorder>& t) {
  t.Field("left", &SpriteBorder::left);
  t.Field("bottom", &SpriteBorder::bottom);
  t.Field("right", &SpriteBorder::right);
  t.Field("top", &SpriteBorder::top);
}

void Sprite::Describe(TypeBuilder<Sprite>& t) {
  t.Base<Asset>();
}

Sprite::Sprite(AssetRef<engine::Texture> texture, const Rect& rect, Vec2 pivot, float pixelsPerUnit,
               const SpriteBorder& border)
    : _texture(std::move(texture)), _rect(rect), _pivot(pivot), _pixelsPerUnit(pixelsPerUnit), _border(border) {}

Rect Sprite::TextureRect() const {
  // Without a texture, returns the full range instead of dividing by an unknown size. With one of
  // 256 x 128 pixels, the rectangle {64, 0, 64, 64} becomes {0.25, 0, 0.25, 0.5}.
  if (!_texture) return {0, 0, 1, 1};
  const auto width = static_cast<float>(_texture->Width()), height = static_cast<float>(_texture->Height());
  return {_rect.x / width, _rect.y / height, _rect.width / width, _rect.height / height};
}

void Sprite::Read(AssetFile& file) {
  _whole = file.Whole();
  _part = file.Part();
}

void Sprite::Finish(AssetNeeds& needs) {
  // No part in the address: the rectangle covers the texture, while pivot, border and scale keep
  // their defaults.
  if (_part.empty()) {
    _texture = needs.Get<engine::Texture>(_whole);
    if (needs.IsFailed(_whole, engine::Texture::StaticType())) throw std::runtime_error("its texture can't be loaded");
    if (_texture) _rect = {0, 0, static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())};
    return;
  }
  const AssetRef<SpriteAtlas> atlas = needs.Get<SpriteAtlas>(_whole);
  if (needs.IsFailed(_whole, SpriteAtlas::StaticType())) throw std::runtime_error("its atlas can't be loaded");
  // Neither failed nor available: the sprite stays as it is.
  if (!atlas) return;
  // The entry belongs to the atlas, so its values are copied below.
  const AtlasSprite* sprite = atlas->Find(_part);
  if (!sprite) throw std::runtime_error("the atlas has no sprite " + _part);
  _texture = atlas->Texture();
  _rect = sprite->rect;
  _pivot = sprite->pivot;
  _border = sprite->border;
  _pixelsPerUnit = atlas->PixelsPerUnit();
}

void AtlasSprite::Describe(TypeBuilder<AtlasSprite>& t) {
  t.Field("name", &AtlasSprite::name);
  t.Field("rect", &AtlasSprite::rect);
  t.Field("pivot", &AtlasSprite::pivot);
  t.Field("border", &AtlasSprite::border);
}

void SpriteAtlas::Describe(TypeBuilder<SpriteAtlas>& t) {
  t.Base<SettingsAsset>();
  t.Field("texture", &SpriteAtlas::_texture);
  t.Field("pixelsPerUnit", &SpriteAtlas::_pixelsPerUnit);
  t.Field("sprites", &SpriteAtlas::_sprites);
}

const AtlasSprite* SpriteAtlas::Find(std::string_view name) const {
  // Of several sprites with the same name, the first is found. The result points into the atlas's
  // own list.
  const auto found = std::ranges::find(_sprites, name, &AtlasSprite::name);
  return found == _sprites.end() ? nullptr : &*found;
}

}  // namespace engine
