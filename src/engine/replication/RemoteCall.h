#pragma once

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Entity.h"
#include "engine/entity/World.h"

namespace engine {

// Makes a remote call: an entity with a registered message and SendTo. It is sent and removed at the end of the update.
// Calls arrive once, in the order of sending, as an entity with the message and ReceivedFrom, which stays until a
// handler destroys it.
struct SendTo {
  Entity connection;  // null or destroyed: sends to no connection
  bool everyone = false;
};
struct ReceivedFrom {
  Entity connection;
};

inline SendTo To(Entity connection) {
  return {connection, false};
}
// Sends to every connection of the world. For a client, this is the server.
inline SendTo ToAll() {
  return {{}, true};
}
inline SendTo ToServer() {
  return ToAll();
}

// With a command buffer, the call is made when the buffer is played.
template <class Message>
Entity Call(CommandBuffer& commands, Message message, SendTo target) {
  const Entity entity = commands.Create();
  commands.Add(entity, std::move(message));
  commands.Add(entity, target);
  return entity;
}
template <class Message>
Entity Call(World& world, Message message, SendTo target) {
  const Entity entity = world.Create();
  world.Add(entity, std::move(message));
  world.Add(entity, target);
  return entity;
}

}  // namespace engine
