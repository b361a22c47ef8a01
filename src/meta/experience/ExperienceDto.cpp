/*
 * Turns the experience of an account into a percentage and a log line, and describes the
 * transferred and the saved record.
 */
#include "meta/experience/ExperienceDto.h"

#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

// For example, 250 points of 1000 give 25. The early return also covers a default record, where
// both numbers are 0 and the division would give NaN.
float ExperienceDto::CalculateLevelProgress() const {
  if (IsMaxLevelReached()) return 100;
  return static_cast<float>(ExperiencePoints) / static_cast<float>(NextLevelExperienceGoal) * 100;
}

std::string ExperienceDto::ToLogText() const {
  return engine::Format("Level: {0}, ExperiencePoints: {1}, NextLevelExperienceGoal: {2}", Level, ExperiencePoints,
                        NextLevelExperienceGoal);
}

void ExperienceDto::Describe(engine::TypeBuilder<ExperienceDto>& t) {
  t.Field("Level", &ExperienceDto::Level).Key(0);
  t.Field("ExperiencePoints", &ExperienceDto::ExperiencePoints).Key(1);
  t.Field("NextLevelExperienceGoal", &ExperienceDto::NextLevelExperienceGoal).Key(2);
}

void ExperienceData::Describe(engine::TypeBuilder<ExperienceData>& t) {
  t.Field("ExperiencePoints", &ExperienceData::ExperiencePoints);
  t.Field("Level", &ExperienceData::Level);
}

}  // namespace meta
