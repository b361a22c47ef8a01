#pragma once

#include "core/wire/IConnectionId.h"
#include "engine/entity/Entity.h"

namespace net {

// The peer on the other side of a battle connection.
class RpcConnectionId final : public core::IConnectionId {
 public:
  explicit RpcConnectionId(engine::Entity connectionEntity = {}) : ConnectionEntity(connectionEntity) {}

  // An entity of the world that sends or has received. Null means all connected peers; for a client, its server.
  const engine::Entity ConnectionEntity;

  static const core::ConnectionIdPtr& Empty();
  static core::ConnectionIdPtr Of(engine::Entity connectionEntity);
  // Returns the null entity for a null connection, and for one of another class.
  static engine::Entity EntityOf(const core::ConnectionIdPtr& connection);

  bool Equals(const IConnectionId& other) const override;
  size_t GetHash() const override { return ConnectionEntity.index; }
};

}  // namespace net
