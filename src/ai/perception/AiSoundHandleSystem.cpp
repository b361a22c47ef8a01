/*
 * Lets the bots hear the sounds that are playing. OnUpdate first refreshes one list of sound
 * sources for all bots, then sends each bot down one of two paths: LegacySoundHandleUpdate, or
 * SoundHandleUpdate followed by HandleSoundEvents. Both paths end in the agent's SoundEventList.
 * The buffers _soundEvents and _handled are reused from bot to bot, so they are emptied for each
 * one. The two newer steps must keep their order, because the second reads what the first left in
 * _soundEvents.
 */
#include "ai/perception/AiSoundHandleSystem.h"

#include <algorithm>

#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AIUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/GameplayConstantsData.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::Entity;
using engine::Vec3;

namespace {

const engine::Logger kLog = engine::Logger::Get("AiSoundHandleSystem");

// Used when the gameplay constants hold no level for the bot's setting. On the scale of 10 *
// log10(power), -80 stands for a power of 0.00000001.
constexpr float kMinSoundLevel = -80;  // decibels

// Null until RegisterConfigVars runs. GetRange dereferences it without a check, so registration
// must come before the first update.
core::ConfigVar* _reportSoundSettingMissing;

}  // namespace

void AiSoundHandleSystem::Describe(engine::TypeBuilder<AiSoundHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void AiSoundHandleSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").After("AiControllerStateUpdateSystem").On(engine::WorldKind::Server);
  // HandleSoundEvents dereferences the GlobalGameTime singleton without a check and relies on this
  // requirement.
  p.Requires<net::GlobalGameTime>().NeedsServices();
}

void AiSoundHandleSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_reportSoundSettingMissing, {"ai.report_sound_setting_missing_enabled", "false",
                                                      "Enables reporting warning when sound settings is missing"});
}

// Without a sound system or an agents manager the system disables itself and leaves the remaining
// pointers null.
void AiSoundHandleSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = scope.TryGet<battle::ISoundSystem>();
  _agentsManager = scope.TryGet<AIAgentsManager>();
  SetEnabled(_soundSystem && _agentsManager);
  if (!IsEnabled()) return;
  scope.Get(_battleSession, _soundSettings);
  // Keeps the address of the repository's data, so the repository must outlive its use here.
  _constants = &scope.Get<items::IGameplayConstantsDataRepository>().GetData();
}

void AiSoundHandleSystem::OnCreate() {
  _bots = NewQuery().All<AIControllerComponent>();
}

void AiSoundHandleSystem::OnUpdate() {
  if (AIUtils::HearingDisabled->BoolValue()) return;
  if (_soundSystem->HasChanges(_soundEventsOwner)) {
    // VisitPlayingEvent only appends. Without the cleanup, sounds from the previous visit would
    // stay in the list and could appear twice.
    _soundEventsOwner.CleanUpSoundEvents();
    _soundSystem->Visit(_soundEventsOwner);
  }
  Each(_bots, [this](Entity bot) {
    AIAgent* agent = _agentsManager->TryGetAiAgent(bot);
    const auto& controller = *GetWorld().Get<AIControllerComponent>(bot);
    // A skipped bot keeps its deferred sounds and hearing state unchanged, because
    // HandleSoundEvents does not run for it.
    if (!agent || agent->CurrentStateSettings().HearingDisabled || controller.IsPositionInvalid()) return;
    const Area area = GetArea(*agent);
    if (agent->Settings.UseLegacySoundSystem) {
      LegacySoundHandleUpdate(*agent, controller, area);
    } else {
      SoundHandleUpdate(*agent, controller);
      HandleSoundEvents(*agent, controller, area);
    }
  });
}

// Without boxes, the default Area applies: no widening, and an outside sensitivity of 1. Otherwise
// the tolerance widens the boxes along x and z only, so that 5 becomes {5, 0, 5}. The result
// points into the world's component and is meant for the current update only.
AiSoundHandleSystem::Area AiSoundHandleSystem::GetArea(const AIAgent& agent) const {
  const auto* boxes = GetWorld().Get<AreaBoxesList>(agent.GuardAreaEntity);
  if (!boxes) return {};
  const AiGuardAreaSettingsData& settings = agent.Settings.GuardAreaSettings;
  const float tolerance = settings.OutOfAreaSoundsDistanceTolerance;
  return {boxes, {tolerance, 0, tolerance}, settings.OutOfAreaSoundsHearingSensitivity};
}

void AiSoundHandleSystem::LegacySoundHandleUpdate(AIAgent& agent, const AIControllerComponent& controller,
                                                  const Area& area) {
  const float sensitivity = agent.GetHearingSensitivity();
  const float* level =
      _constants->AISettings.SoundLevelsSettings.Find(agent.CurrentStateSettings().HearingSettings.MinSoundLevel);
  // The outside factor scales the bot's own sensitivity: 2 inside and a factor of 0.5 give 1
  // outside.
  const GatherSoundsEvents gather{.AreaBoxes = area.Boxes,
                                  .AreaExtends = area.Extends,
                                  .ListenerId = agent.PlayerId,
                                  .ListenerPosition = controller.Position,
                                  .MinSoundLevel = level ? *level : kMinSoundLevel,
                                  .InsideSensitivity = sensitivity,
                                  .OutsideSensitivity = sensitivity * area.OutsideSensitivity};
  // Execute appends, so the sounds of the previous bot must go first.
  _soundEvents.clear();
  gather.Execute(_soundEventsOwner.GetSoundSources(), _soundEvents);
  for (const SoundEventData& soundEvent : _soundEvents) {
    // The bot may have heard the same sound in an earlier tick, and have had no turn since.
    const auto known = std::ranges::find(agent.SoundEventList, soundEvent.Handle, &SoundEventData::Handle);
    // Keeps one entry per handle: a known sound gets its latest position and level instead of a
    // second entry.
    if (known == agent.SoundEventList.end()) {
      agent.SoundEventList.push_back(soundEvent);
    } else {
      *known = soundEvent;
    }
  }
}

// Makes a coarse choice by distance from the bot's eyes. The bot's own sounds still pass here;
// HandleSoundEvents drops them, and also checks travel time and sensitivity.
void AiSoundHandleSystem::SoundHandleUpdate(const AIAgent& agent, const AIControllerComponent& controller) {
  _soundEvents.clear();
  const float hearingDistance = agent.GetHearingDistance();
  for (const AiSoundSourceData& source : _soundEventsOwner.GetSoundSources()) {
    SoundEventData soundEvent{.OwnerId = source.OwnerId,
                              .Handle = source.Handle,
                              .SoundId = source.SoundId,
                              .Category = source.Category,
                              .Position = source.Position};
    // Must come before GetRange, which looks up the range by the sound id that this call may
    // replace.
    HackPatchSoundData(soundEvent);
    soundEvent.MaxDistance = GetRange(source, soundEvent.SoundId);
    if (engine::Distance(source.Position, controller.EyePosition) <= hearingDistance + soundEvent.MaxDistance)
      _soundEvents.push_back(soundEvent);
  }
}

void AiSoundHandleSystem::HackPatchSoundData(SoundEventData& soundEventData) const {
  const items::SoundSettingsData& settings = _constants->SoundSettings;
  // Owner 0 means that no player made the sound, so there is no character to ask.
  if (soundEventData.Category != settings.FootstepsSoundBaseCategoryId || soundEventData.OwnerId < 1) return;
  const auto* info = GetWorld().Get<AICharacterInfo>(_battleSession->GetPlayerEntity(soundEventData.OwnerId));
  if (!info) return;
  // Crouching wins over the locomotion mode. Any mode other than sprint or run counts as walking.
  soundEventData.SoundId = info->IsCrouching() ? settings.CrouchFootstepsSoundEventId
                           : info->LocomotionMode == battle::LocomotionMode::Sprint
                               ? settings.SprintFootstepsSoundEventId
                           : info->LocomotionMode == battle::LocomotionMode::Run ? settings.RunFootstepsSoundEventId
                                                                                 : settings.WalkFootstepsSoundEventId;
}

// An override of the sound id wins over soundId, even over a patched footstep id. When settings
// exist, their distance for the AI replaces both MaxDistanceBase and the source's own MaxDistance.
// The scale applies in either case: 30 with a scale of 1.5 gives 45.
float AiSoundHandleSystem::GetRange(const AiSoundSourceData& source, int32_t soundId) const {
  const battle::SoundOverrideParameters& changed = source.OverrideParameters;
  float range = 0;
  if (const auto* settings = _soundSettings->TryGetData(changed.SoundId.value_or(soundId))) {
    const int32_t* distance = settings->MaxDistanceSettings.Find(battle::SoundSystemType::AiSystem);
    // With range 0, the bot hears the sound only within its hearing distance.
    range = distance ? static_cast<float>(*distance) : 0;
  } else {
    range = changed.MaxDistanceBase.value_or(source.MaxDistance);
    if (_reportSoundSettingMissing->BoolValue())
      kLog.Warn("Sound data is undefined (SoundId={SoundId};Category={Category})", soundId, source.Category);
  }
  return range * changed.MaxDistanceScale.value_or(1);
}

void AiSoundHandleSystem::HandleSoundEvents(AIAgent& agent, const AIControllerComponent& controller, const Area& area) {
  const net::GameTime time = GetWorld().Single<net::GlobalGameTime>()->Time;
  const float speedOfSound = _constants->AISettings.SpeedOfSoundPropagation;
  const float hearingDistance = agent.GetHearingDistance();
  const float sensitivity = agent.GetHearingSensitivity();
  std::vector<SoundEventData>& deferred = agent.SoundSensor.DeferredSoundEvents();
  // Fresh events stand before the deferred copies, and the loop takes the first event of each
  // handle, so the newest position wins. A sound that has stopped on its way still arrives through
  // its copy.
  _soundEvents.insert(_soundEvents.end(), deferred.begin(), deferred.end());
  // Must happen before the loop, because IsSoundArrivedEars puts sounds that are still on their
  // way back into this same list.
  deferred.clear();
  _handled.clear();
  for (const SoundEventData& soundEvent : _soundEvents) {
    if (soundEvent.OwnerId == agent.PlayerId || std::ranges::find(_handled, soundEvent.Handle) != _handled.end())
      continue;
    _handled.push_back(soundEvent.Handle);
    // The hearing distance shortens the way: a sound 50 away with a hearing distance of 10 counts
    // as 40 away. A nearer sound gets a negative distance, and so arrives one tick after it is
    // first noticed.
    const float distance = engine::Distance(soundEvent.Position, controller.Position) - hearingDistance;
    if (!agent.SoundSensor.IsSoundArrivedEars(soundEvent, distance, speedOfSound, time.Tick, time.TickInterval))
      continue;
    const bool isInside = AreaUtils::IsExtendedAreaContainsPoint(area.Boxes, area.Extends, soundEvent.Position, true);
    // A MaxDistance of 30 at a sensitivity of 0.5 reaches 15 beyond the hearing distance.
    if (distance > soundEvent.MaxDistance * (isInside ? sensitivity : area.OutsideSensitivity)) continue;
    // A lasting sound enters SoundEventList only when the bot begins to hear it, not in each tick.
    if (agent.SoundSensor.SetSoundIsHearing(soundEvent.Handle, time.Tick)) agent.SoundEventList.push_back(soundEvent);
  }
  // Must follow the loop. Before it, the sounds heard in the last tick would look outdated, lose
  // their state and count as new again.
  agent.SoundSensor.CleanupHearingState(time.Tick);
}

}  // namespace ai
