/*
 * Loads the shelter's screen and then keeps it up to date from events. Account and quest events
 * rebuild their whole text from the current account and quest manager, not from what the event
 * carries. Matchmaking events and clicks move a single state, which decides the button's label and
 * whether it can be pressed. The button itself only publishes requests; their outcome comes back
 * as matchmaking events.
 */
#include "battle/shelter/ShelterHudController.h"

#include <algorithm>

#include "battle/localization/CurrencyTexts.h"
#include "battle/localization/LocalizedTexts.h"
#include "battle/photostudio/PhotoStudioManager.h"
#include "battle/scene/AssetLoadUtils.h"
#include "battle/shelter/ClientMetaQuestManager.h"
#include "battle/shelter/MatchmakingEvents.h"
#include "battle/shelter/ShelterHudView.h"
#include "core/events/GameEvents.h"
#include "engine/log/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Widgets.h"
#include "meta/account/Account.h"
#include "meta/account/AccountEvents.h"
#include "meta/maps/MapSettingsData.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestUtils.h"

namespace battle {

namespace {

const engine::Logger _logger = engine::Logger::Get("ShelterHudController");
constexpr const char* kAddress = "UI/Screens/ShelterHudView";

}  // namespace

ShelterHudController::ShelterHudController(core::EventManager& eventManager, const meta::Account& account,
                                           const ClientMetaQuestManager& questManager,
                                           const meta::IMapSettingsDataRepository& mapSettingsDataRepository,
                                           PhotoStudioManager& photoStudio)
    : _eventManager(eventManager), _account(account), _questManager(questManager), _photoStudio(photoStudio) {
  const auto& maps = mapSettingsDataRepository.GetAllData();
  // The first map with ShowOnGlobalMap wins: if the second and fourth have it, the second is
  // taken. With none the name stays empty, and SetState keeps the button disabled.
  const auto map = std::ranges::find_if(maps, [](const auto& settings) { return settings->ShowOnGlobalMap; });
  if (map != maps.end()) _mapName = (*map)->MapName;
  AssetLoadUtils::InstantiateWithCallback(*this, kAddress, [this](engine::SceneObject& object) { Initialize(object); });
}

ShelterHudController::~ShelterHudController() {
  // Comes first, so that a load still under way can't call Initialize on an object that is going
  // away.
  EndTasks();
  // Every subscription below uses this as its key, so one call removes them all.
  _eventManager.UnsubscribeByKey(this);
  const ShelterHudView* view = _view.Get();
  // The click handler captures this and was added with the view as its key, so it is removed
  // before the instance is released.
  if (engine::Button* button = view ? view->PlayButton() : nullptr) button->OnClick().Remove(view);
  if (_object) AssetLoadUtils::ReleaseInstance(_object);
}

void ShelterHudController::Initialize(engine::SceneObject& object) {
  // Set before the view is looked for, so the destructor releases the instance even when the view
  // is missing.
  _object = &object;
  if (const auto* canvas = object.Find<engine::Canvas>()) _photoStudio.LinkBaseCanvas(*canvas);
  const ShelterHudView* view = object.Find<ShelterHudView>();
  // Nothing is subscribed yet at this point, so a screen without a view gets no updates at all.
  if (!view) return _logger.Error("The screen of the shelter lacks its view");
  _view = view;
  if (engine::Button* button = view->PlayButton()) button->OnClick().Add(view, [this] { OnPlayClick(); });

  _eventManager.Subscribe<core::AccountBalanceChangedEventArgs>([this](const auto&) { UpdateAccount(); }, this);
  _eventManager.Subscribe<meta::AccountExperienceChangedEventArgs>([this](const auto&) { UpdateAccount(); }, this);
  _eventManager.Subscribe<meta::QuestInfoChangedEventArgs>([this](const auto&) { UpdateQuests(); }, this);
  SubscribeToMatchmaking();
  // Events only tell of changes, so the first texts and the first state are set by hand.
  UpdateAccount();
  UpdateQuests();
  SetState(State::AtHome);
}

void ShelterHudController::SubscribeToMatchmaking() {
  // A raid that was found and a cancellation that came too late end alike: the player is leaving,
  // and the button no longer reacts.
  _eventManager.Subscribe<MatchmakingSuccessfulEventArgs>(
      [this](const auto&) { SetState(State::Leaving, "raid-found"); }, this);
  _eventManager.Subscribe<MatchmakingCancellationFailedEventArgs>(
      [this](const auto&) { SetState(State::Leaving, "too-late-to-cancel"); }, this);
  _eventManager.Subscribe<MatchmakingCanceledEventArgs>([this](const auto&) { SetState(State::AtHome); }, this);
  _eventManager.Subscribe<MatchmakingFailedEventArgs>([this](const auto&) { SetState(State::AtHome, "no-raid-found"); },
                                                      this);
}

void ShelterHudController::UpdateAccount() const {
  const ShelterHudView* view = _view.Get();
  if (!view) return;
  view->SetAccount(_account.GetNickname() + "   " + TextOf("ShelterHud", "level") + " " +
                   std::to_string(_account.GetLevel()) + "   " +
                   CurrencyTypeUtils::GetAsString(_account.GetCurrenciesAsPriceDto()));
}

void ShelterHudController::UpdateQuests() const {
  const ShelterHudView* view = _view.Get();
  if (!view) return;
  std::string text;
  for (const meta::QuestPtr& quest : _questManager.GetQuestInfo().ActiveQuests) {
    // Shadow quests run like the others but are kept from the player.
    if (quest->IsShadowQuest()) continue;
    text += "<b>" + TextOf(quest->Data->LocalizedName) + "</b>\n";
    const core::LocalizedReference task = meta::QuestUtils::GetActiveStageDescription(*quest);
    // A stage without a description of its own falls back to that of the whole quest.
    text += TextOf(task.IsEmpty() ? quest->Data->LocalizedDescription : task) + "\n\n";
  }
  view->SetQuests(std::move(text));
}

void ShelterHudController::SetState(State state, std::string_view message) {
  // Kept even without a view, since OnPlayClick decides by it.
  _state = state;
  const ShelterHudView* view = _view.Get();
  if (!view) return;
  // With a map, AtHome gives an enabled "to-battle" and Searching an enabled "cancel"; Leaving
  // keeps the "cancel" label but disables it. Without a map the button is disabled in every state.
  view->SetPlayButton(TextOf("ShelterHud", state == State::AtHome ? "to-battle" : "cancel"),
                      state != State::Leaving && !_mapName.empty());
  // A state set without a message clears the line, which is how "searching" disappears after a
  // cancellation.
  view->SetMessage(message.empty() ? std::string() : TextOf("ShelterHud", message));
}

void ShelterHudController::OnPlayClick() {
  // The state stays Searching until matchmaking answers that the search was canceled or that it
  // was too late.
  if (_state == State::Searching) return _eventManager.Publish(CancelToBattleButtonClickedEventArgs());
  // Set before publishing: a handler may answer at once, for instance with a failure, and its
  // state must not be overwritten by Searching.
  SetState(State::Searching, "searching");
  _eventManager.Publish(ToBattleButtonClickedEventArgs(_mapName));
}

}  // namespace battle
