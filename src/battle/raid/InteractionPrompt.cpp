/*
 * Decides each frame what the player can do with the object in view, shows it and carries out the
 * choice. Update first deals with a character that is dead or already busy, then looks for an item
 * to take out of a searched container, and last offers the object's own actions. Taking is
 * executed as an item operation on the session, while the other actions go into the sampled user
 * input. Clicks on the screen arrive between updates and wait in a flag for the next one.
 */
#include "battle/raid/InteractionPrompt.h"

#include "battle/client/localization/LocalizedTexts.h"
#include "battle/raid/InGameUiController.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterState.h"
#include "battle/rules/control/SampleUserInputSystem.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/Doors.h"
#include "battle/rules/world/InteractionUtils.h"
#include "battle/rules/world/Interactions.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BaseComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/containers/IItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

// The action decides first. Only for actions without a text of their own does the kind of object
// count: door, then ladder, then anything else.
std::string_view KeyOf(const engine::World& world, Entity object, int32_t action) {
  switch (action) {
    case InteractionAction::kInspect:
      return world.Has<IsCharacterTag>(object) ? "inspect-body" : "inspect";
    case InteractionAction::kPickUp:
      return "pick-up";
    case InteractionAction::kDissect:
      return "dissect";
    case InteractionAction::kSwapFirst:
    case InteractionAction::kSwapSecond:
      return "swap";
    default:
      break;
  }
  if (const auto* door = world.Get<NetworkDoorLink>(object)) {
    const auto* networkDoor = world.Get<NetworkDoor>(door->NetworkDoor);
    // A door whose network door isn't there reads as an unlocked one.
    return networkDoor && networkDoor->Locked ? "locked-door" : "use-door";
  }
  return world.Has<Ladder>(object) ? "climb" : "use";
}

// An object without an item or a base component gives an empty name, which is still passed to the
// text as its argument.
std::string TextFor(const engine::World& world, Entity object, int32_t action) {
  const auto* link = world.Get<ItemLink>(object);
  const auto* base = link && link->Item ? link->Item->GetComponent<items::BaseComponent>() : nullptr;
  return TextOf("Raid", KeyOf(world, object, action), {base ? TextOf(base->LocalizedName()) : std::string()});
}

// When this is true, the object has a link, an item and a container, so callers may use them
// without further tests.
bool IsSearched(const engine::World& world, Entity object) {
  const auto* link = world.Get<ItemLink>(object);
  return link && link->Item && link->Item->IsContainer() && link->Item->Container()->IsInspected();
}

}  // namespace

// Out of a container or off a body that he has searched; weapons are taken whole. Shows what it is.
items::ItemOperationPtr InteractionPrompt::FindItemToTake(Entity object) const {
  if (!IsSearched(_services.World, object)) return nullptr;
  if (_services.World.Get<ItemLink>(object)->Item->HasComponent<items::FirearmComponent>()) return nullptr;
  const items::IItemsContainer& container = *_services.World.Get<ItemLink>(object)->Item->Container();
  // Shows the text as soon as a way to take the item is found. A result that isn't null therefore
  // means that the screen is up to date, and Update shows nothing more.
  const auto take = [&](const items::Item& item) -> items::ItemOperationPtr {
    items::ItemOperationPtr taking = container.CanRemoveItem(item) ? FindWayToTake(item) : nullptr;
    const auto* base = item.GetComponent<items::BaseComponent>();
    if (taking)
      _services.Screen.ShowAction(TextOf("Raid", "take", {base ? TextOf(base->LocalizedName()) : std::string()}));
    return taking;
  };
  for (const items::Item& item : container.GetItems(false)) {
    if (items::ItemOperationPtr taking = take(item)) return taking;
    // Goes one level deeper, into containers that have been searched too. If a bag on a body can't
    // be taken whole, the things in it are offered instead; bags within that bag aren't opened.
    if (!item.IsInspectable() || !item.Container()->IsInspected()) continue;
    for (const items::Item& inside : item.Container()->GetItems(false))
      if (items::ItemOperationPtr taking = take(inside)) return taking;
  }
  return nullptr;
}

// Worn if there is a slot for it, else carried, as the chips of others always are.
items::ItemOperationPtr InteractionPrompt::FindWayToTake(const items::Item& item) const {
  const BattleSession& session = _services.BattleSession;
  const items::Equipment* equipment = session.GetPlayerEquipment(session.GetLocalPlayerId());
  if (!equipment) return nullptr;
  const bool isChip = item.HasComponent<items::AuthenticatorChipComponent>();
  // A chip skips the slots by getting no index. For other items a free slot is only a first
  // choice: if the operation can't be executed, the search goes on with the containers below.
  if (const std::optional<int32_t> slotIndex = isChip ? std::nullopt : equipment->CanEquipItem(item)) {
    auto equipping = std::make_shared<items::EquipItemOperation>(item.Id(), equipment->Id(), *slotIndex);
    if (session.ItemsOperationProcessor().CanExecute(*equipping)) return equipping;
  }
  // Takes the first worn container that accepts the item. Firearms are containers as well, but
  // nothing is to be put away in them.
  for (const auto& [slotIndex, worn] : equipment->GetEquippedItems()) {
    if (!worn.IsContainer() || worn.HasComponent<items::FirearmComponent>()) continue;
    auto adding = std::make_shared<items::AddItemOperation>(item.Id(), worn.Id(), items::Cell::None, false);
    if (session.ItemsOperationProcessor().CanExecute(*adding)) return adding;
  }
  return nullptr;
}

InteractionPrompt::InteractionPrompt(const Services& services)
    : _services(services),
      _characters(services.World.NewQuery().All<net::UnderPlayerControlTag, CharacterLookingAt, CharacterState>()),
      _clicks(services.Screen.ActionClicked.Subscribe([this] { _isClicked = true; })) {}

void InteractionPrompt::Update() {
  const engine::World& world = _services.World;
  const GameplayUiActions& keys = _services.InputManager.InputActions().GameplayUI;
  // The exchange stands first so that it always runs: a click is used up in this update even if
  // the key was pressed too or nothing is on offer, and can't trigger a later action.
  const bool isFirstChosen = std::exchange(_isClicked, false) || keys.Action.TriggeredThisFrame();
  auto& input = *_services.World.Find<SampleUserInputSystem>();
  const Entity character = _characters.First();
  const auto* state = world.Get<CharacterState>(character);
  const bool isBusy = state && state->Action == CharacterBase::Action::PerformingInteraction;
  const bool isWorking = state && state->Action == CharacterBase::Action::PerformingContinuousOperation;
  // Choosing the first action while one is under way ends it; this is the press that the text
  // "finish-action" below asks for.
  if ((isBusy || isWorking) && isFirstChosen) input.SetActionFinished(true);  // it releases itself
  if (world.Has<IsDeadState>(character)) return _services.Screen.ShowAction({});
  if (isBusy) return _services.Screen.ShowAction(TextOf("Raid", "finish-action"));
  if (isWorking) return _services.Screen.ShowAction({});  // the screen shows its progress

  const Entity object = state ? world.Get<CharacterLookingAt>(character)->InteractiveObject : Entity();
  // Without a state the object is an empty entity, and the first test must end the method before
  // the state is read.
  if (!world.Exists(object) || state->Action != CharacterBase::Action::None) return _services.Screen.ShowAction({});
  const std::vector<int32_t> actions = InteractionUtils::GetPossibleInteractionActions(
      world, character, _services.BattleSession.GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value), object);
  if (actions.empty()) return _services.Screen.ShowAction({});
  // Taking an item replaces the object's own actions; the second and third key do nothing
  // meanwhile.
  if (const items::ItemOperationPtr taking = FindItemToTake(object)) {
    if (isFirstChosen) _services.BattleSession.ItemsOperationProcessor().Execute(taking);
    return;
  }
  // Searching again would gain nothing, so only the text is shown and no key is passed on.
  if (actions[0] == InteractionAction::kInspect && IsSearched(world, object))
    return _services.Screen.ShowAction(TextOf("Raid", "nothing-to-take"));
  // Names only the first action, although the keys below reach up to three.
  _services.Screen.ShowAction(TextFor(world, object, actions[0]));
  const bool chosen[] = {isFirstChosen, keys.SecondAction.TriggeredThisFrame(), keys.ThirdAction.TriggeredThisFrame()};
  const bool isCharacter = world.Has<IsCharacterTag>(object);  // of those the server has to be told
  // Set on each pass, so that -1 clears the id of a character looked at before.
  input.SetTargetPlayerId(isCharacter ? world.Get<net::PlayerId>(object)->Value : -1);
  // Bounded by both lengths: with two possible actions the third key is ignored. If several keys
  // are pressed in one frame, the lowest index wins and only that action is sent.
  for (size_t i = 0; i < std::min(actions.size(), std::size(chosen)); ++i)
    if (chosen[i]) return input.AddInteractiveObjectActionIndex(actions[i]);
}

}  // namespace battle
