/*
 * Keeps the look of characters in step with their state on clients. For characters under the
 * player's control it switches between the first-person and the third-person figure when the
 * control mode changes, and it dresses the first-person arms when the equipment has a new version.
 * Other characters only get animator culling modes, which are handed to the
 * CharacterScriptableLodGroup of their figure. The previous control mode and the last equipment
 * version are remembered in components, so an update in which nothing has changed costs little.
 */
#include "battle/rules/character/CharacterPresentationUpdateSystem.h"

#include "battle/rules/character/AimingGeometry.h"
#include "battle/rules/character/CharacterFirstPersonVisual.h"
#include "battle/rules/character/CharacterScriptableLodGroup.h"
#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/World.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "items/equipment/Equipment.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::AnimatorCulling;
using Figure = engine::Ref<engine::Transform>;

// Set through RegisterConfigVars, which has to run before the first OnUpdate, because that reads
// the variable without a null check.
static core::ConfigVar* _useAnimatorCullCompletely;

void CharacterPresentationUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_useAnimatorCullCompletely, {"character.use_animator_cull_completely", "false",
                                                      "Use CullCompletely mode for non-player characters"});
}

void CharacterPresentationUpdateSystem::Describe(engine::TypeBuilder<CharacterPresentationUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterPresentationUpdateSystem::Place(engine::SystemPlace& p) {
  // The system waits for GlobalGameTime to exist, so OnUpdate can use that singleton without a
  // null check.
  p.In("PresentationGroup").On(engine::WorldKind::Client).Requires<net::GlobalGameTime>();
  p.Before("SimpleMeshRendererSystem");
}

void CharacterPresentationUpdateSystem::OnCreate() {
  // CharacterPreviousState and HealthState are part of the query because
  // UpdateVisualRepresentation dereferences both without a check.
  _ownCharacters =
      NewQuery().All<CharacterState, CharacterPreviousState, HealthState, net::UnderPlayerControlTag, Figure>();
  _firstPersonVisuals = NewQuery().All<CharacterFirstPersonVisual, HybridCompanionLink>();
  _otherCharacters = NewQuery().All<CharacterState, Figure>().None<net::UnderPlayerControlTag>();
}

void CharacterPresentationUpdateSystem::UpdateVisualRepresentation(engine::Entity character) const {
  const engine::World& world = GetWorld();
  engine::SceneObject* inside = FindCompanion(world, world.Get<CharacterBase>(character)->FirstPersonVisual);
  const engine::Transform* outside = world.Get<Figure>(character)->Get();
  // Leaves before the mode is remembered, so a switch that comes while one of the figures is still
  // absent is carried out once both exist.
  if (!inside || !outside) return;
  // DeathTick is 0 while the character lives. A dead one is shown from outside, whatever its
  // control mode says.
  const ControlModeType mode = world.Get<HealthState>(character)->DeathTick == 0
                                   ? world.Get<CharacterState>(character)->ControlModeType
                                   : ControlModeType::ThirdPerson;
  // Stores the new mode and compares it with the old one in one step, so the rest runs only in the
  // update in which the mode changes.
  if (std::exchange(GetWorld().Get<CharacterPreviousState>(character)->PreviousControlModeType, mode) == mode) return;
  using Representation = CharacterVisualRepresentation;
  const bool isInside = Representation::GetVisualMode(mode) != Representation::VisualMode::ThirdPerson;
  inside->SetActive(isInside);
  for (auto* representation : {inside->Find<Representation>(), outside->Find<Representation>()})
    if (representation) representation->SetControlMode(mode);

  auto* arms = inside->Find<WeaponAttachController>();
  auto* hands = outside->Find<WeaponAttachController>();
  if (!arms || !hands) return;
  // The weapon passes between two controllers. On the way in, the arms take the aimed weapon; on
  // the way out, the arms let go of theirs before the hands get it, so that both don't show it as
  // active.
  if (isInside) {
    if (engine::SceneObject* weapon = FindCompanion(world, AimedWeapon::Of(world, character).Entity))
      arms->SetWeaponActive(*weapon, true, false, false);
  } else if (engine::SceneObject* weapon = arms->CurrentActiveWeapon()) {
    arms->SetWeaponActive(*weapon, false, false, false);
    // A character that leaves the sight to put its weapon away has the weapon on its back at once.
    hands->SetWeaponActive(*weapon, hands->CurrentActiveWeapon() == weapon, false, false);
  }
}

// Dresses the first-person arms in the player's current equipment.
void CharacterPresentationUpdateSystem::DressFirstPersonVisual(engine::Entity visual) const {
  engine::World& world = GetWorld();
  auto& state = *world.Get<CharacterFirstPersonVisual>(visual);
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const auto* player = world.Get<net::PlayerId>(state.Owner);
  const items::Equipment* equipment = session && player ? session->GetPlayerEquipment(player->Value) : nullptr;
  // The stored version is replaced while it is compared: with 7 stored and 7 current the method
  // ends here, with 8 current it goes on and 8 is stored.
  if (!equipment || std::exchange(state.LastEquipmentVersion, equipment->Version()) == equipment->Version()) return;
  const engine::SceneObject* figure = FindCompanion(world, visual);
  if (auto* clothes = figure ? figure->Find<EquipmentVisualController>() : nullptr)
    clothes->UpdateFrom(*equipment, false);
}

void CharacterPresentationUpdateSystem::OnUpdate() {
  Each(_ownCharacters, [this](engine::Entity character) { UpdateVisualRepresentation(character); });
  Each(_firstPersonVisuals, [this](engine::Entity visual) { DressFirstPersonVisual(visual); });
  const net::GameTime& time = GetWorld().Single<net::GlobalGameTime>()->Time;
  const auto baseMode =
      _useAnimatorCullCompletely->BoolValue() ? AnimatorCulling::CullCompletely : AnimatorCulling::CullUpdateTransforms;
  Each(_otherCharacters, [&](engine::Entity character) {
    const engine::Transform* figure = GetWorld().Get<Figure>(character)->Get();
    auto* lodGroup = figure ? figure->Find<CharacterScriptableLodGroup>() : nullptr;
    if (!lodGroup) return;
    // Passed on in each update, so a change of the config variable reaches figures that already
    // exist.
    lodGroup->SetAnimatorBaseCullingMode(baseMode);
    // The death animation has to reach its end, where physics takes the body over.
    const auto* death = GetWorld().Get<IsDeadState>(character);
    if (death && death->RagdollSpawned && !GetWorld().Has<AnimatorExclude>(character))
      return lodGroup->SetAnimatorOverridenCullingMode(AnimatorCulling::AlwaysAnimate);
    const CharacterState& state = *GetWorld().Get<CharacterState>(character);
    // While a timed action is still running, the override stays as it was. With an ActionDuration
    // of 1.5, nothing changes at 1.0 after the start, and the choice below is made from just after
    // 1.5 on.
    if (time.DurationSinceTick(state.ActionStartTick) <= state.ActionDuration) return;
    // Characters in a continuous operation stay animated while nobody sees them.
    const bool isWorking = state.Action == CharacterBase::Action::BeforeContinuousOperation ||
                           state.Action == CharacterBase::Action::PerformingContinuousOperation;
    // An empty override gives the decision back to the base mode. The explicit
    // CullUpdateTransforms matters when the base mode is CullCompletely.
    lodGroup->SetAnimatorOverridenCullingMode(isWorking ? std::optional(AnimatorCulling::CullUpdateTransforms)
                                                        : std::nullopt);
  });
}

}  // namespace battle
