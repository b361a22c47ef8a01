/*
 * Wraps connection entities as ids for the wire layer and unwraps them again.
 */
#include "net/rpc/RpcConnectionId.h"

namespace net {

const core::ConnectionIdPtr& RpcConnectionId::Empty() {
  // Created at the first call and shared by later ones.
  static const core::ConnectionIdPtr empty = std::make_shared<RpcConnectionId>();
  return empty;
}

core::ConnectionIdPtr RpcConnectionId::Of(engine::Entity connectionEntity) {
  return std::make_shared<RpcConnectionId>(connectionEntity);
}

engine::Entity RpcConnectionId::EntityOf(const core::ConnectionIdPtr& connection) {
  const auto* own = dynamic_cast<const RpcConnectionId*>(connection.get());
  return own ? own->ConnectionEntity : engine::Entity();
}

bool RpcConnectionId::Equals(const IConnectionId& other) const {
  // An id of another class is unequal; two ids with the null entity are equal.
  const auto* own = dynamic_cast<const RpcConnectionId*>(&other);
  return own && own->ConnectionEntity == ConnectionEntity;
}

}  // namespace net
