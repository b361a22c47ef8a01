/*
 * Imitates the analytics, advertising, login, store and latency services with objects that a test
 * controls. The test fills the public fields, passes the object as the service's interface to the
 * code under test, and then reads `calls` or `events`. Const queries such as IsReady and Token
 * leave no entry in `calls`. The social login and the backend also remember whether somebody is
 * logged in. ScriptedGamesLogin and ScriptedLatency have no list at all, so a test sees their use
 * only by its effects.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/services/Analytics.h"
#include "engine/services/GamesLogin.h"
#include "engine/services/Latency.h"
#include "engine/services/LoginBackend.h"
#include "engine/services/RewardedAds.h"
#include "engine/services/SocialLogin.h"
#include "engine/services/Store.h"

// External services for tests. Their public fields are the responses; `calls` lists the calls as "Name(argument,
// argument)". Responses come in a later frame; the test has to raise the events.
namespace engine {

class CallList {
 public:
  // In the order of the calls. Public, so that a test can also clear it between two steps.
  std::vector<std::string> calls;

 protected:
  // The views have to live only until Note returns, because the entries are strings of their own.
  // Note("Show", {"a"}) adds "Show(a)".
  void Note(std::string_view name, std::initializer_list<std::string_view> arguments = {});
};

class ScriptedAnalytics final : public IAnalytics, public CallList {
 public:
  // Kept apart from `calls`, so that parameters can be compared as values instead of text. The
  // order between an event and a SetUserId call is therefore not recorded.
  std::vector<std::pair<std::string, AnalyticsParameters>> events;

  void Event(std::string_view name, const AnalyticsParameters& parameters) override {
    events.emplace_back(name, parameters);
  }
  void SetUserId(std::string_view id) override { Note("SetUserId", {id}); }
};

class ScriptedRewardedAds final : public IRewardedAds, public CallList {
 public:
  // One answer for all units. Load doesn't change it: the test sets it when an ad should count as
  // loaded.
  bool isReady = false;

  void Initialize() override { Note("Initialize"); }
  void SetUserId(std::string_view id) override { Note("SetUserId", {id}); }
  void SetExtra(std::string_view unit, std::string_view name, std::string_view value) override {
    Note("SetExtra", {unit, name, value});
  }
  void Load(std::string_view unit) override { Note("Load", {unit}); }
  bool IsReady(std::string_view) const override { return isReady; }
  void Show(std::string_view unit) override { Note("Show", {unit}); }
};

class ScriptedSocialLogin final : public ISocialLogin, public CallList {
 public:
  bool initializes = true;
  std::string tokenAfterLogin = "token";  // empty: the login fails with `answer`
  LoginAnswer answer;

  bool IsInitialized() const override { return _isInitialized; }
  void Initialize(std::function<void()> done) override;
  void ActivateApp() override { Note("ActivateApp"); }
  // Derived from the token, so that the two can't disagree: an empty token means logged out.
  bool IsLoggedIn() const override { return !_token.empty(); }
  std::string Token() const override { return _token; }
  void Login(std::function<void(LoginAnswer)> done) override;
  void Logout() override;
  void Event(std::string_view name, std::optional<float> valueToSum,
             const OrderedMap<std::string, AnyValue>& parameters) override;
  void Purchase(std::string_view price, std::string_view currency,
                const OrderedMap<std::string, std::string>& parameters) override;

 private:
  bool _isInitialized = false;
  std::string _token;
};

class ScriptedGamesLogin final : public IGamesLogin {
 public:
  Status status = Status::Success;
  std::string code = "code";

  void SignIn(std::function<void(Status)> done) override;
  void ServerCode(std::function<void(std::string)> done) override;
};

class ScriptedStore final : public IStore, public CallList {
 public:
  std::string servicesError;
  StoreState state = StoreState::Ready;
  OrderedMap<std::string, StoreOffer> offers;

  void StartServices(std::string_view environment, std::function<void(std::string error)> done) override;
  void Initialize(const std::vector<StoreProduct>& products,
                  std::function<void(StoreState state, std::string message)> done) override;
  std::optional<StoreOffer> Offer(std::string_view id) const override;
  // Only noted. No purchase follows by itself; the test raises the store's event when it wants
  // one.
  void Buy(std::string_view id) override { Note("Buy", {id}); }
  void Confirm(std::string_view id) override { Note("Confirm", {id}); }
};

class ScriptedLoginBackend final : public ILoginBackend, public CallList {
 public:
  // Shared by the three ways to log in, so a test that needs different responses has to change it
  // between the calls.
  Login login;                            // the response to every login
  std::optional<BackendError> linkError;  // the response to every link
  Account account;

  void SetTitle(std::string_view id) override { Note("SetTitle", {id}); }
  void LoginWithCustomId(std::string_view id, bool createAccount, LoginDone done) override;
  void LoginWithSocialToken(std::string_view token, bool createAccount, LoginDone done) override;
  void LoginWithGamesCode(std::string_view code, bool createAccount, LoginDone done) override;
  void LinkSocial(std::string_view token, LinkDone done) override;
  void LinkGames(std::string_view code, LinkDone done) override;
  void AccountInfo(std::function<void(Account)> done) override;
  bool IsLoggedIn() const override { return _isLoggedIn; }
  // Ends only the logged-in state and isn't noted. `login` stays, so the next login gets the same
  // response as before.
  void Forget() override { _isLoggedIn = false; }

 private:
  void Answer(std::string_view call, std::string_view credential, bool createAccount, LoginDone done);

  bool _isLoggedIn = false;
};

class ScriptedLatency final : public ILatency {
 public:
  LatencyResult result;

  // Ignores its arguments. The coroutine reads `result` through this object, which therefore has
  // to live until the body has run.
  Task<LatencyResult> Measure(OrderedMap<std::string, std::string>, int, int, int) override { co_return result; }
};

}  // namespace engine
