#pragma once

#include <string>

#include "engine/render/RenderFeature.h"

namespace battle {

// Runs the picture of each camera through a material, which sees it as "_MainTex".
class Blit final : public engine::RenderFeature {
 public:
  ENGINE_TYPE(Blit)

  enum class Target : int32_t {
    Color = 0,   // the result takes the picture's place
    Texture = 1  // other materials see it by the name of TextureId
  };

  struct BlitSettings {
    ENGINE_RECORD(BlitSettings)
    engine::AssetRef<engine::Material> BlitMaterial;
    Target Destination = Target::Color;
    std::string TextureId = "_BlitPassTexture";
  };

  BlitSettings Settings;

  // The material to change: the first call replaces the shared one by a copy. Null without a material.
  engine::Material* OwnMaterial();

  void AddPasses(engine::PictureBuilder& to) const override;

 private:
  std::shared_ptr<engine::Material> _ownMaterial;
};
void Describe(engine::TypeBuilder<Blit::Target>& t);

}  // namespace battle
