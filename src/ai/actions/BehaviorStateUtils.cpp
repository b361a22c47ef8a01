/*
 * Turns a bot's decisions into movement, searches for places and weapon changes. Both movement
 * calls go through Move, which asks the navmesh for a path and starts the walk. FindPlace and
 * ForgetPlaces share the agent's InfluenceMapRequest and InfluenceMapPath: a search may span
 * several turns, so its caller has to ask again until the result is there. Choosing a weapon and
 * pressing the button of its slot are separate steps, which TakePreferredWeapon joins.
 */
#include "ai/actions/BehaviorStateUtils.h"

#include "ai/navigation/NavmeshManager.h"
#include "ai/spawn/AIItemsUtils.h"

namespace ai {

using engine::Vec3;

bool BehaviorStateUtils::CanStartAmbushOnCloseInvisibleEnemy(const AIAgent& agent) {
  const AISettingsData::AmbushSettingsData& settings = agent.Settings.AmbushSettings;
  return settings.CanStartOnCloseInvisibleEnemy && agent.EnemyInfo && !agent.EnemyInfo->IsVisible() &&
         agent.EnemyInfo->Distance < settings.MaxCloseInvisibleEnemyDistance;
}

static bool Move(NavmeshManager& navmeshManager, AIAgent& agent, Vec3 targetPosition, float minLength, bool isSprint,
                 float moveSpeedModifier) {
  const auto path = navmeshManager.CalculateNavmeshPath(agent.Controller.Position, targetPosition,
                                                        agent.GlobalSettings.CompatibleNavigationLayers, 0);
  if (!path->IsValid()) return false;
  // The length is taken from MovementInfo, so the corners have to be stored first. When the path
  // turns out too short, they stay there but no movement starts.
  agent.MovementInfo.PointsList = path->Corners;
  if (agent.MovementInfo.CalculatePathLength() < minLength) return false;
  // A bot that aims looks at its target, whichever way it goes.
  agent.MovementInfo.Start(isSprint, !isSprint && agent.Aiming.IsActive(), moveSpeedModifier);
  return true;
}

bool BehaviorStateUtils::MoveToPosition(NavmeshManager& navmeshManager, AIAgent& agent, Vec3 targetPosition,
                                        bool isSprint, float moveSpeedModifier) {
  return Move(navmeshManager, agent, targetPosition, agent.GlobalSettings.TravelMinDistanceToMove, isSprint,
              moveSpeedModifier);
}

bool BehaviorStateUtils::MoveToClosePosition(NavmeshManager& navmeshManager, AIAgent& agent, Vec3 targetPosition,
                                             bool isSprint, float moveSpeedModifier) {
  // No length is below 0, so even a path that ends where the bot stands is started.
  return Move(navmeshManager, agent, targetPosition, 0, isSprint, moveSpeedModifier);
}

bool BehaviorStateUtils::FindPlace(AIAgent& agent, InfluenceMapPointType pointType, Vec3 position, Vec3 focusPoint) {
  constexpr float kCoverMinHeight = 1;
  // While a request is pending, the arguments of further calls have no effect; to search for
  // something else at once, call ForgetPlaces first.
  if (!agent.InfluenceMapRequest)
    agent.InfluenceMapRequest = agent.InfluenceMapManager.CalculateInfluenceMap(
        agent, agent.InfluenceMapPath, {}, pointType, position, agent.CharacterInfo.Direction, kCoverMinHeight, false,
        false, focusPoint);
  if (!agent.InfluenceMapRequest->IsCompleted()) return false;
  agent.InfluenceMapRequest.reset();
  return true;
}

void BehaviorStateUtils::ForgetPlaces(AIAgent& agent) {
  // The calculation was given this path, so it is stopped before the path is cleared.
  agent.InfluenceMapManager.AbortCalculation(agent.InfluenceMapPath);
  agent.InfluenceMapRequest.reset();
  agent.InfluenceMapPath.Clear();
}

core::UniqueId BehaviorStateUtils::FindPreferredWeapon(const AIAgent& agent, float distance) {
  if (agent.FightMode == AiFightMode::Melee) return AIItemsUtils::TryGetMeleeWeapon(agent);
  core::UniqueId firearmId;
  // The id starts out empty, and TakePreferredWeapon tests for that, so the result of the call
  // isn't needed.
  AIItemsUtils::TryGetPreferredFirearm(agent, distance, firearmId);
  return firearmId;
}

bool BehaviorStateUtils::TakePreferredWeapon(AIAgent& agent, float distance) {
  const core::UniqueId weaponId = FindPreferredWeapon(agent, distance);
  if (weaponId.IsEmpty()) return false;
  agent.WeaponInfo.SetPreferredWeaponItemId(weaponId);
  return EquipWeaponSlot(agent, AIItemsUtils::GetWeaponSlotType(agent, weaponId));
}

bool BehaviorStateUtils::EquipWeaponSlot(AIAgent& agent, items::EquipmentSlotType slotType) {
  switch (slotType) {
    case items::EquipmentSlotType::PrimaryWeapon:
    case items::EquipmentSlotType::SecondaryWeapon:
    case items::EquipmentSlotType::Handgun:
    case items::EquipmentSlotType::MeleeWeapon:
      agent.PressButton(battle::Buttons::SelectEquipSlot, static_cast<int32_t>(slotType));
      return true;
    default:
      return false;
  }
}

}  // namespace ai
