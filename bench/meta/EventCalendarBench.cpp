/*
 * Times a refresh that finds nothing new to begin. The calendars are written as JSON and loaded
 * into a repository, and one manager refreshes an account with a notice board twice before the
 * timing. The timed loop then repeats the second refresh at the same moment, so time never moves
 * on inside it.
 */
#include <benchmark/benchmark.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "meta/calendars/EventCalendarManager.h"
#include "metatest/TestAccountContext.h"

// All calendars of an account are brought up to date whenever it enters the shelter: ten of them must cost at most
// eleven times as much as one.
namespace meta {

static void RefreshCalendars(benchmark::State& state) {
  std::string text;
  for (int64_t calendar = 0; calendar < state.range(0); ++calendar) {
    std::string events;
    for (int day = 0; day < 30; ++day)
      events += std::string(day ? "," : "") +
                R"({"QuestDescription": {"DataId": "00000000-0000-0000-0006-000000000001"}, "Rewards": {
                    "Free": {"Rewards": [{"$type": @ExperiencePointsRewardData, "ExperiencePoints": 5}]},
                    "Premium": {"Rewards": [{"$type": @ExperiencePointsRewardData, "ExperiencePoints": 9}]}}})";
    // The calendar's number is the last digit of its Id, so the text gives valid, distinct Ids for
    // 0 to 9 only, which is ten calendars at most.
    text += (calendar ? "," : "") + (R"({"Id": "00000000-0000-0000-00ca-00000000000)" + std::to_string(calendar)) +
            R"(", "StartDate": {"$type": @RelativeStartDate, "StartAfter": "00:00:01"},
                "RewardUnlockRequirements": [{"RewardType": 0}, {"RewardType": 1}], "EventTemplates": [)" +
            events + "]}";
  }
  EventCalendarTemplateRepository templates;
  templates.InitializeFrom(core::JsonAbstractionSerializer(TestDesignData::Get().TypeResolver,
                                                           core::JsonAbstractionSerializer::Form::DesignData));
  if (!templates.Load(engine::WithTypeIds("[" + text + "]"))) return state.SkipWithError("no calendars");

  TestAccount account;
  account.Build(NoticeBoard);
  const auto context = account.MakeContext();
  const EventCalendarManager manager(templates);
  const engine::UtcTime start = engine::UtcTime::FromDate(2026, 12, 22);
  // The start is relative, one second, so the account is refreshed once at `start` and again an
  // hour later, when that second has long passed.
  manager.Refresh(*context, start);
  const engine::UtcTime now = start + engine::Duration::FromHours(1);
  manager.Refresh(*context, now);
  // Each calendar must have exactly one active quest, although it lists 30 events: with ten
  // calendars, 10 quests are expected and not 300.
  if (static_cast<int64_t>(account.Quests.ActiveQuests.size()) != state.range(0))
    return state.SkipWithError("not all have begun");
  for (auto _ : state) manager.Refresh(*context, now);
}
BENCHMARK(RefreshCalendars)->Arg(1)->Arg(10);

}  // namespace meta
