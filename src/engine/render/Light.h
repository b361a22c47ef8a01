#pragma once

#include "engine/math/Color.h"
#include "engine/render/LayerMask.h"
#include "engine/scene/Component.h"

namespace engine {

enum class LightKind : uint8_t { Directional, Point, Spot };
void Describe(TypeBuilder<LightKind>& t);

// A light that shines from its object's position, or along the object's z axis. Of the directional lights with shadows,
// only the brightest casts them, up to the shadow distance.
class Light final : public Component {
 public:
  ENGINE_TYPE(Light)

  LightKind Kind() const { return _kind; }
  void SetKind(LightKind kind) { _kind = kind; }
  const Color& GetColor() const { return _color; }
  void SetColor(const Color& color) { _color = color; }
  float Intensity() const { return _intensity; }
  void SetIntensity(float intensity) { _intensity = intensity; }
  // The strength of the indirect light that reaches shadows from other surfaces.
  float IndirectFactor() const { return _indirectFactor; }
  void SetIndirectFactor(float factor) { _indirectFactor = factor; }
  // The layers whose objects are lit.
  LayerMask Layers() const { return _layers; }
  void SetLayers(LayerMask layers) { _layers = layers; }
  bool CastsShadows() const { return _castsShadows; }
  void SetCastsShadows(bool casts) { _castsShadows = casts; }

  // For point and spot lights, in metres.
  float Range() const { return _range; }
  void SetRange(float range) { _range = range; }
  // For spot lights: the whole angle of the cone in degrees.
  float SpotAngle() const { return _spotAngle; }
  void SetSpotAngle(float degrees) { _spotAngle = degrees; }

  void OnEnable() override;
  void OnDisable() override;

 private:
  LightKind _kind = LightKind::Directional;
  Color _color;
  float _intensity = 1;
  float _indirectFactor = 1;
  LayerMask _layers;
  bool _castsShadows = false;
  float _range = 10;
  float _spotAngle = 45;
};

}  // namespace engine
