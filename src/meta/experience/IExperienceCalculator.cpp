/*
 * Describes the result of an experience update under the keys 0 to 3. NewSkills is optional, so a
 * result can carry new experience without any skills.
 */
#include "meta/experience/IExperienceCalculator.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void UpdateExperienceResult::Describe(engine::TypeBuilder<UpdateExperienceResult>& t) {
  t.Field("NewExperience", &UpdateExperienceResult::NewExperience).Key(0);
  t.Field("NewSkills", &UpdateExperienceResult::NewSkills).Key(1);
  t.Field("IsLevelIncreased", &UpdateExperienceResult::IsLevelIncreased).Key(2);
  t.Field("ExperiencePointsActualIncreased", &UpdateExperienceResult::ExperiencePointsActualIncreased).Key(3);
}

}  // namespace meta
