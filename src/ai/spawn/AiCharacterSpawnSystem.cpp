/*
 * Turns spawn requests into bots on the server. For each request entity, Spawn reads the spawn
 * point, chooses preset, settings and equipment into a NewBot, and adds a player to the session
 * only when all of that succeeds. The outcome goes to the spawn point as an
 * AISpawnResultComponent, which AiSpawnPointUpdateSystem consumes. The request entity lives on as
 * the owner of the bot and receives the agent request, while the character request goes on a new
 * entity.
 */
#include "ai/spawn/AiCharacterSpawnSystem.h"

#include <utility>

#include "ai/agents/AIUtils.h"
#include "ai/agents/AiComponents.h"
#include "ai/spawn/BotNameFactory.h"
#include "ai/spawn/BotSpawnPointManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/ServerSessionQuestManager.h"
#include "battle/rules/state/CharacterRequests.h"
#include "core/config/ConfigVar.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/replication/Connection.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/account/AccountComponent.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/SessionInfoComponent.h"

namespace ai {

using battle::BattleSession;
using core::LocalizedReference;
using core::UniqueId;
using engine::Entity;
using items::Equipment;

static const engine::Logger kLog = engine::Logger::Get("AiCharacterSpawnSystem");

void AiCharacterSpawnSystem::Describe(engine::TypeBuilder<AiCharacterSpawnSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void AiCharacterSpawnSystem::Place(engine::SystemPlace& p) {
  p.In("AiInitializationSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}

// Without a spawn point manager the other pointers stay null too, so OnUpdate tests this one
// pointer before it lets Spawn use them.
void AiCharacterSpawnSystem::InjectFrom(engine::Scope& scope) {
  _botSpawnPointManager = scope.TryGet<BotSpawnPointManager>();
  if (!_botSpawnPointManager) return;
  scope.Get(_battleSession, _questManager, _botNameFactory);
}

void AiCharacterSpawnSystem::OnCreate() {
  _requests = NewQuery().All<AISpawnRequest, PlayerTagsList, AIControllerComponent>();
}

void AiCharacterSpawnSystem::OnUpdate() {
  if (_botSpawnPointManager) Each(_requests, [this](Entity entity) { Spawn(entity); });
}

void AiCharacterSpawnSystem::Spawn(Entity entity) {
  engine::World& world = GetWorld();
  kLog.Trace("New bot player spawn requested");
  // A copy, because the component is removed below while its fields are read until the end of the
  // method.
  const AISpawnRequest request = *world.Get<AISpawnRequest>(entity);
  AIControllerComponent& controller = *world.Get<AIControllerComponent>(entity);
  const Entity spawnPointEntity = controller.SpawnPointEntity;
  const auto* spawnPoint = world.Get<battle::AIPlayerSpawnPoint>(spawnPointEntity);
  Commands().Remove<AISpawnRequest>(entity);
  if (!spawnPoint) return Commands().Destroy(entity);  // the spawn point was unloaded with its scene

  NewBot bot;
  const bool isSucceed = TryProcessAiSpawnRequest(controller.PlayerId, *spawnPoint, request, bot);
  // Reported for failure as well as success, because a scheduled spawn point stays blocked by
  // IsBotSpawnRequested until a result arrives. The player id lets AiSpawnPointUpdateSystem drop
  // that player from the queue after a failure.
  Commands().Add(spawnPointEntity, AISpawnResultComponent{request.TriggeredByPlayerId, isSucceed});
  if (!isSucceed) return Commands().Destroy(entity);

  // Drawn only now, so that a failed request uses up no id. The controller, the session player and
  // both requests below share this number.
  const int32_t playerId = controller.PlayerId = _battleSession->GenerateNextPlayerId();
  // One flag covers both values, since CreateSpawnRequest fills the one that wasn't overridden
  // from the spawn point's pose. With only a position given, the rotation is still the spawn
  // point's.
  const engine::Pose pose = request.OverridePositionAndRotation
                                ? engine::Pose{request.OverridePosition, request.OverrideRotation}
                                : engine::PoseOf(world, spawnPointEntity);
  Commands().Add(entity, engine::CommandTarget());
  const UniqueId accountId = AIUtils::GetCharacterAccountId();
  // Moves the equipment out of bot; the code below may use only its settings and template id.
  AddAICharacterIntoBattleSession(accountId, playerId, bot, *world.Get<PlayerTagsList>(entity),
                                  request.OverrideFirstName.GetLocalizedReference(),
                                  request.OverrideLastName.GetLocalizedReference());
  kLog.Debug("New bot player added to battle session (PlayerId={PlayerId};AccountId={AccountId})", playerId, accountId);

  Commands().Add(Commands().Create(), battle::CharacterSpawnRequest{.ConnectionEntity = entity,
                                                                    .TemplateId = bot.CharacterTemplateId,
                                                                    .PlayerId = playerId,
                                                                    .Position = pose.position,
                                                                    .Rotation = pose.rotation,
                                                                    .UnderAiControl = true,
                                                                    .AiOwner = entity});
  kLog.Info("New player CharacterSpawnRequest has been requested (BOT;PlayerId={PlayerId};Position={Position})",
            playerId, pose.position);
  Commands().Add(entity,
                 AIAgentSpawnRequest{
                     .AiSettingsId = bot.Settings->Id,
                     .OverrideIntroBehaviorId = request.OverrideIntroBehaviorId,
                     .PlayerId = playerId,
                     .GuardAreaEntity = request.IgnoreGuardAreaFromSpawnPoint ? Entity() : spawnPoint->GuardAreaEntity,
                     .PatrolWaypointsEntity = spawnPoint->PatrolWaypointsEntity,
                     .AllowPatrolWayPointsRandomly = spawnPoint->AllowPatrolWayPointsRandomly});
}

// --- Choosing the bot's presets

bool AiCharacterSpawnSystem::TryProcessAiSpawnRequest(int32_t aiPlayerId, const battle::AIPlayerSpawnPoint& spawnPoint,
                                                      const AISpawnRequest& request, NewBot& bot) const {
  // Fills bot step by step and stops at the first part that can't be found, so bot is complete
  // only on true. No player has been added yet, so the caller can give up by destroying the
  // entity.
  const UniqueId& spawnPointId = spawnPoint.BotSpawnPointId;
  // An empty preset id means that the preset is chosen by checking the gathered items against the
  // spawn point's presets. A preset named in the request skips the gathering, and playerItems.All
  // is then empty for TryCreateEquipment as well.
  const bool isLeveled = request.BotPresetId.IsEmpty();
  RequirementItems playerItems;
  if (isLeveled && !TryGatherRequirementItems(request.TriggeredByPlayerId, spawnPointId, playerItems)) return false;
  const BotPresetData* preset = isLeveled ? _botSpawnPointManager->TryGetBotPreset(spawnPointId, playerItems.All)
                                          : _botSpawnPointManager->TryGetBotPreset(request.BotPresetId);
  if (!preset) return false;
  const BotEquipmentPresetData* platform = _botSpawnPointManager->TryGetBotEquipmentPreset(preset->PlatformPresetId);
  if (!platform) {
    kLog.Error("No platform preset (botSpawnPointId={botSpawnPointId})", spawnPointId);
    return false;
  }
  // With OnlyDefaultSettingsEnabled the id from the constants replaces the override of the
  // request. It is only a first choice: ChooseSettings still goes on to the preset's settings when
  // that id is empty or unknown.
  bot.Settings = ChooseSettings(AIUtils::OnlyDefaultSettingsEnabled->BoolValue()
                                    ? _battleSession->GameplayConstantsData().AISettings.AIPlayerDefaultSettings
                                    : request.OverrideAiSettingsId,
                                preset->AISettingId);
  if (!bot.Settings) return false;
  bot.Equipment = GetPlayerEquipment(aiPlayerId, *preset, playerItems.All);
  if (!bot.Equipment) return false;
  // An override of 0 or less means none. With override 0 and preset level 12 the bot gets 12; with
  // both 0 it gets 0 here, which AddAICharacterIntoBattleSession turns into 1.
  bot.AccountLevel =
      request.OverrideBotAccountLevel >= 1 ? request.OverrideBotAccountLevel : preset->OverrideBotAccountLevel;
  bot.CharacterTemplateId = platform->PlatformTemplateId;
  kLog.Debug("New bot equipment {EquipmentDataId} has been configured", isLeveled ? spawnPointId : preset->Id);
  OverrideEquippedBodyPartsData(*bot.Equipment, *bot.Settings);
  return true;
}

bool AiCharacterSpawnSystem::TryGatherRequirementItems(int32_t triggeredByPlayerId, const UniqueId& spawnPointId,
                                                       RequirementItems& items) const {
  // All holds raw pointers. The session and account items are owned by the same struct, so it must
  // outlive each use of the list; the items between them belong to the player's equipment.
  items.SessionInfo = items::ItemUtils::CreateSessionInfoItem(_battleSession->GetPlayersCountConfiguration());
  items.All.push_back(items.SessionInfo.get());
  items::AccountInfo info{.AccountLevel = 1};
  if (triggeredByPlayerId != -1) {
    const meta::Account* account = _battleSession->GetPlayerAccount(triggeredByPlayerId);
    if (!account) {  // the player may have left the raid while the bot was on its way
      kLog.Info(
          "Can't get account for triggered-by-player-id "
          "(triggeredByPlayerId={triggeredByPlayerId};botSpawnPointName={botSpawnPointName})",
          triggeredByPlayerId, spawnPointId);
      return false;
    }
    info.AccountLevel = account->GetLevel();
    info.Counters = &account->GetCounters();
    info.ActiveQuestIds = _questManager->GetPlayerActiveQuestDataIds(triggeredByPlayerId);
    info.CompletedQuestDataIds = _questManager->GetPlayerCompletedQuestDataIds(triggeredByPlayerId);
    info.ReadyToGiveRewardQuestDataIds = _questManager->GetPlayerReadyToGiveRewardQuestDataIds(triggeredByPlayerId);
    // A player without equipment is no failure: the requirements are then checked against the
    // session and account items alone.
    if (const Equipment* equipment = _battleSession->GetPlayerEquipment(triggeredByPlayerId))
      equipment->GatherItems(items.All, true);
  }
  items.Account = items::ItemUtils::CreateFakeAccountItem(info, &_battleSession->GameplayConstantsData(),
                                                          _battleSession->ItemsManager());
  if (!items.Account) {
    kLog.Error("Can't create account item (botSpawnPointName={botSpawnPointName})", spawnPointId);
    return false;
  }
  items.All.push_back(items.Account.get());
  return true;
}

// Tries the override, then the preset's settings, then the default. An unknown override id is
// passed over without a log entry, and the result is null only if there is no default either.
const AISettingsData* AiCharacterSpawnSystem::ChooseSettings(const UniqueId& overrideId,
                                                             const UniqueId& presetId) const {
  if (!overrideId.IsEmpty())
    if (const AISettingsData* settings = _botSpawnPointManager->TryGetAiSettings(overrideId)) return settings;
  if (const AISettingsData* settings = _botSpawnPointManager->TryGetAiSettings(presetId)) return settings;
  return _botSpawnPointManager->TryGetDefaultAiSettings();
}

std::unique_ptr<Equipment> AiCharacterSpawnSystem::GetPlayerEquipment(int32_t playerId, const BotPresetData& preset,
                                                                      const std::vector<items::Item*>& items) const {
  kLog.Info("Creating equipment for bot (playerId={playerId};BotPresetDataId={PresetDataId})", playerId, preset.Id);
  std::unique_ptr<Equipment> equipment = _botSpawnPointManager->TryCreateEquipment(preset, items);
  if (equipment)
    kLog.Info(
        "Created equipment for bot (playerId={playerId};BotPresetDataId={PresetDataId};equipmentId={equipmentId})",
        playerId, preset.Id, equipment->Id());
  return equipment;
}

// Changes the items inside the equipment although the reference is const. Body parts whose type
// has no entry in the settings keep their values.
void AiCharacterSpawnSystem::OverrideEquippedBodyPartsData(const Equipment& equipment, const AISettingsData& settings) {
  for (int32_t slot = 0; slot < equipment.SlotsCount(); ++slot) {
    items::Item* item = equipment.IsBodyPartSlot(slot) ? equipment.GetItemFromSlot(slot) : nullptr;
    auto* part = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    if (!part) continue;
    // The loop goes on after a match, so with two entries for one type the health comes from the
    // later one.
    for (const AISettingsData::BodyPartData& data : settings.OverrideBodyPartData) {
      if (data.BodyPartType != part->BodyPartType()) continue;
      // The state is changed as a copy and written back with Set. Both numbers are set together so
      // that the part starts full: a MaxHealth of 150 gives 150 of 150.
      items::BodyPartState state = part->BodyPartState();
      state.Health = state.MaxHealth = data.MaxHealth;
      part->Set(state);
      for (const auto& [status, multiplier] : data.StatusChanceMultiplier)
        part->SetStatusChanceMultiplier(status, multiplier);
    }
  }
}

// --- Adding the bot's player

void AiCharacterSpawnSystem::AddAICharacterIntoBattleSession(const UniqueId& accountId, int32_t playerId, NewBot& bot,
                                                             const PlayerTagsList& tags,
                                                             const LocalizedReference& firstName,
                                                             const LocalizedReference& lastName) const {
  // The order matters from here on. The player must exist before SetNickname, which looks it up by
  // id and dereferences the result, and the item provider must be set before the account is
  // initialized from it.
  BattleSession::Player& player = _battleSession->AddPlayer(playerId);
  player.IsBot = true;
  player.CharacterPlatformId = bot.CharacterTemplateId;
  player.Attributes = std::make_unique<battle::CharacterAttributesDataProvider>(*_battleSession, playerId);
  meta::Account& account = player.Account;
  account.SetAccountId(accountId);
  account.SetAuthChipTemplateId(
      _battleSession->GameplayConstantsData().ItemSettings.BotDefaultAuthenticatorChipTemplateId);
  // The player takes ownership before the provider gets its raw pointer, so BotEquipment has to
  // stay alive as long as the provider uses it.
  player.BotEquipment = std::move(bot.Equipment);
  auto statuses = std::make_unique<items::SessionItemStatusForAccount>(true);
  statuses->InitializeFrom(*player.BotEquipment);
  _battleSession->SetPlayerItemProvider(playerId, std::move(statuses), player.BotEquipment.get());
  const int32_t level = bot.AccountLevel >= 2 ? bot.AccountLevel : 1;
  account.InitializeFrom(meta::ExperienceDto{.Level = level}, meta::SkillsDto(), *player.ItemsProvider, nullptr);
  SetNickname(playerId, firstName, lastName);
  for (const PlayerTag& tag : tags) player.Tags.insert(tag.Value);
}

// Tries the names of the request, then the nickname of the authenticator chip, then a generated
// name. If none is available, NicknameData is left unchanged.
void AiCharacterSpawnSystem::SetNickname(int32_t playerId, const LocalizedReference& firstName,
                                         const LocalizedReference& lastName) const {
  items::AccountNickname& nickname = _battleSession->FindPlayer(playerId)->NicknameData;
  // One name is enough to count as an override, and both fields are then replaced: with only a
  // first name given, the last name stays empty and isn't generated.
  if (!firstName.IsEmpty() || !lastName.IsEmpty()) {
    nickname = {.FirstName = firstName, .LastName = lastName};
    return;
  }
  const items::Item* chip =
      _battleSession->ItemsManager().TryGetTemplate(_battleSession->GetAuthenticatorChipTemplateId(playerId));
  const auto* component = chip ? chip->GetComponent<items::AuthenticatorChipComponent>() : nullptr;
  if (component && component->Nickname) {
    nickname = *component->Nickname;
    return;
  }
  // Drawn into a local, so that a failed TryCreateName can't leave half a name on the player.
  items::AccountNickname drawn;
  if (_botNameFactory->TryCreateName(drawn.FirstName, drawn.LastName)) nickname = drawn;
}

}  // namespace ai
