#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/Template.h"
#include "engine/scene/TemplateReader.h"

namespace battle {

class ObjectsPool;

// The visual, the sound and the decal of a hit.
struct ImpactFx {
  ENGINE_RECORD(ImpactFx)
  enum class VisualRotationType : int32_t { Direction = 0, SurfaceNormal = 1 };  // against the shot; off the surface
  friend void Describe(engine::TypeBuilder<VisualRotationType>& t);

  engine::AssetRef<engine::Template> Visual;
  VisualRotationType VisualRotation = VisualRotationType::Direction;
  engine::AssetRef<engine::Template> Sound;  // a template with a SoundEvent on its root
  engine::AssetRef<engine::Template> Decal;
};

// The effects of hits for each kind of surface.
class ImpactFxContainer final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(ImpactFxContainer)

  struct Data {
    ENGINE_RECORD(Data)
    int32_t MaterialType = 0;
    ImpactFx Fx;
  };

  const ImpactFx& GetFxFor(int32_t materialType) const;
  void PrepareFxForPooling(ObjectsPool& pool) const;

 private:
  uint32_t _poolSize = 100;
  ImpactFx _defaultFx;
  std::vector<Data> _data;
};

}  // namespace battle
