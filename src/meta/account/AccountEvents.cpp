/*
 * Registers the account events with the type system, each as a kind of GameEventArgs and with no
 * fields of its own. Most carry no data anyway.
 */
#include "meta/account/AccountEvents.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

using core::GameEventArgs;

void AccountInitializedEventArgs::Describe(engine::TypeBuilder<AccountInitializedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AccountInventoryChangedEventArgs::Describe(engine::TypeBuilder<AccountInventoryChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AccountNicknameChangedEventArgs::Describe(engine::TypeBuilder<AccountNicknameChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AccountExperienceChangedEventArgs::Describe(engine::TypeBuilder<AccountExperienceChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void AccountSkillUpdatedEventArgs::Describe(engine::TypeBuilder<AccountSkillUpdatedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

// AccountId and SkillsDto aren't registered, so code that works from the type description sees
// only what the base class describes.
void SkillLevelChangedEventArgs::Describe(engine::TypeBuilder<SkillLevelChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void ExternalLoginProviderChangedEventArgs::Describe(engine::TypeBuilder<ExternalLoginProviderChangedEventArgs>& t) {
  t.Base<GameEventArgs>();
}

// The login provider is left out of the description here, and likewise in LoggedInEventArgs.
void FirstLinkToExternalLoginProviderEventArgs::Describe(
    engine::TypeBuilder<FirstLinkToExternalLoginProviderEventArgs>& t) {
  t.Base<GameEventArgs>();
}

void LoggedInEventArgs::Describe(engine::TypeBuilder<LoggedInEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

}  // namespace meta
