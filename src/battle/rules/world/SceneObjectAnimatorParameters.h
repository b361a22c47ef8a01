#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/events/GameEventArgs.h"
#include "engine/scope/EntryPoints.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}

namespace battle {

// From scripts: sets parameters of the animators of all objects with that id. They replace those of the last event.
class SceneObjectSetAnimatorParameterEventArgs final : public core::ScriptingGameEventArgs {
 public:
  ENGINE_TYPE(SceneObjectSetAnimatorParameterEventArgs)

  enum class Type : int32_t { Int = 0, Float = 1, Bool = 2, Trigger = 3 };
  struct AnimatorParameter {
    ENGINE_RECORD(AnimatorParameter)
    Type ParameterType = Type::Int;
    std::string Name;
    float NumberValue = 0;  // Int leaves out its fraction
    bool BoolValue = false;
  };

  int32_t ObjectId = 0;  // of the ActiveObjectOnScene
  std::vector<AnimatorParameter> Parameters;
};
void Describe(engine::TypeBuilder<SceneObjectSetAnimatorParameterEventArgs::Type>& t);

class ObjectOnSceneAnimationSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(ObjectOnSceneAnimationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnDestroy() override;
  void OnSetAnimatorParameter(const SceneObjectSetAnimatorParameterEventArgs& eventArgs);
  void Apply(engine::Entity object, const SceneObjectSetAnimatorParameterEventArgs& eventArgs);

  engine::EntityQuery _objects;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace battle
