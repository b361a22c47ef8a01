#pragma once

#include <functional>
#include <string>

#include "net/session/HandshakeMessages.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {

// Answers the AccountConnectedMessage of clients when it is decided whether the player is accepted.
class AccountConnectedMessageServerSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(AccountConnectedMessageServerSystem)
  static void Place(engine::SystemPlace& p);

  // Called in every tick while it returns Processing. Without an action, as in the shelter, clients get no answer.
  using HandleAccountConnectedAction =
      std::function<AccountConnectedStatus(const std::string& accountToken, engine::Entity connection)>;
  void SetHandleConnectionAction(HandleAccountConnectedAction action) {
    _handleAccountConnectedAction = std::move(action);
  }

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Handle(engine::Entity request);

  engine::EntityQuery _requests;
  HandleAccountConnectedAction _handleAccountConnectedAction;
};

}  // namespace net
