/*
 * Connects one character's state to the HUD view and its helper controllers, from InitializeFrom
 * until Shutdown. OnUpdate polls the data provider each frame for the interaction, the stun and
 * the hits, while SparseTick refreshes the bars, the weapon, the armor and the repair buttons less
 * often. Events of the items and the equipment reach the weapon strip and the message controller
 * between those two. HandleInput turns keys into map input, list actions or a short answer why
 * nothing happens. These paths rest on the optional _character, and the weapon strip and the
 * repair actions live exactly as long as it does.
 */
#include "ui/hud/InGameHudController.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/rules/character/CharacterReload.h"
#include "battle/rules/input/InputActions.h"
#include "battle/rules/state/UserCommands.h"
#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsManager.h"
#include "items/model/Item.h"
#include "meta/notifications/ShowPopupNotificationEventArgs.h"
#include "net/session/ISessionServer.h"
#include "ui/hud/HitRegistration.h"
#include "ui/hud/HudTimers.h"
#include "ui/hud/InteractiveObjectActionsListController.h"
#include "ui/hud/NoiseIndicator.h"
#include "ui/hud/SoundVisualization.h"
#include "ui/items/views/item/ItemView.h"
#include "ui/navigation/NavigationSystemController.h"
#include "ui/screens/UiEvents.h"
#include "ui/voices/NpcMessageController.h"

namespace ui {

using items::EquipmentSlotType;

static const engine::Logger kLog = engine::Logger::Get("InGameHudController");

static constexpr float kViewUpdatePeriod = 0.25f;  // seconds between updates of the repair buttons

// Hands the type builder the fields that belong to the described object. The pointers to services
// are missing here because InjectFrom fills them, and the state of a raid is missing because
// InitializeFrom and the updates build it.
void InGameHudController::Describe(engine::TypeBuilder<InGameHudController>& t) {
  t.Base<AbstractController>().Mark(engine::Steps::kUpdate);
  t.Field("_view", &InGameHudController::_view);
  t.Field("_visibilityGroup", &InGameHudController::_visibilityGroup);
  t.Field("_noiseIndicatorController", &InGameHudController::_noiseIndicatorController);
  t.Field("_showSprintController", &InGameHudController::_showSprintController);
  t.Field("_soundVisualizationController", &InGameHudController::_soundVisualizationController);
  t.Field("_actionsList", &InGameHudController::_actionsList);
  t.Field("_navigationSystemController", &InGameHudController::_navigationSystemController);
  t.Field("_exitZoneTimerController", &InGameHudController::_exitZoneTimerController);
  t.Field("_hitRegistrationController", &InGameHudController::_hitRegistrationController);
  t.Field("_noAmmo", &InGameHudController::_noAmmo);
  t.Field("_reloadRequired", &InGameHudController::_reloadRequired);
  t.Field("_dropItemMessage", &InGameHudController::_dropItemMessage);
  t.Field("_notificationSettings", &InGameHudController::_notificationSettings);
  t.Field("_damageReactionMessagesController", &InGameHudController::_damageReactionMessagesController);
}

void InGameHudController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_itemsManager, _photoStudioManager, _eventManager, _npcMessageController, _sparseUpdateManager,
            _interactionDataRepository);
  // Keeps a pointer into the repository's data, so the repository has to outlive this controller.
  _gameplayConstants = &scope.Get<items::IGameplayConstantsDataRepository>().GetData();
  // Has to follow the Get above, which fills the pointer that is dereferenced here.
  _damageReactionMessagesController.InjectFrom(*_npcMessageController);
}

// Replaces the character that is shown now, if there is one. The order matters: the helpers are
// set up first, then the events are subscribed whose handlers use the weapon strip, and the ticks
// start last.
void InGameHudController::InitializeFrom(const Character& character) {
  Shutdown();
  _character.emplace(character);
  const bool isPlayedOffline = character.SessionId == net::SessionInfo::NullSessionId;  // one id for all such raids
  View().SetSessionId(isPlayedOffline ? std::string() : character.SessionId);
  _showSprintController->InitializeFrom(character.DataProvider);
  _soundVisualizationController->InitializeFrom(character.SoundVisualizationDataProvider);
  _noiseIndicatorController->InitializeFrom(character.NoiseIndicatorDataProvider);
  // The list of actions is optional, so each use of it in this class has to check for null first.
  if (_actionsList) _actionsList->InitializeFrom(&character.Equipment, character.DataProvider, character.OnUiEvent);
  // The callback holds back the messages of the NPC while the map is open. It captures this
  // controller, not the character.
  _navigationSystemController->InitializeFrom(character.NavigationDataProvider,
                                              [this](bool isMapOpen) { _npcMessageController->SetWaiting(isMapOpen); });
  // The strip is built anew for each character, since its services are taken from that character's
  // provider and equipment.
  _weaponStrip.emplace(HudWeaponStrip::Services{.View = View(),
                                                .PhotoStudio = *_photoStudioManager,
                                                .DataProvider = character.DataProvider,
                                                .Equipment = character.Equipment,
                                                .ReloadRequired = _reloadRequired,
                                                .NoAmmo = _noAmmo});
  _repairActions.emplace(View(), *_gameplayConstants, character.Equipment, character.RepairScheduler);
  // The counterpart is in SparseTick, which passes no health to the view in the tutorial.
  if (character.IsTutorial) View().HideHealthStatus();
  SubscribeToEvents();
  ShowSupportedActions();
  // SparseTick uses the character, the strip and the repair actions without a check, so it may be
  // registered only once these exist.
  _sparseUpdateManager->Add(*this);
}

// There are two kinds of subscription here: the equipment's is held in _equipmentChanges, while
// those of the event manager are registered with this controller as their key. Shutdown ends both,
// so a handler added here under the same key needs no cleanup of its own.
void InGameHudController::SubscribeToEvents() {
  _equipmentChanges = _character->Equipment.EquipmentChanged().Subscribe(
      [this](const auto&) { _weaponStrip->SetupEquipmentSelector(); });
  // A changed container can alter both what the slots offer and how the container itself looks,
  // hence the two updates.
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& eventArgs) {
        _weaponStrip->SetupEquipmentSelector();
        _weaponStrip->UpdateItemView(eventArgs.ContainerItemId, false);
      },
      this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const items::ItemChangedEventArgs& eventArgs) { _weaponStrip->UpdateItemView(eventArgs.ItemId, true); },
      this);
  _eventManager->Subscribe<meta::ShowPopupNotificationEventArgs>(
      [this](const meta::ShowPopupNotificationEventArgs& eventArgs) {
        engine::LocalizedString text =
            core::LocalizationUtils::CreateLocalizedString(eventArgs.Configuration.LocalizedText);
        // Copies the variables of the event into the text, so that its placeholders are filled
        // before it is shown.
        for (const auto& [name, variable] : eventArgs.Variables) text.Variables().Set(name, variable);
        ShowMessage(eventArgs.Configuration, text, NpcMessageController::kAnswer);
      },
      this);
  _eventManager->Subscribe<items::DropItemEventArgs>(
      [this](const items::DropItemEventArgs& eventArgs) {
        // Only a drop out of the character's own equipment is told. The null configuration makes
        // ShowItemMessage use the short name and the default way to show it.
        if (_character->Equipment.ContainsItem(eventArgs.ItemParentId))
          ShowItemMessage(_dropItemMessage, eventArgs.ItemId, nullptr);
      },
      this);
  _eventManager->Subscribe<items::ItemBrokenEventArgs>(
      [this](const items::ItemBrokenEventArgs& eventArgs) {
        // The configuration is passed on by address as well, because it also decides the icon and
        // the duration of the message.
        const auto& configuration = battle::LocalizationConstantsAsset::Instance()->ItemIsBrokenMessage;
        ShowItemMessage(core::LocalizationUtils::CreateLocalizedString(configuration.LocalizedText), eventArgs.ItemId,
                        &configuration);
      },
      this);
}

// Takes down what InitializeFrom built, and may be called again without effect. The ticks and the
// events end before the strip, the repair actions and the character are destroyed, because their
// handlers dereference these.
void InGameHudController::Shutdown() {
  if (!_character) return;
  _sparseUpdateManager->Remove(*this);
  _eventManager->UnsubscribeByKey(this);
  _equipmentChanges.End();
  _showSprintController->Shutdown();
  _soundVisualizationController->Shutdown();
  _noiseIndicatorController->Shutdown();
  if (_actionsList) _actionsList->Shutdown();
  _navigationSystemController->Shutdown();
  _exitZoneTimerController->SetVisible(false);
  _repairActions.reset();
  _weaponStrip.reset();
  _character.reset();
  _isReloading = false;
  // Without this, the next character's first stamina would be compared with the last one's, and
  // could be announced as a change.
  _depletedStamina.reset();
}

ExitTimerController& InGameHudController::ExitZoneTimerController() const {
  return *_exitZoneTimerController;
}

void InGameHudController::SetVisible(bool value) {
  View().SetVisible(value);
  _showSprintController->SetVisible(value);
  _navigationSystemController->SetVisible(value);
  // Only hiding is passed on to the list. When the HUD is shown again, UpdateInteraction decides
  // whether there is an action to offer.
  if (!value && _actionsList) _actionsList->SetVisible(false);
}

// Changes only the transparency and the reaction to the pointer. The visibility set by SetVisible
// stays as it is, and the updates go on.
void InGameHudController::SetEnabled(bool value) const {
  _visibilityGroup->SetAlpha(value ? 1 : 0);
  _visibilityGroup->SetInteractable(value);
  _visibilityGroup->SetBlocksPointer(value);
}

// --- Messages

void InGameHudController::ShowMessage(const meta::PopupNotificationConfiguration& configuration,
                                      const engine::LocalizedString& text, int32_t priority) const {
  // Without an atlas there is no icon to name, so the overload for plain text is used.
  if (configuration.AtlasName.empty())
    return _npcMessageController->ShowMessage(text, configuration.Duration, priority);
  _npcMessageController->ShowMessage({configuration.AtlasName, configuration.IconName}, text, {},
                                     configuration.Duration, priority);
}

// Puts the item's name into the text as "item-name" and shows it; the text is taken by value
// because it is changed here. The configuration may be null: then the item counts as dropped,
// which selects the short name, the other log text and a message without icon. A dead character
// gets no message.
void InGameHudController::ShowItemMessage(engine::LocalizedString text, const core::UniqueId& itemId,
                                          const meta::PopupNotificationConfiguration* configuration) const {
  if (_character->DataProvider.IsDead()) return;
  const items::Item* item = _itemsManager->Find(itemId);
  const auto* base = item ? item->GetComponent<items::BaseComponent>() : nullptr;
  // An item that is unknown by now, or has no base component, has no name to show, so the message
  // is logged instead.
  if (!base)
    return kLog.Error(configuration ? "Can't find item (ItemId={ItemId})" : "Can't find dropped item with id {ItemId}",
                      itemId);
  const core::LocalizedReference& name = configuration ? base->LocalizedName() : base->LocalizedShortName();
  text.Variables().Set("item-name",
                       std::make_shared<engine::LocalizedString>(core::LocalizationUtils::CreateLocalizedString(name)));
  if (configuration) return ShowMessage(*configuration, text);
  _npcMessageController->ShowMessage(text, -1, 0);
}

// --- Every frame

void InGameHudController::OnUpdate() {
  // Frames also come before InitializeFrom and after Shutdown, when there is no character to ask.
  if (!_character || _character->DataProvider.IsDead()) return;
  UpdateInteraction();
  TellStun();
  UpdateHits();
}

// For about a second, a stunned character neither walks nor fires: the player learns at once why.
void InGameHudController::TellStun() {
  constexpr float kDuration = 1.5f;  // seconds
  const bool isStunned =
      _character->DataProvider.TryGetCharacterAction() == battle::CharacterBase::Action::StunPerforming;
  // The exchange stores the state of every frame and returns the previous one, so only the change
  // to stunned is told. With the states no, yes, yes, no, yes the message appears in the second
  // and the fifth frame.
  if (!std::exchange(_isStunned, isStunned) && isStunned)
    _npcMessageController->ShowMessage(engine::LocalizedString("Hud", "stunned"), kDuration,
                                       NpcMessageController::kAnswer);
}

void InGameHudController::UpdateInteraction() {
  battle::IHudDataProvider& provider = _character->DataProvider;
  const bool isInteracting = provider.IsInteracting();
  bool isHidden = provider.IsInAimDownSightMode();
  // The data of an interaction can ask for the list to be hidden while it runs. If the interaction
  // or its data isn't found, only aiming down the sight hides the list.
  if (const auto interaction = isInteracting ? provider.TryGetInteractionInfo() : std::nullopt)
    if (const auto* data = _interactionDataRepository->TryGetData(interaction->InteractionDataId))
      isHidden = isHidden || data->HideInteractionView;

  const items::ErrorCodes error = provider.PopLastInteractionError();
  // An error is told only when it differs from that of the frame before. CantRepair, CantRepair,
  // None, CantRepair gives a message in the first and the fourth frame, so None has to be stored
  // too.
  if (std::exchange(_lastProcessedError, error) != error && error != items::ErrorCodes::None) {
    const char* missing = error == items::ErrorCodes::CantRepair
                              ? _repairActions->FindWhatIsMissing(provider.GetPlayerHealthDataProvider())
                              : nullptr;
    // For a failed repair, the text about what is missing says more than the error code. When
    // nothing missing is found, the code's own message is shown.
    if (missing)
      _npcMessageController->ShowMessage(engine::LocalizedString("Interactions", missing), -1,
                                         NpcMessageController::kAnswer);
    else
      _npcMessageController->ShowMessage(error, -1, NpcMessageController::kAnswer);
  }

  // Without a list nothing can take the crosshair's place, so it stays visible.
  if (!_actionsList) return View().SetCrosshairVisible(true);
  bool isShown = false;
  if (isHidden || _interactionDisabled) {
    if (_actionsList->IsVisible()) _actionsList->SetVisible(false);
  } else {
    // The list calls back with the chosen action, possibly long after this frame, which is why the
    // lambda captures nothing but the controller.
    isShown = _actionsList->TryShowInteractiveActionView(
        [this](int32_t action, int32_t targetPlayerId) { OnInteractiveAction(action, targetPlayerId); }, isInteracting);
  }
  View().SetInteractiveObjectInView(isShown, _actionsList->IsDynamicPointerAnchorEnabled());
  // A player who fights beside a body or a crate needs the crosshair.
  View().SetCrosshairVisible(!isShown || provider.IsAiming() || _actionsList->IsDimmed());
}

void InGameHudController::OnInteractiveAction(int32_t action, int32_t targetPlayerId) {
  // The crosshair comes back at once, also for -1, which stands for no action and therefore sends
  // no event. The next UpdateInteraction decides anew whether it stays.
  View().SetCrosshairVisible(true);
  if (action == -1) return;
  _character->OnUiEvent({InGameUiEventArgs::EventType::PerformAction, action, targetPlayerId});
  if (_actionsList->IsInputBlock()) _actionsList->SetVisible(false);
}

// Reports registered hits and kills. After a character's death, reports only one more hit on it.
void InGameHudController::UpdateHits() {
  const auto contains = [](const std::vector<engine::Entity>& entities, engine::Entity entity) {
    return std::ranges::find(entities, entity) != entities.end();
  };
  // Passes the same event to both processors through their common interface. In the tutorial only
  // the hit registration gets it, without the spoken reactions.
  const auto tellAll = [this](const auto& tell) {
    tell(static_cast<IDamageEventProcessor&>(*_hitRegistrationController));
    if (!_character->IsTutorial) tell(static_cast<IDamageEventProcessor&>(_damageReactionMessagesController));
  };
  _character->DataProvider.GetRegisteredHits(_registeredHits);
  for (const battle::HudRegisteredHitEvent& hit : _registeredHits) {
    const engine::Entity target = hit.Event.Target;
    if (contains(_ignoredDamageEntities, target)) continue;
    // The hit that puts a dead target on the ignored list is itself still reported. If a target
    // dies in frame 1, its hit in frame 2 is added here and told, and its hit in frame 3 is
    // skipped above.
    if (contains(_killedEntities, target)) _ignoredDamageEntities.push_back(target);
    tellAll([&](IDamageEventProcessor& processor) { processor.AddRegisteredHit(hit.Event); });
  }
  // Kills are read after the hits, so that the hits which arrive together with a kill don't yet
  // count as hits on a dead target.
  _character->DataProvider.GetRegisteredKills(_registeredKills);
  for (const battle::IsDeadEvent& kill : _registeredKills) {
    _killedEntities.push_back(kill.Dead);
    tellAll([&](IDamageEventProcessor& processor) { processor.AddRegisteredKill(kill); });
  }
}

// --- Ten times a second

void InGameHudController::SparseTick(float deltaTime) {
  battle::IHudDataProvider& provider = _character->DataProvider;
  _weaponStrip->SetActiveEquipment(provider.GetActiveEquipmentId(), false);
  const bool isReloading = provider.IsReloading();
  // The reload's data is fetched once, when the reload starts, and is kept after it ends.
  // ReloadingInfo therefore describes the latest reload, and IsReloading tells whether it still
  // runs.
  if (std::exchange(_isReloading, isReloading) != isReloading && isReloading) _reloadingInfo = provider.GetReloadInfo();
  UpdateStamina(deltaTime);
  UpdateWeapon(deltaTime);
  if (!_character->IsTutorial) View().SetHealth(provider.GetPlayerHealthDataProvider());
  UpdateArmor();
  _sinceRepairActions += deltaTime;
  // With ticks of 0.1 seconds the sum passes 0.25 at the third tick, so the buttons are updated
  // about every 0.3 seconds.
  if (_sinceRepairActions > kViewUpdatePeriod) {
    _sinceRepairActions = 0;
    _repairActions->SetBodyStatusRepairActions(provider, _isRestarting);
    View().SetThrowAction(!provider.GetActiveThrowableId().IsEmpty());
  }
  _weaponStrip->UpdateThrowableSlot();
}

void InGameHudController::UpdateStamina(float deltaTime) {
  const battle::IHudDataProvider& provider = _character->DataProvider;
  const battle::ArmsStaminaState& arms = provider.GetArmsStaminaState();
  const battle::LegsStaminaState& legs = provider.GetLegsStaminaState();
  View().SetArmsStamina(arms, provider.IsFirstPersonAimDownSightSupported(), deltaTime);
  View().SetLegsStamina(legs, deltaTime);
  const auto& constants = *battle::LocalizationConstantsAsset::Instance();
  // The bars above are updated in any case; only the messages depend on the settings.
  if (!_notificationSettings || !_notificationSettings->ShowStaminaDepleted) return;
  const std::pair depleted(legs.IsDepleted(), arms.Stamina == 0);
  // On the first tick there is no previous state, so value_or takes the current one and nothing is
  // told. Legs that go from (false, false) to (true, false) give one message, and the next comes
  // only after they have recovered.
  const std::pair previous = std::exchange(_depletedStamina, depleted).value_or(depleted);
  const auto tell = [this](const meta::PopupNotificationConfiguration& configuration) {
    ShowMessage(configuration, core::LocalizationUtils::CreateLocalizedString(configuration.LocalizedText));
  };
  if (depleted.first && !previous.first) tell(constants.LegsStaminaDepleted);
  if (depleted.second && !previous.second) tell(constants.ArmsStaminaDepleted);
}

void InGameHudController::UpdateWeapon(float deltaTime) {
  const battle::IHudDataProvider& provider = _character->DataProvider;
  InGameHudView& view = View();
  view.SetWeaponGlow(provider.GetWeaponGlowData(), deltaTime);
  view.SetIsInAimDownSightMode(provider.IsInAimDownSightMode());
  _weaponStrip->UpdateActiveCrosshair();
  // The supported actions are asked for again on every tick, so the buttons follow a change of the
  // provider's mask.
  ShowSupportedActions();
  view.SetFireMode(provider.GetFireMode());
  view.SetConeOfFire(provider.GetConeOfFire());
  view.SetIsCrouching(provider.IsCrouching());
  view.SetIsAiming(provider.IsAiming());
  view.SetAimPoint(provider.GetAimPoint());
  view.SetFireIsBlocked(provider.IsFireBlocked());
  view.SetAutoShootEnabled(provider.IsAutoShootActive());
  view.SetAimAssistEnabled(provider.IsAimAssistActive());
  view.SetAutoShootBlockedByHipLimitedDistance(provider.IsAutoShootBlockedByHipLimitedDistance());
  if (provider.HasObstacleWarning()) {
    view.SetObstacleWarning(provider.GetObstacleWarningPosition());
  } else {
    view.DisableAllObstacleWarnings();
  }
}

void InGameHudController::UpdateArmor() {
  const items::Equipment& equipment = _character->Equipment;
  const items::Item* body = equipment.GetItemFromSlot(EquipmentSlotType::Armor);
  // The vest counts only when the armor slot is empty. With neither, the view gets null for the
  // body, as it does for a missing helmet.
  if (!body) body = equipment.GetItemFromSlot(EquipmentSlotType::AssaultVest);
  View().InitializeArmor(equipment.GetItemFromSlot(EquipmentSlotType::Helmet), body);
}

void InGameHudController::ShowSupportedActions() {
  // In the tutorial the buttons are left as they are, whatever the character supports.
  if (_character->IsTutorial) return;
  using enum battle::HudActionsMask;
  const battle::HudActionsMask actions = _character->DataProvider.GetSupportedHudActions();
  View().SetAimingSupported(HasAny(actions, AimDownSight));
  View().SetFireModeSupported(HasAny(actions, FireMode));
  View().SetAmmoReloadSupported(HasAny(actions, Reload));
  View().SetShootButtonsActive(HasAny(actions, Attack));
}

// --- Interactions

bool InGameHudController::HandleInput(const battle::InputActions& inputActions) {
  // Returning false leaves the keys to the caller, as there is no living character to use them.
  if (!_character || _character->DataProvider.IsDead()) return false;
  // Both keys lead to the same interaction, RepairJammed, so the last key pressed is remembered
  // here. TrySetInteraction and the repair buttons need it to tell a restart from the repair of a
  // jam.
  if (inputActions.Gameplay.FastRepairDisabled.TriggeredThisFrame()) _isRestarting = true;
  if (inputActions.Gameplay.FastRepairJammed.TriggeredThisFrame()) _isRestarting = false;
  // Comes before the map and the list because it only gives messages and doesn't use the keys up.
  AnswerKeysInVain(inputActions.Gameplay);
  if (_navigationSystemController->HandleInput(inputActions)) return true;
  if (!_actionsList) return false;
  const battle::GameplayUiActions& actions = inputActions.GameplayUI;
  // Read before Cancel, so that the key press which closes a blocking list still counts as used in
  // this frame.
  const bool isBlocking = _actionsList->IsVisible() && _actionsList->IsInputBlock();
  if (isBlocking && actions.Close.TriggeredThisFrame()) _actionsList->Cancel();
  if (!_actionsList->IsVisible()) {
    const battle::IHudDataProvider& provider = _character->DataProvider;
    // UpdateInteraction hides the list while the character aims down the sight. The key would then
    // do nothing although an object is in reach, so the reason is told.
    if (actions.Action.TriggeredThisFrame() && provider.IsInAimDownSightMode() &&
        provider.GetInteractiveEntity() != engine::Entity())
      Answer("aiming");
    return isBlocking;
  }
  // The numbers are positions in the list: 0 for the first action, 1 for the second and 2 for the
  // third.
  if (actions.Action.TriggeredThisFrame()) _actionsList->InvokeAction(0);
  if (actions.ThirdAction.TriggeredThisFrame()) _actionsList->InvokeAction(2);
  if (actions.SecondAction.TriggeredThisFrame()) _actionsList->InvokeAction(1);
  return isBlocking;
}

bool InGameHudController::IsMapOpen() const {
  return _navigationSystemController->IsMapOpen();
}

// Tells why a key does nothing for which the character lacks something.
void InGameHudController::AnswerKeysInVain(const battle::GameplayActions& actions) const {
  // While the character is busy with another action, the answers below could name the wrong
  // reason, so none is given.
  if (_character->DataProvider.TryGetCharacterAction() != battle::CharacterBase::Action::None) return;
  if (actions.Reload.TriggeredThisFrame()) TellReloadRefusal();
  if (actions.Fire1.TriggeredThisFrame()) TellOfGrinderInHand();
  TellOfEmptyPlaces(actions);
}

void InGameHudController::Answer(const char* text) const {
  _npcMessageController->ShowMessage(engine::LocalizedString("Hud", text), -1, NpcMessageController::kAnswer);
}

void InGameHudController::TellOfEmptyPlaces(const battle::GameplayActions& actions) const {
  // The position of a key has to match that of its slot in kSelectableSlots. The third key has i =
  // 2 and checks kSelectableSlots[2]; a key added here needs a slot there.
  const std::array keys{&actions.EquipSlot1, &actions.EquipSlot2, &actions.EquipSlot3, &actions.EquipSlot4,
                        &actions.EquipSlot5};
  for (size_t i = 0; i < keys.size(); ++i)
    if (keys[i]->TriggeredThisFrame() && !_character->Equipment.GetItemFromSlot(battle::kSelectableSlots[i]))
      Answer("nothing-there");
  if (actions.FastThrow.TriggeredThisFrame() && _character->DataProvider.GetActiveThrowableId().IsEmpty())
    Answer("no-grenades");
}

void InGameHudController::TellOfGrinderInHand() const {
  const items::Item* grinder = _character->Equipment.GetItemFromSlot(EquipmentSlotType::AngleGrinder);
  // Having the grinder in its slot isn't enough: it has to be the active equipment for the fire
  // key to get this answer.
  if (grinder && grinder->Id() == _character->DataProvider.GetActiveEquipmentId()) Answer("grinder-in-hand");
}

void InGameHudController::TellReloadRefusal() const {
  // There is no default, so a refusal without a case of its own would leave the key without an
  // answer.
  switch (_character->DataProvider.GetReloadRefusal(_character->Equipment)) {
    case battle::ReloadRefusal::None:
      return;
    case battle::ReloadRefusal::MagazineIsFull:
      return Answer("magazine-full");
    case battle::ReloadRefusal::NoSpareAmmo:
      return Answer("no-spare-ammo");
    case battle::ReloadRefusal::NoFullerMagazine:
      return Answer("no-fuller-magazine");
    case battle::ReloadRefusal::NoMagazine:
      return Answer("no-magazine");
    case battle::ReloadRefusal::NoRoom:
      return Answer("no-room-to-reload");
  }
}

// Picks the button by the kind of interaction. The false for other kinds tells the caller that
// nothing has been shown and that the progress still needs a place.
bool InGameHudController::TrySetInteraction(items::InteractionId interactionId, float duration, bool canBeCanceled) {
  using enum items::InteractionId;
  switch (interactionId) {
    case Repair:
      View().SetRepairing(duration, canBeCanceled);
      return true;
    case Reloading:
    case ReloadingMagazine:
      View().SetReloading(duration, canBeCanceled);
      return true;
    case RepairJammed:
      // The interaction alone doesn't tell the two buttons apart; the key that HandleInput saw
      // last does.
      _isRestarting ? View().SetRestarting(duration, canBeCanceled) : View().SetRepairJammed(duration, canBeCanceled);
      return true;
    case RepairLeaking:
      View().SetRepairLeaking(duration, canBeCanceled);
      return true;
    default:
      return false;
  }
}

}  // namespace ui
