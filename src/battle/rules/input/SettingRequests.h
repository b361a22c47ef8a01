#pragma once

#include <optional>

#include "battle/rules/session/BattleSession.h"
#include "core/wire/IOperationHandler.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/System.h"
#include "engine/entity/World.h"
#include "engine/replication/Connection.h"
#include "net/world/PlayerComponents.h"

// Apply a player's settings to the characters that they concern, on the client and on the server. On both, each
// character has the setting as a component.
namespace battle {

// On an entity of its own: a player has changed a setting.
template <class Setting>
struct SettingRequest {
  std::optional<int32_t> PlayerId;  // on clients none: all visible characters get the local player's setting
  Setting Value;
};

// Carries out the requests. A request for a missing character waits for it, while its player is connected.
template <class Setting>
class SettingRequestSystem : public engine::System {
 protected:
  void OnCreate() override {
    _requests = NewQuery().template All<SettingRequest<Setting>>();
    _characters = NewQuery().template All<Setting>();
  }

  void OnUpdate() override {
    engine::World& world = GetWorld();
    Each(_requests, [&](engine::Entity entity) {
      const SettingRequest<Setting> request = *world.Get<SettingRequest<Setting>>(entity);
      bool isApplied = false;
      Each(_characters, [&](engine::Entity character) {
        const auto* playerId = world.Get<net::PlayerId>(character);
        if (request.PlayerId && (!playerId || playerId->Value != *request.PlayerId)) return;
        *world.Get<Setting>(character) = request.Value;
        isApplied = true;
      });
      if (isApplied || (request.PlayerId && !IsConnected(*request.PlayerId))) world.Destroy(entity);
    });
  }

 private:
  bool IsConnected(int32_t playerId) const {
    const BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
    return session && GetWorld().template Has<engine::ConnectionStream>(session->GetPlayerConnection(playerId));
  }

  engine::EntityQuery _requests;
  engine::EntityQuery _characters;
};

// For servers: receives the settings that clients send, as long as the handler lives. Keeps the newest of each player.
// Ignores operations from connections without a player in the session.
template <class Operation, class Setting>
class SettingOperationHandler final : public core::GenericOperationHandler<Operation> {
 public:
  SettingOperationHandler(BattleSession& battleSession, core::OperationProcessor& operationProcessor)
      : _battleSession(battleSession), _operationProcessor(operationProcessor) {
    _operationProcessor.RegisterOperationHandler<Operation>(*this);
  }
  ~SettingOperationHandler() override { _operationProcessor.UnregisterOperationHandler<Operation>(*this); }

 protected:
  void HandleOperation(const Operation& operation, const core::ConnectionIdPtr& sender) override {
    const std::optional<int32_t> playerId = _battleSession.FindPlayerIdByConnectionId(sender);
    if (!playerId) return;
    engine::World& world = _battleSession.EntityManager();
    bool isWaiting = false;
    Each(_requests, [&](engine::Entity entity) {
      auto& request = *world.Get<SettingRequest<Setting>>(entity);
      if (request.PlayerId != playerId) return;
      request.Value = operation.GetSetting();
      isWaiting = true;
    });
    if (!isWaiting) world.Create(SettingRequest<Setting>{playerId, operation.GetSetting()});
  }

 private:
  BattleSession& _battleSession;
  core::OperationProcessor& _operationProcessor;
  const engine::EntityQuery _requests =
      _battleSession.EntityManager().NewQuery().template All<SettingRequest<Setting>>();
};

}  // namespace battle
