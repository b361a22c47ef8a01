#pragma once

#include "app/client/ClientStates.h"
#include "core/utils/StateMachine.h"
#include "meta/api/LoginApi.h"

namespace battle {
struct MessageBoxConfiguration;
}
namespace meta {
struct ErrorInfo;
}
namespace ui {
class LobbyUiController;
}

namespace app {

// Logs the player in, once the terms are accepted, and shows what prevents the login. Leads back to a raid that still
// runs; otherwise the player chooses between the shelter and a raid.
class ClientLobbyState final : public ClientState {
 public:
  // The message is shown to the player first.
  explicit ClientLobbyState(ClientGameLoop& owner, Message message = {});
  ~ClientLobbyState() override;

  void Update() override { _stateMachine.Update(); }
  void Leave() override;

 private:
  enum class State : uint8_t { Initialize, Login, Normal, Matchmaking, Reconnect, FoundMatch };
  friend void Describe(engine::TypeBuilder<State>& t);
  enum class AccountState : uint8_t { NotInitialized, InitializationInProgress, InitializationComplete };

  engine::Task<> Run() override;
  void HandleFailure(const battle::MessageBoxConfiguration& message) override;
  void BuildScope();
  void SubscribeToProblems();
  void SubscribeToButtons();
  void Begin();
  void AskForTerms();

  // --- The login
  void Login();
  engine::Task<> SendLogin();
  // Offers a new game if this device's saved game can't be read. Returns false if the login failed for another reason.
  bool OfferNewGame();
  void OnLoggedIn(const meta::LoginResponse& response);
  engine::Task<> FinishLogin(core::UniqueId accountId);
  engine::Task<> CancelLastSession();
  // For handlers of events.
  engine::Task<> LogInAnew();
  // With `resetLogin`, the client forgets the player's account, too.
  void SwitchToLogin(bool resetLogin);

  // --- Messages. HandleErrors returns false for errors that other code reports.
  bool HandleErrors(const std::optional<meta::ErrorInfo>& error, std::function<void()> onConfirm);
  void ShowMessage(const battle::MessageBoxConfiguration& message, std::function<void()> onConfirm);
  void ShowProblem(const core::CommonNetworkProblemEventArgs& problem, std::function<void()> exit,
                   std::function<void()> ignoreUpdate = {});

  // --- Logged in
  void EnterNormal();
  // Calls back once the account and the player's equipment are loaded. Supports one caller at a time.
  void CheckBeforeBattleInitialization(std::function<void()> callback);
  engine::Task<> InitializeAccount(std::function<void()> callback);
  engine::Task<> FindMatch();
  void EnterFoundMatch();

  const Message _message;
  core::StateMachine<State> _stateMachine{"ClientLobbyState"};
  std::unique_ptr<engine::Scope> _scope;
  engine::Ref<engine::SceneObject> _lobbyView;
  engine::Ref<ui::LobbyUiController> _lobby;
  engine::Task<> _login;
  engine::Task<> _accountInitialization;
  AccountState _accountState = AccountState::NotInitialized;
};

}  // namespace app
