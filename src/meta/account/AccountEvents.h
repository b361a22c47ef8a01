#pragma once

#include "core/events/GameEventArgs.h"
#include "core/prefs/AccountPreferences.h"
#include "core/values/UniqueId.h"
#include "meta/skills/SkillsDto.h"

// What happens to the player's account. Whoever wants to know more asks the account.
namespace meta {

// It was loaded.
class AccountInitializedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AccountInitializedEventArgs)
};

// The inventory has other pages.
class AccountInventoryChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AccountInventoryChangedEventArgs)
};

class AccountNicknameChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AccountNicknameChangedEventArgs)
};

class AccountExperienceChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AccountExperienceChangedEventArgs)
};

// Points were spent on a skill.
class AccountSkillUpdatedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AccountSkillUpdatedEventArgs)
};

// The player has raised a skill on the skill screen: attributes follow.
class SkillLevelChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SkillLevelChangedEventArgs)
  explicit SkillLevelChangedEventArgs(meta::SkillsDto skillsDto) : SkillsDto(std::move(skillsDto)) {}
  core::UniqueId AccountId;
  meta::SkillsDto SkillsDto;
};

class ExternalLoginProviderChangedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ExternalLoginProviderChangedEventArgs)
};

// On the meta side, where quests wait for it.
class FirstLinkToExternalLoginProviderEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(FirstLinkToExternalLoginProviderEventArgs)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

// A player has come in with such an identity.
class LoggedInEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(LoggedInEventArgs)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

}  // namespace meta
