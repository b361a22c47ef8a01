#pragma once

#include <string>

#include "core/events/EventManager.h"
#include "engine/scene/Ref.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskOwner.h"

namespace meta {
class Account;
class IMapSettingsDataRepository;
}  // namespace meta

namespace battle {

class ClientMetaQuestManager;
class PhotoStudioManager;
class ShelterHudView;

// Shows the player at home who they are, what their quests want of them, and the button that leads to a raid. It comes
// up as soon as its picture is loaded and goes with this.
class ShelterHudController final : public engine::TaskOwner {
 public:
  ShelterHudController(core::EventManager& eventManager, const meta::Account& account,
                       const ClientMetaQuestManager& questManager,
                       const meta::IMapSettingsDataRepository& mapSettingsDataRepository,
                       PhotoStudioManager& photoStudio);
  ~ShelterHudController();

 private:
  enum class State : uint8_t { AtHome, Searching, Leaving };

  void Initialize(engine::SceneObject& object);
  void SubscribeToMatchmaking();
  void UpdateAccount() const;
  void UpdateQuests() const;
  void SetState(State state, std::string_view message = {});
  void OnPlayClick();

  core::EventManager& _eventManager;
  const meta::Account& _account;
  const ClientMetaQuestManager& _questManager;
  PhotoStudioManager& _photoStudio;
  std::string _mapName;  // where the button leads; empty when no map is open to players
  engine::Ref<engine::SceneObject> _object;
  engine::Ref<const ShelterHudView> _view;
  State _state = State::AtHome;
};

}  // namespace battle
