/*
 * Turns the authored settings into the components that make an entity usable, together with a box
 * collider around the scene collider. Servers always get the working InteractiveObject, while a
 * client may get only the values to restore it from later.
 */
#include "battle/rules/world/InteractiveObjectAuthoring.h"

#include "battle/rules/world/ActiveObjectAuthoring.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "engine/bridge/Conversion.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void InteractiveObjectAuthoring::Describe(engine::TypeBuilder<InteractiveObjectAuthoring>& t) {
  t.Base<Component>();
  t.Field("_easyInteraction", &InteractiveObjectAuthoring::_easyInteraction);
  t.Field("_initialState", &InteractiveObjectAuthoring::_initialState);
}

void InteractiveObjectAuthoring::Convert(engine::ConvertContext& context) {
  const auto* active = context.Object().Find<ActiveObjectOnSceneAuthoring>();
  if (context.IsClient() && active) context.Add(DisabledInteractiveObject{_initialState, _easyInteraction});
  // On a client, an object that isn't active for everyone from the start stays without
  // InteractiveObject.
  if (!context.IsClient() || !active || active->IsActiveOnStartAndForEveryone()) {
    context.Add(InteractiveObject{
        .CurrentStateId = _initialState, .EasyInteraction = _easyInteraction, .InteractableOnClient = true});
    // CurrentStateId above is only the number; the request makes the state system apply what
    // belongs to it.
    context.Add(InteractiveObjectSetStateRequest{.StateId = _initialState});
  }
  if (const auto* collider = context.Object().Find<engine::SceneCollider>())
    InteractiveObjectCollidersUtils::AddInteractiveColliderWithCustomBounds(
        context.World(), context.Target(), collider->ConvertCollider({}).LocalBounds());
}

}  // namespace battle
