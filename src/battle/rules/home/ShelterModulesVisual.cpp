/*
 * Keeps the shelter's blocks and modules in step with the player's module levels, and handles
 * highlights, module cameras, previews and quest markers. InjectFrom has to come before
 * InitializeFrom, which reads the levels, derives from them which blocks are built, creates the
 * usable entities and subscribes to events. Later events update the cached levels in
 * _modulesLevel, from which blocks and ended previews are restored. Two selections exist side by
 * side: _lastSelectedModule for the highlighted block and _cameraInteractionSelectedModule for the
 * preview. Shutdown undoes the subscriptions and the preview, and clears the levels.
 */
#include "battle/rules/home/ShelterModulesVisual.h"

#include <algorithm>

#include "battle/rules/home/ShelterModuleLink.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/PhysicsBodyFactory.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "core/events/EventManager.h"
#include "engine/bridge/SceneColliders.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/render/VirtualCamera.h"
#include "engine/scene/Project.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ShelterComponents.h"
#include "items/model/Item.h"
#include "meta/events/TrustedEvents.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/shelter/ShelterEvents.h"

namespace battle {

using core::UniqueId;
using engine::SceneObject;
using items::ShelterModuleComponent;

static const engine::Logger kLog = engine::Logger::Get("ShelterModulesVisual");

void ShelterModuleCameraChangedEventArgs::Describe(engine::TypeBuilder<ShelterModuleCameraChangedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
  t.Field("IsActive", &ShelterModuleCameraChangedEventArgs::IsActive);
}

void QuestShelterModuleGuideline::Describe(engine::TypeBuilder<QuestShelterModuleGuideline>& t) {
  // The registered name differs from the member's, so renaming the member must leave the string as
  // it is.
  t.Field("_moduleFoundationStringId", &QuestShelterModuleGuideline::ShelterModuleFoundationId);
  t.Field("ShelterModuleGuideline", &QuestShelterModuleGuideline::ShelterModuleGuideline);
}

void ShelterModulesVisual::Describe(engine::TypeBuilder<ShelterModulesVisual>& t) {
  t.Base<Component>();
  t.Field("_baseModuleCamera", &ShelterModulesVisual::_baseModuleCamera);
  t.Field("_viewsWithModuleCameraInteraction", &ShelterModulesVisual::_viewsWithModuleCameraInteraction);
  t.Field("_shelterBlocks", &ShelterModulesVisual::_shelterBlocks);
  t.Field("_modulesVisuals", &ShelterModulesVisual::_modulesVisuals);
  t.Field("_modulesGuidelines", &ShelterModulesVisual::_modulesGuidelines);
}

void ShelterModulesVisual::DisplayGroup::Describe(engine::TypeBuilder<DisplayGroup>& t) {
  t.Field("HighlightGroup", &DisplayGroup::HighlightGroup);
  t.Field("VisualGroup", &DisplayGroup::VisualGroup);
}

void ShelterModulesVisual::ShelterBlock::Describe(engine::TypeBuilder<ShelterBlock>& t) {
  t.Field("_shelterBlockStringId", &ShelterBlock::ShelterBlockId);
  t.Field("_alwaysBuilt", &ShelterBlock::_alwaysBuilt);
  t.Field("_blockRuinedVisuals", &ShelterBlock::_blockRuinedVisuals);
  t.Field("_blockTemplateVisuals", &ShelterBlock::_blockTemplateVisuals);
  t.Field("_blockBuildVisuals", &ShelterBlock::_blockBuildVisuals);
  t.Field("Collider", &ShelterBlock::Collider);
  t.Field("ModulesVisual", &ShelterBlock::ModulesVisual);
}

// --- Shelter blocks

void ShelterModulesVisual::DisplayGroup::SetVisible(bool value) const {
  // Only the visual group is switched. The highlight group serves for outlines and as the list of
  // objects that get an entity.
  for (const auto& object : VisualGroup)
    if (object) object->SetActive(value);
}

const std::vector<UniqueId>& ShelterModulesVisual::ShelterBlock::GetModuleUniqueIds() const {
  // Filled on first use and kept, so the block's modules have to be complete and non-null by then,
  // and later changes to the list aren't noticed.
  if (_modulesUniqueIds.empty())
    for (const auto& visual : ModulesVisual) _modulesUniqueIds.push_back(visual->ModuleFoundationId());
  return _modulesUniqueIds;
}

void ShelterModulesVisual::ShelterBlock::SetBuilt(bool value) {
  // A block marked as always built stays built even when all its modules are at level 0.
  IsBuilt = value || _alwaysBuilt;
  _blockRuinedVisuals.SetVisible(!IsBuilt);
  _blockBuildVisuals.SetVisible(IsBuilt);
  // Has to happen here, because SetTemplateVisible ignores built blocks and so couldn't hide the
  // template afterwards.
  if (IsBuilt) _blockTemplateVisuals.SetVisible(false);
}

void ShelterModulesVisual::ShelterBlock::SetTemplateVisible(bool value) const {
  if (IsBuilt) return;
  // The template takes the place of the ruins, so one of the two is visible while the block isn't
  // built.
  _blockTemplateVisuals.SetVisible(value);
  _blockRuinedVisuals.SetVisible(!value);
}

void ShelterModulesVisual::ShelterBlock::SetPreviewVisible(bool value) const {
  // Makes room for the module that is previewed. Unlike SetTemplateVisible, it leaves the block's
  // template alone.
  if (!IsBuilt) _blockRuinedVisuals.SetVisible(!value);
}

void ShelterModulesVisual::ShelterBlock::SetHighlighted(bool value) {
  IsHighlighted = value;
  // The outline depends on IsBuilt, so SetBuilt has to come before this call when both change.
  // Layer 0 takes the outline off again.
  const int layer = value ? engine::FindLayer(IsBuilt ? "OutlineAvailable" : "OutlineBlocked") : 0;
  for (const auto& object : _blockBuildVisuals.HighlightGroup)
    if (object) object->SetLayer(layer);
}

// --- Set-up

void ShelterModulesVisual::OnCreate() {
  DeactivateAllModuleCameras();
}

void ShelterModulesVisual::InjectFrom(engine::Scope& scope) {
  // Releases the services of a former scope first, or their subscriptions and the old levels would
  // remain. On the first call the managers are still null, which Shutdown allows for.
  Shutdown();
  scope.Get(_modulesManager, _alertNotificationManager);
  _eventManager = scope.TryGet<core::EventManager>();
}

void ShelterModulesVisual::InitializeFrom(engine::CommandBuffer& commands) {
  InitializeBlockMap();
  // The levels have to be known before the loop, since UpdateBlockVisuals decides from them
  // whether a block is built.
  InitializeLevels();
  for (ShelterBlock& block : _shelterBlocks) {
    UpdateBlockVisuals(block);
    CreateInteractiveEntities(block, commands);
  }
  if (_eventManager) {
    _eventManager->Subscribe<meta::ShelterModuleChangedEventArgs>(
        [this](const auto& eventArgs) { OnShelterModuleChanged(eventArgs); }, this);
    _eventManager->Subscribe<meta::ShelterModuleInfoSelectedEventArgs>(
        [this](const auto& eventArgs) { OnShelterModuleSelected(eventArgs); }, this);
    _eventManager->Subscribe<meta::UiWindowInteractEventArgs>(
        [this](const auto& eventArgs) { OnUiWindowInteract(eventArgs); }, this);
  }
  _alertNotificationManager->Subscribe([this] { UpdateGuidelines(); }, this, true);
}

void ShelterModulesVisual::Shutdown() {
  for (const auto& visual : _modulesVisuals) visual->Shutdown();
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
  if (_alertNotificationManager) _alertNotificationManager->UnsubscribeByKey(this);
  // The map holds pointers to this component's blocks, so the manager must not keep it.
  if (_modulesManager) _modulesManager->SetShelterBlockMap({});
  // The scene stays when the player's home is loaded anew, or another client of this process takes the scene over, even
  // if a screen about modules is open. The former client is told, and shows its characters again.
  _moduleCameraInteractionActive = false;
  // Needs the cached levels to put the previewed module back, and the next call needs the event
  // manager to announce the change. Both are therefore dropped only afterwards.
  ResetModulePreview();
  DeactivateAllModuleCameras();
  _eventManager = nullptr;
  _alertNotificationManager = nullptr;
  _modulesManager = nullptr;
  _modulesLevel.clear();
}

void ShelterModulesVisual::InitializeBlockMap() {
  meta::ShelterBlockMap blocks;
  for (const ShelterBlock& block : _shelterBlocks)
    for (const auto& visual : block.ModulesVisual) {
      // Every module of a block leads to the same ShelterBlock. The pointers go into
      // _shelterBlocks, so that list must not be resized while the manager has the map.
      blocks[visual->ModuleFoundationId()] = &block;
      visual->InitializeFrom(engine::CameraBrain::Main());
    }
  _modulesManager->SetShelterBlockMap(std::move(blocks));
}

void ShelterModulesVisual::InitializeLevels() {
  for (const auto& visual : _modulesVisuals) {
    const UniqueId& foundationId = visual->ModuleFoundationId();
    const items::Item* module = _modulesManager->TryGetShelterModuleByFoundationId(foundationId);
    // A module that the player doesn't have gets no entry and counts as level 0 in GetKnownLevel.
    if (!module) continue;
    const auto* component = module->GetComponent<ShelterModuleComponent>();
    const int32_t level = component ? component->CurrentLevel : 0;
    visual->UpdateModuleVisual(level);
    _modulesLevel[foundationId] = level;
  }
}

void ShelterModulesVisual::CreateInteractiveEntities(const ShelterBlock& block, engine::CommandBuffer& commands) const {
  constexpr engine::CollisionFilter kFilter{.belongsTo = CollisionCategory::kUsable,
                                            .collidesWith = CollisionCategory::kQueries};
  // Converted once for the whole block: its entities share this shape and the place of the block's
  // collider, whichever highlight object they belong to.
  const engine::Collider collider = block.Collider->ConvertCollider(kFilter);
  const engine::Transform& place = block.Collider->GetTransform();
  // Stands for the whole block, so using any of its objects leads to the same module. A block
  // without modules gives an empty id.
  const UniqueId firstModule = block.ModulesVisual.empty() ? UniqueId() : block.GetModuleUniqueIds().front();
  for (const auto& object : block.BlockBuildVisuals().HighlightGroup) {
    if (!object) {
      kLog.Error("Missing highlight object in block");
      continue;
    }
    const engine::Entity entity = commands.Create();
    commands.Add(entity, engine::WorldMatrix());
    commands.Add(entity, InteractiveObject{.InteractableOnClient = true});
    commands.Add(entity, HybridCompanionLink(*object));
    commands.Add(entity, engine::Rotation{place.Rotation()});
    commands.Add(entity, engine::Position{place.Position()});
    PhysicsBodyFactory::CreateKinematicBody(entity, commands, collider);
    commands.Add(entity, ShelterModuleLink{firstModule});
  }
}

// --- Highlighted block

ShelterModulesVisual::ShelterBlock* ShelterModulesVisual::FindBlock(const UniqueId& foundationId) {
  const auto found = std::ranges::find_if(_shelterBlocks, [&](const ShelterBlock& block) {
    return std::ranges::find(block.GetModuleUniqueIds(), foundationId) != block.GetModuleUniqueIds().end();
  });
  return found == _shelterBlocks.end() ? nullptr : &*found;
}

void ShelterModulesVisual::UpdateHighlightedBlock(const UniqueId& currentModule) {
  if (currentModule == _lastSelectedModule) return;
  ShelterBlock* old = FindBlock(_lastSelectedModule);
  ShelterBlock* current = FindBlock(currentModule);
  // Going from one module to another in the same block changes nothing. _lastSelectedModule then
  // keeps the earlier module, which still finds the right block.
  if (current && current == old) return;
  if (old) {
    old->SetTemplateVisible(false);
    old->SetHighlighted(false);
  }
  // A built block gets the outline. One that isn't built shows its template instead, as
  // SetTemplateVisible does nothing for built blocks.
  if (current && current->IsBuilt) current->SetHighlighted(true);
  if (current) current->SetTemplateVisible(true);
  _lastSelectedModule = currentModule;
}

// --- Module levels

ShelterModuleVisual* ShelterModulesVisual::GetModuleVisual(const UniqueId& foundationUniqueId) const {
  for (const auto& visual : _modulesVisuals)
    if (visual->ModuleFoundationId() == foundationUniqueId) return visual.Get();
  return nullptr;
}

int32_t ShelterModulesVisual::GetKnownLevel(const UniqueId& foundationId) const {
  const auto found = _modulesLevel.find(foundationId);
  return found == _modulesLevel.end() ? 0 : found->second;
}

void ShelterModulesVisual::UpdateBlockVisuals(ShelterBlock& block) const {
  // One module above level 0 is enough: levels 0 and 2 make a built block, 0 and 0 leave it in
  // ruins unless it is always built.
  block.SetBuilt(
      std::ranges::any_of(block.GetModuleUniqueIds(), [&](const UniqueId& id) { return GetKnownLevel(id) > 0; }));
}

void ShelterModulesVisual::OnShelterModuleChanged(const meta::ShelterModuleChangedEventArgs& eventArgs) {
  for (const items::ItemWithContainerDto& dto : eventArgs.ShelterModuleDtos) {
    const ShelterModuleComponent* module = _modulesManager->TryGetShelterModuleComponentByItemId(dto.Item.Id);
    if (!module) continue;
    const UniqueId& foundationId = module->ShelterModuleFoundationId;
    // A module seen for the first time is handled even at level 0, because its visual hasn't been
    // set yet. A known one is skipped unless its level differs, for example 1 in the cache and 2
    // in the event.
    const auto [known, isNew] = _modulesLevel.try_emplace(foundationId, module->CurrentLevel);
    if (!isNew && known->second == module->CurrentLevel) continue;
    known->second = module->CurrentLevel;
    if (ShelterModuleVisual* visual = GetModuleVisual(foundationId)) visual->UpdateModuleVisual(module->CurrentLevel);
    ShelterBlock* block = FindBlock(foundationId);
    if (!block) continue;
    UpdateBlockVisuals(*block);
    // A block that gets built while it is selected needs its outline now, because
    // UpdateHighlightedBlock returns early as long as the selection stays the same.
    if (FindBlock(_lastSelectedModule) == block && !block->IsHighlighted) block->SetHighlighted(block->IsBuilt);
  }
}

// --- Cameras and previews

void ShelterModulesVisual::OnUiWindowInteract(const meta::UiWindowInteractEventArgs& eventArgs) {
  // Only the listed windows use the module cameras. Others must not end a preview or switch
  // cameras when they open or close.
  if (std::ranges::find(_viewsWithModuleCameraInteraction, eventArgs.WindowId) ==
      _viewsWithModuleCameraInteraction.end())
    return;
  _moduleCameraInteractionActive = eventArgs.InteractionType == meta::UiWindowInteractionType::Open;
  if (_moduleCameraInteractionActive) {
    ActivateBaseModuleCamera();
  } else {
    // Closing the window puts the previewed module back to its real level, as well as switching
    // the cameras off.
    ResetModulePreview();
    DeactivateAllModuleCameras();
  }
}

void ShelterModulesVisual::ActivateBaseModuleCamera() {
  if (_baseModuleCamera) _baseModuleCamera->SetActive(true);
  PublishCameraChanged(true);
}

void ShelterModulesVisual::DeactivateAllModuleCameras() {
  if (_baseModuleCamera) _baseModuleCamera->SetActive(false);
  for (const ShelterBlock& block : _shelterBlocks)
    for (const auto& visual : block.ModulesVisual) visual->SetModuleCameraEnabled(false);
  PublishCameraChanged(false);
}

void ShelterModulesVisual::PublishCameraChanged(bool isActive) const {
  // Without an event manager nobody is told. That is the case before InjectFrom, when OnCreate
  // switches the cameras off.
  if (_eventManager) _eventManager->Publish(ShelterModuleCameraChangedEventArgs(isActive));
}

void ShelterModulesVisual::OnShelterModuleSelected(const meta::ShelterModuleInfoSelectedEventArgs& eventArgs) {
  // Selections count only while one of the camera windows is open; otherwise the module's camera
  // would take over the normal view.
  if (!_moduleCameraInteractionActive) return;
  const UniqueId& moduleId = eventArgs.ShelterModuleId;
  // An empty id means that nothing is selected: the preview ends, but the cameras stay as they
  // are.
  if (moduleId.IsEmpty()) return ResetModulePreview();
  for (const auto& visual : _modulesVisuals) visual->SetModuleCameraEnabled(visual->ModuleFoundationId() == moduleId);
  // Has to run before the new id is stored, since it finds the module to restore through
  // _cameraInteractionSelectedModule.
  ResetModulePreview();
  const ShelterModuleComponent* module = _modulesManager->TryGetShelterModuleComponent(moduleId);
  // At the highest level there is nothing to preview. The module's camera is on already, so the
  // player still sees the module itself.
  if (module && _modulesManager->IsMaxLevelReached(*module)) return;
  _cameraInteractionSelectedModule = moduleId;
  if (const ShelterBlock* block = FindBlock(moduleId)) block->SetPreviewVisible(true);
  // A negative level asks for the next one: a module at level 2 previews 3, and one without a
  // known level previews 1. A level of 0 or more is taken as it is.
  if (ShelterModuleVisual* visual = GetModuleVisual(moduleId))
    visual->ShowModulePreview(eventArgs.Level >= 0 ? eventArgs.Level : GetKnownLevel(moduleId) + 1);
}

// Brings back the ruins if the block isn't built, and the module's known level. UpdateModuleVisual
// also stops a preview that still waits for the camera, so it can't appear after the reset.
void ShelterModulesVisual::ResetModulePreview() {
  if (const ShelterBlock* block = FindBlock(_cameraInteractionSelectedModule)) block->SetPreviewVisible(false);
  if (ShelterModuleVisual* visual = GetModuleVisual(_cameraInteractionSelectedModule))
    visual->UpdateModuleVisual(GetKnownLevel(_cameraInteractionSelectedModule));
  // Forgets the module, so that a second reset doesn't touch it again.
  _cameraInteractionSelectedModule = UniqueId::Empty;
}

// --- Quest guidelines

void ShelterModulesVisual::UpdateGuidelines() const {
  for (const QuestShelterModuleGuideline& guideline : _modulesGuidelines) {
    SceneObject* marker = guideline.ShelterModuleGuideline.Get();
    if (!marker) continue;
    // Each marker is set from the current alerts, on or off, so one whose alert is gone disappears
    // on the next update. Guidelines without a marker object are passed over.
    marker->SetActive(_alertNotificationManager->HasAlert<meta::QuestShelterModuleGuidelineNotificationData>(
        [&](const meta::QuestShelterModuleGuidelineNotificationData& data) {
          return data.ShelterModuleFoundationId == guideline.ShelterModuleFoundationId;
        }));
  }
}

}  // namespace battle
