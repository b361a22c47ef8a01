/*
 * Shows the groups of objects that belong to a chosen state and hides the others. Renderers and
 * lights have separate lists and separate setters, so changing one leaves the other as it was. The
 * chosen state isn't stored: it exists only as the active flags of the group roots.
 */
#include "battle/stage/effects/SimpleLitRenderersRoot.h"

#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using Root = SimpleLitRenderersRoot;

// These names, like those of the light states below, are how the values are known to the type
// system; each new enumerator needs its own entry.
void Describe(engine::TypeBuilder<Root::State>& t) {
  using enum Root::State;
  t.Value("NoSpecular", NoSpecular).Value("SpecularNoMapSourceFromAlbedo", SpecularNoMapSourceFromAlbedo);
  t.Value("SpecularNoMapSourceFromSpecular", SpecularNoMapSourceFromSpecular).Value("Specular", Specular);
}
void Describe(engine::TypeBuilder<Root::LightState>& t) {
  using enum Root::LightState;
  t.Value("NoLight", NoLight).Value("Directional", Directional);
  t.Value("DirectionalOneAdditional", DirectionalOneAdditional);
  t.Value("DirectionalTwoAdditional", DirectionalTwoAdditional);
  t.Value("DirectionalThreeAdditional", DirectionalThreeAdditional);
  t.Value("DirectionalFourAdditional", DirectionalFourAdditional);
}
void Root::RenderersDescription::Describe(engine::TypeBuilder<RenderersDescription>& t) {
  t.Field("State", &RenderersDescription::State);
  t.Field("Root", &RenderersDescription::Root);
}
void Root::LightDescription::Describe(engine::TypeBuilder<LightDescription>& t) {
  t.Field("LightState", &LightDescription::LightState);
  t.Field("Root", &LightDescription::Root);
}
void Root::Describe(engine::TypeBuilder<SimpleLitRenderersRoot>& t) {
  t.Base<Component>();
  t.Field("_renderersDescriptions", &Root::_renderersDescriptions);
  t.Field("_lightDescriptions", &Root::_lightDescriptions);
  // Registered under these names so that the setters can be called by name; renaming one here
  // breaks such calls.
  t.Method("SetState", &Root::SetState);
  t.Method("SetLightState", &Root::SetLightState);
}

// Every group is set, not just the matching one, so the result doesn't depend on the state before.
// Several groups may share a state and are then shown together; if none has it, all are hidden.
// Entries without a root are skipped.
void Root::SetState(State state) {
  for (const RenderersDescription& renderers : _renderersDescriptions)
    if (renderers.Root) renderers.Root->SetActive(renderers.State == state);
}

void Root::SetLightState(LightState lightState) {
  for (const LightDescription& lights : _lightDescriptions)
    if (lights.Root) lights.Root->SetActive(lights.LightState == lightState);
}

}  // namespace battle
