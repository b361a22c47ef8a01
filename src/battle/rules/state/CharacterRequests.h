#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"

namespace engine {
class CommandBuffer;
class World;
}  // namespace engine

// Requests to add and remove characters, and events about them.
namespace battle {

// On an entity of its own: asks for a new character.
struct CharacterSpawnRequest {
  engine::Entity ConnectionEntity;  // null for bots
  core::UniqueId TemplateId;
  int32_t PlayerId = -1;
  engine::Vec3 Position;
  engine::Quat Rotation;
  bool UnderAiControl = false;
  engine::Entity AiOwner;
};

// On an entity of its own: asks to remove a character.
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

// On a character whose player has come back: the server sends the player the list of the player's exits again.
struct ResendExitAssignmentTag {};

// Makes the client with that network id predict the character and its weapons; 0: no client does.
void SetCharacterOwner(engine::CommandBuffer& commands, engine::World& world, engine::Entity character,
                       int32_t networkId);

}  // namespace battle
