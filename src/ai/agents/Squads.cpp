/*
 * Delivers signals from one bot to another and manages the membership of squads. Each member
 * shares ownership of its squad, while the squad holds plain pointers to its members, so an agent
 * has to leave before it is destroyed. The leader is fixed for the squad's whole life.
 */
#include "ai/agents/Squads.h"

#include <algorithm>

#include "ai/agents/AIAgent.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"

namespace ai {

static const engine::Logger kLog = engine::Logger::Get("AISquad");

// --- Signals

void SendAiSignalGameEventArgs::Describe(engine::TypeBuilder<SendAiSignalGameEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

AISignal::AISignal(std::weak_ptr<AIAgent> owner, std::shared_ptr<const ISignalHandler> signalHandler, float distance)
    : _owner(std::move(owner)), _signalHandler(std::move(signalHandler)), _distance(distance) {}

// Fails without calling the handler when the owner is gone or too far away. A distance of zero
// means no limit; with 10, a receiver exactly 10 away is already out of reach.
bool AISignal::TryHandleSignal(AIAgent& receiver) {
  const std::shared_ptr<AIAgent> owner = Owner();
  if (!owner) return false;
  if (_distance != 0 && !(engine::Distance(owner->Controller.Position, receiver.Controller.Position) < _distance))
    return false;
  _handled = _signalHandler->Handle(*owner, receiver);
  return _handled;
}

// --- Squads

std::shared_ptr<AISquad> AISquad::Create(AIAgent& leader) {
  std::shared_ptr<AISquad> squad(new AISquad(leader));
  // Has to follow the creation of the shared pointer, because AddMember calls shared_from_this.
  squad->AddMember(leader);
  return squad;
}

const AISettingsData::SquadSettingsData& AISquad::Settings() const {
  return _leader.Settings.SquadSettings;
}

void AISquad::AddMember(AIAgent& member) {
  _membersList.push_back(&member);
  member.Squad = shared_from_this();
}

// The leader's own distance is zero, so it is never chosen. Null and zero mean that no member
// stands apart from it; on a tie, the earlier member wins.
AIAgent* AISquad::GetFarthestMember(float& farthestDistance) const {
  AIAgent* farthest = nullptr;
  farthestDistance = 0;
  for (AIAgent* member : _membersList) {
    const float distance = engine::Distance(member->Controller.Position, _leader.Controller.Position);
    if (distance <= farthestDistance) continue;
    farthestDistance = distance;
    farthest = member;
  }
  return farthest;
}

void AISquad::LeaveSquad(AIAgent& member) {
  const auto found = std::ranges::find(_membersList, &member);
  if (found == _membersList.end()) {
    kLog.Warn("Can't leave the squad in which I am not a member");
    return;
  }
  // The leader can't be replaced, so its leaving ends the squad for everyone.
  if (&member == &_leader) return DisbandSquad();
  _membersList.erase(found);
  member.Squad.reset();
}

void AISquad::DisbandSquad() {
  const std::shared_ptr<AISquad> self = shared_from_this();  // only the members keep the squad alive
  // The list is emptied first, so the squad has no members left while their pointers are reset.
  for (AIAgent* member : std::exchange(_membersList, {})) member->Squad.reset();
}

}  // namespace ai
