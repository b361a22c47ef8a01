#pragma once

#include <string>
#include <vector>

#include "engine/render/Material.h"
#include "engine/scene/TemplateReader.h"
#include "engine/tween/Sequence.h"

namespace battle {

struct FloatShaderAnimatedProperty {
  ENGINE_RECORD(FloatShaderAnimatedProperty)
  // From the start value, which the material has at once.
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

// How a material changes over time: something burns out, breaks or lights up.
class MaterialAnimationAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(MaterialAnimationAsset)
  // All properties change together, once the sequence is played; textures are set at once. The material has to live as
  // long as the owner.
  engine::Sequence CreateSequence(engine::Material& material, const engine::RefTarget& owner) const;

 private:
  std::vector<FloatShaderAnimatedProperty> _floatShaderAnimatedProperties;
  std::vector<ColorShaderAnimatedProperty> _colorShaderAnimatedProperties;
  std::vector<ColorShaderAnimatedProperty> _colorHdrShaderAnimatedProperties;  // these may be brighter than white
  std::vector<TextureShaderProperty> _textureShaderProperties;
};

}  // namespace battle
