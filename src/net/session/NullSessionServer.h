/*
 * Implements the session server interface without an outside platform. Subscribers are kept in two
 * events, and the activation runs as a task that works on the members of this object. Subscribe
 * first and hold the returned subscriptions, then call Start and ReadyForPlayers.
 */
#pragma once

#include "core/serial/Serializer.h"
#include "engine/tasks/Task.h"
#include "engine/tasks/TaskOwner.h"
#include "net/session/ISessionServer.h"

namespace meta {
class IAuthServiceSender;
}

namespace net {

// Replaces the platform inside this process: a session starts as soon as the server is ready. Its map is chosen later.
class NullSessionServer final : public ISessionServer, public engine::TaskOwner {
 public:
  NullSessionServer(const core::JsonSerializer& jsonSerializer, meta::IAuthServiceSender& authServiceSender)
      : _jsonSerializer(jsonSerializer), _authServiceSender(authServiceSender) {}
  // Ends the tasks here and not in the base class, whose destructor runs after the members are
  // gone: an unfinished Activate still uses the serializer, the login service and the event.
  ~NullSessionServer() override { EndTasks(); }

  engine::Subscription OnActiveCallback(OnActive callback) override { return _onActive.Subscribe(std::move(callback)); }
  engine::Subscription OnShutdownCallback(std::function<void()> callback) override {
    return _onShutdown.Subscribe(std::move(callback));
  }
  void Start(bool debug) override;
  void ReadyForPlayers() override;
  void Shutdown() override;
  void OnPlayerAdded(std::string_view sessionServerAccountId) override;
  void OnPlayerRemoved(std::string_view sessionServerAccountId) override;
  void OnPlayerCompletedSession(std::string_view sessionServerAccountId) override;

  int PlayersCount() const { return _playersCount; }

 private:
  engine::Task<> Activate();

  // Held by value, so the caller's serializer may go away. The login service below is a reference
  // and must outlive this object.
  const core::JsonSerializer _jsonSerializer;
  meta::IAuthServiceSender& _authServiceSender;
  engine::Event<const Settings&, SessionServerPlatform> _onActive;
  engine::Event<> _onShutdown;  // never raised by this class
  int _playersCount = 0;
};

}  // namespace net
