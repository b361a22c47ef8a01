#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/transport/IPacketTransport.h"

// The components of a connection entity. A client world has one for its server, a server world one for each client. The
// game may add its own.
namespace engine {

enum class ConnectionState : uint8_t { Disconnected = 0, Connecting = 1, Connected = 2 };

// While the link stands or is being made. When a server loses a client only this goes; the entity with all else stays
// for at least one whole initialization group and is destroyed then. A client's entity stays until the game destroys
// it.
struct ConnectionStream {
  PeerId peer = 0;
};

// Given by the server, 1, 2 and so on, never again in that world; the client learns it shortly after connecting.
struct NetworkId {
  int32_t value = 0;
};

// Added by the game on both sides; from then on the server sends snapshots and the client reads them.
struct InGame {};

// The link has ended.
struct Disconnected {
  DisconnectReason reason = DisconnectReason::Closed;
};

// The entity whose commands travel: on a client from its ring to the server, there into the ring of the server's own.
struct CommandTarget {
  Entity entity;
};

// Where the player of this connection is, for DistanceImportance. Kept by the game.
struct ConnectionPosition {
  Vec3 position;
  Quat rotation;
  Vec4 viewSize;
};

}  // namespace engine
