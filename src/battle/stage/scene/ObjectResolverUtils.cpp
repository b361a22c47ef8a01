/*
 * Instantiates a template below a parent and, in the callback that receives the new copy, injects
 * services from the scope into its injectable components, inactive levels permitting.
 */
#include "battle/stage/scene/ObjectResolverUtils.h"

#include "engine/scene/Template.h"
#include "engine/scope/Scope.h"

engine::SceneObject* battle::ObjectResolverUtils::Instantiate(engine::Scope& scope, const engine::Template& source,
                                                              engine::SceneObject* parent) {
  return engine::Instantiate(source, parent, engine::Place::Local, [&scope](engine::SceneObject& copy) {
    for (engine::IInjectable* component : copy.FindAllBelow<engine::IInjectable>()) scope.Inject(*component);
  });
}
