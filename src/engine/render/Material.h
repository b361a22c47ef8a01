#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"
#include "engine/render/Texture.h"

namespace engine {

class JsonNode;

// The number of a property's name ("_Color"), the same for all materials. Store it for frequent use.
int32_t PropertyId(std::string_view name);

// A texture of a material, with the number of its repetitions and the offset.
struct TextureProperty {
  AssetRef<Texture> texture;
  Vec2 scale = Vec2::One();
  Vec2 offset;
};

// Shader values by name. Missing ones are zeros.
class MaterialProperties {
 public:
  bool Has(int32_t id) const { return Find(id) || FindTexture(id); }

  float GetFloat(int32_t id) const { return GetVector(id).x; }
  Color GetColor(int32_t id) const;
  Vec4 GetVector(int32_t id) const;
  const TextureProperty& GetTexture(int32_t id) const;

  void SetFloat(int32_t id, float value) { SetVector(id, {value, 0, 0, 0}); }
  void SetColor(int32_t id, const Color& value) {
    SetVector(id, {value.r, value.g, value.b, value.a});
  }  // may exceed 1
  void SetVector(int32_t id, Vec4 value);
  // Keeps the scale and the offset.
  void SetTexture(int32_t id, AssetRef<Texture> texture);
  void SetTextureScale(int32_t id, Vec2 scale);
  void SetTextureOffset(int32_t id, Vec2 offset);

  // --- For renderers
  struct Value {
    int32_t id;
    Vec4 value;
  };
  struct TextureValue {
    int32_t id;
    TextureProperty value;
  };
  const std::vector<Value>& Values() const { return _values; }

 private:
  const Value* Find(int32_t id) const;
  const TextureValue* FindTexture(int32_t id) const;
  TextureProperty& AddTexture(int32_t id);

  std::vector<Value> _values;  // few entries: searched one by one
  std::vector<TextureValue> _textures;
};

// Properties for all shaders whose material doesn't set them ("_PlayerPosition").
MaterialProperties& GlobalProperties();

// The look of a surface: a shader with its values.
//
//   { "format": 1, "shader": "Lit", "renderType": "Transparent", "twoSided": true, "keywords": ["GRID"],
//     "values": { "_Color": "#C04030FF", "_Smoothness": 0.4, "_SunDirection": [0, 1, 0],
//                 "_MainTex": {"texture": "Map/Brick.texture", "scale": [4, 4], "offset": [0, 0]} } }
//
// Shaders are the files in content/Shaders; each describes its properties. The most common are "Lit", "Unlit", "Sky",
// "Particle", "Canvas" and "Text". Materials are shared: use Renderer::GetMaterial to get a copy for changes.
class Material final : public Asset {
 public:
  ENGINE_TYPE(Material)
  Material() = default;
  explicit Material(std::string shader) : _shader(std::move(shader)) {}

  static constexpr std::string_view kTransparent = "Transparent";

  const std::string& Shader() const { return _shader; }
  void SetShader(std::string shader) { _shader = std::move(shader); }

  // Transparent surfaces are blended with the background.
  bool IsTransparent() const { return _renderType == kTransparent; }
  void SetRenderType(std::string renderType) { _renderType = std::move(renderType); }
  bool IsTwoSided() const { return _isTwoSided; }
  void SetTwoSided(bool twoSided) { _isTwoSided = twoSided; }

  // Keywords select a variant of the shader. In alphabetical order.
  const std::vector<std::string>& Keywords() const { return _keywords; }
  void SetKeyword(std::string_view keyword, bool on);

  // Copies all values of the other material.
  void CopyFrom(const Material& other);

  const MaterialProperties& Properties() const { return _properties; }

  bool Has(int32_t id) const { return _properties.Has(id); }
  float GetFloat(int32_t id) const { return _properties.GetFloat(id); }
  Color GetColor(int32_t id) const { return _properties.GetColor(id); }
  Vec4 GetVector(int32_t id) const { return _properties.GetVector(id); }
  const TextureProperty& GetTexture(int32_t id) const { return _properties.GetTexture(id); }
  void SetFloat(int32_t id, float value) { _properties.SetFloat(id, value); }
  void SetColor(int32_t id, const Color& value) { _properties.SetColor(id, value); }
  void SetVector(int32_t id, Vec4 value) { _properties.SetVector(id, value); }
  void SetTexture(int32_t id, AssetRef<Texture> texture) { _properties.SetTexture(id, std::move(texture)); }
  void SetTextureScale(int32_t id, Vec2 scale) { _properties.SetTextureScale(id, scale); }
  void SetTextureOffset(int32_t id, Vec2 offset) { _properties.SetTextureOffset(id, offset); }

 protected:
  void Read(AssetFile& file) override;
  void Finish(AssetNeeds& needs) override;

 private:
  void ReadValue(std::string_view name, const JsonNode& node);

  std::string _shader = "Lit";
  std::string _renderType = "Opaque";
  bool _isTwoSided = false;
  std::vector<std::string> _keywords;
  MaterialProperties _properties;
  std::vector<std::pair<int32_t, std::string>> _textureAddresses;
};

}  // namespace engine
