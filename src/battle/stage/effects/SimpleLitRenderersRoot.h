/*
 * Declares a switch that pairs each state with the root of a group, once for renderers and once
 * for lights. The pairs are plain records filled in as data, and the setters compare their states
 * with the requested one.
 */
#pragma once

#include <vector>

#include "engine/scene/Component.h"

namespace battle {

// Switches between groups of objects with different shaders, and between groups of lights, to compare them. Buttons
// call both operations by name.
class SimpleLitRenderersRoot final : public engine::Component {
 public:
  ENGINE_TYPE(SimpleLitRenderersRoot)

  enum class State : int32_t {
    // The numbers are written out so that inserting or reordering names doesn't change the value
    // of an existing state.
    NoSpecular = 0,
    SpecularNoMapSourceFromAlbedo = 1,
    SpecularNoMapSourceFromSpecular = 2,
    Specular = 3
  };
  enum class LightState : int32_t {
    NoLight = 0,
    Directional = 1,
    DirectionalOneAdditional = 2,
    DirectionalTwoAdditional = 3,
    DirectionalThreeAdditional = 4,
    DirectionalFourAdditional = 5
  };

  void SetState(State state);
  void SetLightState(LightState lightState);

 private:
  // The member State has the same name as its type, so the type is written with its class in
  // front.
  struct RenderersDescription {
    ENGINE_RECORD(RenderersDescription)
    SimpleLitRenderersRoot::State State = State::NoSpecular;
    engine::Ref<engine::SceneObject> Root;
  };
  struct LightDescription {
    ENGINE_RECORD(LightDescription)
    SimpleLitRenderersRoot::LightState LightState = LightState::NoLight;
    engine::Ref<engine::SceneObject> Root;
  };

  std::vector<RenderersDescription> _renderersDescriptions;
  std::vector<LightDescription> _lightDescriptions;
};
// Enums can't have member functions, so their descriptions are free functions in the same
// namespace.
void Describe(engine::TypeBuilder<SimpleLitRenderersRoot::State>& t);
void Describe(engine::TypeBuilder<SimpleLitRenderersRoot::LightState>& t);

}  // namespace battle
