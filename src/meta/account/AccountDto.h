#pragma once

#include <optional>
#include <string>

#include "core/prefs/AccountPreferences.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/account/AccountCounters.h"
#include "meta/experience/ExperienceDto.h"
#include "meta/skills/SkillsDto.h"
#include "meta/state/PartialWipeParameter.h"

namespace meta {

// An account in answers of the meta server and in saved data.
struct AccountDto {
  ENGINE_RECORD(AccountDto)
  meta::ExperienceDto ExperienceDto;
  meta::SkillsDto SkillsDto;
  std::string Nickname;
  engine::UtcTime NextPossibleNicknameChangeAtUtc;
  core::UniqueId AuthChipTemplateId;
  std::optional<std::string> SessionServerAccountId;  // with which a battle server finds its connections
  float CurrentFuelCount = 0;
  core::UniqueId AccountId;
  std::optional<RequestPartialWipeEventArgs> PartialWipeRequested;  // the client has to confirm it
  items::AccountCounters Counters;
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

}  // namespace meta
