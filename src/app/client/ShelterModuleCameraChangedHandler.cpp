/*
 * Reacts to the module camera's event by switching the visuals of the players' figures: off when
 * the camera becomes active, on when it stops. Renderers and the root bone are switched one by
 * one, while the figure object itself isn't touched.
 */
#include "app/client/ShelterModuleCameraChangedHandler.h"

#include "battle/rules/character/CharacterVisualRepresentation.h"
#include "battle/rules/home/ShelterModulesVisual.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

namespace app {

ShelterModuleCameraChangedHandler::ShelterModuleCameraChangedHandler(core::EventManager& eventManager,
                                                                     const battle::BattleSession& battleSession)
    : _eventManager(eventManager), _battleSession(battleSession) {
  _eventManager.Subscribe<battle::ShelterModuleCameraChangedEventArgs>(
      [this](const auto& changed) { SetVisualsVisible(!changed.IsActive); }, this);
}

ShelterModuleCameraChangedHandler::~ShelterModuleCameraChangedHandler() {
  _eventManager.UnsubscribeByKey(this);
}

void ShelterModuleCameraChangedHandler::SetVisualsVisible(bool value) const {
  _battleSession.TraversePlayers([&](const battle::BattleSession::Player& player) {
    const engine::SceneObject* figure = battle::FindCompanion(_battleSession.EntityManager(), player.Entity);
    if (!figure) return;
    // Goes through the direct children; one without a renderer is passed over.
    for (size_t i = 0; i < figure->ChildCount(); ++i)
      if (auto* renderer = figure->Child(i).Find<engine::Renderer>()) renderer->SetEnabled(value);
    const auto* representation = figure->Find<battle::CharacterVisualRepresentation>();
    // The bones are switched as an object, not through a renderer. A figure without a
    // representation or a root bone is left as it is.
    if (representation && representation->RootBone()) representation->RootBone()->SetActive(value);
  });
}

}  // namespace app
