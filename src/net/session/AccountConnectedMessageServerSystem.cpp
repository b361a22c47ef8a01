/*
 * Passes the token of each request to the handler and sends the decision back to the client. The
 * request entity itself is the state: while it exists, the query finds it again in the next
 * update. It is destroyed once there is an answer, or when none is possible.
 */
#include "net/session/AccountConnectedMessageServerSystem.h"

#include "engine/base/Text.h"
#include "engine/log/Log.h"
#include "engine/replication/RemoteCall.h"
#include "engine/types/TypeBuilder.h"

namespace net {

namespace {

const engine::Logger kLog = engine::Logger::Get("AccountConnectedMessageServerSystem");

}

void AccountConnectedMessageServerSystem::Describe(engine::TypeBuilder<AccountConnectedMessageServerSystem>& t) {
  t.Base<engine::System>();
}
void AccountConnectedMessageServerSystem::Place(engine::SystemPlace& p) {
  p.In("ServerRpcCommandHandleSystemGroup").On(engine::WorldKind::Server);
}

void AccountConnectedMessageServerSystem::OnCreate() {
  _requests = NewQuery().All<AccountConnectedMessage, engine::ReceivedFrom>();
}

void AccountConnectedMessageServerSystem::OnUpdate() {
  Each(_requests, [this](engine::Entity request) { Handle(request); });
}

void AccountConnectedMessageServerSystem::Handle(engine::Entity request) {
  const engine::Entity connection = GetWorld().Get<engine::ReceivedFrom>(request)->connection;
  // Nobody is left to answer, so the handler isn't asked.
  if (!GetWorld().Exists(connection)) return Commands().Destroy(request);
  if (!_handleAccountConnectedAction) return;  // the message waits until there is a handler
  const std::string accountToken = GetWorld().Get<AccountConnectedMessage>(request)->MergeParts();
  // Blanks alone count as empty, but the handler gets the token untrimmed. The client gets no
  // answer here.
  if (engine::TrimBlanks(accountToken).empty()) {
    kLog.Error("Incoming connection with empty AccountId detected!");
    return Commands().Destroy(request);
  }
  const AccountConnectedStatus status = _handleAccountConnectedAction(accountToken, connection);
  if (status == AccountConnectedStatus::Processing) return;
  Commands().Destroy(request);
  // Any decided status other than Allowed is sent as a refusal.
  engine::Call(Commands(), AccountConnectedConfirmationMessage{status == AccountConnectedStatus::Allowed},
               engine::To(connection));
}

}  // namespace net
