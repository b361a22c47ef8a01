#pragma once

#include <cstdint>

#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "engine/transport/IPacketTransport.h"

// The components of connection entities. A client world has one connection for its server, a server world one for each
// client. The game may add its own components.
namespace engine {

enum class ConnectionState : uint8_t { Disconnected = 0, Connecting = 1, Connected = 2 };

// On connections that exist or are being made. When a server loses a client, only this component is removed at once;
// the entity is destroyed after at least one whole initialization group. On a client, the game has to destroy the
// entity.
struct ConnectionStream {
  PeerId peer = 0;
};

// Assigned by the server: 1, 2 and so on, never reused in that world. The client gets it shortly after connecting.
struct NetworkId {
  int32_t value = 0;
};

// Added by the game on both sides; from then on the server sends snapshots and the client reads them.
struct InGame {};

// On connections that have ended.
struct Disconnected {
  DisconnectReason reason = DisconnectReason::Closed;
};

// The entity whose commands are sent: from its ring on the client to the ring of the server's own CommandTarget.
struct CommandTarget {
  Entity entity;
};

// The position of the connection's player, for DistanceImportance. Updated by the game.
struct ConnectionPosition {
  Vec3 position;
  Quat rotation;
  Vec4 viewSize;
};

}  // namespace engine
