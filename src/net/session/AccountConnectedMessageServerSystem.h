#pragma once

#include <functional>
#include <string>

#include "net/session/HandshakeMessages.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace net {

// Answers those who say who they are, once it is decided whether they may come in.
class AccountConnectedMessageServerSystem final : public SystemBaseWithCommandBuffer<engine::EndSimulationPoint> {
 public:
  ENGINE_TYPE(AccountConnectedMessageServerSystem)
  static void Place(engine::SystemPlace& p);

  // Asked in every tick again while it answers Processing. Without it, as in the shelter, nobody gets an answer.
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
