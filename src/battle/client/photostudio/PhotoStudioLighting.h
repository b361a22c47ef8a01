#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"
#include "items/model/IItemsFilter.h"

namespace engine {
class Light;
}

namespace battle {

// Arranges the lights of the photo studio for each kind of item.
class PhotoStudioLighting final : public engine::Component {
 public:
  ENGINE_TYPE(PhotoStudioLighting)

  struct LightObject {
    ENGINE_RECORD(LightObject)
    int32_t Id = 0;
    engine::Ref<engine::Light> Light;
    engine::Ref<engine::Transform> Transform;
  };
  struct LightConfigurationData {
    ENGINE_RECORD(LightConfigurationData)
    int32_t Id = 0;  // the id of the light
    engine::Vec3 Position;
    engine::Vec3 Rotation;  // degrees
    engine::Color Color;
    float Intensity = 0;
  };
  struct ItemLightConfiguration {
    ENGINE_RECORD(ItemLightConfiguration)
    std::string Name;
    items::ItemsFilterPtr Filter;
    std::vector<LightConfigurationData> LightConfigurations;
  };

  // Uses the first configuration whose filter accepts the item. Switches off lights that the configuration lacks.
  void ConfigureLight(const items::Item& item);

 private:
  std::vector<LightObject> _lights;
  ItemLightConfiguration _defaultLightConfiguration;
  std::vector<ItemLightConfiguration> _lightConfigurations;
};

}  // namespace battle
