/*
 * Registers each field of AccountDto with the type builder, under a name equal to that of the
 * member. The names are plain strings, so the compiler won't notice a field that was added or
 * renamed in the struct but not here.
 */
#include "meta/account/AccountDto.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void AccountDto::Describe(engine::TypeBuilder<AccountDto>& t) {
  t.Field("ExperienceDto", &AccountDto::ExperienceDto);
  t.Field("SkillsDto", &AccountDto::SkillsDto);
  t.Field("Nickname", &AccountDto::Nickname);
  t.Field("NextPossibleNicknameChangeAtUtc", &AccountDto::NextPossibleNicknameChangeAtUtc);
  t.Field("AuthChipTemplateId", &AccountDto::AuthChipTemplateId);
  t.Field("SessionServerAccountId", &AccountDto::SessionServerAccountId);
  t.Field("CurrentFuelCount", &AccountDto::CurrentFuelCount);
  t.Field("AccountId", &AccountDto::AccountId);
  t.Field("PartialWipeRequested", &AccountDto::PartialWipeRequested);
  t.Field("Counters", &AccountDto::Counters);
  t.Field("ExternalLoginProvider", &AccountDto::ExternalLoginProvider);
}

}  // namespace meta
