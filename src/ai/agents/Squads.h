#pragma once

#include <memory>
#include <vector>

#include "ai/settings/AiSettings.h"
#include "core/events/GameEventArgs.h"

// How bots cooperate: signals and squads.
namespace ai {

class AIAgent;

class ISignalHandler {
 public:
  virtual ~ISignalHandler() = default;
  // Called for a bot that hears the signal. Returns whether that bot accepts.
  virtual bool Handle(AIAgent& owner, AIAgent& receiver) const = 0;
};

// A request of a bot to other bots around it. They are asked one after the other, until one accepts.
class AISignal {
 public:
  // The owner may be destroyed before the signal is handled. A distance of 0 means no limit.
  AISignal(std::weak_ptr<AIAgent> owner, std::shared_ptr<const ISignalHandler> signalHandler, float distance);

  std::shared_ptr<AIAgent> Owner() const { return _owner.lock(); }
  bool Handled() const { return _handled; }
  bool TryHandleSignal(AIAgent& receiver);

 private:
  const std::weak_ptr<AIAgent> _owner;
  const std::shared_ptr<const ISignalHandler> _signalHandler;
  const float _distance;
  bool _handled = false;
};

// Sends a signal to all bots.
class SendAiSignalGameEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(SendAiSignalGameEventArgs)
  std::shared_ptr<AISignal> Signal;
};

// A group of bots with a leader. Ends when the leader leaves; the members own the squad.
class AISquad : public std::enable_shared_from_this<AISquad> {
 public:
  // The leader is the first member.
  static std::shared_ptr<AISquad> Create(AIAgent& leader);

  int32_t SquadSize() const { return static_cast<int32_t>(_membersList.size()) - 1; }  // without the leader
  const AISettingsData::SquadSettingsData& Settings() const;

  void AddMember(AIAgent& member);
  // The member with the greatest distance from the leader. Null when all members are at the leader's position.
  AIAgent* GetFarthestMember(float& farthestDistance) const;
  void LeaveSquad(AIAgent& member);
  void DisbandSquad();

 private:
  explicit AISquad(AIAgent& leader) : _leader(leader) {}

  AIAgent& _leader;
  std::vector<AIAgent*> _membersList;
};

}  // namespace ai
