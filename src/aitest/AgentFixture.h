#pragma once

#include <functional>
#include <memory>
#include <string>

#include "ai/agents/AIAgentsManager.h"
#include "ai/navigation/INavmeshState.h"
#include "ai/navigation/InfluenceMaps.h"
#include "ai/settings/AiBehaviorScripts.h"
#include "ai/settings/AiSettings.h"
#include "battletest/RaidFixture.h"
#include "core/scripting/ScriptNode.h"
#include "engine/entity/SystemGroup.h"

// A raid with bots that do what the test says, without a map.
namespace ai {

using core::UniqueId;
using engine::Entity;

struct TestNavmesh final : INavmeshState {
  bool isInitialized = false;
  bool Initialized() const override { return isInitialized; }
  void Initialize() override { isInitialized = true; }
};

// An influence map manager that finds no places for bots.
struct TestInfluenceMaps final : IInfluenceMapManager {
  int updates = 0;
  std::shared_ptr<InfluenceMapRequest> CalculateInfluenceMap(AIAgent&, InfluenceMapPath&,
                                                             std::vector<InfluenceMapMarker>, InfluenceMapPointType,
                                                             engine::Vec3, engine::Vec3, float, bool, bool,
                                                             engine::Vec3) override {
    const auto request = std::make_shared<InfluenceMapRequest>();
    request->SetState(InfluenceMapRequest::RequestState::Error);
    return request;
  }
  void AbortCalculation(const InfluenceMapPath&) override {}
  void Update() override { ++updates; }
  void RemoveInfluenceMapForEntity(Entity) override {}
  void RecordPerformanceValues(core::PerformanceCounter&, float) override {}
};

// The whole behaviour of a bot: runs the function that the test provides.
class Thinker final : public core::ScriptNode<Thinker> {
 public:
  ENGINE_TYPE(Thinker)
  static inline std::function<void(AIAgent&)> think;

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  AIAgent* _agent = nullptr;
};

inline constexpr const char* kSettings = R"([{"Id": "00000000-0000-0000-0000-000000000002",
  "SoundsHearingSettingsId": "00000000-0000-0000-0000-000000000003",
  "WeaponsHandlingSettingsId": "00000000-0000-0000-0000-000000000004",
  "BehaviorSettings": {"UpdateBehaviorScriptId": "00000000-0000-0000-0000-000000000001"}}])";

class AgentTest : public battle::RaidTest {
 protected:
  AgentTest();
  ~AgentTest() override;

  AIAgentsManager& Manager();
  const items::GameplayConstantsData& Constants();

  // Adds a player with equipment.
  void AddPlayer(int32_t playerId);
  // Adds an agent for a player whose entities exist already.
  AIAgent& AddAgent(int32_t playerId);
  // Adds the systems that let the world play bots. Bots see nothing unless the test adds systems to the returned group.
  engine::SystemGroup& AddSystems();
  template <class T>
  T& Put(engine::SystemGroup& group) {
    T& system = World().GetOrCreate<T>();
    group.Append(system);
    return system;
  }
  void Update(uint32_t tick = 100);

  AISettingsDataRepository settings;
  AiSoundsSettingsDataRepository sounds;
  AiWeaponsSettingsDataRepository weapons;
  AiBehaviorScriptDataRepository scripts;
  core::BlackboardDataRepository blackboards;
  TestNavmesh navmesh;
  TestInfluenceMaps influenceMaps;
  std::unique_ptr<engine::Scope> aiScope;

  template <class Repository>
  void Load(Repository& repository, const std::string& text) {
    repository.InitializeFrom(
        core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    ASSERT_TRUE(repository.Load(text));
  }
};

}  // namespace ai
