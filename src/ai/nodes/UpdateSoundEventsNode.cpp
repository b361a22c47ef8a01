/*
 * Lets a bot react to the sounds in its agent's SoundEventList. Each update hands the sounds one
 * by one to Hear, which scales the distance by hearing sensitivity, picks a matching hearing
 * setting, tries to raise the alert level and then adds or refreshes a suspect area. The tick of
 * the last tracked sound stays in the node between updates and is published as a duration
 * property. RegisterConfigVars has to run before a sound raises the alert level, because the debug
 * switch is read through a static pointer.
 */
#include "ai/nodes/UpdateSoundEventsNode.h"

#include <algorithm>
#include <limits>

#include "ai/agents/AIAgentsManager.h"
#include "core/config/ConfigVarManager.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

using core::NodeState;

static const engine::Logger kLog = engine::Logger::Get("UpdateSoundEventsNode");
static core::ConfigVar* _soundDebugLogEnabled;

void UpdateSoundEventsNodeData::Describe(engine::TypeBuilder<UpdateSoundEventsNodeData>& t) {
  t.Field("DurationSinceLastSoundPropertyId", &UpdateSoundEventsNodeData::DurationSinceLastSoundPropertyId);
  t.Field("LastSoundTrackingCategories", &UpdateSoundEventsNodeData::LastSoundTrackingCategories);
}

void UpdateSoundEventsNode::Describe(engine::TypeBuilder<UpdateSoundEventsNode>& t) {
  DescribeNode(t);
}

void UpdateSoundEventsNode::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_soundDebugLogEnabled,
                         {"ai.sound_debug_log", "false", "Defines amount of sound event updates per second"});
}

// OnUpdate and IsAccepted use both resolved pointers without a null check, so the node must not be
// updated after this has returned false.
bool UpdateSoundEventsNode::OnInitialize() {
  return AbstractNodeWithAgent::OnInitialize() && Resolve(_agentsManager) &&
         Find(_durationSinceLastSound, Data().DurationSinceLastSoundPropertyId);
}

NodeState UpdateSoundEventsNode::OnUpdate() {
  AIAgent& agent = Agent();
  const AIDataSource& source = agent.DataSource;
  if (!agent.CurrentStateSettings().HearingDisabled && !agent.SoundEventList.empty()) {
    // The cleanup comes before the loop because IncreaseAlert asks the same cache whether a sound
    // has already been counted.
    agent.AnxietyInfoObsolete.CleanupAnxietySoundSources(source.Tick(), source.TickInterval());
    for (const SoundEventData& sound : agent.SoundEventList) Hear(sound);
  }
  // Runs even when hearing is disabled or no sound came in, so the duration keeps growing. With an
  // interval of 0.05, a last sound at tick 100 and the current tick 120, the value is 1.
  _durationSinceLastSound->Value = _lastSoundTick == 0
                                       ? std::numeric_limits<float>::max()
                                       : source.TickInterval() * static_cast<float>(source.Tick() - _lastSoundTick);
  return NodeState::Running;
}

void UpdateSoundEventsNode::Hear(const SoundEventData& sound) {
  float distance = engine::Distance(sound.Position, Agent().Controller.Position);
  // A sensitivity of 2 makes a sound 30 units away count as 15. Zero or less leaves the distance
  // unscaled, which also rules out a division by zero.
  if (const float sensitivity = Agent().GetHearingSensitivity(); sensitivity > 0) distance /= sensitivity;
  const AiSoundHearingData* settings = FindSettings(sound, distance);
  if (!settings) return;
  if (IncreaseAlert(*settings, sound, distance)) {
    if (_soundDebugLogEnabled->BoolValue())
      kLog.Debug(
          "{Message} for player (playerId={PlayerId};soundId={SoundId};category={Category};owner={OwnerId};"
          "distance={Distance};maxDistance={MaxDistance})",
          "Detected sound", Agent().PlayerId, sound.SoundId, sound.Category, sound.OwnerId, distance,
          sound.MaxDistance);
    const std::vector<int32_t>& tracked = Data().LastSoundTrackingCategories;
    // Only a sound that raised the alert level gets here, and an empty category list never resets
    // the duration.
    if (std::ranges::find(tracked, sound.Category) != tracked.end()) _lastSoundTick = Agent().DataSource.Tick();
  }
  // Called even when the alert level did not change, so that a repeated sound still refreshes the
  // distance of its area.
  Suspect(*settings, sound, distance);
}

const AiSoundHearingData* UpdateSoundEventsNode::FindSettings(const SoundEventData& sound, float distance) const {
  const std::vector<AiSoundHearingData>& all = Agent().SoundsSettings.HearingSettings;
  // The first match wins, so the order of HearingSettings matters when several filters accept the
  // same sound.
  const auto found = std::ranges::find_if(
      all, [&](const AiSoundHearingData& settings) { return IsAccepted(settings.SoundSourceFilter, sound, distance); });
  return found == all.end() ? nullptr : &*found;
}

bool UpdateSoundEventsNode::IsAccepted(const AiSoundSourceSettingsData& filter, const SoundEventData& sound,
                                       float distance) const {
  if (std::ranges::find(filter.SoundCategory, sound.Category) == filter.SoundCategory.end()) return false;
  // A sound without an owner (0) or owned by an AI player does not count as human and passes only
  // with IgnoreSoundSourceOwner.
  const bool isFromHuman = sound.OwnerId != 0 && !_agentsManager->AiPlayerIds().contains(sound.OwnerId);
  if (!isFromHuman && !filter.IgnoreSoundSourceOwner) return false;
  // Distance and power level filter sounds only in the legacy system. There, a level missing from
  // the global settings rejects the sound.
  if (!Agent().Settings.UseLegacySoundSystem) return true;
  const float* minLevel = Agent().GlobalSettings.SoundLevelsSettings.Find(filter.MinSoundLevel);
  return filter.DistanceRange.InRange(distance) && minLevel && sound.PowerLevel >= *minLevel;
}

bool UpdateSoundEventsNode::IncreaseAlert(const AiSoundHearingData& settings, const SoundEventData& sound,
                                          float distance) {
  AIAgent& agent = Agent();
  const AiSoundSourceSettingsData& filter = settings.SoundSourceFilter;
  const uint32_t now = agent.DataSource.Tick();
  // The multiplier is inverted before the interpolation: 0.25 gives a factor of 0.75 within
  // IncreasePowerRange.
  const float power =
      settings.AnxietyIncreaseSettings.IncreasePowerRange.Lerp01(1 - filter.DistanceRange.GetMultiplier(distance));
  if (agent.Settings.DontUseOldAnxietyLevelMode)
    return agent.AlertState.IncreaseAlertLevel(
        AiAlertState::AiHearingData{.SoundSource = sound.Handle,
                                    .SoundDuration = filter.SoundSourceLifetime,
                                    .AlertPower = power,
                                    .Tick = now,
                                    .IsIdle = agent.Controller.State == AIState::Idle});
  if (agent.AnxietyInfoObsolete.HasProcessAnxietySoundSource(sound.Handle)) return false;
  agent.AnxietyInfoObsolete.ChangePowerLevel(power, now);
  // Remembers the handle so that the check above stops the same sound from adding power again on
  // later ticks.
  agent.AnxietyInfoObsolete.CacheSoundSourceInfo(sound.Handle, {now, filter.SoundSourceLifetime});
  return true;
}

void UpdateSoundEventsNode::Suspect(const AiSoundHearingData& settings, const SoundEventData& sound, float distance) {
  SuspectAreasList& areas = Agent().SuspectAreasList;
  // At most one area is kept per sound handle. A known one gets only the new distance; its
  // position and lifetime stay as they were created.
  for (const auto& area : areas) {
    const auto* known = dynamic_cast<const SoundSuspectArea*>(area.get());
    if (!known || known->SoundSourcesHandle != sound.Handle) continue;
    area->Distance = distance;
    return;
  }
  if (!(settings.SourceInvestigateSettings.ThreatLevel > 0)) return;
  const AiSoundSourceSettingsData& filter = settings.SoundSourceFilter;
  const auto area = std::make_shared<SoundSuspectArea>(
      SuspectAreaSettings::From(settings.SourceInvestigateSettings, filter, distance),
      core::LifeTime{Agent().DataSource.Tick(), filter.SoundSourceLifetime}, sound.Position, sound.Handle);
  area->Distance = distance;
  areas.push_back(area);
}

}  // namespace ai
