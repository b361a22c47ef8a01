#include "battle/raid/InteractionPrompt.h"

#include "battle/character/CharacterInteractions.h"
#include "battle/character/CharacterState.h"
#include "battle/input/InputManager.h"
#include "battle/input/SampleUserInputSystem.h"
#include "battle/items/ItemEntityComponents.h"
#include "battle/localization/LocalizedTexts.h"
#include "battle/locomotion/Ladders.h"
#include "battle/raid/InGameUiController.h"
#include "battle/session/BattleSession.h"
#include "battle/world/Doors.h"
#include "battle/world/InteractionUtils.h"
#include "battle/world/Interactions.h"
#include "engine/locale/LocalizedString.h"
#include "items/components/BaseComponent.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

std::string_view KeyOf(const engine::World& world, Entity object, int32_t action) {
  switch (action) {
    case InteractionAction::kInspect:
      return "inspect";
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
    return networkDoor && networkDoor->Locked ? "locked-door" : "use-door";
  }
  return world.Has<Ladder>(object) ? "climb" : "use";
}

std::string TextFor(const engine::World& world, Entity object, int32_t action) {
  const auto* link = world.Get<ItemLink>(object);
  const auto* base = link && link->Item ? link->Item->GetComponent<items::BaseComponent>() : nullptr;
  engine::LocalizedString text("Raid", std::string(KeyOf(world, object, action)));
  text.SetArguments({base ? TextOf(base->LocalizedName()) : std::string()});
  return text.Text();
}

}  // namespace

InteractionPrompt::InteractionPrompt(const Services& services)
    : _services(services),
      _characters(services.World.NewQuery().All<net::UnderPlayerControlTag, CharacterLookingAt, CharacterState>()),
      _clicks(services.Screen.ActionClicked.Subscribe([this] { _isClicked = true; })) {}

void InteractionPrompt::Update() {
  const engine::World& world = _services.World;
  const GameplayUiActions& keys = _services.InputManager.InputActions().GameplayUI;
  const bool isFirstChosen = std::exchange(_isClicked, false) || keys.Action.TriggeredThisFrame();
  auto& input = *_services.World.Find<SampleUserInputSystem>();
  const Entity character = _characters.First();
  const auto* state = world.Get<CharacterState>(character);
  const bool isBusy = state && state->Action == CharacterBase::Action::PerformingInteraction;
  input.SetActionFinished(isBusy && isFirstChosen);
  if (isBusy) return _services.Screen.ShowAction(engine::LocalizedString("Raid", "finish-action").Text());

  const Entity object = state ? world.Get<CharacterLookingAt>(character)->InteractiveObject : Entity();
  if (!world.Exists(object) || state->Action != CharacterBase::Action::None) return _services.Screen.ShowAction({});
  const std::vector<int32_t> actions = InteractionUtils::GetPossibleInteractionActions(
      world, character, _services.BattleSession.GetPlayerEquipment(world.Get<net::PlayerId>(character)->Value), object);
  if (actions.empty()) return _services.Screen.ShowAction({});
  _services.Screen.ShowAction(TextFor(world, object, actions[0]));
  const bool chosen[] = {isFirstChosen, keys.SecondAction.TriggeredThisFrame(), keys.ThirdAction.TriggeredThisFrame()};
  for (size_t i = 0; i < std::min(actions.size(), std::size(chosen)); ++i)
    if (chosen[i]) return input.AddInteractiveObjectActionIndex(actions[i]);
}

}  // namespace battle
