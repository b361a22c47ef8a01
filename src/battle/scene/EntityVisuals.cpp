/*
 * Show starts a load and Update, called again and again, takes it from there: it waits until the
 * load is done, hands the object to OnLoaded and then ties its transform to the entity. Entries
 * whose entity has vanished are released on the way.
 */
#include "battle/scene/EntityVisuals.h"

#include <algorithm>

#include "engine/bridge/TransformCopy.h"
#include "engine/entity/World.h"

namespace battle {

using engine::Entity;

static void Release(const EntityVisuals::Visual& visual) {
  if (visual.Object) engine::ReleaseInstance(visual.Object);
}

void EntityVisuals::Show(Entity entity, std::string_view address) {
  if (std::ranges::count(_visuals, entity, &Visual::Entity) == 0)
    _visuals.push_back({entity, engine::InstantiateAsync(address), {}});
}

void EntityVisuals::Hide(Entity entity) {
  std::erase_if(_visuals, [entity](const Visual& visual) {
    if (visual.Entity != entity) return false;
    Release(visual);
    return true;
  });
}

void EntityVisuals::Clear() {
  for (const Visual& visual : _visuals) Release(visual);
  _visuals.clear();
}

void EntityVisuals::Update(engine::World& world) {
  std::erase_if(_visuals, [&](Visual& visual) {
    if (!world.Exists(visual.Entity)) {
      Release(visual);
      return true;
    }
    if (visual.Object || !visual.Load.IsDone()) return false;
    visual.Object = visual.Load.Result().object;
    // Dropping the entry lets a later Show for this entity try again.
    if (!visual.Object) return true;  // which is logged
    // This runs while _visuals is being filtered, so the callback mustn't call Show, Hide or
    // Clear.
    if (OnLoaded) OnLoaded(*visual.Object.Get());
    world.Add(visual.Entity, engine::Ref<engine::Transform>(&visual.Object.Get()->GetTransform()));
    world.Add(visual.Entity, engine::CopyToObject());
    return false;
  });
}

}  // namespace battle
