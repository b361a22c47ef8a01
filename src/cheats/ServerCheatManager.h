#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "core/wire/AbstractOperation.h"
#include "core/wire/IOperationHandler.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/DamageData.h"

namespace battle {
class BattleSession;
}
namespace core {
class OperationProcessor;
}

namespace cheats {

// From the client: damages the player's own character. The server ignores the fields and uses its own settings.
class ApplySelfDamage final : public core::AbstractOperation {
 public:
  ENGINE_TYPE(ApplySelfDamage)
  int32_t BodyPartId = 0;
  int32_t DamageAmount = 0;
  int32_t DurabilityDamage = 0;
  int32_t DurabilityPenetratedDamage = 0;
};

struct BattleSessionCheatsSettingsData {
  ENGINE_RECORD(BattleSessionCheatsSettingsData)

  // A direction relative to the character.
  struct LocalDirection {
    ENGINE_RECORD(LocalDirection)
    float Forward = 0;
    float Right = 0;
  };
  struct SelfHarmCheatSettingsData {
    ENGINE_RECORD(SelfHarmCheatSettingsData)
    std::vector<int32_t> TargetBodyPartIds;  // each gets one hit
    float Distance = 0;
    items::DamageData DamageSettings;
    items::DamageEffectData DamageEffectSettings;
    LocalDirection Direction;
  };

  SelfHarmCheatSettingsData SelfHarmCheatSettings;
};

using IBattleSessionCheatsSettingsDataRepository = core::ISingleObjectDataRepository<BattleSessionCheatsSettingsData>;

class BattleSessionCheatsSettingsDataRepository final
    : public core::SingleObjectDataRepository<BattleSessionCheatsSettingsData> {
 public:
  std::string_view FilePath() const override { return "battle_session_cheats_settings.json"; }
};

class SelfHarmRequestHandler final : public core::GenericOperationHandler<ApplySelfDamage> {
 public:
  SelfHarmRequestHandler(const IBattleSessionCheatsSettingsDataRepository& settings,
                         battle::BattleSession& battleSession)
      : _settings(settings.GetData().SelfHarmCheatSettings), _battleSession(battleSession) {}

 protected:
  void HandleOperation(const ApplySelfDamage& operation, const core::ConnectionIdPtr& sender) override;

 private:
  const BattleSessionCheatsSettingsData::SelfHarmCheatSettingsData _settings;
  battle::BattleSession& _battleSession;
};

// Handles the cheats of a raid's players, if cheating.enabled is set on this server when the raid begins.
class ServerCheatManager final : public engine::IStartable {
 public:
  // All arguments have to outlive the manager.
  ServerCheatManager(const IBattleSessionCheatsSettingsDataRepository& settings,
                     core::OperationProcessor& operationProcessor, battle::BattleSession& battleSession)
      : _settings(settings), _operationProcessor(operationProcessor), _battleSession(battleSession) {}
  ~ServerCheatManager() override;

  void Start() override;

 private:
  const IBattleSessionCheatsSettingsDataRepository& _settings;
  core::OperationProcessor& _operationProcessor;
  battle::BattleSession& _battleSession;
  std::optional<SelfHarmRequestHandler> _selfHarm;
};

}  // namespace cheats
