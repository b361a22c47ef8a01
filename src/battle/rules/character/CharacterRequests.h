#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {
class CommandBuffer;
class World;
}  // namespace engine

// How others ask for characters, and tell them things.
namespace battle {

// On an entity of its own: wants a character to appear.
struct CharacterSpawnRequest {
  engine::Entity ConnectionEntity;  // null for bots
  core::UniqueId TemplateId;
  int32_t PlayerId = -1;
  engine::Vec3 Position;
  engine::Quat Rotation;
  bool UnderAiControl = false;
  engine::Entity AiOwner;
};

// On an entity of its own: wants a character to go.
struct CharacterDespawnRequest {
  int32_t PlayerId = -1;
  engine::Entity PlayerEntity;
};

// On an entity of its own: a character has gone out through an exit.
struct GotOutEvent {
  engine::Entity Entity;
};

// On a character whose player has left through an exit.
struct IsEscapedTag {};

// On a character whose player has come back: the player is told anew which exits are his.
struct ResendExitAssignmentTag {};

// The client of that network id plays the character ahead, with its weapons; 0 for nobody.
void SetCharacterOwner(engine::CommandBuffer& commands, engine::World& world, engine::Entity character,
                       int32_t networkId);

}  // namespace battle
