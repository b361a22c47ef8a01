#pragma once

#include "core/events/GameEventArgs.h"
#include "core/prefs/AccountPreferences.h"
#include "core/values/UniqueId.h"
#include "meta/skills/SkillsDto.h"

// Events about changes of the player's account. They don't contain the new values: ask the Account.
namespace meta {

// The account was loaded.
class AccountInitializedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AccountInitializedEventArgs)
};

// The inventory has got or lost pages.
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

// The player has raised a skill on the skill screen. Attributes are updated after this event.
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

// On the meta server, for quests: the account was linked to a login provider for the first time.
class FirstLinkToExternalLoginProviderEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(FirstLinkToExternalLoginProviderEventArgs)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

// A player has logged in with that login provider.
class LoggedInEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(LoggedInEventArgs)
  core::ExternalLoginProvider ExternalLoginProvider = core::ExternalLoginProvider::None;
};

}  // namespace meta
