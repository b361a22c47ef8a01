/*
 * Adds up the experience earned in a raid, writes it as log text and describes the records and the
 * enum of battle results. The overall sum is calculated on demand from the total and the bonus.
 */
#include "meta/experience/PlayerExperienceEarned.h"

#include "core/values/MathUtils.h"
#include "engine/base/TextFormat.h"
#include "engine/types/TypeBuilder.h"

namespace meta {

int32_t PlayerExperienceEarned::GetOverallExperience() const {
  // Adding in 64 bits keeps the sum from overflowing before it is limited: 2147483600 plus 100
  // gives 2147483647 and not a negative number. The battle result multiplier isn't applied here.
  return core::MathUtils::Saturate<int32_t>(int64_t{TotalEarnedExperience} + ExperienceBonus);
}

std::string PlayerExperienceEarned::ToLogText() const {
  // The numbers in braces refer to the arguments by position, so a new argument in the middle
  // shifts all that follow.
  return engine::Format(
      "(battleResult={0};battleResultMultiplier={1};surviveExperience={2};healingExperience={3};lootingExperience={4};"
      "battleExperience={5};mobilityExperience={6};totalEarnedExperience={7};experienceBonus={8};"
      "overallExperience={9})",
      engine::EnumText(BattleResult), BattleResultMultiplier, SurviveExperience, HealingExperience, LootingExperience,
      BattleExperience, MobilityExperience, TotalEarnedExperience, ExperienceBonus, GetOverallExperience());
}

void Describe(engine::TypeBuilder<BattleResultType>& t) {
  using enum BattleResultType;
  t.Value("EscapedSuccessfully", EscapedSuccessfully).Value("EscapedTooEarly", EscapedTooEarly);
  t.Value("Died", Died).Value("LostSignal", LostSignal);
}

// The overall experience has no key of its own; it follows from the fields with keys 7 and 8.
void PlayerExperienceEarned::Describe(engine::TypeBuilder<PlayerExperienceEarned>& t) {
  t.Field("BattleResult", &PlayerExperienceEarned::BattleResult).Key(0);
  t.Field("BattleResultMultiplier", &PlayerExperienceEarned::BattleResultMultiplier).Key(1);
  t.Field("SurviveExperience", &PlayerExperienceEarned::SurviveExperience).Key(2);
  t.Field("HealingExperience", &PlayerExperienceEarned::HealingExperience).Key(3);
  t.Field("LootingExperience", &PlayerExperienceEarned::LootingExperience).Key(4);
  t.Field("BattleExperience", &PlayerExperienceEarned::BattleExperience).Key(5);
  t.Field("MobilityExperience", &PlayerExperienceEarned::MobilityExperience).Key(6);
  t.Field("TotalEarnedExperience", &PlayerExperienceEarned::TotalEarnedExperience).Key(7);
  t.Field("ExperienceBonus", &PlayerExperienceEarned::ExperienceBonus).Key(8);
}

void SkillExperienceEarned::Describe(engine::TypeBuilder<SkillExperienceEarned>& t) {
  t.Field("SkillId", &SkillExperienceEarned::SkillId).Key(0);
  t.Field("Experience", &SkillExperienceEarned::Experience).Key(1);
}

}  // namespace meta
