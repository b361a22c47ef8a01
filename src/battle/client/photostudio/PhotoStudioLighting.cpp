/*
 * Sets up the studio's lights for one item. The lights, the default setup and the special setups
 * are fields that the Describe methods register by name. ConfigureLight picks one setup by its
 * item filter, then goes through the lights and joins them with their settings by Id. Lights keep
 * what they got until the next call, so it has to run anew for another item.
 */
#include "battle/client/photostudio/PhotoStudioLighting.h"

#include <algorithm>

#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void PhotoStudioLighting::LightObject::Describe(engine::TypeBuilder<LightObject>& t) {
  t.Field("Id", &LightObject::Id);
  t.Field("Light", &LightObject::Light);
  t.Field("Transform", &LightObject::Transform);
}
void PhotoStudioLighting::LightConfigurationData::Describe(engine::TypeBuilder<LightConfigurationData>& t) {
  t.Field("Id", &LightConfigurationData::Id);
  t.Field("Position", &LightConfigurationData::Position);
  t.Field("Rotation", &LightConfigurationData::Rotation);
  t.Field("Color", &LightConfigurationData::Color);
  t.Field("Intensity", &LightConfigurationData::Intensity);
}
void PhotoStudioLighting::ItemLightConfiguration::Describe(engine::TypeBuilder<ItemLightConfiguration>& t) {
  t.Field("Name", &ItemLightConfiguration::Name);
  t.Field("Filter", &ItemLightConfiguration::Filter);
  t.Field("LightConfigurations", &ItemLightConfiguration::LightConfigurations);
}
void PhotoStudioLighting::Describe(engine::TypeBuilder<PhotoStudioLighting>& t) {
  t.Base<Component>();
  t.Field("_lights", &PhotoStudioLighting::_lights);
  t.Field("_defaultLightConfiguration", &PhotoStudioLighting::_defaultLightConfiguration);
  t.Field("_lightConfigurations", &PhotoStudioLighting::_lightConfigurations);
}

void PhotoStudioLighting::ConfigureLight(const items::Item& item) {
  // The order of the list decides when several filters accept the item. A configuration without a
  // filter is passed over.
  const auto special = std::ranges::find_if(_lightConfigurations, [&](const ItemLightConfiguration& configuration) {
    return configuration.Filter && configuration.Filter->IsCompatible(item);
  });
  // Both branches are lvalues of one type, so this refers to the member's own list and copies
  // nothing.
  const std::vector<LightConfigurationData>& settings =
      (special == _lightConfigurations.end() ? _defaultLightConfiguration : *special).LightConfigurations;
  for (const LightObject& lightObject : _lights) {
    engine::Light* light = lightObject.Light.Get();
    engine::Transform* transform = lightObject.Transform.Get();
    // With lights 1 and 2 and settings for 2 only, light 1 is switched off and keeps its old color
    // and pose.
    const auto found = std::ranges::find(settings, lightObject.Id, &LightConfigurationData::Id);
    const bool isOn = found != settings.end();
    if (light) light->Object().SetActive(isOn);
    if (!isOn) continue;
    if (light) {
      light->SetColor(found->Color);
      light->SetIntensity(found->Intensity);
    }
    if (transform) transform->SetLocalPose(found->Position, engine::Quat::Euler(found->Rotation));
  }
}

}  // namespace battle
