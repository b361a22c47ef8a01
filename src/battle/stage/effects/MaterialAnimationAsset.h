#pragma once

#include <string>
#include <vector>

#include "engine/render/Material.h"
#include "engine/scene/TemplateReader.h"
#include "engine/tween/Sequence.h"

namespace battle {

struct FloatShaderAnimatedProperty {
  ENGINE_RECORD(FloatShaderAnimatedProperty)
  // Animates the property from its start value, which is set at once.
  engine::Tween CreateTween(engine::Material& material, const engine::RefTarget& owner) const;

  std::string ShaderParamName;
  float StartValue = 0;
  float EndValue = 0;
  float Duration = 0;  // seconds
};

struct ColorShaderAnimatedProperty {
  ENGINE_RECORD(ColorShaderAnimatedProperty)
  engine::Tween CreateTween(engine::Material& material, const engine::RefTarget& owner) const;

  std::string ShaderParamName;
  engine::Color StartValue;
  engine::Color EndValue;
  float Duration = 0;
};

struct TextureShaderProperty {
  ENGINE_RECORD(TextureShaderProperty)
  void ApplyTo(engine::Material& material) const;

  std::string ShaderParamName;
  engine::AssetRef<engine::Texture> Texture;
};

// Animates properties of a material, for effects such as burning, breaking or lighting up.
class MaterialAnimationAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(MaterialAnimationAsset)
  // When the sequence plays, all properties change at the same time; textures are set at once. The material has to live
  // as long as the owner.
  engine::Sequence CreateSequence(engine::Material& material, const engine::RefTarget& owner) const;

 private:
  std::vector<FloatShaderAnimatedProperty> _floatShaderAnimatedProperties;
  std::vector<ColorShaderAnimatedProperty> _colorShaderAnimatedProperties;
  std::vector<ColorShaderAnimatedProperty> _colorHdrShaderAnimatedProperties;  // may be brighter than white
  std::vector<TextureShaderProperty> _textureShaderProperties;
};

}  // namespace battle
