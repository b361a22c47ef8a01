/*
 * Turns lists of shader properties, stored as data, into one sequence that animates a given
 * material. CreateSequence asks each float and colour entry for a tween and joins them, while
 * texture entries have no tween and are written to the material directly. The same owner is passed
 * to the sequence and to its tweens.
 */
#include "battle/stage/effects/MaterialAnimationAsset.h"

#include "engine/render/MaterialTweens.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::Material;
using engine::PropertyId;
using engine::RefTarget;

void FloatShaderAnimatedProperty::Describe(engine::TypeBuilder<FloatShaderAnimatedProperty>& t) {
  t.Field("ShaderParamName", &FloatShaderAnimatedProperty::ShaderParamName);
  t.Field("StartValue", &FloatShaderAnimatedProperty::StartValue);
  t.Field("EndValue", &FloatShaderAnimatedProperty::EndValue);
  t.Field("Duration", &FloatShaderAnimatedProperty::Duration);
}
void ColorShaderAnimatedProperty::Describe(engine::TypeBuilder<ColorShaderAnimatedProperty>& t) {
  t.Field("ShaderParamName", &ColorShaderAnimatedProperty::ShaderParamName);
  t.Field("StartValue", &ColorShaderAnimatedProperty::StartValue);
  t.Field("EndValue", &ColorShaderAnimatedProperty::EndValue);
  t.Field("Duration", &ColorShaderAnimatedProperty::Duration);
}
void TextureShaderProperty::Describe(engine::TypeBuilder<TextureShaderProperty>& t) {
  t.Field("ShaderParamName", &TextureShaderProperty::ShaderParamName);
  t.Field("Texture", &TextureShaderProperty::Texture);
}
void MaterialAnimationAsset::Describe(engine::TypeBuilder<MaterialAnimationAsset>& t) {
  t.Base<SettingsAsset>();
  t.Field("_floatShaderAnimatedProperties", &MaterialAnimationAsset::_floatShaderAnimatedProperties);
  t.Field("_colorShaderAnimatedProperties", &MaterialAnimationAsset::_colorShaderAnimatedProperties);
  t.Field("_colorHdrShaderAnimatedProperties", &MaterialAnimationAsset::_colorHdrShaderAnimatedProperties);
  t.Field("_textureShaderProperties", &MaterialAnimationAsset::_textureShaderProperties);
}

engine::Tween FloatShaderAnimatedProperty::CreateTween(Material& material, const RefTarget& owner) const {
  // Without From, the tween would begin at whatever value the material has at that moment; with
  // it, repeated runs look the same. With a start of 0 and an end of 1, the property goes back to
  // 0 even if an earlier run left it at 1.
  return engine::FloatTo(&owner, material, PropertyId(ShaderParamName), EndValue, Duration).From(StartValue);
}
engine::Tween ColorShaderAnimatedProperty::CreateTween(Material& material, const RefTarget& owner) const {
  return engine::ColorTo(&owner, material, PropertyId(ShaderParamName), EndValue, Duration).From(StartValue);
}
void TextureShaderProperty::ApplyTo(Material& material) const {
  material.SetTexture(PropertyId(ShaderParamName), Texture);
}

engine::Sequence MaterialAnimationAsset::CreateSequence(Material& material, const RefTarget& owner) const {
  engine::Sequence sequence(&owner);
  // Join puts the tweens side by side instead of one after another, so each keeps its own length:
  // with durations of 0.5 and 2, the first ends while the second runs on.
  for (const auto& property : _floatShaderAnimatedProperties) sequence.Join(property.CreateTween(material, owner));
  // Both colour lists have the same type and need the same handling; looping over pointers avoids
  // copying the vectors.
  for (const auto* properties : {&_colorShaderAnimatedProperties, &_colorHdrShaderAnimatedProperties})
    for (const auto& property : *properties) sequence.Join(property.CreateTween(material, owner));
  // This happens while the sequence is being built, so the textures change even if the caller
  // delays playing it.
  for (const auto& property : _textureShaderProperties) property.ApplyTo(material);
  return sequence;
}

}  // namespace battle
