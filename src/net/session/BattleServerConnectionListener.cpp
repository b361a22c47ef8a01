#include "net/session/BattleServerConnectionListener.h"

#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/replication/Net.h"
#include "net/NetworkConfigVars.h"
#include "net/session/ServerAddress.h"

namespace net {

namespace {

const engine::Logger _logger = engine::Logger::Get("BattleServerConnectionListener");

}

void BattleServerConnectionListener::Listen() {
  if (_isListening) return;
  _logger.Info("Starting listening for connections");
  const ServerAddress endPoint{"0.0.0.0", NetworkConfigVars::SessionServerPort()};
  if (!_world.Net().Listen(endPoint.Port))
    throw engine::Error("Session server listening can not be started on " + endPoint.ToString());
  _isListening = true;
  _logger.Info("Session server started listening on {ListeningEndPoint}", endPoint);
}

}  // namespace net
