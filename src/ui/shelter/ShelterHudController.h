#pragma once

#include <string>

#include "core/events/EventManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskOwner.h"
#include "ui/shelter/ShelterHudView.h"

namespace battle {
class ClientMetaQuestManager;
}
namespace engine {
class Canvas;
}
namespace meta {
class Account;
class IMapSettingsDataRepository;
}  // namespace meta

namespace ui {

// Shows the player at home who they are, what their quests want of them, and the button that leads to a raid. It comes
// up as soon as its picture is loaded and goes with this.
class ShelterHudController final : public engine::TaskOwner {
 public:
  ShelterHudController(core::EventManager& eventManager, const meta::Account& account,
                       const battle::ClientMetaQuestManager& questManager,
                       const meta::IMapSettingsDataRepository& mapSettingsDataRepository, engine::Canvas& baseCanvas);
  ~ShelterHudController();

 private:
  enum class State : uint8_t { AtHome, Searching, Leaving };

  void SubscribeToMatchmaking();
  void UpdateAccount();
  void UpdateQuests();
  void SetState(State state, std::string_view message = {});
  void OnPlayClick();

  core::EventManager& _eventManager;
  const meta::Account& _account;
  const battle::ClientMetaQuestManager& _questManager;
  std::string _mapName;  // where the button leads; empty when no map is open to players
  ShelterHudViewData _viewData;
  const engine::Subscription _playClicks;
  engine::Ref<engine::SceneObject> _object;
  State _state = State::AtHome;
};

}  // namespace ui
