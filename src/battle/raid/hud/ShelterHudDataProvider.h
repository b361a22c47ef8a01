#pragma once

#include "battle/raid/hud/IHudDataProvider.h"
#include "engine/entity/Entity.h"

namespace engine {
class World;
}

namespace battle {

// The object that a character on a client could use now; null when there is none.
engine::Entity FindInteractiveEntity(const engine::World& world, engine::Entity character);

// Answers the questions of the shelter's screen from the entities of a client's world.
class ShelterHudDataProvider final : public IShelterHudDataProvider {
 public:
  // The world has to outlive the provider.
  ShelterHudDataProvider(const engine::World& world, engine::Entity character) : _world(world), _character(character) {}

  bool IsInteractiveObjectInView() const override;
  core::UniqueId GetShelterModuleUniqueId() const override;

 private:
  const engine::World& _world;
  const engine::Entity _character;
};

}  // namespace battle
