#pragma once

#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Entity.h"
#include "engine/entity/World.h"

namespace engine {

// A remote call is an entity that holds a registered message and says where it goes. It leaves at the end of the
// update, is removed then, and arrives once, in the order of sending, as an entity that holds the message and
// ReceivedFrom. That one stays until a handler destroys it.
struct SendTo {
  Entity connection;  // a null or dead one: nobody
  bool everyone = false;
};
struct ReceivedFrom {
  Entity connection;
};

inline SendTo To(Entity connection) {
  return {connection, false};
}
// Every connection of the sending world. On a client that is the server.
inline SendTo ToAll() {
  return {{}, true};
}
inline SendTo ToServer() {
  return ToAll();
}

// Through a buffer the call is made when that is played back.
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
