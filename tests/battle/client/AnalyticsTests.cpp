#include "ClientMetaFixture.h"
#include "battle/client/services/PerformanceManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/testing/ScriptedServices.h"

namespace battle {

TEST_F(ClientMetaQuestTest, TheStatisticsOfARaidFitIntoOneEvent) {
  core::ConfigVarManager vars;
  vars.RegisterConfigVarsFromAssembly("battle", PerformanceManager::RegisterConfigVars);
  PerformanceManager performance;
  performance.FpsHistogram.RecordValue(58);
  performance.DisconnectCounter = 2;
  engine::ScriptedAnalytics service;
  AnalyticManager analyticManager(service, accountManager, analytics.facebook, analytics.appsFlyer);
  analyticManager.SessionInProgressStatistics(30, "Depot", AnalyticManager::FrameRateMode::High, performance, 7,
                                              "raid");
  const engine::AnalyticsParameters& sent = service.events.at(0).second;
  EXPECT_EQ(sent.size(), 24u) << "the service takes no more";
  const auto valueOf = [&](std::string_view name) {
    const auto found = std::ranges::find(sent, name, [](const auto& parameter) { return parameter.first; });
    return found == sent.end() ? engine::AnalyticsParameters::value_type::second_type() : found->second;
  };
  EXPECT_EQ(std::get<int64_t>(valueOf("session_sample_time")), 30);
  EXPECT_EQ(std::get<std::string>(valueOf("frame_rate_mode")), "High");
  EXPECT_EQ(std::get<std::string>(valueOf("fps_histogram_vals")), "0;0;0;0;0;0;0;0;1;0");
  EXPECT_EQ(std::get<int64_t>(valueOf("disconnect_count")), 2);
}

}  // namespace battle
