/*
 * Tests two services that measure the latency to regions: one pings a local UDP peer, the other
 * takes its numbers from a scripted backend. Both return one result per region, with lost pings
 * counted as timeouts, and an error code for the whole request. The fixture registers the
 * configuration variables and lowers the timeout, so that pings without an answer don't hold the
 * tests up.
 */
#include <atomic>

#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "engine/testing/Await.h"
#include "engine/testing/LocalUdpPeer.h"
#include "engine/testing/ScriptedServices.h"
#include "net/Register.h"
#include "net/matchmaking/GameLiftQosService.h"
#include "net/matchmaking/PlayFabQosService.h"

namespace net {

namespace {

class QosServiceTest : public testing::Test {
 protected:
  QosServiceTest() {
    RegisterConfigVars(vars);
    vars.Get("matchmaker.qos_max_timeout")->SetValue("50");
  }

  core::ConfigVarManager vars;
};

}  // namespace

TEST(GameLiftQosService, TakesTheMedianHalvesToTheEvenNumber) {
  struct Case {
    std::vector<int32_t> values;
    int32_t median;
  };
  // The median sorts its argument in place, so each case is copied. An empty list gives -1. With
  // an even count the two middle values are averaged and a half goes to the even neighbour: 20 and
  // 25 give 22.5, so 22, while 12 and 11 give 11.5, so 12.
  for (Case c : {Case{{}, -1}, {{40, 20, 30}, 30}, {{20, 25}, 22}, {{10, 11}, 10}, {{12, 11}, 12}}) {
    EXPECT_EQ(GameLiftQosService::CalculateMedian(c.values), c.median);
    EXPECT_TRUE(std::ranges::is_sorted(c.values));
  }
}

TEST_F(QosServiceTest, PingsTheRegionsAndCountsLostPackets) {
  std::atomic<int> pings = 0;
  const engine::LocalUdpPeer beacon([&](std::span<const uint8_t> ping) -> std::optional<std::vector<uint8_t>> {
    // Only the first well-formed ping is answered. Other packets don't use up that answer, because
    // `||` stops before the increment.
    if (ping.size() != 1 || ping[0] != 'W' || ++pings > 1) return std::nullopt;
    return std::vector<uint8_t>{0};
  });
  const int32_t port = beacon.Endpoint().port;
  GameLiftQosService service;
  const IQosService::GetQosResult result =
      engine::Await(service.GetQos(std::vector<meta::QosBeacon>{{"near", "127.0.0.1", port}, {"nowhere", "", port}}));
  EXPECT_EQ(result.ErrorCode, QosError::Success);
  ASSERT_EQ(result.RegionResults.size(), 2u);
  // Three pings go to each region. `near` loses two, and its latency is the one measurement it
  // has; `nowhere` has no address, loses all three and reports -1.
  for (const auto& region : result.RegionResults) {
    const bool isNear = region.Region == "near";
    EXPECT_EQ(region.NumTimeouts, isNear ? 2 : 3);
    EXPECT_EQ(region.LatencyMs, isNear ? region.RawMeasurements.at(0) : -1);
    EXPECT_EQ(region.ErrorCode, isNear ? QosError::Success : QosError::NoResult);
  }
  EXPECT_EQ(engine::Await(service.GetQos({})).ErrorCode, QosError::FailedToRetrieveServerList);
}

TEST_F(QosServiceTest, TheBackendMeasuresEachRegionOnce) {
  engine::ScriptedLatency latency;
  latency.result.regions.push_back({"near", 5, {5}, 0, engine::LatencyError::Success});
  PlayFabQosService service(latency);
  const meta::QosBeacon near{"near", "a", {}};
  // A beacon without a region name must not spoil the result for `near`. Naming `near` twice, as
  // below, is expected to end in `NoResult`.
  const auto result = engine::Await(service.GetQos(std::vector{near, meta::QosBeacon{"", "b", {}}}));
  ASSERT_EQ(result.RegionResults.size(), 1u);
  EXPECT_EQ(result.RegionResults[0].LatencyMs, 5);
  EXPECT_EQ(engine::Await(service.GetQos(std::vector{near, near})).ErrorCode, QosError::NoResult);
}

}  // namespace net
