/*
 * Keeps the environmental conditions that have started in a battle and applies them to characters
 * and, if the mode asks for it, to the scene. A start event adds a condition, whose modification
 * source goes to all known players and to those who spawn later. Tick then raises the multiplier
 * of dynamic sources as the condition grows. Players hold the same source objects as the
 * conditions, so a change reaches them without copying; raising EnvironmentVersion marks it. The
 * visual effect is prepared asynchronously and joins its condition later.
 */
#include "battle/rules/environment/EnvironmentalConditionsManager.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/rules/environment/EnvironmentalConditionAnimationController.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionEvents.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/stage/effects/EnvironmentLightingAnimator.h"
#include "battle/stage/effects/LightingManager.h"
#include "battle/stage/effects/VisualFxManager.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/components/AttributeComponents.h"
#include "net/time/GameTime.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("EnvironmentalConditionsManager");

// Both subscriptions capture this and use it as their key, by which the destructor removes them
// together.
EnvironmentalConditionsManager::EnvironmentalConditionsManager(Mode mode, const Services& services)
    : _mode(mode), _services(services) {
  _services.EventManager.Subscribe<CharacterSpawnedEventArgs>(
      [this](const CharacterSpawnedEventArgs& eventArgs) { HandleCharacterSpawned(eventArgs.PlayerId); }, this);
  _services.EventManager.Subscribe<EnvironmentalConditionStartEventArgs>(
      [this](const EnvironmentalConditionStartEventArgs& eventArgs) { HandleStart(eventArgs); }, this);
}

void EnvironmentalConditionsManager::AddTo(engine::ScopeBuilder& builder, Mode mode) {
  // Without visual effects the null versions are registered under the same interfaces, so the
  // manager gets its services in either mode and needs no null checks.
  if (mode == Mode::WithVisualEffects) {
    builder.Single<VisualFxManager, ObjectsPool>().As<IVisualFxManager>().As<core::ISparseTickable>();
    builder.Single<LightingManager>().As<ILightingManager>();
  } else {
    builder.Single<NullVisualFxManager>().As<IVisualFxManager>();
    builder.Single<NullLightingManager>().As<ILightingManager>();
  }
  builder
      .Make<EnvironmentalConditionsManager>([mode](engine::Scope& scope) {
        return std::make_unique<EnvironmentalConditionsManager>(
            mode, Services{.EventManager = scope.Get<core::EventManager>(),
                           .BattleSession = scope.Get<battle::BattleSession>(),
                           .ItemTemplatesRepository = scope.Get<items::IItemTemplatesRepository>(),
                           .VisualFxManager = scope.Get<IVisualFxManager>(),
                           .LightingManager = scope.Get<ILightingManager>()});
      })
      .EntryPoint();
}

EnvironmentalConditionsManager::~EnvironmentalConditionsManager() {
  // Has to come first: a ShowEffect that resumed later would work on conditions and effects that
  // are being torn down.
  EndTasks();
  for (const EnvironmentalCondition& condition : _environmentalConditions)
    _services.VisualFxManager.Destroy(condition.EffectHandle);
  _services.EventManager.UnsubscribeByKey(this);
}

bool EnvironmentalConditionsManager::IsEnvironmentalConditionExist(const core::UniqueId& id) const {
  return std::ranges::count(_environmentalConditions, id, &EnvironmentalCondition::Id) > 0;
}

// --- Effects on attributes

void EnvironmentalConditionsManager::HandleCharacterSpawned(int32_t playerId) {
  const BattleSession& session = _services.BattleSession;
  // A server follows every player, a client only its own.
  if (!session.EntityManager().IsServer() && playerId != session.GetLocalPlayerId()) return;
  const BattleSession::Player* player = session.FindPlayer(playerId);
  if (!player || !player->Attributes)
    return kLog.Error("Can't find attribute host player (playerId={PlayerId})", playerId);
  const std::shared_ptr<CharacterAttributes>& attributes = player->Attributes->Attributes();
  // Assigns the whole list instead of appending, so a character that spawns late gets the
  // conditions already running, and one that spawns again gets none twice.
  attributes->EnvironmentModifiers = _attributeModifications;
  ++attributes->EnvironmentVersion;
  // Drops players that are gone and an earlier entry for the same attributes. A second entry would
  // make AddModifications push each new source twice.
  std::erase_if(_players, [&](const auto& known) { return known.expired() || known.lock() == attributes; });
  _players.push_back(attributes);
}

void EnvironmentalConditionsManager::AddModifications(const items::Item& conditionTemplate,
                                                      EnvironmentalCondition& condition) {
  using Modifier = items::AttributeModifierComponent;
  const auto* modifier = conditionTemplate.GetComponent<Modifier>();
  const Modifier::AttributeModificationSettings* settings =
      modifier
          ? modifier->GetAttributeModificationSettings(Modifier::ActivationType::None, Modifier::StateType::Default)
          : nullptr;
  items::AttributeModificationSourcePtr source = settings ? settings->AttributeModificationSource : nullptr;
  if (!source) return;
  // A dynamic source is replaced by one of its own for this condition, starting at multiplier 0
  // until Tick raises it. Other sources apply in full from the start and have no DynamicSource, so
  // Tick skips them.
  if (const auto* dynamicSource = engine::As<items::AttributeDynamicModificationsSource>(source.get()))
    source = condition.DynamicSource = dynamicSource->GetAttributeModificationsSourceWithMultiplier(0);
  _attributeModifications.push_back(source);
  for (const auto& player : _players)
    if (const auto attributes = player.lock()) attributes->EnvironmentModifiers.push_back(source);
  UpdatePlayers();
}

void EnvironmentalConditionsManager::Tick() {
  const net::GameTime time = net::GlobalGameTimeProvider(_services.BattleSession.EntityManager()).GetGameTime();
  bool isAnyChanged = false;
  for (const EnvironmentalCondition& condition : _environmentalConditions) {
    if (!condition.DynamicSource) continue;
    const float strength = CalculateStrength(condition, time);
    // Stores the new strength and compares it with the old one. As the strength moves in steps,
    // most ticks change nothing and leave the players' versions alone.
    if (std::exchange(condition.DynamicSource->BaseMultiplier, strength) != strength) isAnyChanged = true;
  }
  if (isAnyChanged) UpdatePlayers();
}

// Returns how strong the condition is now, from 0 to 1 in steps. Counts ticks, so that client and server take each step
// in the same tick.
float EnvironmentalConditionsManager::CalculateStrength(const EnvironmentalCondition& condition,
                                                        const net::GameTime& time) {
  constexpr float kSteps = 20;
  // Without a growth time the condition has full strength at once. This also keeps the division
  // below from dividing by zero.
  if (condition.DegradationDuration <= 0) return 1;
  // Also ensures that the tick difference below is positive.
  if (time.PredictedTick <= condition.StartTick) return 0;
  const float seconds = time.TickInterval * static_cast<float>(time.PredictedTick - condition.StartTick);
  // For example, 260 ticks of 0.05 seconds are 13 seconds; of a duration of 50 that is 0.26, times
  // 20 is 5.2, rounded down to 5, which gives 0.25. The min holds the result at 1 after the end.
  return std::floor(std::min(seconds / condition.DegradationDuration, 1.0f) * kSteps) / kSteps;
}

void EnvironmentalConditionsManager::UpdatePlayers() const {
  for (const auto& player : _players)
    if (const auto attributes = player.lock()) ++attributes->EnvironmentVersion;
}

// --- Start of conditions

void EnvironmentalConditionsManager::HandleStart(const EnvironmentalConditionStartEventArgs& eventArgs) {
  // A start that arrives again with the same id is ignored; otherwise its modifications would
  // count twice.
  if (IsEnvironmentalConditionExist(eventArgs.Id)) return;
  const items::Item* conditionTemplate = _services.ItemTemplatesRepository.TryGetData(eventArgs.ConditionTemplateId);
  const auto* component =
      conditionTemplate ? conditionTemplate->GetComponent<items::EnvironmentalConditionComponent>() : nullptr;
  // Nothing has been stored at this point, so an unknown template leaves no half-made condition
  // behind.
  if (!component)
    return kLog.Error(
        "Could not find template or missing component for environmental condition (TemplateId={TemplateId})",
        eventArgs.ConditionTemplateId);
  kLog.Info(
      "Environmental condition started: "
      "(TemplateId={TemplateId};StartTick={StartTick};DegradationDuration={DegradationDuration})",
      eventArgs.ConditionTemplateId, eventArgs.StartTick, eventArgs.DegradationDuration);
  EnvironmentalCondition& condition = _environmentalConditions.emplace_back(
      EnvironmentalCondition{.Id = eventArgs.Id,
                             .Component = component,
                             .StartTick = eventArgs.StartTick,
                             .DegradationDuration = eventArgs.DegradationDuration});
  AddModifications(*conditionTemplate, condition);
  if (_mode == Mode::WithVisualEffects) ShowEffect(eventArgs, component->EffectVisualName());
}

// --- Visual effects

engine::Task<> EnvironmentalConditionsManager::ShowEffect(EnvironmentalConditionStartEventArgs eventArgs,
                                                          std::string effectName) {
  // The arguments are taken by value because the coroutine outlives the call that started it.
  const engine::Task<bool> preparation = _services.VisualFxManager.Prepare(effectName);
  const bool isPrepared = co_await preparation;
  if (!isPrepared) co_return;
  // Looked up by id only after the wait, as more conditions may have been added in the meantime.
  // The condition must still be in the list, so code that removes conditions has to take waiting
  // effects into account.
  const auto condition = std::ranges::find(_environmentalConditions, eventArgs.Id, &EnvironmentalCondition::Id);
  const engine::Pose pose = {core::ToVector3(eventArgs.Position),
                             engine::Quat::Euler(core::ToVector3(eventArgs.Rotation))};
  condition->EffectHandle = _services.VisualFxManager.Spawn(effectName, pose);
  const core::Handle effect = condition->EffectHandle;
  Attach(*condition);
  // Starts the animation at the time already passed, so an effect that was slow to prepare, or a
  // client that learned of the condition late, does not begin from zero.
  if (auto* animation = _services.VisualFxManager.TryGetComponent<EnvironmentalConditionAnimationController>(effect))
    animation->SetDegradationDuration(condition->DegradationDuration,
                                      net::GlobalGameTimeProvider(_services.BattleSession.EntityManager())
                                          .GetGameTime()
                                          .DurationSinceInterpolationTick(eventArgs.StartTick));
  if (auto* lighting = _services.VisualFxManager.TryGetComponentInChildren<EnvironmentLightingAnimator>(effect))
    lighting->Setup(_services.LightingManager.GetLightingRoot());
}

void EnvironmentalConditionsManager::Attach(const EnvironmentalCondition& condition) const {
  // Only conditions whose component asks for it follow the player; the others stay at the pose
  // they were spawned with.
  if (!condition.Component->AttachToPlayer()) return;
  const core::Handle effect = condition.EffectHandle;
  if (auto* follower = _services.VisualFxManager.TryGetComponent<CopyTransformFromPositionProvider>(effect))
    follower->Setup(_attachedEffectsPositionProvider);
}

void EnvironmentalConditionsManager::SetTargetForAttachableVisualEffects(PositionProviderPtr positionProvider) {
  _attachedEffectsPositionProvider = std::move(positionProvider);
  // The target and the effects can come in either order. Effects already shown are attached here,
  // and later ones by ShowEffect, which uses the provider stored above.
  for (const EnvironmentalCondition& condition : _environmentalConditions) Attach(condition);
}

}  // namespace battle
