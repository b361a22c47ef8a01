/*
 * Describes the fields of a light and keeps it in the shared list of RenderLists from OnEnable to
 * OnDisable.
 */
#include "engine/render/Light.h"

#include "engine/render/RenderLists.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void Describe(TypeBuilder<LightKind>& t) {
  t.Value("Directional", LightKind::Directional).Value("Point", LightKind::Point).Value("Spot", LightKind::Spot);
}

void Light::Describe(TypeBuilder<Light>& t) {
  t.Base<Component>();
  t.Field("kind", &Light::_kind);
  t.Field("color", &Light::_color);
  t.Field("intensity", &Light::_intensity);
  t.Field("indirectFactor", &Light::_indirectFactor);
  t.Field("layers", &Light::_layers);
  t.Field("castsShadows", &Light::_castsShadows);
  t.Field("range", &Light::_range);
  t.Field("spotAngle", &Light::_spotAngle);
}

void Light::OnEnable() {
  RenderLists::Get().lights.push_back(this);
}
void Light::OnDisable() {
  // Removes every entry equal to this pointer and does nothing if there is none, so a repeated
  // call changes nothing.
  std::erase(RenderLists::Get().lights, this);
}

}  // namespace engine
