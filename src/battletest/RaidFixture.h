#pragma once

#include <memory>

#include <gtest/gtest.h>

#include "battle/rules/session/BattleSession.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/TestMetaServices.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/simtest/SimulationBench.h"
#include "engine/testing/LogCapture.h"
#include "net/session/ISessionServer.h"

namespace core {
class ConfigVarManager;
class JsonAbstractionSerializer;
class TypeResolver;
}  // namespace core
namespace engine {
class TestFrames;
}
namespace net {
class OperationChannel;
}

// For tests of raids: a battle server without scenes, whose players come over real connections.
namespace battle {

class NullSceneObjectManager;
class NullScriptingManger;
class ServerEmptyGameMode;
class ServerSessionNotificationManager;
class ServerSessionQuestManager;
class SessionAccountEquipmentRepository;
class SessionAccountMetaManager;
class SessionAccountNotificationRepository;
class SessionAccountQuestRepository;
struct PlayerConnectionInfo;

// A battle session with all services that it needs. Most of the services are only declared here, which keeps tests
// quick to compile: tests include the headers of the services that they use.
class RaidTest : public testing::Test {
 protected:
  RaidTest();
  explicit RaidTest(const engine::BenchSettings& settings);
  ~RaidTest() override;

  engine::World& World() { return bench->Server().GetWorld(); }

  // The meta services' answer about an account that may enter the raid.
  meta::AccountStartedSessionApi::Response MakeAccount(const core::UniqueId& accountId) const;
  // Makes the meta services let the account enter the raid.
  void Allow(const core::UniqueId& accountId);
  bool TryConnect(const PlayerConnectionInfo& info);
  // Creates new managers of notifications and quests, for the players of that session.
  void Serve(BattleSession& otherSession);

 private:
  struct Parts;
  const std::unique_ptr<Parts> _parts;

 protected:
  engine::LogCapture& log;
  engine::TestFrames& frames;
  core::ConfigVarManager& configVars;
  const core::TypeResolver& types;
  const core::JsonAbstractionSerializer& serializer;
  ProgramRepositories* const repositories;
  core::EventManager& events;
  core::EventManager& clientEvents;
  NullSceneObjectManager& sceneObjects;
  TestMetaServices& metaServices;
  net::ISessionServer::Configuration& configuration;
  ServerEmptyGameMode& gameMode;
  SessionAccountQuestRepository* const quests;
  SessionAccountNotificationRepository& notifications;
  engine::SimulationBench* const bench;
  net::OperationChannel* const channel;
  BattleSession* const session;
  ServerSessionNotificationManager* const notificationManager;
  NullScriptingManger* const scripting;
  ServerSessionQuestManager* const questManager;
  SessionAccountEquipmentRepository* const equipments;
  SessionAccountMetaManager* const accounts;
  std::unique_ptr<engine::Scope> scope;
};

}  // namespace battle
