/*
 * Checks what the AnalyticManager sends for raid statistics, raid results, game events and
 * transitions, including names, order, values and number of parameters. A scripted service records
 * the events in place of a real one. Some measures come from direct calls; others start as events
 * published on an EventManager and are looked at after its Update(). The other managers come from
 * the ClientMetaQuestTest fixture unless a test builds its own.
 */
#include "ClientMetaFixture.h"
#include "battle/client/modes/BattleResults.h"
#include "battle/client/services/PerformanceManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/testing/ManualClock.h"
#include "engine/testing/ScriptedServices.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/api/RequestFailedEventArgs.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/SellOperation.h"
#include "net/api/HttpApiStopwatchAnalyticDecorator.h"

namespace battle {

TEST_F(ClientMetaQuestTest, TheStatisticsOfARaidFitIntoOneEvent) {
  core::ConfigVarManager vars;
  vars.RegisterConfigVarsFromAssembly("battle", PerformanceManager::RegisterConfigVars);
  PerformanceManager performance;
  // One sample of 58 raises the ninth of the ten counters, which is the single 1 in the expected
  // text.
  performance.FpsHistogram.RecordValue(58);
  performance.DisconnectCounter = 2;
  engine::ScriptedAnalytics service;
  AnalyticManager analyticManager(service, analytics.events, accountManager, analytics.facebook, analytics.appsFlyer);
  analyticManager.SessionInProgressStatistics(30, "Depot", AnalyticManager::FrameRateMode::High, performance, 7,
                                              "raid");
  const engine::AnalyticsParameters& sent = service.events.at(0).second;
  EXPECT_EQ(sent.size(), 24u) << "the service takes at most 24 parameters";
  // A name that wasn't sent gives a default value, so end() is never dereferenced.
  const auto valueOf = [&](std::string_view name) {
    const auto found = std::ranges::find(sent, name, [](const auto& parameter) { return parameter.first; });
    return found == sent.end() ? engine::AnalyticsParameters::value_type::second_type() : found->second;
  };
  EXPECT_EQ(std::get<int64_t>(valueOf("session_sample_time")), 30);
  EXPECT_EQ(std::get<std::string>(valueOf("frame_rate_mode")), "High");
  EXPECT_EQ(std::get<std::string>(valueOf("fps_histogram_vals")), "0;0;0;0;0;0;0;0;1;0");
  EXPECT_EQ(std::get<int64_t>(valueOf("disconnect_count")), 2);
}

TEST_F(ClientMetaQuestTest, TheResultOfARaidNamesTheKiller) {
  engine::ScriptedAnalytics service;
  AnalyticManager analyticManager(service, analytics.events, accountManager, analytics.facebook, analytics.appsFlyer);
  BattleResults results{.Result = meta::FinishedBattleResult::Died, .ResultDataExists = true};
  results.EarnedExperience.BattleResult = meta::BattleResultType::Died;
  // The first round has no killer and sends 15 parameters. The second adds KillerInfo, whose 7
  // parameters follow at the positions 15 to 21: 15 + 7 = 22. The result stays at position 6 in
  // both.
  for (const size_t parameterCount : {15, 22}) {
    if (parameterCount == 22) results.KillerInfo = {.SelfDestruct = true, .BodyPart = 3};
    analyticManager.SessionFinished("Depot", results, 7, "raid");
    const auto& [name, sent] = service.events.back();
    EXPECT_EQ(name, "session_finished");
    ASSERT_EQ(sent.size(), parameterCount);
    EXPECT_EQ(std::get<std::string>(sent[6].second), "Died");
  }
  const engine::AnalyticsParameters& sent = service.events.back().second;
  EXPECT_EQ(sent[15], (engine::AnalyticsParameters::value_type{"self_destruct", "true"}));
  EXPECT_EQ(sent[21], (engine::AnalyticsParameters::value_type{"body_part", int64_t{3}}));
}

// Events of other parts of the client become measures. A few of them also go to the social network.
TEST_F(ClientMetaQuestTest, EventsOfTheGameBecomeMeasures) {
  engine::ScriptedAnalytics service;
  engine::ScriptedSocialLogin social;
  social.Initialize([] {});
  Step();
  FacebookManager facebook(social);
  core::EventManager events;
  AnalyticManager analyticManager(service, events, accountManager, facebook, analytics.appsFlyer);
  const auto namesOf = [](const engine::AnalyticsParameters& parameters) {
    std::string names;
    for (const auto& [name, value] : parameters) names += name + " ";
    return names;
  };

  const auto request = std::make_shared<meta::ExecuteItemOperationRequest>();
  meta::RequestFailedEventArgs failure;
  failure.Request = request;
  events.Publish(failure);
  // The request is shared by both failures and gets its operation only now, before the second
  // Publish(). The type of the operation appears as the second parameter; of the first failure
  // just the URL is checked.
  request->ItemOperation = std::make_shared<meta::BuyItemOperationRequest>();
  events.Publish(failure);
  events.Publish(meta::InAppItemSoldEventArgs(core::UniqueId::New(), core::UniqueId::New()));
  // Three events were published, and the service is examined after this Update(); checking earlier
  // could find them still waiting.
  events.Update();
  ASSERT_EQ(service.events.size(), 3u);
  EXPECT_EQ(std::get<std::string>(service.events[0].second.at(0).second), request->GetRelativeUrl());
  EXPECT_EQ(std::get<std::string>(service.events[1].second.at(1).second), "BuyItemOperationRequest");
  EXPECT_EQ(service.events[2].first, "paid_item_sold_back");
  EXPECT_EQ(namesOf(service.events[2].second),
            "item_template_id tracking_id session_number account_level account_experience credits ");
  EXPECT_EQ(std::get<int64_t>(service.events[2].second.at(2).second), -1) << "the session number is -1 without a login";

  events.Publish(net::AverageMetaRequestTimeEventArgs(80));
  events.Update();
  EXPECT_EQ(service.events.back().first, "request_time");
  EXPECT_EQ(std::get<double>(service.events.back().second.at(0).second), 80);

  // This measure is a direct call and not a published event, so no Update() is needed before the
  // check.
  analyticManager.TutorialFinished("FirstRaid");
  EXPECT_NE(social.calls.back().find("tutorial_finished"), std::string::npos);
}

TEST_F(ClientMetaQuestTest, ATransitionTakesAsLongAsItsFirstEnd) {
  engine::ManualClock clock;
  engine::ScriptedAnalytics service;
  AnalyticManager analyticManager(service, analytics.events, accountManager, analytics.facebook, analytics.appsFlyer);
  analyticManager.StartTransition("Depot", "Shelter");
  clock.Advance(engine::Duration::FromSeconds(3));
  analyticManager.FinishTransition("Lobby");
  EXPECT_TRUE(service.events.empty()) << "a transition ends only at its aim";
  analyticManager.FinishTransition("Shelter");
  clock.Advance(engine::Duration::FromSeconds(5));
  analyticManager.FinishTransition("Shelter");
  ASSERT_EQ(service.events.size(), 2u);
  // The second arrival at Shelter comes 3 + 5 = 8 seconds after the start, yet it reports 3 like
  // the first: the time is fixed at the first arrival. The third parameter holds it.
  for (const auto& [name, parameters] : service.events) EXPECT_EQ(std::get<double>(parameters.at(2).second), 3);
}

}  // namespace battle
