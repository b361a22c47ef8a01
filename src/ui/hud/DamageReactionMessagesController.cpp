/*
 * Lets a character comment on headshot and dismember kills, now and then. AddRegisteredKill checks
 * the cooldown and sorts the kill into a type, and ShowReaction draws lots and passes a random
 * text of that type to the NPC message controller. That controller has to be injected before the
 * first kill is reported, whereas a lack of settings just means silence.
 */
#include "ui/hud/DamageReactionMessagesController.h"

#include <algorithm>

#include "battle/rules/damage/DamageMessages.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/base/Random.h"
#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using Settings = DamageReactionSettingsContainerAsset;

void Describe(engine::TypeBuilder<DamageReactionType>& t) {
  t.Value("Headshot", DamageReactionType::Headshot).Value("Dismember", DamageReactionType::Dismember);
}

void Settings::DamageReactionSetting::Describe(engine::TypeBuilder<DamageReactionSetting>& t) {
  t.Field("Message", &DamageReactionSetting::Message);
  t.Field("Duration", &DamageReactionSetting::Duration);
}
void Settings::DamageReactionEntry::Describe(engine::TypeBuilder<DamageReactionEntry>& t) {
  t.Field("Type", &DamageReactionEntry::Type);
  t.Field("Settings", &DamageReactionEntry::Settings);
}
void Settings::Describe(engine::TypeBuilder<Settings>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("_reactions", &Settings::_reactions);
  t.Field("ReactionChance", &Settings::ReactionChance);
  t.Field("AtlasName", &Settings::AtlasName);
  t.Field("IconName", &Settings::IconName);
  t.Field("Cooldown", &Settings::Cooldown);
}

const Settings::DamageReactionEntry* Settings::Find(DamageReactionType type) const {
  // Entries without texts are passed over, so a caller may pick from the result without checking
  // its size.
  const auto entry = std::ranges::find_if(
      _reactions, [type](const DamageReactionEntry& e) { return e.Type == type && !e.Settings.empty(); });
  return entry == _reactions.end() ? nullptr : &*entry;
}

void DamageReactionMessagesController::Describe(engine::TypeBuilder<DamageReactionMessagesController>& t) {
  t.Field("_reactionSettings", &DamageReactionMessagesController::_reactionSettings);
}

void DamageReactionMessagesController::AddRegisteredKill(const battle::IsDeadEvent& registeredKill) {
  // The time of the last reaction starts at 0, so the cooldown also holds after loading: with 30
  // s, kills in the scene's first 30 s get no comment.
  if (!_reactionSettings || engine::FrameClock::Get().SinceSceneLoad() < _lastTimePlayed + _reactionSettings->Cooldown)
    return;
  // A kill that is both a headshot and a dismemberment counts as a headshot.
  if (registeredKill.IsHeadShot()) {
    ShowReaction(DamageReactionType::Headshot);
  } else if (registeredKill.DiedFromDismember) {
    ShowReaction(DamageReactionType::Dismember);
  }
}

void DamageReactionMessagesController::ShowReaction(DamageReactionType type) {
  // The cooldown starts before the draw, so an unlucky draw or a type without texts uses it up as
  // well. Otherwise a quick series of kills would draw again and again, and a comment would be far
  // likelier than ReactionChance says.
  _lastTimePlayed = engine::FrameClock::Get().SinceSceneLoad();
  if (engine::PresentationRandom::Float(0, 1) > _reactionSettings->ReactionChance) return;
  const auto* reactions = _reactionSettings->Find(type);
  if (!reactions) return;
  // Find has returned an entry with at least one text, so there is something to draw from.
  const auto& reaction = reactions->Settings[static_cast<size_t>(
      engine::PresentationRandom::Int(0, static_cast<int32_t>(reactions->Settings.size())))];
  _npcMessageController->ShowMessage({_reactionSettings->AtlasName, _reactionSettings->IconName},
                                     core::LocalizationUtils::CreateLocalizedString(reaction.Message), {},
                                     reaction.Duration, 0);
}

}  // namespace ui
