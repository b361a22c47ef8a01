/*
 * Enters the navigation HUD's types in a type registry, naming their module before it adds the
 * first of them.
 */
#include "engine/hudnav/Register.h"

#include "engine/hudnav/HudNavigationSystem.h"
#include "engine/types/TypeRegistry.h"

namespace engine {

void RegisterNavigationHudTypes(TypeRegistry& r) {
  r.Module("hudnav");
  r.Add<CompassBarEntry>();
  r.Add<NavigationIndicator>();
  r.Add<NavigationElement>();
  r.Add<NavigationSceneConfiguration>();
  r.Add<NavigationMap>();
  r.Add<HudNavigationSystem>();
}

}  // namespace engine
