/*
 * Lets forty thin clients come to one raid over a poor network and checks who gets in and how long
 * the server's ticks take. A client first names its account with a token; when the meta services'
 * answer allows it, the Doorman notes the account for that connection. A later request to go in is
 * held against this note before the player is connected. Clients with an even index play by the
 * rules, the odd ones send a bad token and then ask for a neighbour's account.
 */
#include <algorithm>
#include <chrono>
#include <map>

#include "RaidFixture.h"
#include "core/serial/JwtPayload.h"
#include "engine/replication/RemoteCall.h"
#include "net/rpc/RpcConnectionId.h"
#include "net/session/AcceptConnectionSystem.h"
#include "net/session/AccountConnectedMessageServerSystem.h"

namespace battle {

using core::UniqueId;
using engine::Entity;

namespace {

// Lets those in whose account was allowed for their connection.
class Doorman final : public core::GenericOperationHandler<GoInBattleRequest> {
 public:
  explicit Doorman(std::function<bool(const PlayerConnectionInfo&)> tryConnect) : _tryConnect(std::move(tryConnect)) {}

  std::map<uint32_t, UniqueId> allowed;  // by the connection's index
  int32_t lastPlayerId = 0;

 protected:
  // A request from a connection without a note, or for another account than the noted one, is
  // dropped without an answer. Player ids count up from 1.
  void HandleOperation(const GoInBattleRequest& request, const core::ConnectionIdPtr& sender) override {
    const Entity connection = net::RpcConnectionId::EntityOf(sender);
    const auto found = allowed.find(connection.index);
    if (found != allowed.end() && found->second == request.AccountId)
      _tryConnect({request.AccountId, {}, connection, ++lastPlayerId});
  }

 private:
  const std::function<bool(const PlayerConnectionInfo&)> _tryConnect;
};

class JoiningTest : public RaidTest {
 protected:
  JoiningTest() : RaidTest({.roundTripMs = 80, .spreadMs = 20, .loss = 0.02f, .overUdp = true}) {}
};

}  // namespace

TEST_F(JoiningTest, TwentyComeInWhileTwentyOthersTry) {
  constexpr size_t kPlayers = 20;
  Doorman doorman([this](const PlayerConnectionInfo& info) { return TryConnect(info); });
  channel->Processor().RegisterOperationHandler<GoInBattleRequest>(doorman);
  World().Find<net::AccountConnectedMessageServerSystem>()->SetHandleConnectionAction(
      [&](const std::string& token, Entity connection) {
        // A token that can't be parsed is denied here, before the accounts are asked.
        const auto payload = core::JwtPayloadUtils::ParseToken(token, serializer);
        if (!payload) return net::AccountConnectedStatus::Denied;
        const net::AccountConnectedStatus status =
            accounts->AccountStartedSession(payload->AccountId, token, configuration, 600);
        if (status == net::AccountConnectedStatus::Allowed) doorman.allowed[connection.index] = payload->AccountId;
        return status;
      });

  std::vector<std::unique_ptr<net::OperationChannel>> channels;
  std::vector<engine::SimulationBench::Client*> clients;
  std::vector<UniqueId> accountIds;
  // Clients, channels and account ids share the index i, and its parity decides the role.
  for (size_t i = 0; i < 2 * kPlayers; ++i) {
    clients.push_back(&bench->AddClient(engine::WorldKind::ThinClient));
    channels.push_back(std::make_unique<net::OperationChannel>(clients[i]->GetWorld()));
    accountIds.push_back(UniqueId::New());
  }
  for (size_t i = 0; i < clients.size(); ++i) {  // every other one has no good token
    const std::string token =
        core::JwtPayloadUtils::CreateTokenWithSuffix(i % 2 ? "bad" : "good", accountIds[i], serializer);
    engine::Call(clients[i]->GetWorld(), net::AccountConnectedMessage::Create(i % 2 ? "bad" : token),
                 engine::ToServer());
    engine::Call(clients[i]->GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
  }

  std::vector<double> ticks;
  for (int frame = 0; frame < 240; ++frame) {
    // A second in, when the tokens have had time to be decided; an earlier request would be
    // dropped by the Doorman.
    if (frame == 60)
      for (size_t i = 0; i < clients.size(); ++i) {
        GoInBattleRequest request;
        // Client 1 asks for the account of client 0, client 3 for that of client 2.
        request.AccountId = accountIds[i % 2 ? i - 1 : i];  // they also try another one's account
        channels[i]->Processor().Send(request, nullptr);
      }
    if (frame == 100)
      for (const auto* client : clients)
        engine::Call(client->GetWorld(), net::ReadyForBattleRequest(), engine::ToServer());
    // The time covers the meta answers, the channel and the server's frame, but not the clients'
    // frames.
    const auto start = std::chrono::steady_clock::now();
    while (metaServices.RequestCount() > 0) {
      const UniqueId accountId = metaServices.Request<meta::AccountStartedSessionApi::Request>().AccountId;
      metaServices.Answer<meta::AccountStartedSessionApi::Request>(MakeAccount(accountId));
    }
    channel->Update();
    bench->ServerFrame(1 / 60.0);
    ticks.push_back(std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    bench->ClientFrames(1 / 60.0);
  }

  for (size_t i = 0; i < clients.size(); ++i) {
    const int32_t playerId = session->FindPlayerIdByConnection(bench->ConnectionOf(*clients[i]));
    EXPECT_EQ(playerId != -1, i % 2 == 0) << i;
    EXPECT_EQ(static_cast<bool>(session->GetPlayerEntity(playerId)), i % 2 == 0) << i;
  }
  std::ranges::sort(ticks);
  RecordProperty("slowest tick in microseconds", static_cast<int>(ticks.back() * 1e6));
  // Of 240 sorted ticks this is index 228, so up to eleven may exceed a frame's 1/60 s.
  EXPECT_LT(ticks[ticks.size() * 95 / 100], 1 / 60.0);
}

}  // namespace battle
