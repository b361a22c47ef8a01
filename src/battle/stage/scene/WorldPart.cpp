/*
 * Gives parts of a scene to entity worlds, once for each world. OnCreate serves the worlds that
 * exist and AddAllTo a later one; both go through AddOnceTo, which remembers the worlds served.
 */
#include "battle/stage/scene/WorldPart.h"

#include <algorithm>

#include "engine/entity/World.h"
#include "engine/scene/Scenes.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void WorldPart::Describe(engine::TypeBuilder<WorldPart>& t) {
  t.Base<engine::Component>();
}

void WorldPart::OnCreate() {
  for (engine::World* world : engine::Worlds::All()) AddOnceTo(*world);
}

void WorldPart::AddAllTo(engine::World& world) {
  for (WorldPart* part : engine::FindAllInScenes<WorldPart>(engine::Search::All, true)) part->AddOnceTo(world);
}

void WorldPart::AddOnceTo(engine::World& world) {
  std::erase_if(_worlds, [](const engine::WorldRef& known) { return !known.IsAlive(); });
  const bool isThere = std::ranges::any_of(_worlds, [&](const auto& known) { return known.Get() == &world; });
  if (isThere || !IsFor(world)) return;
  // Noted before AddTo runs, so a nested call for this world ends early. Refused worlds aren't
  // noted and are asked about again.
  _worlds.emplace_back(world);
  AddTo(world);
}

}  // namespace battle
