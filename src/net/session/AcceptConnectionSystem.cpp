/*
 * Gives each new connection of a server an AcceptedConnection without a player, by commands that
 * run at the end of initialization.
 */
#include "net/session/AcceptConnectionSystem.h"

#include "engine/replication/Connection.h"
#include "engine/types/TypeBuilder.h"

namespace net {

void AcceptConnectionSystem::Describe(engine::TypeBuilder<AcceptConnectionSystem>& t) {
  t.Base<engine::System>();
}
void AcceptConnectionSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Server);
}

void AcceptConnectionSystem::OnCreate() {
  // A connection that has the component no longer matches, so a player stored there later isn't
  // overwritten.
  _newConnections = NewQuery().All<engine::NetworkId, engine::ConnectionStream>().None<AcceptedConnection>();
}

void AcceptConnectionSystem::OnUpdate() {
  Each(_newConnections, [this](engine::Entity connection) { Commands().Add(connection, AcceptedConnection()); });
}

}  // namespace net
