/*
 * Writes animator parameters that arrive by event into the property lists of scene objects. The
 * system does no work per tick: InjectFrom subscribes it to the event, the handler picks the
 * objects by id, and Apply rebuilds their four lists, one for each parameter type. OnDestroy ends
 * the subscription. The Describe functions register the names of the event's fields and values
 * with the type system.
 */
#include "battle/rules/world/SceneObjectAnimatorParameters.h"

#include "battle/rules/world/ActiveObjects.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/base/Numeric.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

using engine::DynamicList;
using engine::Entity;
using EventArgs = SceneObjectSetAnimatorParameterEventArgs;

void Describe(engine::TypeBuilder<EventArgs::Type>& t) {
  t.Value("Int", EventArgs::Type::Int).Value("Float", EventArgs::Type::Float);
  t.Value("Bool", EventArgs::Type::Bool).Value("Trigger", EventArgs::Type::Trigger);
}
void EventArgs::AnimatorParameter::Describe(engine::TypeBuilder<AnimatorParameter>& t) {
  t.Field("ParameterType", &AnimatorParameter::ParameterType);
  t.Field("Name", &AnimatorParameter::Name);
  t.Field("NumberValue", &AnimatorParameter::NumberValue);
  t.Field("BoolValue", &AnimatorParameter::BoolValue);
}
void EventArgs::Describe(engine::TypeBuilder<EventArgs>& t) {
  t.TypeId("SceneObjectSetAnimatorParameterEventArgs").Base<core::ScriptingGameEventArgs>();
  t.Field("ObjectId", &EventArgs::ObjectId);
  t.Field("Parameters", &EventArgs::Parameters);
}

void ObjectOnSceneAnimationSystem::Describe(engine::TypeBuilder<ObjectOnSceneAnimationSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ObjectOnSceneAnimationSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client, engine::WorldKind::Server);
}

void ObjectOnSceneAnimationSystem::InjectFrom(engine::Scope& scope) {
  // Drops the subscription of an earlier injection while the old event manager is still known. On
  // the first call the pointer is null and nothing happens.
  OnDestroy();
  scope.Get(_eventManager);
  // The lambda holds this, and this is also the key, so OnDestroy has to remove the subscription
  // before the system goes away.
  _eventManager->Subscribe<EventArgs>([this](const EventArgs& eventArgs) { OnSetAnimatorParameter(eventArgs); }, this);
}
void ObjectOnSceneAnimationSystem::OnCreate() {
  _objects = NewQuery().All<ActiveObjectOnScene, AnimatorLink>();
}
void ObjectOnSceneAnimationSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void ObjectOnSceneAnimationSystem::OnSetAnimatorParameter(const EventArgs& eventArgs) {
  for (const Entity object : _objects.ToList())
    if (GetWorld().Get<ActiveObjectOnScene>(object)->Id == eventArgs.ObjectId) Apply(object, eventArgs);
}

// The lists are dereferenced unchecked and the query doesn't ask for them, so an object with an
// AnimatorLink must have all four. An event without parameters leaves them empty.
void ObjectOnSceneAnimationSystem::Apply(Entity object, const EventArgs& eventArgs) {
  engine::World& world = GetWorld();
  auto& ints = *world.Get<DynamicList<AnimatorIntProperty>>(object);
  auto& floats = *world.Get<DynamicList<AnimatorFloatProperty>>(object);
  auto& bools = *world.Get<DynamicList<AnimatorBoolProperty>>(object);
  auto& triggers = *world.Get<DynamicList<AnimatorTriggerProperty>>(object);
  ints.Clear();
  floats.Clear();
  bools.Clear();
  triggers.Clear();
  for (const EventArgs::AnimatorParameter& parameter : eventArgs.Parameters) {
    const int32_t id = Utils::StringToHash(parameter.Name);
    switch (parameter.ParameterType) {
      case EventArgs::Type::Int:
        // Cuts toward zero: 2.9 gives 2, and -2.9 gives -2.
        ints.Add({id, engine::TruncToInt32(parameter.NumberValue)});
        break;
      case EventArgs::Type::Float:
        floats.Add({id, parameter.NumberValue});
        break;
      case EventArgs::Type::Bool:
        bools.Add({id, parameter.BoolValue});
        break;
      case EventArgs::Type::Trigger:
        triggers.Add({id, false});
        break;
      default:
        // By now the old values are gone, and the lists hold just the parameters that came before
        // the unknown type.
        throw engine::OutOfRange("ParameterType");
    }
  }
}

}  // namespace battle
