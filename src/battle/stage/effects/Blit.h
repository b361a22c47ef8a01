#pragma once

#include <string>

#include "engine/render/RenderFeature.h"

namespace battle {

// Draws the picture of each camera through a material, whose texture "_MainTex" is the picture.
class Blit final : public engine::RenderFeature {
 public:
  ENGINE_TYPE(Blit)

  enum class Target : int32_t {
    Color = 0,   // the result replaces the picture
    Texture = 1  // other materials read the result as the texture TextureId
  };

  struct BlitSettings {
    ENGINE_RECORD(BlitSettings)
    engine::AssetRef<engine::Material> BlitMaterial;
    Target Destination = Target::Color;
    std::string TextureId = "_BlitPassTexture";
  };

  BlitSettings Settings;

  // The material for changes at run time: the first call replaces the shared one by a copy. Null without a material.
  engine::Material* OwnMaterial();

  void AddPasses(engine::PictureBuilder& to) const override;

 private:
  std::shared_ptr<engine::Material> _ownMaterial;
};
void Describe(engine::TypeBuilder<Blit::Target>& t);

}  // namespace battle
